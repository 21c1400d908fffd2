import { expect, test } from 'vitest';
import { initialAmountText, parseAmount } from './amount';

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

test.each([
  [{ amount: 1_500_000_000n }, undefined, '1.5'],
  [{ amount: 0n }, 9, ''],
  [{ amount: 1_500_000n * 10n ** 9n, unknownDecimals: true }, 6, '1.5'],
  [{ amount: 1_500_000n * 10n ** 9n, unknownDecimals: true }, undefined, ''],
  [{ amount: 1_500_000_000n, unknownDecimals: true }, 6, ''],
])('the route %o with decimals %s opens with "%s"', (params, decimals, text) =>
  expect(initialAmountText(params, decimals)).toBe(text),
);
