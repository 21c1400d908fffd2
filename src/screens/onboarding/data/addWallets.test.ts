/*
 * Tests adding and taking back wallets on the app's own stores and query cache, without mocks.
 * Each test starts from an emptied device. The first one follows the account list and the
 * selection through additions, a repeated phrase and removals. The second one puts balances into
 * the cache, under the keys that `addWallets` reads, and looks at the version that ends up
 * selected; no request is needed for that.
 */
import { afterAll, beforeEach, expect, test } from 'vitest';
import { getAppState } from '@/core/appState/appState';
import { isAddressSecured } from '@/core/appState/backupMarks';
import { rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { accountsOfPhrase } from '@/security/keys/accountsOfPhrase';
import { saveAccounts } from '@/sync/accounts/saveAccounts';
import { queryClient } from '@/sync/cache/queryClient';
import { accountLiteQuery } from '@/sync/chain/accountLite';
import { hintsFullQuery } from '@/sync/jettons/hints';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import type { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { addWallets, removeWallets } from './addWallets';

function emptyDevice(): void {
  // A selection of -1 goes with an empty list, and it is also what `removeWallets` arrives at: 0
  // accounts - 1.
  rootStore().set(saveAccounts, { addresses: [], selected: -1 }, false);
  storage.clearAll();
  queryClient.clear();
}
beforeEach(emptyDevice);
// The next test file may share this one's stores.
afterAll(emptyDevice);

/**
 * The tests take the accounts apart by this order: the first is v5R1, the second v4R2.
 */
const both = [WalletVersions.v5R1, WalletVersions.v4R2];
const accountsOf = async (phrase: string) =>
  (await accountsOfPhrase(phrase.split(' '), both, false)).map((account) => ({
    ...account,
    secretKeyEnc: Uint8Array.of(1),
    // Too short to be sealed, whether another file has loaded the device key or not.
    utilityKey: Uint8Array.of(2),
  }));

test('accounts join the list in their order, and going back takes exactly those that were new', async () => {
  const [v5, v4] = await accountsOf('some words');
  const others = await accountsOf('other words');
  // Puts the older version there alone, so that the phrase is half known when it is added as a
  // whole below.
  expect(addWallets([v4!], false)).toEqual([v4]);

  // A first phrase, half of which was there; another one came while the user hesitated.
  const added = addWallets([v5!, v4!], false);
  // No balance is in the cache, so both accounts count as 0 and v5R1 wins the tie. It was added
  // second, hence index 1.
  expect(getAppState()).toEqual({ addresses: [v4, v5], selected: 1 });
  expect(addWallets(others, false)).toEqual(others);
  expect(getAppState()).toEqual({ addresses: [v4, v5, ...others], selected: 2 });
  expect([v4!, v5!, ...others].every(({ address }) => isAddressSecured(address, true))).toBe(true);

  // Nothing is new here, yet the selection moves to the account that was named, at index 0.
  expect(addWallets([v4!], false)).toEqual([]);
  expect(getAppState()).toEqual({ addresses: [v4, v5, ...others], selected: 0 });

  // `added` holds v5 alone, so v4 stays although it was part of the same call. Three accounts are
  // left, and the last of them, index 2, is selected.
  removeWallets(added, false);
  expect(getAppState()).toEqual({ addresses: [v4, ...others], selected: 2 });
  removeWallets([v4!, ...others], false);
  expect(getAppState()).toEqual({ addresses: [], selected: -1 });
});

interface Holdings {
  /** Of REZA; absent while it isn't known. */
  coins?: number;
  tokens?: { symbol: string; balance: string }[];
}

/**
 * Without `coins` no account is cached, which stands for a balance not loaded yet; the tokens are
 * cached in either case. `addWallets` counts such an account as 0 before it looks at tokens.
 */
function setHeld(address: Address, { coins, tokens = [] }: Holdings): void {
  const network = { isTestnet: false };
  // Has to come out as a whole number, because `addWallets` gives the string to `BigInt`, which
  // throws on a fraction. 5.1 becomes "5100000000".
  const balance = { coins: `${(coins ?? 0) * 1e9}`, currencies: {} };
  const account = { balance, state: { type: 'uninit' as const }, last: null, storageStat: null };
  if (coins !== undefined) queryClient.setQueryData(accountLiteQuery(address, network).queryKey, { account, block: 1 });
  const hints = tokens.map(
    ({ symbol, balance }): JettonFull => ({
      balance,
      walletAddress: { address: symbol, isScam: false, isWallet: false },
      jetton: { address: symbol, name: symbol, symbol, decimals: 6, image: '', verification: 'none' },
    }),
  );
  queryClient.setQueryData(hintsFullQuery(address, network).queryKey, { hints, addressesIndex: {} });
}

const some = [{ symbol: 'CAT', balance: '5' }];
// Below 0.1 coins, a token that may be shown lifts an account to 0.1: so 0.09 coins lose against 0
// coins with tokens, 90000000 to 100000000. From 0.1 on tokens aren't looked at, which makes 5
// coins and 5 coins with tokens a tie. In the last row both tokens have to be filtered out, or
// v4R2 would win.
test.each<[what: string, v5: Holdings, v4: Holdings, WalletVersions]>([
  ['what holds more', { coins: 5 }, { coins: 5.1 }, WalletVersions.v4R2],
  ['W5 where both hold as much', { coins: 5 }, { coins: 5, tokens: some }, WalletVersions.v5R1],
  ['W5 while nothing is known', {}, { tokens: some }, WalletVersions.v5R1],
  ['what is known to hold some', {}, { coins: 5 }, WalletVersions.v4R2],
  ['tokens before a leftover', { coins: 0.09 }, { coins: 0, tokens: some }, WalletVersions.v4R2],
  ['a leftover before nothing: the rest may be staked', { coins: 0 }, { coins: 0.05 }, WalletVersions.v4R2],
  ['W5 where both have tokens', { coins: 0, tokens: some }, { coins: 0, tokens: some }, WalletVersions.v5R1],
  [
    'no gift, and no token that has gone',
    { coins: 0 },
    {
      coins: 0,
      tokens: [
        { symbol: 'USDT', balance: '5' },
        { symbol: 'CAT', balance: '0' },
      ],
    },
    WalletVersions.v5R1,
  ],
])('home opens on %s', async (_what, ofV5, ofV4, expected) => {
  const accounts = await accountsOf('some words');
  setHeld(accounts[0]!.address, ofV5);
  setHeld(accounts[1]!.address, ofV4);
  // The search starts from the first account it gets, so both orders are needed to show that a tie
  // goes to v5R1 from either side. The second round adds nothing and only selects again.
  for (const order of [accounts, accounts.toReversed()]) {
    addWallets(order, false);
    const { addresses, selected } = getAppState();
    expect(addresses[selected]?.version).toBe(expected);
  }
});
