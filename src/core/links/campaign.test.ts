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

test('a link can neither fill the device nor name an inherited member', () => {
  processSearchParams(JSON.parse('{"__proto__":"x","constructor":"y"}'));
  expect(getSearchParams().constructor).toBe('y');
  expect(getSearchParams().toString).toBeUndefined();

  processSearchParams({ ['n'.repeat(65)]: 'v', campaignId: 'v'.repeat(257) });
  expect(getCampaignId()).toBeUndefined();
  processSearchParams(Object.fromEntries(Array.from({ length: 60 }, (_, index) => [`p${index}`, 'v'])));
  expect(Object.keys(getSearchParams())).toEqual(Array.from({ length: 50 }, (_, index) => `p${index + 10}`));
});
