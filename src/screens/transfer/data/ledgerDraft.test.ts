/*
 * Checks two decisions about a Ledger order: whether its message may bounce, and how many coins
 * the sender lacks.
 */
import { expect, test } from 'vitest';
import type { LedgerOrderPayload } from '@/ledger/payload';
import { toNano } from '@/ton/coins';
import { lackOfCoins } from '../confirm/data/objections';
import { bounceFlag } from './ledgerDraft';

// An inactive target turns the flag off, even for an unsafe payload. For an active one, unsafe
// payloads and jetton transfers turn it on. Otherwise the form the user last wrote decides, and
// `bounceable` counts only where that is undefined.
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

// The lack is rounded up to hundredths: 1 + 0.005 - 1.004 = 0.001 is shown as 0.01. When all is
// sent, only the fee has to be covered, whatever the amount says.
test.each([
  { amount: '1', amountAll: false, balance: '0', missing: '1.01' },
  { amount: '1', amountAll: false, balance: '0.115', missing: '0.89' },
  { amount: '1', amountAll: false, balance: '1.004', missing: '0.01' },
  { amount: '1', amountAll: false, balance: '1.005', missing: undefined },
  { amount: '0', amountAll: true, balance: '0.004', missing: '0.01' },
  { amount: '1', amountAll: true, balance: '0.005', missing: undefined },
])('with a fee of 0.005, $amount (all: $amountAll) out of $balance lacks $missing', ({ missing, ...given }) => {
  const order = { amount: toNano(given.amount), amountAll: given.amountAll };
  // Without an objection the chain of `?.` gives undefined, as the rows with enough coins expect.
  expect(lackOfCoins(order, toNano('0.005'), toNano(given.balance))?.message?.match(/at least ([\d.]+)/)?.[1]).toBe(
    missing,
  );
});
