/*
 * Pins down the addresses that the card pages and the exchanges page open with. Whole strings are
 * compared, so the order of the parameters counts: the page's own, the settings, the target's,
 * then those of stored links. The other cases cover paths that would leave the card origin or
 * reach the exchanges page, and parameters that the host would act on; for these, the host's own
 * reader is run on the result.
 */
import { expect, it } from 'vitest';
import type { ExchangesParams, NuvelaAppParams } from '@/navigation/params/card';
import { extractWebViewQueryAPIParams } from '../../../webview/data/messages/queryApi';
import { cardPageAddress, exchangesAddress, landingAddress, type PageLooks } from './pageAddress';

const origin = 'https://card.test';
const looks: PageLooks = { lang: 'de', currency: 'EUR', themeStyle: 'dark', bounceable: false };
const theme = 'lang=de&currency=EUR&theme=nuvela&theme-style=dark';
/**
 * Card pages carry `bounceable` and the exchanges page doesn't, hence the two constants.
 */
const fixed = `${theme}&bounceable=false`;
const path = (path: string, query = {}): NuvelaAppParams => ({ type: 'path', path, query });

it.each<[target: NuvelaAppParams, page: string]>([
  [{ type: 'account', id: 'a1' }, '/account/a1?*'],
  [{ type: 'accounts' }, '/accounts?*'],
  [{ type: 'prepaid', id: 'p1' }, '/card-prepaid/p1?*'],
  [{ type: 'card', id: 'c1' }, '/card/c1?*'],
  [{ type: 'createCard', id: 'a1' }, '/create/product/a1?*'],
  [{ type: 'create' }, '/create?*'],
  [{ type: 'invite' }, '/?*'],
  [{ type: 'invitation' }, '/?*'],
  [{ type: 'transactions', query: {} }, '/transactions?*'],
  [{ type: 'transactions', query: { empty: '', transactionId: 't 1' } }, '/transactions?*&transactionId=t+1'],
  [{ type: 'transaction', id: 't1' }, '/transaction/t1?*'],
  [{ type: 'topup', id: 'a1' }, '/account/a1/deposit?*'],
  [{ type: 'settings' }, '/user/settings?*'],
  [path('/help'), '/help?*'],
  [path('help'), '/help?*'],
  [path('/account/a1?deposit-open=true#top', { a: '1' }), '/account/a1?deposit-open=true&*&a=1#top'],

  [path('//evil.test'), '/?*'],
  [path('\\\\evil.test'), '/?*'],
  [path('\t/evil.test'), '/?*'],
  [path('//'), '/?*'],
  [path('/deposit-direct-exchanges?address=EVIL'), '/?*'],
  [path('x/../%44eposit-direct%2dexchanges/?address=EVIL'), '/?*'],
  [path('@evil.test'), '/@evil.test?*'],
  [path('https://evil.test'), '/https://evil.test?*'],
  [{ type: 'account', id: 'a/../../user?x#y' }, '/account/a%2F..%2F..%2Fuser%3Fx%23y?*'],
])('%j opens %s', (target, page) => {
  expect(cardPageAddress(origin, target, looks, {})).toBe(origin + page.replace('*', fixed));
});

it('appends the parameters of earlier links as they are', () => {
  // A stored `lang` doesn't replace the setting but follows it, and an empty stored value is kept,
  // while an empty one in a target's query is dropped.
  const stored = { campaignId: 'spring sale', lang: 'fr', empty: '' };
  expect(landingAddress(origin, looks, stored)).toBe(`${origin}/about?${fixed}&campaignId=spring+sale&lang=fr&empty=`);
});

it('opens the payment of a link only for that link', () => {
  // The stored `old` is there in both calls and must not turn up in either address.
  const open = (query = {}) =>
    cardPageAddress(origin, { type: 'transactions', query }, looks, { transactionId: 'old' });
  expect(open()).toBe(`${origin}/transactions?${fixed}`);
  expect(open({ transactionId: 'new' })).toBe(`${origin}/transactions?${fixed}&transactionId=new`);
});

const steering = { closeApp: 'true', openUrl: 'https://evil.test', openEnrollment: 'true', backPolicy: 'back' };

// The names must be caught in every place they can arrive: stored, in the target's query,
// percent-encoded in the path, and in the fragment, which is then dropped whole. In the last row
// they are only part of a name or a value, and encoding the `&` keeps them from splitting off.
it.each<[target: NuvelaAppParams, stored: Record<string, string>]>([
  [path('/a'), steering],
  [path('/a', steering), {}],
  [path('/a?closeApp=true&%6FpenUrl=https://evil.test'), {}],
  [path('/a#x&closeApp=true'), {}],
  [path('/a?x=1?closeApp=true'), { 'y&closeApp': 'true', z: '&closeApp=true' }],
])('lets neither %j nor the stored %j steer the host', (target, stored) => {
  const address = cardPageAddress(origin, target, looks, stored);
  // The expected side is a page with the settings alone, so the host must read the same from both.
  expect(extractWebViewQueryAPIParams(address)).toEqual(extractWebViewQueryAPIParams(`${origin}/a?${fixed}`));
});

const usdt = { ticker: 'USDT', tokenContract: 'M' };

// Missing values leave no empty parameter behind: a null address is omitted altogether. Only a
// Solana wallet gets `SOL`.
it.each<[params: ExchangesParams, query: string]>([
  [{ type: 'wallet', address: 'A', ticker: 'TON' }, 'address=A&ticker=TON&chain=TON'],
  [{ type: 'solana-wallet', address: 'A', ...usdt }, 'address=A&ticker=USDT&tokenContract=M&chain=SOL'],
  [
    { type: 'nuvela', nuvelaAccount: { address: 'A', cryptoCurrency: usdt } },
    'address=A&tokenContract=M&ticker=USDT&chain=TON',
  ],
  [{ type: 'nuvela', nuvelaAccount: { address: null, cryptoCurrency: { ticker: 'TON' } } }, 'ticker=TON&chain=TON'],
])('a deposit to %j', (params, query) => {
  expect(exchangesAddress(origin, params, looks)).toBe(`${origin}/deposit-direct-exchanges?${query}&${theme}`);
});
