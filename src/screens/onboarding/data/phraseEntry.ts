import { observable } from '@/ui/feedback/observable';
import { matchesOf, normalize, randomEngLetter, wordsTrie } from './wordsTrie';

export const WORD_COUNT = 24;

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

export function createPhraseEntry() {
  const entry = observable<PhraseEntry>({
    words: Array<string>(WORD_COUNT).fill(''),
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

  return { entry, focus, setWord, setText };
}

/**
 * People keep phrases in tables and numbered notes: whatever stands between two words is left out, and a remark too. That
 * may consist of such words itself, as "Seed phrase". Then the numbers tell, or the beginning of a line.
 */
function wordsIn(text: string): string[] {
  const parts = normalize(text).split(/([a-z]+)/);
  const found = parts.flatMap((word, index) => (index % 2 === 1 ? { gap: parts[index - 1]!, word } : []));
  const listed = found.filter(({ word }) => wordsTrie.contains(word));
  const numbered = new Map(listed.map(({ gap, word }) => [Number(gap.match(/\d+/g)?.at(-1)), word]));
  const byNumber = Array.from({ length: WORD_COUNT }, (_, index) => numbered.get(index + 1));
  const isOnePhrase = listed.length < 2 * WORD_COUNT;
  if (isOnePhrase && byNumber.every((word) => word !== undefined)) return byNumber;

  const last = listed.slice(-WORD_COUNT);
  const isWhole = last.length === listed.length || (isOnePhrase && /[:\r\n]/.test(last[0]!.gap));
  return (last.length === WORD_COUNT && isWhole ? last : found).map(({ word }) => word);
}
