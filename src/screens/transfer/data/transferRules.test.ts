/*
 * Pins down two rules by tables: whether a message bounces, and which shortfall `lackOfCoins`
 * names.
 */
import { expect, test } from 'vitest';
import type { LedgerOrderPayload } from '@/ledger/payload';
import { lackOfCoins } from '../confirm/data/objections';
import { bounceFlag } from './transferRules';

// A known `lastForm` outranks `bounceable`, which decides when the former is undefined. The
// `unsafe` and `jetton-transfer` payloads bounce at an active target even with `lastForm: false`,
// and `unsafe` doesn't at an inactive one.
test.each([
  { type: 'unsafe', isActive: false, lastForm: true, bounceable: true, bounce: false },
  { type: 'unsafe', isActive: true, lastForm: false, bounceable: false, bounce: true },
  { type: 'jetton-transfer', isActive: true, lastForm: false, bounceable: false, bounce: true },
  { type: 'comment', isActive: true, lastForm: false, bounceable: true, bounce: false },
  { type: null, isActive: true, lastForm: true, bounceable: false, bounce: true },
  { type: null, isActive: true, lastForm: undefined, bounceable: false, bounce: false },
  { type: null, isActive: true, lastForm: undefined, bounceable: true, bounce: true },
])('the bounce flag of %j', ({ type, bounce, ...target }) => {
  expect(bounceFlag({ payload: type ? ({ type } as LedgerOrderPayload) : null }, target)).toBe(bounce);
});

// In nanotons. An amount above the balance is told without the fee (130 - 100 = 30), a fee above
// it without the amount (10 - 6 = 4). If each fits alone, the sum counts: 95 + 10 - 100 = 5. With
// `amountAll` the amount is ignored.
test.each([
  { amount: 130n, amountAll: false, balance: 100n, missing: '0.00000003' },
  { amount: 1n, amountAll: false, balance: 6n, missing: '0.000000004' },
  { amount: 95n, amountAll: false, balance: 100n, missing: '0.000000005' },
  { amount: 90n, amountAll: false, balance: 100n, missing: undefined },
  { amount: 0n, amountAll: true, balance: 9n, missing: '0.000000001' },
  { amount: 100n, amountAll: true, balance: 10n, missing: undefined },
])('with a fee of 10, $amount (all: $amountAll) out of $balance lacks $missing', ({ balance, missing, ...order }) => {
  // The figure is read out of the message, so rewording "at least" there breaks these rows.
  expect(lackOfCoins(order, 10n, balance)?.message?.match(/at least ([\d.]+)/)?.[1]).toBe(missing);
});
