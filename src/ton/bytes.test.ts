/*
 * Compares the Base64 code with the platform's `btoa` in both alphabets, and fixes how UTF-8
 * decoding treats unusual bytes.
 */
import { expect, test } from 'vitest';
import { fromBase64, toBase64, toUrlSafe, utf8 } from './bytes';

test('Base64 agrees with the platform, at every length', () => {
  for (let length = 0; length < 70; length++) {
    // From the 38th byte on the values are negative (255 - 37 * 7 = -4) and wrap to 252.
    const bytes = Uint8Array.from({ length }, (_, i) => 255 - i * 7);
    const text = btoa(String.fromCharCode(...bytes));
    expect(toBase64(bytes)).toBe(text);
    expect(fromBase64(text)).toEqual(bytes);
    expect(toUrlSafe(text)).toMatch(/^[\w-]*$/);
    expect(fromBase64(toUrlSafe(text))).toEqual(bytes);
  }
  const large = new Uint8Array(100_000).fill(0xfb);
  expect(fromBase64(toBase64(large))).toEqual(large);
  for (const text of ['A', 'AAAAA', 'AA=', 'A===', 'AA*A', 'AAAA\n', 'AA=A', 'ÄAAA']) {
    expect(() => fromBase64(text)).toThrow('Invalid Base64');
  }
});

test('UTF-8 keeps a byte order mark, and replaces what is ill-formed', () => {
  const text = '\uFEFFGrüße, мир, 世界 😀';
  expect(utf8.decode(utf8.encode(text))).toBe(text);
  // The stray 0xff and the cut-off sequence 0xe2 0x82 give one replacement character each.
  expect(utf8.decode(Uint8Array.of(0x41, 0xff, 0xe2, 0x82))).toBe('A\uFFFD\uFFFD');
});
