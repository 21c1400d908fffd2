import { expect, test } from 'vitest';
import {
  calculateSwapAmount,
  parseAmount,
  parseAmountToBn,
  parseAmountToNumber,
  parseAmountToValidBN,
  toBnWithDecimals,
  toFixedBN,
} from './amounts';

test('a text is in whole units, and so is a number', () => {
  for (const value of ['3', 3, 3n]) expect(toBnWithDecimals(value, 2)).toBe(300n);
  for (const value of [0.5, Number.NaN]) expect(() => toBnWithDecimals(value, 9)).toThrow();
});

test('typed amounts may have either separator, and blanks', () => {
  expect(parseAmountToBn('1 000,25')).toBe(1_000_250_000_000n);
  expect(parseAmountToBn('  ')).toBe(0n);
  expect(parseAmountToBn('1\u00a0000.25', 2)).toBe(100_025n);
  expect(() => parseAmountToBn('1,000,5')).toThrow();
});

test.each([
  ['1,5', 9, 1_500_000_000n],
  ['1 000.5', 6, 1_000_500_000n],
  ['2.', 0, 2n],
  ['2.5', 0, null],
  ['0.0000001', 6, null],
  ['1.2.3', 9, null],
  ['-1', 9, null],
  ['', 9, null],
])('"%s" with %i decimals is %s', (text, decimals, amount) => expect(parseAmount(text, decimals)).toBe(amount));

test('the lenient conversions give 0 for what they can’t read', () => {
  expect(['1,5', '1.2.3', '0.0000000001', ''].map(parseAmountToValidBN)).toEqual([1_500_000_000n, 0n, 0n, 0n]);
  expect(['1 000,5', '1,000,5', '0.1234567896', 'abc'].map(parseAmountToNumber)).toEqual([1000.5, 1, 0.12345679, 0]);
  expect([1.5, 2e6, 0.000001, Number.NaN, 1e21].map(toFixedBN)).toEqual([1_500_000_000n, 2n * 10n ** 15n, 0n, 0n, 0n]);
});

test('a token is worth its price to the last digit, and a price that can’t be one is worth nothing', () => {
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
