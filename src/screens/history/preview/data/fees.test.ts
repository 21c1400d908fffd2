/*
 * Checks how the fee of a pending or settled transaction is worked out, by comparing its final
 * text. The records are made up, so each case changes only the field that matters to it.
 */
import { expect, test } from 'vitest';
import { type FormatContext, prepareMessages } from '@/sync/history/prepareMessages';
import {
  madeUpContext,
  madeUpGasless,
  madeUpRecord,
  madeUpTokenBody,
  madeUpTransaction,
} from '@/testing/madeUpHistory';
import { type Fee, feeText } from '@/ui/format/amountTexts';
import { feeOfPending, feeOfTransaction } from './fees';

/**
 * A fee that isn't known gives false instead of a text, which keeps it apart from a fee of 0.
 */
const textOf = (fee: Fee | null) => fee !== null && feeText(fee);

// 2,500,000 units with nine decimals are 0.0025, and 30,000 are 0.00003. The same 30,000 paid in
// tokens reads 0.03, as those have six decimals. A pending fee of 0n counts as not known yet.
test.each([
  ['not known', { fees: 0n }, false],
  ['of a batch', { fees: 2_500_000n }, '0.0025 REZA'],
  ['of tokens', { fees: { type: 'ton', value: 30_000n }, body: madeUpTokenBody }, '0.00003 REZA'],
  ['in tokens', { fees: { type: 'gasless', value: 30_000n }, body: madeUpTokenBody }, '0.03 BEAN'],
] as const)('a pending fee %s', (_, changes, fee) => {
  expect(textOf(feeOfPending(madeUpRecord(changes)))).toBe(fee);
});

// The fee is stored as a string, and '0' is truthy, so it gets as far as `BigInt`. The empty
// string is falsy and gives null.
test('a fee of 0 is known, an empty one is not', () => {
  const withFee = (fees: string) => textOf(feeOfTransaction({ ...madeUpTransaction({}), fees }, []));
  expect([withFee('0'), withFee('')]).toEqual(['0 REZA', false]);
});

test('what a relay took is a fee in tokens, once these are known', () => {
  const base = madeUpGasless();
  const feeIn = (context: FormatContext) => textOf(feeOfTransaction(base, prepareMessages(base.outMessages, context)));
  expect(feeIn(madeUpContext())).toBe('0.03 BEAN');
  expect(feeIn({ ...madeUpContext(), jettons: {} })).toBe(false);

  // With the first message cut off, the relay's is the only one left. It then counts as an
  // ordinary payment, and the chain's own fee of 0 is shown.
  const alone = prepareMessages(base.outMessages, madeUpContext()).slice(1);
  expect(textOf(feeOfTransaction({ ...base, fees: '0' }, alone))).toBe('0 REZA');
});
