/*
 * Checks when a payout that was asked for begins to rest and what ends that rest. Fake timers
 * drive the repeated reads and the five-minute limit. Each test first has an observed answer in
 * the cache, since `restOnceAsked` does nothing without one, then registers transfers and looks at
 * the shared set of asked payouts.
 */
import { QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { rootStore } from '@/core/stores/rootStore';
import { queryClient } from '@/sync/cache/queryClient';
import type { PendingTransaction, PendingTransactionStatus } from '@/sync/transfers/pendingRecords';
import { pendingTransactionsState } from '@/sync/transfers/pendingTransfers';
import { Address } from '@/ton/address';
import { askedPayoutsAtom, restOnceAsked } from './payouts';

const [owner, pool, shop] = [1, 2, 3].map((byte) => new Address(0, new Uint8Array(32).fill(byte))) as [
  Address,
  Address,
  Address,
];
const network = { isTestnet: false };
const offer = ['position'];
const position = { balance: 7n, withdraw: 5n };
let answer = position;
let reads = 0;
let stopReading: () => void;

/**
 * The cast leaves out fields that these tests don't need. Sending the same `seqno` again gives the
 * same id, so it stands for one message whose status moves on.
 */
const send = (address: Address, seqno: number, status: PendingTransactionStatus = 'sent') =>
  pendingTransactionsState.register(owner, network, { id: `pending-${seqno}`, address, status } as PendingTransaction);
const isResting = () => rootStore().get(askedPayoutsAtom).size === 1;

beforeEach(async () => {
  vi.useFakeTimers();
  answer = position;
  // A new object with equal values on each read: the rest must outlast reads that bring nothing
  // new.
  const queryFn = async () => {
    reads++;
    return { ...answer };
  };
  // The observer makes the first read, which is the answer that `restOnceAsked` compares with. The
  // counter is then reset, so `reads` counts just the later ones.
  stopReading = new QueryObserver(queryClient, { queryKey: offer, queryFn }).subscribe(() => {});
  await vi.advanceTimersByTimeAsync(0);
  reads = 0;
});
afterEach(() => {
  stopReading();
  queryClient.clear();
  pendingTransactionsState.set(owner, network, []);
  vi.useRealTimers();
});

test('a payout rests from its message until the pool answers something else', async () => {
  // An earlier transfer to the pool says nothing of the payout.
  send(pool, 0);
  restOnceAsked({ owner, network, offer }, pool);
  expect(isResting()).toBe(false);
  send(shop, 1);
  expect(isResting()).toBe(false);
  send(pool, 2);
  // Once the rest has begun it no longer depends on the record, so emptying the history must not
  // end it. Reads follow at 5 and 10 seconds, which makes two by the twelfth.
  pendingTransactionsState.set(owner, network, []);
  await vi.advanceTimersByTimeAsync(12_000);
  expect([isResting(), reads]).toEqual([true, 2]);

  // The read at 15 seconds brings the changed answer. That ends the rest and its timer, so a
  // further minute adds no read.
  answer = { balance: 7n, withdraw: 0n };
  await vi.advanceTimersByTimeAsync(5000);
  expect([isResting(), reads]).toEqual([false, 3]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(reads).toBe(3);
});

test('one that the pool has not paid can be asked for again after five minutes', async () => {
  restOnceAsked({ owner, network, offer }, pool);
  send(pool, 1);
  // The answer stays the same here, so the limit alone ends the rest, at 299 + 1 = 300 seconds.
  await vi.advanceTimersByTimeAsync(299_000);
  expect(isResting()).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(isResting()).toBe(false);
});

test('one whose message never ran can be asked for again at once, and that counts', () => {
  restOnceAsked({ owner, network, offer }, pool);
  send(pool, 1, 'pending');
  send(pool, 1, 'timed-out');
  expect(isResting()).toBe(false);
  // The first wait is still open, and this call replaces it. Only ids already sent count as
  // earlier ones, so `pending-1` is still new when it turns to `sent`.
  restOnceAsked({ owner, network, offer }, pool);
  send(pool, 1, 'pending');
  send(pool, 1);
  expect(isResting()).toBe(true);
});
