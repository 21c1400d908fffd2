/*
 * Checks the sums that `savingsBalance` makes of coins, savings jettons and the dollar jetton,
 * without drawing a component. `sums` fills in what a test leaves out with empty holdings, so each
 * part can be tried alone. Dollar results are in billionths, and TON results in nanotons.
 */
import { expect, test } from 'vitest';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { fiatAmountText } from '@/ui/format/fiat';
import type { JettonFull } from '../jettons/hintsFull';
import { dollarsToTon } from '../jettons/specialJetton';
import { savingsBalance } from './savingsBalance';

const jetton = (address: string, balance: bigint, usd?: number, decimals = 9) =>
  ({ balance: `${balance}`, price: { prices: { USD: usd } }, jetton: { address, decimals } }) as unknown as JettonFull;

interface Held {
  nanotons?: bigint;
  savings?: JettonFull[];
  dollars?: bigint;
}

const sums = (usd: number, { nanotons = 0n, savings = [], dollars = 0n }: Held) =>
  savingsBalance({
    nanotons,
    savings,
    special: { balance: dollars, decimals: 6, toTon: dollarsToTon(dollars, 6, usd) },
    usd,
  });

test('what a wallet holds is summed in dollars and in REZA', () => {
  // 12.5 TON at 2.5 $ are 31.25 $, 42 jettons at 2.7 $ are 113.4 $, and with 1,250 $ the total is
  // 1,394.65 $. Divided by 2.5 again, the dollars are 500 TON and the savings 45.36.
  const held = { nanotons: 12_500_000_000n, savings: [jetton('a', 42_000_000_000n, 2.7)], dollars: 1_250_000_000n };
  expect(sums(2.5, held)).toEqual({
    totalBalance: 1_394_650_000_000n,
    tonBalance: 31_250_000_000n,
    savingTotal: 113_400_000_000n,
    specialBalance: 1_250_000_000n,
    specialToTon: 500_000_000_000n,
    savingsToTon: 45_360_000_000n,
  });
});

test('a sum is unknown while one of its parts or the price is', () => {
  const all = { nanotons: 1n, savings: [], special: { balance: 1n, decimals: 6, toTon: 1n }, usd: 2 };
  // One nanoton at 2 $ is 2 billionths of a dollar, and one unit with 6 decimals is 1,000.
  expect(savingsBalance(all).totalBalance).toBe(1002n);
  for (const missing of [
    { nanotons: undefined },
    { savings: undefined },
    { savings: [{ ...jetton('a', 1n, 2), balance: null }] },
    { special: {} },
    { usd: 0 },
  ]) {
    expect(savingsBalance({ ...all, ...missing }).totalBalance, Object.keys(missing)[0]).toBeUndefined();
  }
});

test('a million and some cents count like any other sum', () => {
  // The coins are worth 1,000,000.0123456789 $, whose tenth decimal rounds the ninth up from 8 to
  // 9.
  const held = { nanotons: 10_000_000_123_456_789n, dollars: 1_234_567_890_000n };
  expect(sums(0.1, held)).toMatchObject({
    totalBalance: 2_234_567_902_345_679n,
    tonBalance: 1_000_000_012_345_679n,
    specialToTon: 12_345_678_900_000_000n,
  });
});

test('a jetton whose price can’t be one takes nothing from the others, and is reported once', () => {
  // Only the last one counts: 3 jettons at 1.5 $ are 4.5 $, or 2.25 TON at 2 $.
  const savings = [jetton('broken', 5n, -1), jetton('without a price', 5n), jetton('b', 3_000_000n, 1.5, 6)];
  // The sum is made three times, as by repeated drawing, yet the address may be logged only once.
  for (let drawing = 0; drawing < 3; drawing++) {
    expect(sums(2, { savings })).toMatchObject({ savingTotal: 4_500_000_000n, savingsToTon: 2_250_000_000n });
  }
  expect(getErrorLogs().filter(({ message }) => message.startsWith('broken'))).toHaveLength(1);
  clearAllErrorLogs();
});

test('1,250 dollars read so at any price of REZA', () => {
  // At 3 $ the amount is 416.666… TON, which whole nanotons can't hold. The way back to dollars
  // must still show no missing cent.
  for (const usd of [0.0371, 1.005, 2.5, 3, 7.123456789, 987.6]) {
    const { specialToTon } = sums(usd, { dollars: 1_250_000_000n });
    expect(fiatAmountText(specialToTon!, { usd, rates: { USD: 1 } }, 'USD')).toBe('1 250.00 $');
  }
});
