/*
 * Compares accepted names with their exact encoded text, and refused ones with the message they
 * throw.
 */
import { expect, test } from 'vitest';
import { utf8 } from '@/ton/bytes';
import { encodeDnsName } from './encodeDnsName';

/**
 * Joined, these fill the limit exactly: 63 + 1 + 61 + 1 = 126 bytes. One more `a` makes a label of
 * 64, one more `b` a name of 127.
 */
const [a, b] = ['a'.repeat(63), 'b'.repeat(61)];

test.each([
  ['sub.example.ton', 'ton\0example\0sub\0'],
  ['Sub.EXAMPLE.ton.', 'ton\0example\0sub\0'],
  ['.', '\0'],
  ['app.test:8443', 'test:8443\0app\0'],
  ['Пример.рф', 'xn--p1ai\0xn--e1afmkfd\0'],
  [`${a}.${b}`, `${b}\0${a}\0`],
])('%s is encoded', (domain, encoded) => {
  expect(utf8.decode(encodeDnsName(domain))).toBe(encoded);
});

test.each([
  ['', 'Domain must be non-empty'],
  ['a..b', 'Empty label ("..") not allowed'],
  ['a.b..', 'Empty label ("..") not allowed'],
  ['a b.ton', 'Invalid label "a b"'],
  ['a\0b.ton', 'Invalid label "a\0b"'],
  [`${a}a.ton`, `Invalid label "${a}a"`],
  [`${a}.${b}b`, 'Encoded name is 127 bytes; TEP-81 allows at most 126'],
])('%j is refused', (domain, message) => {
  expect(() => encodeDnsName(domain)).toThrow(message);
});
