/*
 * Checks that a long address is shortened and that a text too short to gain from it stays whole.
 */
import { expect, test } from 'vitest';
import { ellipsiseAddress } from './ellipsiseAddress';

test('an address keeps its head and its tail, and a short text everything', () => {
  const address = 'EQAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAM9c';
  expect(ellipsiseAddress(address)).toBe('EQAAAAAAAA...AAAM9c');
  // With 4 and 4 the limit is 4 + 4 + 3 = 11 characters, and the longest text here has 9.
  for (const text of ['alice.ton', 'a.t', '']) expect(ellipsiseAddress(text, { start: 4, end: 4 })).toBe(text);
});
