/*
 * Checks the text that the amount field opens with.
 */
import { expect, test } from 'vitest';
import { initialAmountText } from './amount';

// With unknown decimals the amount is divided by a billion first: 1_500_000 is left, which reads
// 1.5 at 6 decimals. A remainder gives an empty field.
test.each([
  [{ amount: 1_500_000_000n }, undefined, '1.5'],
  [{ amount: 0n }, 9, ''],
  [{ amount: 1_500_000n * 10n ** 9n, unknownDecimals: true }, 6, '1.5'],
  [{ amount: 1_500_000n * 10n ** 9n, unknownDecimals: true }, undefined, ''],
  [{ amount: 1_500_000_000n, unknownDecimals: true }, 6, ''],
])('the route %o with decimals %s opens with "%s"', (params, decimals, text) =>
  expect(initialAmountText(params, decimals)).toBe(text),
);
