/*
 * Tests the phrase entry without any screen: how pasted text is spread over the fields or refused,
 * what is suggested for the field in hand, and what is removed after a long absence. The paste
 * tests wrap one sample phrase in many kinds of blanks, numbers and remarks, and expect the same
 * words each time. The last test looks at the word list on its own.
 */
import { expect, test } from 'vitest';
import { samplePhrase } from '../../../../localnet/sample';
import { createPhraseEntry } from './phraseEntry';
import { matchesOf, wordsTrie } from './wordsTrie';

const words = samplePhrase.split(' ');
/**
 * Gives "1. " and the first word, "2. " and the second, and so on, as people number a phrase in
 * their notes.
 */
const numbered = words.map((word, index) => `${index + 1}. ${word}`);

// A row may have a third item, the expected last word. Only the last row does: 23 words and a
// blank still fill the fields, and leave the 24th empty.
test.each([
  ['single blanks', samplePhrase],
  ['blanks around it', `  ${samplePhrase} `],
  ['double blanks', words.join('  ')],
  ['no-break blanks', words.join('\u00a0')],
  ['tabs', words.join('\t')],
  ['line breaks', words.join('\r\n')],
  ['commas', words.join(', ')],
  ['numbers', numbered.join('\n')],
  ['numbers in a table', numbered.join('\t').replaceAll('. ', '\t')],
  ['capitals', samplePhrase.toUpperCase()],
  ['joined letters', samplePhrase.replaceAll('fi', '\ufb01')],
  ['marks that nobody sees', words.map((word) => `\u200e${word.slice(0, 2)}\u00ad${word.slice(2)}\u200f`).join(' ')],
  ['a note around it', `Meine Wallet:\n${numbered.join('\n')}\n(Quillon)`],
  ['a heading of such words', `Seed phrase: ${samplePhrase}`],
  ['a heading above one word a line', `Main wallet\r\nSeed phrase\r\n${words.join('\r\n')}`],
  ['a heading above uneven lines', `Seed phrase\n${samplePhrase.replace(/((?:\w+ ){7})/g, '$1\n')}`],
  ['a remark below one word a line', `${words.join('\n')}\nkeep it safe`],
  ['a heading and numbers on one line', `My 24 secret words ${numbered.join(' ')} keep safe`],
  [
    'two columns',
    words
      .slice(0, 12)
      .map((_, row) => `${numbered[row]}\t${numbered[row + 12]}`)
      .join('\n'),
  ],
  ['23 words and a blank', samplePhrase.replace(/\w+$/, ''), ''],
])('a phrase with %s fills all fields', (_name, text, last = words[23]) => {
  const phrase = createPhraseEntry();
  // Pastes into the sixth field to show that a phrase starts at the first one, wherever it was
  // pasted.
  phrase.focus(5);
  expect(phrase.setText(5, text)).toBe(true);
  expect(phrase.entry.get()).toMatchObject({ words: [...words.slice(0, -1), last], focused: 23 });
});

// With a word too many or too few, or two phrases at once, it isn't clear which 24 are meant. The
// text then stays whole in its field, for the user to see and correct.
test.each([
  ['23 words', words.slice(1).join(' ')],
  ['25 words', `${samplePhrase} more`],
  ['25 of the list', `${samplePhrase} ${words[0]}`],
  ['two phrases', `${numbered.join(' ')} ${numbered.toReversed().join(' ')}`],
])('%s are no phrase, and stay in their field', (_name, text) => {
  const phrase = createPhraseEntry();
  expect(phrase.setText(0, text)).toBe(false);
  expect(phrase.entry.get().words[0]).toBe(text);
});

test('suggests what the field in hand may become, and anything for an empty one', () => {
  const phrase = createPhraseEntry();
  const { entry } = phrase;
  // The blank in front and the capitals don't matter for the search.
  phrase.setText(0, ' HOS');
  expect(entry.get().suggestions).toEqual(['hospital', 'host']);
  phrase.setText(0, 'hosx');
  expect(entry.get().suggestions).toEqual([]);

  phrase.focus(1);
  const { suggestions } = entry.get();
  // Which letter an empty field gets isn't laid down; the suggestions only have to be the complete
  // set for the letter that the first of them begins with.
  expect(suggestions).toEqual(wordsTrie.find(suggestions[0]?.[0] ?? 'x'));
  phrase.setWord(0, 'host');
  phrase.focus(1);
  // `toBe` asks for the very same array: going back to an empty field doesn't bring other
  // suggestions.
  expect(entry.get().suggestions).toBe(suggestions);
  phrase.focus(0);
  expect(entry.get().suggestions).toEqual(['host']);
});

test('removes the first eight words, and a field that holds several', () => {
  const phrase = createPhraseEntry();
  // Nothing has been entered yet, so there is nothing to remove. The screen relies on this answer
  // to leave out its note.
  expect(phrase.removeFirst()).toBe(false);
  phrase.setText(0, samplePhrase);
  phrase.setWord(10, 'tpyo');
  // 25 words are no phrase, so all of them stay in field 20, which would give the whole phrase
  // away if it were kept.
  phrase.setText(20, `${samplePhrase} more`);
  expect(phrase.removeFirst()).toBe(true);
  // Fields 0 to 7 and field 20 are emptied, while the misspelt word in field 10 stays as typed.
  const left = words.with(10, 'tpyo').with(20, '').fill('', 0, 8);
  expect(phrase.entry.get()).toMatchObject({ words: left, focused: 0 });
});

test('knows the words of the list', () => {
  expect(wordsTrie.find('')).toHaveLength(2048);
  expect(matchesOf(' Act ')).toEqual(['act', 'action', 'actor', 'actress', 'actual']);
  // Unlike `find('')`, which gives the whole list, `matchesOf` finds nothing for blanks. Otherwise
  // return on an empty field would fill in the first word of the list.
  expect(matchesOf('  ')).toEqual([]);
});
