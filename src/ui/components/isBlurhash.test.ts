/*
 * Checks `isBlurhash` against right and wrong lengths and a foreign character.
 */
import { expect, test } from 'vitest';
import { isBlurhash } from './isBlurhash';

// 'L' is digit 21: 3 times 4 cells, so 4 + 24 = 28 characters.
test.each([
  ['LEHV6nWB2yk8pyo0adR*.7kCMdnj', true],
  ['00Q0XX', true],
  ['', false],
  ['rubbish', false],
  ['LEHV6nWB2yk8pyo0adR*.7kCMdn', false],
  ['00/999', false],
])('%j is a blurhash: %s', (text, is) => {
  expect(isBlurhash(text)).toBe(is);
});
