/*
 * Checks that the title of an incoming transaction follows its status, so that money sent back
 * isn't shown as received.
 */
import { expect, test } from 'vitest';
import { formatTransaction } from '@/sync/history/formatTransactions';
import { madeUpContext, madeUpTransaction } from '@/testing/madeUpHistory';
import { titleOfTransaction } from './titles';

test('money that the wallet refused was not received', () => {
  const entry = madeUpTransaction({ received: {} });
  const titleWith = (status: 'success' | 'failed') => {
    // A copy with another status; the rest of the entry stays equal, so the status alone changes
    // the title.
    const refused = { ...entry, parsed: { ...entry.parsed, status } };
    return titleOfTransaction(formatTransaction(refused, madeUpContext()), undefined, false);
  };
  expect([titleWith('success'), titleWith('failed')]).toEqual(['Received', 'Failed']);
});
