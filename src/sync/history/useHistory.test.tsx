/*
 * Runs the history hooks against a stubbed `fetch`, fake timers and the app's real query client
 * and store. A test puts replies in `answers` or data straight in the cache, renders a hook in
 * `wrapper`, and moves the clock with `pass` so that requests and timers can end. What it then
 * expects depends on that order: a reply changed halfway is seen only by the next request. Cache
 * and store are shared by the tests, so each one starts from what `afterEach` has emptied.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { ledgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import {
  friend,
  jettonMaster,
  jettonWallet,
  madeUpJettonTransfer,
  madeUpRecord,
  madeUpTokenBody,
  madeUpTransaction,
  owner,
} from '@/testing/madeUpHistory';
import { mimicOf } from '@/testing/mimicOf';
import { toNano } from '@/ton/coins';
import { setLastBlock } from '../blocks/lastBlock';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { AddressBookLoader } from '../parties/AddressBookLoader';
import { pendingTransactionsState } from '../transfers/pendingTransfers';
import { accountHistoryQuery, type FeedEntry, tonHistoryQuery } from './feeds';
import { sentTokensAtom, useArrival } from './sentTokens';
import { useLastTwoTxs, useUnifiedJettonTransactions, useUnifiedTransactions } from './useHistory';
import { useIsImpostor } from './useIsImpostor';

const mainnet = { isTestnet: false };
/**
 * Moves the clock inside `act`, so that what timers and replies change is drawn before the next
 * expectation.
 */
const pass = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000));
/**
 * The store is looked up at each render, since `renewRootStore` puts another in its place between
 * tests.
 */
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <Provider store={rootStore()}>
      <AddressBookLoader>{children}</AddressBookLoader>
    </Provider>
  </QueryClientProvider>
);

/** By a part of the path. All else is down. */
let answers: Record<string, unknown>;

