/*
 * Checks what links leave behind in the shared storage: the campaign id, the move from its former
 * key, and the limits on parameters. The storage outlives a test, so it is cleared after each.
 */
import { afterEach, expect, test } from 'vitest';
import { sharedStoragePersistence } from '../stores/storage';
import { getCampaignId, getSearchParams, processSearchParams } from './campaign';

afterEach(() => sharedStoragePersistence.clearAll());

test('the campaign outlives later links, and every parameter is kept', () => {
  processSearchParams({ campaignId: 'spring', utm_source: 'one' });
  processSearchParams({ utm_source: 'two' });
  expect(getCampaignId()).toBe('spring');
  expect({ ...getSearchParams() }).toEqual({ campaignId: 'spring', utm_source: 'two' });
});

test('an id under the former key moves', () => {
  sharedStoragePersistence.set('branch-campaign', 'old');
  expect([getCampaignId(), getCampaignId()]).toEqual(['old', 'old']);
  expect(sharedStoragePersistence.keys()).toEqual(['campaignId-key']);
});

test('a link can fill neither the device nor an address, and names no inherited member', () => {
  // JSON.parse makes "__proto__" an own property; in an object literal it would set the prototype.
  processSearchParams(JSON.parse('{"__proto__":"x","constructor":"y"}'));
  expect(getSearchParams().constructor).toBe('y');
  expect(getSearchParams().toString).toBeUndefined();

  // Both are one character over their limits of 64 and 256.
  processSearchParams({ ['n'.repeat(65)]: 'v', campaignId: 'v'.repeat(257) });
  expect(getCampaignId()).toBeUndefined();
  // Each is written with 1,541 characters.
  processSearchParams(Object.fromEntries(['a', 'b', 'c'].map((name) => [name, 'я'.repeat(256)])));
  // Encoded, each я takes six characters, so a pair takes 1,539 with its "&". Two overrun 3,000,
  // which left only c; d adds 4.
  processSearchParams({ d: 'v' });
  expect(Object.keys(getSearchParams())).toEqual(['c', 'd']);
});
