/*
 * Checks searching a trie by prefix and for whole words.
 */
import { expect, test } from 'vitest';
import { Trie } from './trie';

const trie = new Trie();
// "act" goes in twice but is found once. Words come back in code unit order: capitals first,
// "ähre" last.
for (const word of ['action', 'act', 'actor', 'act', 'zoo', 'Zoo', 'ähre']) trie.insert(word);

test.each([
  ['act', ['act', 'action', 'actor']],
  ['actio', ['action']],
  ['acts', []],
  ['', ['Zoo', 'act', 'action', 'actor', 'zoo', 'ähre']],
])('finds what begins with "%s"', (prefix, words) => {
  expect(trie.find(prefix)).toEqual(words);
});

test('contains whole words only', () => {
  expect(['act', 'acti', 'ACT', ''].map((word) => trie.contains(word))).toEqual([true, false, false, false]);
});
