import { expect, test } from 'vitest';
import { fromBase64, toBase64 } from './bytes';

test('Base64 agrees with the platform, at every length', () => {
  for (let length = 0; length < 70; length++) {
    const bytes = Uint8Array.from({ length }, (_, i) => 255 - i * 7);
    const text = btoa(String.fromCharCode(...bytes));
    expect(toBase64(bytes)).toBe(text);
    expect(fromBase64(text)).toEqual(bytes);
    expect(fromBase64(text.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', ''))).toEqual(bytes);
  }
  const large = new Uint8Array(100_000).fill(0xfb);
  expect(fromBase64(toBase64(large))).toEqual(large);
  for (const text of ['A', 'AAAAA', 'AA=', 'A===', 'AA*A', 'AAAA\n', 'AA=A', 'ÄAAA']) {
    expect(() => fromBase64(text)).toThrow('Invalid Base64');
  }
});
