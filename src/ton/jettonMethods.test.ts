import { sha256 } from '@noble/hashes/sha2.js';
import { expect, test } from 'vitest';
import { utf8 } from './bytes';
import { beginCell } from './cell/Builder';
import { readOwnContent } from './jettonMethods';
import { bytes, ref } from './tlb/codecs';
import { Dictionary } from './tlb/dictionary';

/** With the mark of a plain text before each, unless it begins with "!". */
function content(fields: Record<string, string>) {
  const entries = new Dictionary(bytes(32), ref);
  for (const [name, text] of Object.entries(fields)) {
    const cell = text.startsWith('!') ? beginCell() : beginCell().storeUint(0, 8);
    entries.set(sha256(utf8.encode(name)), cell.storeStringTail(text.replace('!', '')).endCell());
  }
  return beginCell().storeUint(0, 8).storeMaybeRef(entries.toCell()).endCell();
}

test.each([
  [
    { symbol: 'BEAN', decimals: '2' },
    { symbol: 'BEAN', decimals: 2 },
  ],
  [{ symbol: 'BEAN' }, { symbol: 'BEAN', decimals: 9 }],
  [{ uri: 'https://a.b/c' }, {}],
  [{ uri: 'https://a.b/c', decimals: '6' }, { decimals: 6 }],
  // They do say something, and nine would be wrong by far.
  [{ decimals: '!6' }, {}],
  [{ decimals: 'six' }, {}],
  [{ decimals: '!' }, {}],
])('a master with %j says %j', (fields, said) => {
  expect(readOwnContent(content(fields))).toEqual(said);
});

test('what stands elsewhere is not said on the chain', () => {
  expect(readOwnContent(beginCell().storeUint(1, 8).storeStringTail('https://a.b/c').endCell())).toBe(null);
});
