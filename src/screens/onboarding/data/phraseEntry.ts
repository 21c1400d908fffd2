import { observable } from '@/ui/feedback/observable';
import { matchesOf, normalize, randomEngLetter, wordsTrie } from './wordsTrie';

export const WORD_COUNT = 24;
/** Nobody guesses them: each stands for 11 bits. */
const REMOVED_COUNT = 8;

/** What is in hand while a recovery phrase is typed. */
interface PhraseEntry {
  /** The text of each field, as it was typed. */
  words: readonly string[];
  /** Index of the field that has, or last had, the focus. */
  focused: number;
  suggestions: readonly string[];
}

/** An empty field is offered some words too, so that it can be seen where they will come. */
const suggest = (text: string) => (normalize(text) ? matchesOf(text) : wordsTrie.find(randomEngLetter()));

/** Leaves nothing that opens a wallet, and little to type again. */
export const withoutFirst = (words: readonly string[]): readonly string[] =>
  words.map((text, index) => (index < REMOVED_COUNT || wordsIn(text).length > 1 ? '' : text));

export function createPhraseEntry(words: readonly string[] = Array<string>(WORD_COUNT).fill('')) {
  const entry = observable<PhraseEntry>({
    words,
    focused: 0,
    suggestions: suggest(''),
  });

  const focus = (index: number) => {
    const { words, focused } = entry.get();
    if (index !== focused) entry.set({ words, focused: index, suggestions: suggest(words[index]!) });
  };

  const setWord = (index: number, word: string) => {
    const { words, focused, suggestions } = entry.get();
    if (words[index] === word) return;
    entry.set({
      words: words.map((other, at) => (at === index ? word : other)),
      focused,
      suggestions: index === focused ? suggest(word) : suggestions,
    });
  };

  /** Takes typed or pasted text. A whole phrase fills all fields: it answers whether it was one. */
  const setText = (index: number, text: string): boolean => {
    const last = WORD_COUNT - 1;
    const words = wordsIn(text);
    // Whoever types them all into one field goes on in the last.
    if (words.length === last && /\s$/.test(text)) words.push('');
    if (words.length !== WORD_COUNT) {
      setWord(index, text.replace(/\r\n|\r|\n/g, ' '));
      return false;
    }
    entry.set({ words, focused: last, suggestions: suggest(words[last]!) });
    return true;
  };

  /** Answers whether there was anything to remove. */
  const removeFirst = (): boolean => {
    const { words } = entry.get();
    const left = withoutFirst(words);
    if (left.every((text, index) => text === words[index])) return false;
    entry.set({ words: left, focused: 0, suggestions: suggest('') });
    return true;
  };

  return { entry, focus, setWord, setText, removeFirst };
}

/**
 * People keep phrases in tables and numbered notes: whatever stands between two words is left out, and a remark too. That
 * may consist of such words itself, as "Seed phrase". Then the numbers tell, or which lines make a whole phrase, best with
 * as many words in each.
 */
function wordsIn(text: string): string[] {
  const clean = normalize(text);
  const words = clean.match(/[a-z]+/g) ?? [];
  const isListed = (word: string) => wordsTrie.contains(word);
  if (words.filter(isListed).length >= 2 * WORD_COUNT) return words;

  const numbers = [...clean.matchAll(/(?<!\d)(\d+)[^\da-z]*([a-z]+)/g)].filter(([, , word]) => isListed(word!));
  const numbered = new Map(numbers.map(([, number, word]) => [Number(number), word!]));
  const byNumber = Array.from({ length: WORD_COUNT }, (_, index) => numbered.get(index + 1));
  if (byNumber.every((word) => word !== undefined)) return byNumber;

  const lines = clean.split(/[:\r\n]/).map((line) => (line.match(/[a-z]+/g) ?? []).filter(isListed));
  const filled = lines.filter((line) => line.length > 0);
  const runs = filled.flatMap((_, from) => filled.slice(from).map((_, more) => filled.slice(from, from + more + 1)));
  const phrases = runs.filter((run) => run.flat().length === WORD_COUNT);
  const even = phrases.filter((run) => run.every((line) => line.length === run[0]!.length));
  const [phrase, another] = even.length > 0 ? even : phrases;
  return phrase && !another ? phrase.flat() : words;
}
