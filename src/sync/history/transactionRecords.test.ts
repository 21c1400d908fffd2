/*
 * Checks that parsing a stored TON transaction cuts long text in a received one and leaves a sent
 * one untouched.
 */
import { expect, test } from 'vitest';
import { madeUpTransaction } from '@/testing/madeUpHistory';
import { commentBody } from '@/ton/comment';
import { storedTransactionSchema } from './transactionRecords';

test("a stranger's endless comment doesn't fill the device, and the owner's stays whole", () => {
  const comment = 'Pay me back! '.repeat(5000);
  const body = commentBody(comment);
  const received = storedTransactionSchema.parse(madeUpTransaction({ received: { body } }));
  // The comment has 65,000 letters. Two copies cut to 4,003 and a body cut to 8,000 leave room
  // below 20,000.
  expect(JSON.stringify(received).length).toBeLessThan(20_000);
  expect(received.operation.comment).toMatch(/^Pay me back! .*\.\.\.$/);
  const sent = madeUpTransaction({ sent: [{ body }] });
  expect(storedTransactionSchema.parse(sent)).toEqual(sent);
});