beforeEach(() => {
  // The clock starts at second 1000, which the times in `page` are set around: 1010 is newer than
  // a record made at the start, 900 is older.
  vi.useFakeTimers({ now: 1_000_000 });
  answers = {};
  // Reads `answers` at each call and takes the first path that the URL contains. Without one, `ok`
  // is false, as from a service that is down.
  vi.stubGlobal('fetch', async (url: string) => {
    const [, answer] = Object.entries(answers).find(([path]) => url.includes(path)) ?? [];
    return { ok: !!answer, text: async () => JSON.stringify(answer) };
  });
  setLastBlock(mainnet, 1);
  queryClient.setQueryData(queries.account(`${owner}`).lite, { block: 1, account: { last: { lt: '5', hash: '' } } });
});
afterEach(() => {
  // Hooks are unmounted first, while the client and the store they watch are still in place.
  cleanup();
  queryClient.clear();
  renewRootStore();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** Newest first: in, out, in, out, out. */
const page = {
  data: [5, 4, 3, 2, 1].map((lt) => ({
    type: 'ton',
    data: madeUpTransaction({
      lt,
      time: lt === 5 ? 1010 : 900,
      ...(lt === 5 || lt === 3 ? { received: {} } : { sent: [{}] }),
    }),
  })),
};

test('a list loads until the service answers, and a record hides what is newer for one minute', async () => {
  pendingTransactionsState.register(owner, mainnet, madeUpRecord());
  const { result } = renderHook(() => useUnifiedTransactions(owner), { wrapper });
  const rows = () => result.current.transactions.map(({ id }) => id.split(/[-_]/)[0]).join(' ');
  await pass(20);
  expect([rows(), result.current.loading, result.current.pendingCount]).toEqual(['pending', true, 1]);

  answers['/transactions/v2'] = page;
  // 20 + 39 = 59 seconds: the record still hides entry 5, which is newer, but not the four from
  // second 900.
  await pass(39);
  expect([rows(), result.current.loading]).toEqual(['pending 4 3 2 1', false]);
  const last = result.current.transactions.at(-1);
  await pass(1);
  expect(rows()).toBe('pending 5 4 3 2 1');
  // The same object, not just an equal one: a new wrapper would have the row drawn again.
  expect(result.current.transactions.at(-1)).toBe(last);
});

test('a record has failed, or arrived in part, once the chain has shown which tokens were refused', () => {
  const refused = [{ index: 0, transferHash: '' }];
  rootStore().set(sentTokensAtom, { [`${owner}`]: [{ lt: '20', refused }, { lt: '21' }] });
  const sent = { status: 'sent', body: madeUpTokenBody } as const;
  const batch = { status: 'sent', body: { type: 'batch' }, lt: 20n, messageCount: 3 } as const;
  // In order: its tokens were refused; none were; no `lt` to look up; an `lt` without a sent token
  // body; one of three refused, so 2/3 arrived; two missing and one refused, so nothing did.
  const records = [{ ...sent, lt: 20n }, { ...sent, lt: 21n }, sent, { lt: 20n }, batch, { ...batch, missing: 2 }];
  const { result } = renderHook(() => records.map((record) => useArrival(madeUpRecord(record), `${owner}`)), {
    wrapper,
  });
  const [failed, whole] = [{ hasFailed: true }, { hasFailed: false }];
  expect(result.current).toEqual([failed, whole, whole, whole, { ...whole, inPart: '2/3' }, failed]);
  rootStore().set(sentTokensAtom, {});
});

test('the last two of one direction', async () => {
  answers['/transactions/v2'] = page;
  const { result } = renderHook(() => useLastTwoTxs({ account: owner, kind: 'out' }), { wrapper });
  expect(result.current).toEqual([]);
  await pass(1);
  // 4, 2 and 1 went out, and the list ends after two.
  expect(result.current.map(({ lt }) => lt)).toEqual(['4', '2']);
});

test('tokens that arrive without a message to their owner are listed when their balance changes', async () => {
  const hints = (balance: string) => ({
    addressesIndex: { [`${jettonMaster}`]: 0 },
    hints: [
      {
        balance,
        walletAddress: { address: `${jettonWallet}`, isScam: false, isWallet: true },
        jetton: { address: `${jettonMaster}`, name: '', symbol: '', decimals: 6, image: '', verification: 'none' },
      },
    ],
  });
  answers = { '/hints/full': hints('0'), '/jettons/wallet': [] };
  const { result } = renderHook(() => useUnifiedJettonTransactions(owner, jettonMaster), { wrapper });
  // One second brings the hints, the next lets whatever their first balance sets off come to an
  // end.
  await pass(1);
  await pass(1);
  answers = { '/hints/full': hints('5'), '/jettons/wallet': [madeUpJettonTransfer()] };
  await pass(1);
  // The service has the transfer by now, but nothing has told the list to read again.
  expect(result.current.transactions).toHaveLength(0);
  // Brings the balance of 5. `useFollowBalance` sees that it differs from the last one and touches
  // the list's query.
  queryClient.invalidateQueries({ queryKey: queries.hintsFull(`${owner}`) });
  await pass(1);
  await pass(1);
  expect(result.current.transactions).toHaveLength(1);
  // Reading the transfers must not start the hints again, or the two would keep each other going.
  expect(queryClient.getQueryState(queries.hintsFull(`${owner}`))?.fetchStatus).toBe('idle');
});

test.each([
  ['of a wallet on both chains', accountHistoryQuery(owner, '', mainnet).queryKey],
  ['of a hardware wallet', tonHistoryQuery(owner, mainnet).queryKey],
])('on a new phone the history %s says whom an address passes for', (_, queryKey) => {
  // `useIsImpostor` is called without an owner below, so the wallet in use has to come from the
  // store.
  rootStore().set(ledgerWalletsAtom, [{ acc: 0, address: `${owner}`, publicKey: new Uint8Array(32) }]);
  rootStore().set(ledgerAddressAtom, `${owner}`);
  const data = madeUpTransaction({ sent: [{ party: friend, value: toNano('5') }] });
  const entries: FeedEntry[] = [{ type: 'ton', lt: data.lt, hash: data.hash, data }];
  // The history is put in the cache under one key at a time, so each of the two has to be enough
  // by itself.
  queryClient.setQueryData(queryKey, { pages: [{ entries, hasMore: false }], pageParams: [null] });
  const { result: isImpostor } = renderHook(() => useIsImpostor(), { wrapper });
  // The owner has paid `friend`, so an address that resembles it is an impostor, while `friend`
  // itself is not.
  expect([mimicOf(friend), friend].map((address) => isImpostor.current(`${address}`))).toEqual([true, false]);
});
