/*
 * Checks the texts for countdowns and rounded amounts, and how far a cycle's ring is filled.
 */
import { expect, test } from 'vitest';
import { roundedText } from './amountText';
import { countdownText, cycleFill } from './countdown';

// Hours don't roll over into days: 360,000 seconds are 100 hours.
test.each([
  [-5, 'soon', 'soon'],
  [0, 'soon', 'soon'],
  [125, 'in 00:02:05', '00:02:05'],
  [129_599, 'in 35:59:59', '35:59:59'],
  [360_000, 'in 100:00:00', '100:00:00'],
])('%i seconds read "%s"', (left, text, bare) => {
  expect([countdownText(left), countdownText(left, true)]).toEqual([text, bare]);
});

// Halfway, 1 - 500 / 1000 - 0.05 = 0.45. At 1000 left the sum is -0.05 and is held at 0.
test('the ring is five points behind its cycle, and neither less than empty nor more than full', () => {
  expect([2000, 1000, 500, 0, -500].map((left) => cycleFill(left, 1000))).toEqual([0, 0, 0.45, 0.95, 1]);
});

// 1.23456 rounds up to 1.235, and 0.0004 down to 0.
test.each([
  [1_234_560_000n, '1.235', '1.235'],
  [1_500_000_000n, '1.5', '1.500'],
  [400_000n, '0', '0.000'],
  [99_999_999_999_999_999n, '100 000 000', '100 000 000.000'],
])('%i nanotons read "%s"', (amount, text, withZeros) => {
  expect([roundedText(amount), roundedText(amount, true)]).toEqual([text, withZeros]);
});
