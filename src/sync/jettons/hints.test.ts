/*
 * Checks how an owner's jettons get from the service's answer to a filtered list. A stubbed
 * `fetch` supplies raw entries, the query cleans them into the shared `queryClient`, and `find`
 * looks them up there without a request, so `answer` and `read` have to come first. The filters at
 * the end are tried on plain objects.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Address } from '@/ton/address';
import { fetchOnce, queryClient } from '../cache/queryClient';
import { getLiquidStakingAddress } from '../parties/knownPools';
import { filterHint, getHintFull, type HintFilter } from './hintFilter';
import { extraCurrencyHintsQuery, getJettonHint, hintsFullQuery } from './hints';
import { savedHints, UNREADABLE } from './hintsFull';
import { getSpecialJetton } from './known';
import { fetchJettonMasterContent } from './masterContent';

const mainnet = { isTestnet: false };
const owner = 'EQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqB2N';
const master = 'EQChGuD1u0e7KUWHH5FaYh_ygcLXhsdG2nSHPXHW8qqnpZXW';
const dollar = getSpecialJetton(false);

/**
 * `jetton` is merged into the inner object, while `more` replaces whole outer fields: a
 * `walletAddress` given there loses its flags. Unchanged, 250 base units at 2 decimals are 2.5
 * jettons.
 */
const hint = (jetton: object = {}, more: object = {}) => ({
  balance: '250',
  price: { prices: { USD: 1.5 } },
  walletAddress: { address: owner, isScam: false, isWallet: true },
  jetton: { address: master, name: 'Bean', symbol: 'BEAN', decimals: 2, image: '', verification: 'none', ...jetton },
  ...more,
});

/**
 * The positions are fixed, so the entry for `master` has to come first and the one for `dollar`
 * second. With a single entry, position 1 points at nothing and is read as `UNREADABLE`.
 */
const answer = (...hints: object[]) =>
  vi.stubGlobal('fetch', async () => Response.json({ hints, addressesIndex: { [master]: 0, [dollar]: 1 } }));
const read = () => fetchOnce({ ...hintsFullQuery(owner, mainnet), staleTime: 0 });
const find = (address: string) => getJettonHint({ owner, master: address, ...mainnet });

// A balance left in the cache could stand in for an unreadable one in the next test.
afterEach(() => {
  vi.unstubAllGlobals();
  queryClient.clear();
});

test('only the genuine dollar jetton loses its sign, and an imitation before it stays marked', async () => {
  answer(hint({ symbol: 'USD₮', name: 'USD₮' }), hint({ symbol: 'USD₮', address: dollar }));
  await read();
  const [imitation, genuine] = [find(master)!, find(dollar)!];
  expect([imitation.jetton.symbol, genuine.jetton.symbol]).toEqual(['USD₮', 'USDT']);
  expect(getHintFull(imitation, false)).toMatchObject({ verified: false, isSCAM: true });
  expect(getHintFull(genuine, false)).toMatchObject({ verified: true, isSCAM: false });
  expect([find('constructor'), find(owner)]).toEqual([null, null]);
});

test("the decimals of savings are the app's own: by a list's, a thousand times as much would be sent", async () => {
  // One dollar is 1,000,000 units at 6 decimals, but 1,000,000,000 at the 9 that this list claims.
  // `master` is no savings token and keeps the list's 9.
  answer(hint({ decimals: 9 }), hint({ symbol: 'USD₮', address: dollar, decimals: 9 }));
  await read();
  expect([find(master)?.jetton.decimals, find(dollar)?.jetton.decimals]).toEqual([9, 6]);
  vi.stubGlobal('fetch', async () =>
    Response.json({ name: 'Tether USD', symbol: 'USD₮', description: null, decimals: 12 }),
  );
  expect((await fetchJettonMasterContent(Address.parse(dollar), false))?.decimals).toBe(6);
  expect((await fetchJettonMasterContent(getLiquidStakingAddress(true), true))?.decimals).toBe(9);
});

test("testnet's tokens have no price", async () => {
  answer(hint());
  const { hints } = await fetchOnce(hintsFullQuery(owner, { isTestnet: true }));
  expect([hints[0]?.balance, hints[0]?.price]).toEqual(['250', undefined]);
});

