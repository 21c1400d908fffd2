/*
 * Pins the conversion between bigint amounts and decimal text, both ways and at its odd edges.
 */
import { expect, test } from 'vitest';
import { formatUnits, fromNano, parseUnits, toNano } from './coins';

test('amounts turn into decimal texts and back without loss', () => {
  for (const [amount, decimals, text] of [
    [1_500_000_000n, 9, '1.5'],
    [1_000_000_000n, 9, '1'],
    [0n, 9, '0'],
    [-5n, 9, '-0.000000005'],
    [-500_000_000n, 9, '-0.5'],
    [10n, 0, '10'],
    [123_456_789_012_345_678_901_234_567_891n, 18, '123456789012.345678901234567891'],
  ] as const) {
    expect(formatUnits(amount, decimals)).toBe(text);
    expect(parseUnits(text, decimals)).toBe(amount);
  }
  expect([toNano('2.5'), fromNano(2_500_000_000n)]).toEqual([2_500_000_000n, '2.5']);
});

// Leading minuses are counted, so two cancel out, and no digits at all make zero. With 0 decimals
// the fraction is dropped whatever its length.
test.each([
  ['.5', 9, 500_000_000n],
  ['5.', 9, 5_000_000_000n],
  ['', 9, 0n],
  ['-', 9, 0n],
  ['-', 0, 0n],
  ['--5', 0, 5n],
  ['12.5', 0, 12n],
  ['1.000000000', 9, 1_000_000_000n],
])('"%s" with %i decimals is %d', (text, decimals, amount) => {
  expect(parseUnits(text, decimals)).toBe(amount);
});

test('what is no amount is refused', () => {
  for (const text of ['.', '-.', '1.2.3', '1.0000000000']) expect(() => toNano(text), text).toThrow('Invalid number');
  // These pass the checks on points and length and fall to the digit pattern, hence the other
  // error type.
  for (const text of ['0x10', '1e5', '1,5', ' 1', '1\n', '+1', '1-', '1.-5', '١']) {
    expect(() => toNano(text), text).toThrow(SyntaxError);
  }
});
