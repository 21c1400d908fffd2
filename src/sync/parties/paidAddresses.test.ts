import { expect, test } from 'vitest';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { forgetPaid, paidAddressesAtom, rememberPaid } from './paidAddresses';

test('the device remembers the last thousand that it has paid, also after a restart', () => {
  for (let count = 0; count < 1001; count++) rememberPaid([`${count}`, 'friend']);
  forgetPaid(['999']);
  renewRootStore();
  const paid = rootStore().get(paidAddressesAtom);
  expect([paid.length, paid[0], ...paid.slice(-3)]).toEqual([999, '2', '998', '1000', 'friend']);
});
