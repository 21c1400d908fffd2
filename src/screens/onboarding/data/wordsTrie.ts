import { Trie } from '@/core/trie';
import { mnemonicWords } from '@/ton/keys/mnemonic';

export function WordsListTrie(): Trie {
  const trie = new Trie();
  for (const word of mnemonicWords) trie.insert(word);
  return trie;
}

/** The words that a recovery phrase is made of. */
export const wordsTrie = WordsListTrie();

/** What is copied from a document may hold joined letters ("ﬁ") and marks that nobody sees. */
export const normalize = (text: string): string =>
  text
    .normalize('NFKC')
    .replace(/\p{Cf}/gu, '')
    .trim()
    .toLowerCase();

/** The words that the text may become; none for an empty text. */
export function matchesOf(text: string): string[] {
  const prefix = normalize(text);
  return prefix ? wordsTrie.find(prefix) : [];
}

/** For suggestions only: anyone could guess it. */
export const randomEngLetter = (): string => String.fromCharCode(97 + Math.floor(Math.random() * 26));
