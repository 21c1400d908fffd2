import { expect, test } from 'vitest';
import { formatTransactions } from '@/sync/history/formatTransactions';
import {
  friend,
  jettonWallet,
  madeUpAddress,
  madeUpContext,
  madeUpGasless,
  madeUpTransaction,
  noticeOf,
} from '@/testing/madeUpHistory';
import { partiesOf } from './useRecentCounterparties';

test('nobody is suggested as a contact because a stranger’s tokens name them', () => {
  const named = madeUpAddress(9);
  const entries = [
    madeUpTransaction({ received: { party: jettonWallet, body: noticeOf(1n, named) } }),
    madeUpTransaction({ received: { party: madeUpAddress(8), body: noticeOf(1n, named) } }),
    madeUpGasless(),
    madeUpTransaction({ sent: [{}] }),
  ];
  const suggested = (isVerified: boolean) =>
    partiesOf(formatTransactions(entries, madeUpContext({ isVerified }))).map(({ address }) => `${address}`);
  expect(suggested(false)).toEqual([`${friend}`]);
  expect(suggested(true)).toEqual([`${named}`, `${friend}`]);
});
