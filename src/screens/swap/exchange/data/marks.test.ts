/*
 * Checks how the marks on orders come about, outlast a restart and go away. A mark is kept under
 * its order's id in the stored changellyEvents; the tests reach it through fetchOrders, through
 * the registers of pending transfers and through the marking functions themselves. Renewing the
 * root store plays the restart: what is still known afterwards must have been written to storage.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence } from '@/core/stores/storage';
import {
  changellyEventsAtom,
  expectDeposit,
  forgetMarks,
  isDepositAddress,
  isPaidAtom,
  markAsMadeHere,
  markAsPaid,
  markIfDeposited,
  watchDeposits,
} from '@/sync/exchange/marks';
import type { PendingTransactionStatus } from '@/sync/transfers/pendingRecords';
import { pendingSolanaTransactionsState, pendingTransactionsState } from '@/sync/transfers/pendingTransfers';
import { friend, jettonMaster, madeUpRecord, madeUpTokenBody, owner } from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { fetchOrders } from './orders';

const mine = { wallet: `${owner}`, isTestnet: false };
const order = madeUpOrder();
/**
 * Asks for the root store at each call, because renewRootStore replaces it and a store kept from
 * before would still hold the old state.
 */
const isPaid = (which = order) => rootStore().get(isPaidAtom(which, mine));
/**
 * Every request gets this same list, whatever its address or filter, so a filtered question can
 * come back empty as well.
 */
const listIs = (data: unknown[]) => vi.stubGlobal('fetch', async () => Response.json({ ok: true, data }));

