import { expect, test } from 'vitest';
import { createPhraseEntry, WORD_COUNT, wholePhrase } from './phraseEntry';
import { matchesOf, wordsTrie } from './wordsTrie';

const words = Array.from({ length: WORD_COUNT }, (_, index) => `Word${index}`);
const line = words.join(' ');

test.each([
  ['single blanks', line, words],
  ['line breaks', words.join('\r\n'), words],
  ['23 words and a blank', line.slice(0, line.lastIndexOf(' ') + 1), [...words.slice(0, -1), '']],
])('a phrase with %s fills all fields', (_name, text, filled) => {
  const phrase = createPhraseEntry();
  phrase.focus(5);
  expect(phrase.setText(5, text)).toBe(true);
  expect(phrase.entry.get()).toMatchObject({ words: filled, focused: 23 });
});

test.each([
  ['a closing blank', `${line} `, true],
  ['a closing line break', `${line}\n`, true],
  ['a double blank', line.replace(' ', '  '), false],
  ['a word too few', words.slice(1).join(' '), false],
])('a text with %s stays in its field', (_name, text, isPhrase) => {
  const phrase = createPhraseEntry();
  expect(phrase.setText(0, text)).toBe(false);
  expect(phrase.entry.get().words[0]).toBe(text.replace('\n', ' '));
  expect(wholePhrase(text)).toEqual(isPhrase ? words.map((word) => word.toLowerCase()) : null);
});

test('suggests what the field in hand may become, and anything for an empty one', () => {
  const phrase = createPhraseEntry();
  const { entry } = phrase;
  phrase.setText(0, ' HOS');
  expect(entry.get().suggestions).toEqual(['hospital', 'host']);
  phrase.setText(0, 'hosx');
  expect(entry.get().suggestions).toEqual([]);

  phrase.focus(1);
  const { suggestions } = entry.get();
  expect(suggestions).toEqual(wordsTrie.find(suggestions[0]?.[0] ?? 'x'));
  phrase.setWord(0, 'host');
  phrase.focus(1);
  expect(entry.get().suggestions).toBe(suggestions);
  phrase.focus(0);
  expect(entry.get().suggestions).toEqual(['host']);
});

test('knows the words of the list', () => {
  expect(wordsTrie.find('')).toHaveLength(2048);
  expect(matchesOf(' Act ')).toEqual(['act', 'action', 'actor', 'actress', 'actual']);
  expect(matchesOf('  ')).toEqual([]);
});
