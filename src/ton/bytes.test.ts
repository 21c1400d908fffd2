import { expect, test } from 'vitest';
import { fromBase64, toBase64, toUrlSafe, utf8 } from './bytes';

test('Base64 agrees with the platform, at every length', () => {
  for (let length = 0; length < 70; length++) {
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

test('UTF-8 agrees with the platform, also where it is ill-formed', () => {
  const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
  const edges = [
    0x00, 0x7f, 0x80, 0x8f, 0x90, 0x9f, 0xa0, 0xbf, 0xc0, 0xc2, 0xdf, 0xe0, 0xed, 0xef, 0xf0, 0xf4, 0xf5, 0xff,
  ];
  for (const a of edges) {
    for (const b of edges) {
      for (const c of edges) {
        for (const d of [0x41, 0x80, 0xbf, 0xf0]) {
          const bytes = Uint8Array.of(a, b, c, d);
          expect(utf8.decode(bytes)).toBe(decoder.decode(bytes));
        }
      }
    }
  }
  const text = 'Grüße, мир, 世界 😀\uFEFF'.repeat(1000);
  expect(utf8.decode(utf8.encode(text))).toBe(text);
});
