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

/** People keep phrases in tables and numbered notes: whatever stands between two words is left out, and a remark too. */
function wordsIn(text: string): string[] {
  const words = normalize(text).match(/[a-z]+/g) ?? [];
  const listed = words.filter((word) => wordsTrie.contains(word));
  return listed.length === WORD_COUNT ? listed : words;
}
