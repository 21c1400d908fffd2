import { describe, expect, it, test } from 'vitest';
import { fromNano, nanoFromNumber, toNano } from './coins';

describe('amounts', () => {
  it.each([
    ['1', 1_000_000_000n],
    ['0.000000001', 1n],
    ['1.', 1_000_000_000n],
    ['.5', 500_000_000n],
    ['', 0n],
    ['-', 0n],
    ['-2.5', -2_500_000_000n],
    ['--2.5', 2_500_000_000n],
    ['123456789012345678901.123456789', 123_456_789_012_345_678_901_123_456_789n],
  ])('reads "%s"', (text, value) => {
    expect(toNano(text)).toBe(value);
  });

  it.each(['.', '-.', '1.2.3', '0.0000000001', '1,5', '1e3', ' 1', '0x1', '+1', '1-', '١', '1\n'])(
    'refuses "%s"',
    (text) => {
      expect(() => toNano(text)).toThrow();
    },
  );

  test('are written without closing zeros', () => {
    const texts = [0n, 50_000_000n, -1n, -1_500_000_000n, 10n ** 18n].map(fromNano);
    expect(texts).toEqual(['0', '0.05', '-0.000000001', '-1.5', '1000000000']);
  });

  test('come from a number rounded up to a million, and whole above', () => {
    expect(nanoFromNumber(0.1 + 0.2)).toBe(300_000_000n);
    expect(nanoFromNumber(1e-10)).toBe(0n);
    expect(nanoFromNumber(-0.5)).toBe(-500_000_000n);
    expect(nanoFromNumber(1e21)).toBe(10n ** 30n);
    for (const value of [1_000_000.5, Number.NaN, Number.POSITIVE_INFINITY])
      expect(() => nanoFromNumber(value)).toThrow();
  });
});
