import { expect, test } from 'vitest';
import { isSecureUrl } from './isSecureUrl';
import { normalizeUrl } from './urls';

test.each([
  [' Example.ORG/Path?Q=1#Top ', 'https://example.org/Path?Q=1#Top'],
  ['//example.org', 'https://example.org/'],
  ['HTTP://user:secret@example.org:8080', 'http://example.org:8080/'],
  ['ton://Transfer/A', 'ton://transfer/A'],
  ['two words', null],
  ['  ', null],
  [undefined, null],
])('%j is written %j', (text, expected) => expect(normalizeUrl(text)).toBe(expected));

test.each([
  ['https://example.org', true],
  ['http://127.0.0.1:4400/a', true],
  ['http://example.org', false],
  ['http://127.0.0.1.example.org', false],
  ['http://127.0.0.1@example.org', false],
  ['example.org', false],
])('%s is secure in the local build: %s', (text, expected) => expect(isSecureUrl(text)).toBe(expected));
