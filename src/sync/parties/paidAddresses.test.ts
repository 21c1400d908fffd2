/*
 * Checks the stored list of payments through the root store, which is renewed to act out a
 * restart. Each test ends by forgetting everything, so that nothing stays in storage.
 */
import { expect, test, vi } from 'vitest';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { forgetPaid, paidAddressesAtom, rememberPaid } from './paidAddresses';

test('the device remembers the last thousand that it has paid, also after a restart, and none of them once no wallet is left', () => {
  // `friend` moves to the end each round. That makes 1002 different keys, so `0` and `1` are
  // pushed out; without `999`, 999 remain.
  for (let count = 0; count < 1001; count++) rememberPaid([`${count}`, 'friend']);
  forgetPaid({ names: ['999'], isLast: false });
  renewRootStore();
  const paid = rootStore()
    .get(paidAddressesAtom)
    .map(({ key }) => key);
  expect([paid.length, paid[0], ...paid.slice(-3)]).toEqual([999, '2', '998', '1000', 'friend']);
  forgetPaid({ names: ['998'], isLast: true });
  renewRootStore();
  expect(rootStore().get(paidAddressesAtom)).toEqual([]);
});

test('a friend keeps the time of the first payment', () => {
  vi.useFakeTimers({ now: 1_000_000 });
  rememberPaid(['friend']);
  vi.setSystemTime(2_000_000);
  // `friend` moves behind `new` but keeps its time of 1000 seconds.
  rememberPaid(['new', 'friend']);
  renewRootStore();
  expect(rootStore().get(paidAddressesAtom)).toEqual([
    { key: 'new', time: 2000 },
    { key: 'friend', time: 1000 },
  ]);
  forgetPaid({ names: [], isLast: true });
  vi.useRealTimers();
});
