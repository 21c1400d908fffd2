/*
 * Expects `dollarsToTon` to round to the nearest nanoton, so two dollars at three give
 * 666_666_667n, and to give undefined for a price of zero or NaN.
 */
import { expect, test } from 'vitest';
import { dollarsToTon } from './specialJetton';

test.each([
  [2_500_000n, 6, 5, 500_000_000n],
  [1_234_567_890_000n, 6, 0.5, 2_469_135_780_000_000n],
  [1_000_000n, 6, 3, 333_333_333n],
  [2_000_000n, 6, 3, 666_666_667n],
  [5n * 10n ** 18n, 18, 2, 2_500_000_000n],
  [2_500_000n, 6, 0, undefined],
  [2_500_000n, 6, Number.NaN, undefined],
])('%d of a dollar jetton with %d decimals, at %d dollars for a REZA', (balance, decimals, usd, nanotons) => {
  expect(dollarsToTon(balance, decimals, usd)).toBe(nanotons);
});