test('what is malformed in one entry spoils no other, and a balance keeps its last good value', async () => {
  // Its wallet differs from the first entry's because last balances are matched by wallet address.
  const dollars = hint({ address: dollar }, { balance: '7', walletAddress: { address: dollar } });
  answer(hint({}, { balance: '1e3', price: null }), dollars);
  await read();
  expect(find(master)).toMatchObject({ balance: null, price: undefined });

  answer(hint(), dollars);
  await read();
  // The number 5 is no decimal text, so '250' from the answer before takes its place. Of the
  // prices only the null one is dropped.
  answer(hint({}, { balance: 5, price: { prices: { USD: null, EUR: 2 } } }), dollars);
  await read();
  expect([find(master)?.balance, find(master)?.price?.prices]).toEqual(['250', { EUR: 2 }]);

  // The first lacks its wallet and jetton, the second its decimals, which aren't taken for 0.
  // Without that entry the dollar one moves from position 1 to 0, and the index must follow for
  // '7' to be found.
  for (const broken of [{}, hint({ decimals: null })]) {
    answer(broken, dollars);
    expect((await read()).addressesIndex[master]).toBe(UNREADABLE);
    expect([find(master), find(dollar)?.balance]).toEqual([null, '7']);
  }

  vi.stubGlobal('fetch', async () => Response.json({ error: 'busy' }));
  await expect(read()).rejects.toThrow('Invalid hints');
  await expect(fetchOnce(extraCurrencyHintsQuery(owner, mainnet))).rejects.toThrow('Invalid hints');
});

test('what anybody can mint neither freezes the app nor breaks its lines', async () => {
  answer(
    hint({ decimals: 10_000_000, name: 'A\r\nB\u2028' }, { balance: '-5' }),
    hint({ decimals: 1.5, symbol: '\u202eTD\u2067SU' }, { balance: '9'.repeat(1e6) }),
  );
  // Decimals above 255 or with a fraction become 0. A million nines exceed the 78 digits allowed,
  // so no `BigInt` is ever made of them.
  const { hints } = await read();
  expect(hints.map(({ balance, jetton }) => [balance, jetton.decimals, jetton.name, jetton.symbol])).toEqual([
    [null, 0, 'AB', 'BEAN'],
    [null, 0, 'Bean', 'TDSU'],
  ]);
});

test("of a stranger's thousands of tokens the device keeps a few hundred, and calls none of the others absent", async () => {
  const hints = [...Array(5000).fill(hint()), hint({ address: dollar })];
  vi.stubGlobal('fetch', async () => Response.json({ hints, addressesIndex: { [master]: 0, [dollar]: 5000 } }));
  const saved = savedHints(await read());
  // The dollar entry stands at 5000, beyond the 300 kept. Its key stays, so `expectHint` still
  // takes the jetton for known.
  expect(saved.addressesIndex).toEqual({ [master]: 0, [dollar]: UNREADABLE });
  expect(JSON.stringify(saved).length).toBeLessThan(200_000);
});

test('a balance has a value when it has a price', async () => {
  const rateOf = async (more: object) => {
    answer(hint({}, more));
    return getHintFull((await read()).hints[0]!, false).rate;
  };
  // 2.5 jettons at 1.5 dollars each.
  expect(await rateOf({})).toBe(3.75);
  for (const more of [
    { balance: '0' },
    { price: { prices: { USD: 0 } } },
    { price: { prices: { EUR: 1 } } },
    { price: {} },
  ]) {
    expect(await rateOf(more)).toBeUndefined();
  }
});

const good = { address: 'W', jettonAddress: 'M', verified: true, isSCAM: false, balance: 1n, loaded: true };
const every: HintFilter[] = ['verified', 'scam', 'balance', 'hidden'];

test.each([
  [every, {}, true],
  [[], { loaded: false }, false],
  [['verified'], { verified: false }, false],
  [['scam'], { isSCAM: true }, false],
  [['balance'], { balance: 0n }, false],
  [['hidden'], { jettonAddress: 'HIDDEN' }, false],
  [['hidden'], { jettonAddress: 'SHOWN AGAIN' }, true],
  [['hidden'], { jettonAddress: 'constructor' }, true],
  [[], { verified: false, isSCAM: true, balance: 0n, jettonAddress: 'HIDDEN' }, true],
] satisfies [HintFilter[], object, boolean][])('filters %j keep a jetton with %o: %s', (filters, change, isKept) => {
  // `hidden` holds false for a jetton that was shown again, and only own keys count, so
  // `constructor` isn't hidden.
  expect(filterHint(filters, { HIDDEN: true, 'SHOWN AGAIN': false })({ ...good, ...change })).toBe(isKept);
});
