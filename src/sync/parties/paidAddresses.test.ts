import { expect, test } from 'vitest';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { forgetPaid, paidAddressesAtom, rememberPaid } from './paidAddresses';

test('the device remembers the last thousand that it has paid, also after a restart, and none of them once no wallet is left', () => {
  for (let count = 0; count < 1001; count++) rememberPaid([`${count}`, 'friend']);
  forgetPaid({ names: ['999'], isLast: false });
  renewRootStore();
  const paid = rootStore().get(paidAddressesAtom);
  expect([paid.length, paid[0], ...paid.slice(-3)]).toEqual([999, '2', '998', '1000', 'friend']);
  forgetPaid({ names: ['998'], isLast: true });
  renewRootStore();
  expect(rootStore().get(paidAddressesAtom)).toEqual([]);
});
