/*
 * Pins down which offers the home screen and the settings show for a given invitation, and which
 * account a deposit goes to. The offer functions are called with plain facts, so no rendering is
 * needed.
 */
import { expect, test } from 'vitest';
import type { DataDrivenBanner } from '@/sync/card/useIsNuvelaInvited';
import { accountPanel, newestUsdtAccount } from './accountPanels';
import { homeOffers, settingsOffers } from './offers';

/**
 * Only the ids are filled in; the cast lets them stand for whole banners.
 */
const [one, two] = [{ id: 1 }, { id: 2 }] as [DataDrivenBanner, DataDrivenBanner];
const promo = { id: 'p', url: 'https://promo.test', title: '', description: '', image: '' };
const allowed = true;

// The rows show an order of precedence. A refused invitation hides everything, the promo included.
// A filled server list replaces the single card offer, except on a Ledger, where the list is
// ignored. Existing card accounts remove the single offer but not the list.
test.each([
  { invite: undefined, shown: { promo } },
  { invite: undefined, isLedger: true, hasCardAccounts: true, shown: { promo } },
  { invite: { allowed: false, banner: one, banners: [two] }, shown: {} },
  { invite: { allowed, banner: null, banners: null }, shown: { cardOffer: 'built-in' } },
  { invite: { allowed, banner: one, banners: [], settingsBanners: [two] }, shown: { cardOffer: one } },
  { invite: { allowed, banner: one }, hasCardAccounts: true, shown: {} },
  { invite: { allowed, banner: one, banners: [two, one] }, shown: { serverBanners: [two, one] } },
  { invite: { allowed, banners: [two] }, hasCardAccounts: true, shown: { serverBanners: [two] } },
  { invite: { allowed, banner: one, banners: [two] }, isLedger: true, shown: { cardOffer: one } },
  { invite: { allowed, banners: [two] }, isLedger: true, hasCardAccounts: true, shown: {} },
])('home: %j', ({ shown, invite, isLedger, hasCardAccounts = false }) => {
  // `toEqual` ignores undefined properties, so a row names only the offers that appear.
  expect(homeOffers({ invite, isLedger, hasCardAccounts }, promo)).toEqual({ serverBanners: [], ...shown });
});

test.each(['http://promo.test', 'javascript:alert(1)', ''])('a promo at "%s" is not shown', (url) => {
  expect(homeOffers({ invite: undefined, hasCardAccounts: false }, { ...promo, url }).promo).toBeUndefined();
});

// Settings read their own two fields: the second row fills only the home ones and shows nothing.
test.each([
  { invite: { allowed: false, settingsBanner: one, settingsBanners: [two] }, shown: {} },
  { invite: { allowed, banner: one, banners: [two] }, shown: {} },
  { invite: { allowed, settingsBanner: one }, shown: { cardOffer: one } },
  { invite: { allowed, settingsBanner: one }, hasCardAccounts: true, shown: {} },
  { invite: { allowed, settingsBanner: one, settingsBanners: [two] }, shown: { serverBanners: [two] } },
])('settings: %j', ({ shown, invite, hasCardAccounts = false }) => {
  expect(settingsOffers({ invite, hasCardAccounts })).toEqual({ serverBanners: [], ...shown });
});

test('a deposit goes to the newest USDT account, and to one without a date only when there is no other', () => {
  const account = (id: string, ticker: string, createdAt?: string) => ({
    id,
    createdAt,
    cryptoCurrency: { ticker, decimals: 6 },
  });
  // The USDC account has the latest date of all, so it would win if the currency weren't checked.
  const [undated, usdc] = [account('undated', 'USDT'), account('usdc', 'USDC', '2026-01-01')];
  const dated = [account('old', 'USDT', '2024-01-01'), account('new', 'USDT', '2025-01-01')];
  // The undated account comes first in the list, which shows that position doesn't decide.
  expect(newestUsdtAccount([undated, ...dated, usdc])?.id).toBe('new');
  expect(newestUsdtAccount([usdc, undated])?.id).toBe('undated');
  expect(newestUsdtAccount([usdc])).toBeUndefined();
  // The slash and the question mark are escaped, so the id stays one path segment and can't start
  // the query early.
  expect(accountPanel('../a?b', 'deposit')).toMatchObject({ path: '/account/..%2Fa%3Fb?deposit-open=true' });
});
