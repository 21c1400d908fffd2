/*
 * Checks where a page's links may lead, by comparing the verdicts of `judgeNavigation`. The table
 * covers a page at `app.test` in both modes; the tests after it take up a side effect, pages
 * without a usable address, and the stricter rule for the card service's page.
 */
import { expect, it } from 'vitest';
import { getLastReturnStrategy } from '@/core/links/lastReturnStrategy';
import { settings } from '@/core/settings';
import { judgeNavigation } from './navigationGuard';

const page = 'https://app.test/start';
const recipient = 'EQDUNI5u3CdLhZpqgA_cXgvgfijR783j99_vnVcWgKXmBpII';

/**
 * Judges a target twice, first without safe mode and then with it. A resolved link is reduced to
 * its `type`, such as 'transaction'.
 */
function verdicts(target: string, pageUrl = page) {
  const both = [false, true].map((safeMode) => judgeNavigation(target, pageUrl, false, safeMode));
  return both.map((verdict) => (typeof verdict === 'string' ? verdict : verdict.type));
}

it.each([
  ['https://APP.test/other', 'load', 'load'],
  ['https://sub.app.test', 'load', 'load'],
  ['https://a.identity.test', 'load', 'load'],
  ['https://app.test:444', 'outside', 'load'],
  ['https://app.test.evil.test', 'outside', 'load'],
  ['https://app.test@evil.test', 'outside', 'load'],
  ['blob:https://app.test/1', 'outside', 'load'],
  [`ton://transfer/${recipient}`, 'transaction', 'transaction'],
  [`https://quillon.test/transfer/${recipient}`, 'transaction', 'transaction'],
  // A web app has the wallet brought to the front.
  ['https://quillon.test/ton-connect?ret=back', 'refuse', 'refuse'],
  ['https://quillon.test/ton-connect', 'refuse', 'refuse'],
  ['tc://?ret=back', 'refuse', 'refuse'],
  ['tg://resolve?domain=a', 'outside', 'outside'],
  ['intent://app.test/#Intent;end', 'outside', 'outside'],
  ['file:///etc/hosts', 'outside', 'outside'],
  ['about:blank', 'refuse', 'refuse'],
  [`${settings.NUVELA_URL}/accounts`, 'outside', 'load'],
  // It shows any address of its query as the user's.
  [`${settings.NUVELA_URL}/Deposit%2ddirect-exchanges?address=thief`, 'refuse', 'refuse'],
  [recipient, 'refuse', 'refuse'],
])('%s: %s, and in safe mode %s', (target, ...expected) => expect(verdicts(target)).toEqual(expected));

it('lets no page say where the user goes after a payment for another app', () => {
  verdicts('https://quillon.test/ton-connect?ret=https%3A%2F%2Fevil.test');
  expect(getLastReturnStrategy()).toBeNull();
});

it('lets a page without an address go nowhere', () => {
  expect(verdicts(page, 'app.test')).toEqual(['refuse', 'refuse']);
  // Neither address has a host; `isWebUrl` keeps such a pair from passing as one site.
  expect(verdicts('tg:a', 'mailto:a')).toEqual(['outside', 'outside']);
});

it("holds the card service's page to its origin, and other pages to their host", () => {
  const withOtherScheme = (url: string) => url.replace(/^https?/, (scheme) => (scheme === 'http' ? 'https' : 'http'));
  // `[0]` is the verdict without safe mode; with it the other web address would load as well.
  expect(verdicts(`${settings.NUVELA_URL}/accounts`, settings.NUVELA_URL)[0]).toBe('load');
  expect(verdicts(withOtherScheme(settings.NUVELA_URL), settings.NUVELA_URL)[0]).toBe('outside');
  expect(verdicts(withOtherScheme(page))[0]).toBe('load');
});
