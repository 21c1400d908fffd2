/*
 * Checks which link ends up waiting after one is received or a notification is tapped, and which
 * of its parameters are stored. Storage is cleared before each test, since both the link and the
 * parameters outlive a single call.
 */
import { beforeEach, expect, test } from 'vitest';
import { CachedLinking, handleLinkReceived } from '@/core/links/cachedLinking';
import { getCampaignId, getSearchParams } from '@/core/links/campaign';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { receiveLink, receiveTap } from './intake';

beforeEach(() => sharedStoragePersistence.clearAll());

// The flag tells whether `text` is stored beside the campaign. The capital in `/Transfer` shows
// that the path is compared without regard to case.
test.each([
  ['https://www.quillon.test/swap', true],
  ['quillon://nuvela', true],
  ['https://quillon.test/Transfer/alice.ton', false],
  ['https://quillon.test/connect/session', false],
  ['https://quillon.test/a/ton-connect', false],
  ['https://evil.test/swap', false],
  ['ton://transfer/alice.ton', false],
  ['tc://', false],
])('%s leaves its campaign, and its other parameters: %s', (start, keepsAll) => {
  const link = `${start}?campaignId=spring&text=private`;
  receiveLink(link);
  expect(CachedLinking.getLastLink()).toBe(link);
  expect(getCampaignId()).toBe('spring');
  expect(getSearchParams()).toEqual({ campaignId: 'spring', ...(keepsAll && { text: 'private' }) });
});

/**
 * The space and the comma are there to show the encoding: `a 1` becomes `a+1`, and the joined list
 * `x%2Cy`.
 */
const card = { type: 'nuvela-push', accountId: 'a 1', addresses: ['x', 'y'] };
const cardLink = 'https://quillon.test/nuvela/transactions?accountId=a+1&addresses=x%2Cy';

// In the rows with 'earlier' the data yields no link, so the one already waiting must stay.
test.each([
  [{ ...card, url: 'quillon://nuvela?campaignId=1' }, 'quillon://nuvela?campaignId=1'],
  [{ ...card, cardId: '' }, cardLink],
  [{ ...card, eventId: 'e', cardId: 'c' }, `${cardLink}&cardId=c&transactionId=e`],
  [{ ...card, type: 'Nuvela-Push' }, 'earlier'],
  [{ url: 1 }, 'earlier'],
  [null, 'earlier'],
])('after a tap on a notification with %j, %s waits', (data, link) => {
  handleLinkReceived('earlier');
  receiveTap({ data, action: 'default' });
  expect(CachedLinking.getLastLink()).toBe(link);
  // Holds even for the row with `campaignId=1`, because a tap doesn't go through receiveLink.
  expect(getCampaignId()).toBeUndefined();
});
