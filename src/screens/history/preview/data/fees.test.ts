import { expect, test } from 'vitest';
import { type FormatContext, prepareMessages } from '@/sync/history/prepareMessages';
import {
  madeUpContext,
  madeUpGasless,
  madeUpRecord,
  madeUpTokenBody,
  madeUpTransaction,
} from '@/testing/madeUpHistory';
import { feeOfPending, feeOfTransaction } from './fees';

test.each([
  ['not known', { fees: 0n }, null],
  ['of a batch', { fees: 2_500_000n }, { text: '0.0025 REZA', nanotons: 2_500_000n }],
  [
    'of tokens',
    { fees: { type: 'ton', value: 30_000n }, body: madeUpTokenBody },
    { text: '0.00003 REZA', nanotons: 30_000n },
  ],
  [
    'in tokens',
    { fees: { type: 'gasless', value: 30_000n }, body: madeUpTokenBody },
    { text: '0.03 BEAN', nanotons: null },
  ],
] as const)('a pending fee %s', (_, changes, fee) => {
  expect(feeOfPending(madeUpRecord(changes))).toEqual(fee);
});

test('a fee of 0 is known, an empty one is not', () => {
  const withFee = (fees: string) => feeOfTransaction({ ...madeUpTransaction({}), fees }, []);
  expect([withFee('0'), withFee('')]).toEqual([{ text: '0 REZA', nanotons: 0n }, null]);
});

test('what a relay took is a fee in tokens, once these are known', () => {
  const base = madeUpGasless();
  const feeIn = (context: FormatContext) => feeOfTransaction(base, prepareMessages(base.outMessages, context));
  expect(feeIn(madeUpContext())).toEqual({ text: '0.03 BEAN', nanotons: null });
  expect(feeIn({ ...madeUpContext(), jettons: {} })).toBeNull();

  const alone = prepareMessages(base.outMessages, madeUpContext()).slice(1);
  expect(feeOfTransaction({ ...base, fees: '0' }, alone)?.text).toBe('0 REZA');
});
