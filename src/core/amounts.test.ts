/*
 * Pins the conversions between bigint amounts in smallest units and decimal texts, and the worth
 * of an amount at a price. Each test walks a table of cases, mostly with the case as the message,
 * so that a failure names its row.
 */
import { expect, test } from 'vitest';
import { calculateSwapAmount, fromBnWithDecimals, parseAmountToBn, toBnWithDecimals } from './amounts';

test('amounts turn into decimal texts and back without loss', () => {
  // Both directions are checked on one row, so these texts are the canonical form. The sign
  // survives a whole part of zero: -5n with 9 decimals is '-0.000000005'.
  for (const [amount, decimals, text] of [
    [1_500_000_000n, 9, '1.5'],
    [1_000_000_000n, 9, '1'],
    [0n, 9, '0'],
    [-5n, 9, '-0.000000005'],
    [-500_000_000n, 9, '-0.5'],
    [10n, 0, '10'],
    [123_456_789_012_345_678_901_234_567_891n, 18, '123456789012.345678901234567891'],
  ] as const) {
    expect(fromBnWithDecimals(amount, decimals)).toBe(text);
    expect(toBnWithDecimals(text, decimals)).toBe(amount);
  }
});

test('other texts that are amounts', () => {
  for (const [value, decimals, amount] of [
    ['.5', 9, 500_000_000n],
    ['5.', 9, 5_000_000_000n],
    ['', 9, 0n],
    ['-', 9, 0n],
    ['--5', 0, 5n],
    ['12.5', 0, 12n],
    ['1.000000000', 9, 1_000_000_000n],
    [3, 2, 300n],
    [3n, 2, 300n],
  ] as const) {
    expect(toBnWithDecimals(value, decimals), String(value)).toBe(amount);
  }
  // Without a second argument 9 decimals apply: 1000.25 becomes 1_000_250_000_000n. Spaces group
  // digits, and a comma may stand for the point.
  expect(parseAmountToBn('1 000,25')).toBe(1_000_250_000_000n);
  expect(parseAmountToBn('  ')).toBe(0n);
  expect(parseAmountToBn('1\u00a0000.25', 2)).toBe(100_025n);
});

test('what is no amount is refused', () => {
  for (const text of ['.', '1.2.3', '1.0000000000', '-.']) {
    expect(() => toBnWithDecimals(text, 9), text).toThrow('Invalid number');
  }
  // `BigInt` or `Number` would accept several of these, such as '0x10', '1e5' and ' 1', so neither
  // can stand in for the check of the text.
  for (const value of ['0x10', '1e5', '1,5', ' 1', '+1', '1.-5', '١', 0.5, Number.NaN]) {
    expect(() => toBnWithDecimals(value, 9), String(value)).toThrow();
  }
  expect(() => parseAmountToBn('1,000,5')).toThrow();
});

test('a token is worth its price to the last digit, and a price that can’t be one is worth nothing', () => {
  // Products beyond 2^53 must stay exact. A price that JavaScript prints with an exponent counts
  // too: 2_000_000_000n at 1.5e-7 is 300n.
  for (const [amount, price, decimals, worth] of [
    [25n, 1.2, 1, 30n],
    [10n ** 18n, 1.005, 18, 1_005_000_000_000_000_000n],
    [123_456_789_012_345_678_901_234_567n, 1, 9, 123_456_789_012_345_678_901_234_567n],
    [2_000_000_000n, 1.5e-7, 9, 300n],
    [5n, 3e20, 0, 1_500_000_000_000_000_000_000n],
    [1_000_000n, 0.0000001, 6, undefined],
    [1n, 0, 9, undefined],
    [1n, undefined, 9, undefined],
    [1n, 1, -1, undefined],
    [1n, 1, 0.5, undefined],
    [1n, 1, 10_000_000, undefined],
    [1n, -1, 9, undefined],
    [1n, 1e21, 9, undefined],
    [1n, Number.NaN, 9, undefined],
    [1n, Number.POSITIVE_INFINITY, 9, undefined],
  ] as const) {
    expect(calculateSwapAmount(amount, price, decimals), `${amount} at ${price}, ${decimals} decimals`).toBe(worth);
  }
});