// Vitest would take a function returned from this hook for a cleanup, so void drops whatever
// renewRootStore returns.
beforeEach(() => void renewRootStore());
afterEach(() => {
  vi.useRealTimers();
  sharedStoragePersistence.delete('changellyEvents');
  // Comes after the stored marks are deleted; a store renewed before that could take up the marks
  // of the test that has just ended.
  renewRootStore();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('an order that an earlier version has marked as paid stays paid', async () => {
  sharedStoragePersistence.set('changellyEvents', JSON.stringify({ [order.id]: { isDepositFromQuillonDone: true } }));
  renewRootStore();
  // The old record holds nothing but the flag, so no deposit address is known until the list
  // brings the order. Reading the list then adds the address without losing the flag.
  expect([isPaid(), isDepositAddress('')]).toEqual([true, false]);
  listIs([order]);
  await fetchOrders(mine);
  expect([isPaid(), isDepositAddress(order.payinAddress)]).toEqual([true, true]);
});

test('only the whole list of the wallet that paid takes a mark away, once the order is over, or that wallet leaving', async () => {
  vi.setSystemTime('2030-01-03');
  markAsPaid(order, mine);
  listIs([]);
  await fetchOrders({ ...mine, wallet: `${friend}` });
  await fetchOrders({ ...mine, isTestnet: true });
  // An offset of 0 is a filter as well: fetchOrders compares the values with undefined, not with
  // what is falsy. An order absent from a part of the list may still be in the rest.
  for (const filter of [{ limit: 1 }, { offset: 0 }, { status: 'new' }] as const) await fetchOrders(mine, filter);
  forgetMarks([`${friend}`]);
  renewRootStore();
  expect(isPaid()).toBe(true);

  listIs([order]);
  // The list repeats what the mark already says, so reading it must not write to storage. Such a
  // read happens every few seconds while the orders are on screen.
  const write = vi.spyOn(sharedStoragePersistence, 'set');
  await fetchOrders(mine);
  expect([isPaid(), write.mock.calls]).toEqual([true, []]);

  listIs([]);
  // Two days back the order isn't over yet, so its absence from the whole list proves nothing and
  // the mark stays. A year later the same empty list removes it.
  vi.setSystemTime('2030-01-01');
  await fetchOrders(mine);
  expect(isPaid()).toBe(true);
  vi.setSystemTime('2031-01-03');
  await fetchOrders(mine);
  expect(isPaid()).toBe(false);
  markAsPaid(order, mine);
  forgetMarks([mine.wallet]);
  expect(sharedStoragePersistence.getString('changellyEvents')).toBe('{}');
});

const onSolana = madeUpOrder({ payinAddress: 'Deposit' });
const tx = { amount: 1n, token: null, target: onSolana.payinAddress };
/**
 * Each call registers the made-up record once more with another status, and the later status has
 * to take the place of the earlier one.
 */
const onTon = (record: object) => (status: PendingTransactionStatus) =>
  pendingTransactionsState.register(owner, mine, { ...madeUpRecord(), ...record, status });

test.each([
  ['coins', order, onTon({ address: friend })],
  ['jettons', order, onTon({ address: owner, body: { ...madeUpTokenBody, target: friend } })],
  [
    'SOL',
    onSolana,
    (status: PendingTransactionStatus) =>
      pendingSolanaTransactionsState.register('Me', mine, { id: 'x', time: 0, status, type: 'tx', tx }),
  ],
])('a deposit in %s counts while it is pending, and for good once it is sent', (_, order, setStatus) => {
  // Its deposit address is the one that the jetton case's message goes to, while the body names
  // another recipient. It must stay unpaid, which shows that the recipient in the body decides.
  const other = madeUpOrder({ id: 'other', payinAddress: `${owner}` });
  const stop = watchDeposits();
  for (const one of [order, other]) expectDeposit(one, mine);
  setStatus('pending');
  expect(isPaid(order)).toBe(true);
  setStatus('timed-out');
  expect(isPaid(order)).toBe(false);
  setStatus('sent');
  stop();
  // A pending deposit counts while it is pending, and a timed-out one takes that back. Once it was
  // sent, the mark has to be in storage, since the watcher has stopped.
  renewRootStore();
  expect([isPaid(order), isPaid(other)]).toEqual([true, false]);
});

test('an order that changes its deposit address stays paid if the first one has been, and else follows the other', () => {
  const moved = madeUpOrder({ payinAddress: `${owner}` });
  const stop = watchDeposits();
  expectDeposit(order, mine);
  expectDeposit(moved, mine);
  onTon({ address: owner })('sent');
  stop();
  // Nothing has paid this third address, so the answer has to come from the mark under the order's
  // id.
  expect(isPaid(madeUpOrder({ payinAddress: `${jettonMaster}` }))).toBe(true);

  const other = { ...order, id: 'other' };
  expectDeposit(other, mine);
  onTon({ address: friend })('pending');
  // The watcher no longer runs. The payment to the first address is still pending when the order
  // moves, so the move itself has to settle the mark before the old address is forgotten.
  expectDeposit({ ...moved, id: 'other' }, mine);
  renewRootStore();
  expect(isPaid({ ...moved, id: 'other' })).toBe(true);
});

test('an order stays the one that the user has made here, whatever becomes of it', async () => {
  // As the version before stored it.
  const { payinAddress, expiresAt } = order;
  const stored = { isDepositFromQuillonDone: false, wallet: mine.wallet, isTestnet: false, payinAddress, expiresAt };
  sharedStoragePersistence.set('changellyEvents', JSON.stringify({ one: stored, other: stored }));
  renewRootStore();
  markAsMadeHere(order.id, mine);
  // Both orders come back with another address, which makes the fetch update both records. What
  // was marked as made here has to survive that.
  listIs([order, { ...order, id: 'other' }].map((one) => ({ ...one, payinAddress: `${jettonMaster}` })));
  await fetchOrders(mine);
  markAsPaid(order, mine);
  renewRootStore();
  const { one, other } = rootStore().get(changellyEventsAtom);
  expect(one).toMatchObject({ isMadeHere: true, isDepositFromQuillonDone: true });
  expect(other).toMatchObject({ isMadeHere: false, payinAddress: `${jettonMaster}` });
});

test('an order that a new phone finds ended leaves its address known, where a later payment is lost', async () => {
  listIs([madeUpOrder({ status: 'finished' })]);
  await fetchOrders(mine);
  expect([order.payinAddress, `${owner}`].map(isDepositAddress)).toEqual([true, false]);
});

test('the thousands of orders that a stranger may make for a wallet are stored in one go, and not without end', async () => {
  const write = vi.spyOn(sharedStoragePersistence, 'set');
  for (const [round, count] of [3000, 5000, 5000].entries()) {
    listIs(Array.from({ length: 3000 }, (_, index) => madeUpOrder({ id: `${round} ${index}` })));
    await fetchOrders(mine);
    expect(Object.keys(rootStore().get(changellyEventsAtom))).toHaveLength(count);
  }
  // Three rounds, two writes: the first stores 3000 orders, the second the 2000 that still fit
  // under 5000, and the third finds no room and changes nothing.
  expect(write).toHaveBeenCalledTimes(2);
  // The list of recipients asks for each recent one while it opens. Comparing each with each outlasts this test's limit.
  const recent = Array.from({ length: 3000 }, () => `${owner}`);
  // With 5000 marks, comparing each with each would take 15 million comparisons of addresses.
  expect(recent.filter(isDepositAddress)).toEqual([]);
  expectDeposit({ ...order, payinAddress: `${friend}` }, mine);
  expect(isDepositAddress(`${friend}`)).toBe(true);
});

test('a send screen that has paid another recipient leaves the order unpaid', () => {
  onTon({ address: owner })('sent');
  markIfDeposited(order, mine);
  expect(isPaid()).toBe(false);
  onTon({ address: friend })('pending');
  // No watcher runs in this test, so markIfDeposited has to find the pending transfer to the
  // order's address and store the mark itself.
  markIfDeposited(order, mine);
  renewRootStore();
  expect(isPaid()).toBe(true);
});
