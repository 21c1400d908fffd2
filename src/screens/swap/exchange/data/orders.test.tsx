/*
 * Runs the order hooks and the order maker against a pretended exchange on a fake clock. The
 * variables list and details hold what the exchange answers at the moment of each request, so a
 * test changes them and then lets time pass until the next poll, which comes every 5 seconds. They
 * keep their values from one test to the next, so each test has to set those it depends on.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setAppState } from '@/core/appState/appState';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { queries } from '@/sync/cache/queries';
import { forgetAnswersNaming, queryClient } from '@/sync/cache/queryClient';
import { changellyEventsAtom, expectDeposit, forgetMarks, isDepositAddress } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../../../../../localnet/people';
import { createOrderMaker } from './orderActions';
import { useChangellyTransactions, useFollowedOrder } from './orders';

const { address } = sampleWallets.v5R1.wallet;
/**
 * Pays out USDT, so that a finished one counts in paidOut. It expires far in the future, so that
 * its mark keeps an empty list being polled.
 */
const order = (status: string): ChangellyTransaction => ({
  id: 'a1',
  status,
  network: 'bitcoin',
  fromCurrency: 'btc',
  toCurrency: 'usdton',
  amountExpectedTo: '49',
  amountExpectedFrom: '0.01',
  exchangeRate: '0.0002',
  payinAddress: 'bc1q',
  payoutAddress: address.toString(),
  networkFee: '0',
  createdAt: '2026-01-01T00:00:00Z',
  error: null,
  expiresAt: '2099-01-01T00:00:00Z',
});

/** What the exchange answers to each question. Undefined is no answer of its. */
let list: string[] | undefined;
let details: string | undefined;

/**
 * An empty list is still an answer, because an empty array is truthy. Without an answer comes
 * valid JSON of the wrong shape, as from a public hotspot, so the failure shows when the client
 * reads it and not in the request.
 */
async function serve(url: string) {
  const data = url.endsWith('/details') ? details && order(details) : list?.map(order);
  return data ? Response.json({ ok: true, data }) : Response.json('Welcome to our Wi-Fi');
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', serve);
  const secrets = { secretKeyEnc: new Uint8Array(1), utilityKey: new Uint8Array(32) };
  const { publicKey } = sampleWallets.v4R2.keys;
  const account = { address, addressString: address.toString(), publicKey, version: WalletVersions.v5R1, ...secrets };
  setAppState({ addresses: [account], selected: 0 }, false);
  renewRootStore();
});
afterEach(() => {
  // The hooks go first, so that none of them is still polling when the cache is emptied and the
  // real clock returns.
  cleanup();
  queryClient.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const wrapper = ({ children }: { children: ReactNode }) => (
  <Provider store={rootStore()}>
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  </Provider>
);

async function follow() {
  const given = order('new');
  // Without this mark an empty first list would end the polling: refetchInterval goes on for a
  // list with orders in it or for an unexpired mark of this wallet.
  expectDeposit(given, { wallet: address.toString(), isTestnet: false });
  const { result } = renderHook(() => useFollowedOrder(given), { wrapper });
  // Advances the clock inside act, so that the answers and the renders that follow from them are
  // done before a test looks at the status.
  const wait = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000));
  await wait(1);
  return { wait, status: () => result.current.status };
}

test('an order that leaves the list is never what it was before it came there', async () => {
  [list, details] = [[], 'waiting'];
  const { wait, status } = await follow();
  await wait(11);
  expect(status()).toBe('waiting');
  list = ['finished'];
  await wait(11);
  expect(status()).toBe('finished');
  // The details query still holds the 'waiting' that it read before the order was listed. That is
  // older than the last list, so isCurrent is false and the order keeps the status last seen.
  [list, details] = [[], undefined];
  await wait(11);
  expect(status()).toBe('finished');
  // A new answer with details is no older than the list, so it may replace 'finished'.
  details = 'refunded';
  await wait(60);
  expect(status()).toBe('refunded');
});

// A list that has never been read has a dataUpdatedAt of 0, so any answer with details counts as
// current.
test('an order is followed also while the list can not be read', async () => {
  [list, details] = [undefined, 'confirming'];
  const { wait, status } = await follow();
  await wait(11);
  expect(status()).toBe('confirming');
});

test('the first USDT of a finished order is looked for at once, and not again when it is spent', async () => {
  const tokens = queries.hintsFull(address.toString());
  const haveNone = () => queryClient.setQueryData(tokens, { hints: [], addressesIndex: {} });
  haveNone();
  const isLookedFor = () => queryClient.getQueryState(tokens)?.isInvalidated;
  list = ['sending'];
  const { wait } = await follow();
  expect(isLookedFor()).toBe(false);
  list = ['finished'];
  await wait(6);
  expect(isLookedFor()).toBe(true);
  await wait(6);
  // Writing the data anew clears the invalidated flag and stands for a wallet that has spent its
  // USDT. The polls of the next 30 seconds find the order finished again, but its id is in the
  // previous list, so expectHint isn't called.
  haveNone();
  await wait(30);
  expect(isLookedFor()).toBe(false);
});

test('a list that comes after its wallet has left the device marks nothing', async () => {
  const marks = () => Object.keys(rootStore().get(changellyEventsAtom));
  [list, details] = [['waiting'], undefined];
  const { unmount } = renderHook(() => useChangellyTransactions(), { wrapper });
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect(marks()).toEqual(['a1']);

  const { promise, resolve } = Promise.withResolvers<void>();
  // The poll due after 5 seconds hangs on this promise, so its answer is still on the way when the
  // wallet leaves.
  vi.stubGlobal('fetch', (url: string) => promise.then(() => serve(url)));
  await act(() => vi.advanceTimersByTimeAsync(5000));
  const left = [address.toString()];
  forgetMarks(left);
  forgetAnswersNaming(left);
  unmount();
  resolve();
  await vi.advanceTimersByTimeAsync(1000);
  // The late answer does arrive, but fetchOrders checks the signal before it touches the marks.
  // Without that check expectDeposits would mark a1 again.
  expect(marks()).toEqual([]);
});

test('an order is the one made here however early its page was left, unless its wallet has left the device', async () => {
  const isMadeHere = () => rootStore().get(changellyEventsAtom).a1?.isMadeHere ?? false;
  const owner = { wallet: address.toString(), isTestnet: false };
  const make = () => {
    const input = { fromCurrency: 'btc', toCurrency: 'usdton', network: 'bitcoin', amount: '0.01' };
    return createOrderMaker()(input, owner);
  };
  const created = async (url: string) => (url.endsWith('/create') ? Response.json({ id: 'a1' }) : serve(url));
  vi.stubGlobal('fetch', created);

  // The order exists, and what it asks for can't be read.
  [list, details] = [[], undefined];
  // The order maker marks the id between creating the order and asking for its details, so the
  // mark exists although the call fails. The address comes later, with the list.
  await expect(make()).rejects.toThrow();
  const { unmount } = renderHook(() => useChangellyTransactions(), { wrapper });
  await act(() => vi.advanceTimersByTimeAsync(0));
  list = ['waiting'];
  await act(() => vi.advanceTimersByTimeAsync(6000));
  unmount();
  expect([isMadeHere(), isDepositAddress('bc1q')]).toEqual([true, true]);

  forgetMarks([owner.wallet]);
  setAppState({ addresses: [], selected: -1 }, false);
  renewRootStore();
  // Creating still succeeds and the details still fail, as before. What differs is the account in
  // use, which no longer matches the owner, so markAsMadeHere is skipped.
  await expect(make()).rejects.toThrow();
  expect(isMadeHere()).toBe(false);
});
