/*
 * Checks the hook that tells whether an address passes for a better known one, by rendering it
 * over a query cache filled with made-up TON and Solana histories. The tests hand a list of
 * transactions, oldest first, to `impostorsAfter`, which seeds the wallet, the history, the held
 * tokens and the token lists, renders the hook and gives back its function. That function is then
 * asked about a friend or about a thief whose address mimics the friend's. Query cache, storage
 * and root store are shared, so each test ends by emptying them.
 */
import { QueryClientProvider, type QueryKey } from '@tanstack/react-query';
import { cleanup, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { setAppState } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { associatedTokenAddress } from '@/solana/tokenAccounts';
import {
  friend,
  jettonMaster,
  jettonWallet,
  type MadeUpMessage,
  madeUpAddress,
  madeUpBounced,
  madeUpGasless,
  madeUpJettonTransfer,
  madeUpSolanaAddress,
  madeUpSolanaTransaction,
  madeUpTransaction,
  noticeOf,
  owner,
  relay,
  transferOf,
} from '@/testing/madeUpHistory';
import { mimicOf, solanaMimicOf } from '@/testing/mimicOf';
import type { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { getSpecialJetton } from '../jettons/known';
import { SOLANA_USDC_MINT_MAINNET } from '../jettons/solanaTokens';
import { AddressBookLoader } from '../parties/AddressBookLoader';
import { forgetPaid, rememberPaid } from '../parties/paidAddresses';
import { accountHistoryQuery, type FeedEntry, jettonHistoryQuery } from './feeds';
import { solanaHistoryQuery } from './solanaFeeds';
import type { SolanaTransaction, StoredTransaction } from './transactionRecords';
import { useIsImpostor } from './useIsImpostor';

const mainnet = { isTestnet: false };
const me = solanaAddressFromPublicKey(owner.hash);
const [shop, dollars, gifts, giftMaster] = [7, 8, 9, 10].map(madeUpAddress) as [Address, Address, Address, Address];
const thief = mimicOf(friend);

/**
 * `rootStore()` is called while rendering rather than once up here, since `afterEach` renews the
 * store and a kept one would belong to an earlier test.
 */
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <Provider store={rootStore()}>
      <AddressBookLoader>{children}</AddressBookLoader>
    </Provider>
  </QueryClientProvider>
);

afterEach(() => {
  cleanup();
  queryClient.clear();
  forgetPaid({ names: [], isLast: true });
  storage.clearAll();
  renewRootStore();
  vi.unstubAllGlobals();
});

/** For a wallet with this history, whose first entry is the oldest, gives what tells of whom it warns. */
function impostorsAfter(history: (StoredTransaction | SolanaTransaction)[]) {
  // A fetch that never settles can neither replace the seeded data nor fail during a test.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const secrets = { secretKeyEnc: new Uint8Array(64), utilityKey: new Uint8Array(64), version: WalletVersions.v4R2 };
  const account = { address: owner, addressString: `${owner}`, publicKey: owner.hash, ...secrets };
  setAppState({ addresses: [account], selected: 0 }, false);
  // Position in the list alone sets the order: a TON entry in first place gets lt '1' and time
  // 1000, one in second place '2' and 1001, whatever the made-up records carried.
  const entries = history.map((data, at): FeedEntry => {
    if ('signature' in data) return { type: 'solana', data: { ...data, timestamp: 1000 + at } };
    const lt = `${at + 1}`;
    return { type: 'ton', lt, hash: data.hash, data: { ...data, lt, time: 1000 + at } };
  });
  queryClient.setQueryData(accountHistoryQuery(owner, me, mainnet).queryKey, {
    pages: [{ entries: entries.reverse(), hasMore: false }],
    pageParams: [null],
  });
  const held = [
    [getSpecialJetton(false), 'USDT', dollars],
    [`${jettonMaster}`, 'BEAN', jettonWallet],
    [`${giftMaster}`, 'GIFT', gifts],
  ] as const;
  // Master and jetton wallet both lead to the same place in `hints`, so a token is found by either
  // address: both keys of GIFT give 2, the third hint.
  const addressesIndex = held.flatMap(([master, , wallet], at) => [master, `${wallet}`].map((key) => [key, at]));
  queryClient.setQueryData(queries.hintsFull(`${owner}`), {
    addressesIndex: Object.fromEntries(addressesIndex),
    hints: held.map(([address, symbol]) => ({ jetton: { address, symbol, name: symbol, decimals: 6, image: '' } })),
  });
  // GIFT is left out of the listed masters, so the cases can give it as a worthless token; the
  // test of the late list puts it in.
  const lists = { tickers: [], masters: { [`${jettonMaster}`]: {} } };
  queryClient.setQueryData(queries.jettons.known(), { mainnet: lists, testnet: lists });
  queryClient.setQueryData(queries.jettons.gaslessConfig('mainnet'), { relay_address: `${relay}`, gas_jettons: [] });
  return renderHook(() => useIsImpostor(), { wrapper }).result.current;
}

const coins = (party: Address, amount: string): MadeUpMessage => ({ party, value: toNano(amount) });
const gives = (party: Address, amount: string) => madeUpTransaction({ received: coins(party, amount) });
const pays = (...sent: MadeUpMessage[]) => madeUpTransaction({ sent });
/** Of the token that this jetton wallet holds. */
const givesTokens = (party: Address, amount: string, wallet: Address) =>
  madeUpTransaction({ received: { party: wallet, body: noticeOf(toNano(amount) / 1000n, party) } });
/**
 * At 6 decimals this is 500,000 BEAN. The cases that use it hold no other payment to the friend,
 * whose good name rests on this one.
 */
const paysBeans = pays({ party: jettonWallet, body: transferOf(500_000_000_000n) });
/**
 * 2000 dollars at 6 decimals. Kept as a value because the bounce must carry the same message as
 * the payment it undoes.
 */
const refused = { party: dollars, body: transferOf(2_000_000_000n, thief) };

// A row fails if what the thief did in it counts for as much as what the friend did. Amounts in
// `givesTokens` shrink from 9 decimals to 6: '50' becomes 50,000,000,000 nano, then 50,000,000
// units, which is 50 dollars.
test.each([
  [
    'the body of a payment to a shop',
    [gives(friend, '100'), pays({ ...coins(shop, '0.05'), body: transferOf(1n, thief) })],
  ],
  ['a batch', [gives(friend, '100'), pays(coins(shop, '0.05'), { party: thief, value: 1n })]],
  ['a payment', [gives(friend, '100'), pays(coins(thief, '0.05'))]],
  ['coins for a contract', [gives(friend, '100'), pays({ ...coins(thief, '2000'), body: transferOf(1n) })]],
  ['dollars that came back', [gives(friend, '100'), gives(thief, '0.05'), pays(refused), madeUpBounced(9, refused)]],
  ['coins that came back', [gives(friend, '100'), pays(coins(thief, '2000')), madeUpBounced(9, coins(thief, '2000'))]],
  ['one bean', [gives(friend, '100'), givesTokens(thief, '0.01', dollars), givesTokens(thief, '1', jettonWallet)]],
  ['worthless tokens', [gives(friend, '100'), gives(thief, '0.05'), givesTokens(thief, '100000', gifts)]],
  ['dust, where the friend has tried 0.5 first', [gives(friend, '0.5'), gives(thief, '0.04'), gives(friend, '100')]],
  ['dust before the first payment of the friend', [gives(thief, '0.000000001'), gives(friend, '100')]],
  ['dust, where the friend has given dollars', [givesTokens(friend, '50', dollars), gives(thief, '1')]],
  ['silence, where the friend was paid in tokens', [paysBeans]],
  ['dust before the friend was paid in tokens', [gives(thief, '0.0012'), paysBeans]],
  ['dust, where the friend was paid without gas', [madeUpGasless(), gives(thief, '0.0001')]],
])('no thief gets a good name, nor the friend a bad one, by %s', (_, history) => {
  const isImpostor = impostorsAfter(history);
  expect([friend, thief].map((party) => isImpostor(`${party}`))).toEqual([false, true]);
});

test('the friend whom this device pays back is known for as long as before', () => {
  // Stored before the render, so the friend is known from here and from the history at once. The
  // 100 coins must go on counting, or the thief's 5 could clear him.
  rememberPaid([`${friend}`]);
  expect(impostorsAfter([gives(friend, '100'), gives(thief, '5')])(`${thief}`)).toBe(true);
});

test('whoever gives as much is none, nor one who may be on an older page', () => {
  expect(impostorsAfter([gives(friend, '5'), gives(thief, '50')])(`${thief}`)).toBe(false);
  // Sets the same query key again, so this history replaces the one above. The thief is the only
  // party in it, and the friend, whom it doesn't list, must not be taken for the copy.
  expect(impostorsAfter([gives(thief, '1')])(`${friend}`)).toBe(false);
});

test('a list of tokens that comes after all else counts at once', () => {
  impostorsAfter([givesTokens(friend, '5', gifts), gives(thief, '0.0001')]);
  // A new document object, now with GIFT in it. What the hook worked out for the old one must not
  // be used again: the friend's 5 GIFT have gained worth.
  const lists = { tickers: [], masters: { [`${giftMaster}`]: {} } };
  queryClient.setQueryData(queries.jettons.known(), { mainnet: lists, testnet: lists });
  expect(renderHook(() => useIsImpostor(), { wrapper }).result.current(`${thief}`)).toBe(true);
});

const [friendOnSolana, shopOnSolana, worthless] = [2, 3, 4].map(madeUpSolanaAddress) as [string, string, string];
const thiefOnSolana = solanaMimicOf(friendOnSolana);
/**
 * SOL has 9 decimals like TON, so `toNano` gives lamports: '0.0005' becomes 500,000.
 */
const sol = (fromUserAccount: string, toUserAccount: string, amount: string) => ({
  fromUserAccount,
  toUserAccount,
  amount: Number(toNano(amount)),
});
/**
 * Whoever sends the first transfer pays the fee, so at least one transfer is needed and their
 * order matters: in the exchange the wallet itself is the payer.
 */
const moves = (...nativeTransfers: ReturnType<typeof sol>[]) =>
  madeUpSolanaTransaction({ feePayer: nativeTransfers[0]!.fromUserAccount, nativeTransfers });
const givesOnSolana = (fromUserAccount: string, tokenAmount: number, mint: string) => {
  const toTokenAccount = associatedTokenAddress(me, mint);
  return madeUpSolanaTransaction({
    feePayer: fromUserAccount,
    tokenTransfers: [{ fromUserAccount, fromTokenAccount: 'his', toTokenAccount, mint, tokenAmount }],
  });
};

test.each([
  ['a payment', [moves(sol(me, thiefOnSolana, '0.0005'))]],
  ['a payment to several', [moves(sol(me, shopOnSolana, '1'), sol(me, thiefOnSolana, '20'))]],
  ['an exchange', [moves(sol(me, thiefOnSolana, '20'), sol(shopOnSolana, me, '20'))]],
  ['dollars', [givesOnSolana(thiefOnSolana, 5, SOLANA_USDC_MINT_MAINNET)]],
  ['worthless tokens', [givesOnSolana(thiefOnSolana, 1e6, worthless)]],
  ['what failed', [{ ...moves(sol(me, thiefOnSolana, '20')), transactionError: 'InsufficientFunds' }]],
])('nor on Solana by %s', (_, history) => {
  const isImpostor = impostorsAfter([moves(sol(friendOnSolana, me, '1')), ...history]);
  expect([friendOnSolana, thiefOnSolana].map(isImpostor)).toEqual([false, true]);
});

test('whoever stands only in the list of the dollars, or of the Solana wallet, is known as well', () => {
  const dollar = { amount: '5000000', source: `${owner}`, destination: `${friend}` };
  // The thief gives a single unit, 0.000001 dollars, while the friend is paid 5,000,000 units, or
  // 5 dollars.
  const transfers = [{ ...dollar, amount: '1', source: `${thief}`, destination: `${owner}` }, dollar];
  const lists = {
    ton: transfers.map((changes, at) => ({ lt: `${at}`, hash: '', data: madeUpJettonTransfer(changes) })),
    solana: [moves(sol(thiefOnSolana, me, '0.0001')), moves(sol(friendOnSolana, me, '1'))],
  };
  const set = (queryKey: QueryKey, entries: unknown[]) =>
    queryClient.setQueryData(queryKey, { pages: [{ entries, hasMore: false }], pageParams: [null] });
  set(jettonHistoryQuery(owner, getSpecialJetton(false), mainnet).queryKey, lists.ton);
  set(solanaHistoryQuery(me, undefined, mainnet).queryKey, lists.solana);
  // The empty history writes only its own key, so the two lists set above stay in the cache and
  // are the sole source of parties.
  const isImpostor = impostorsAfter([]);
  const parties = [`${friend}`, `${thief}`, friendOnSolana, thiefOnSolana];
  expect(parties.map(isImpostor)).toEqual([false, true, false, true]);
});
