import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { randomBytes } from '@noble/hashes/utils.js';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { utf8 } from '../bytes';
import { type KeyPair, keyPairFromSeed } from './sign';

/** PBKDF2 with HMAC-SHA512. The app passes the device's own, which runs off the main thread. */
export type Pbkdf2 = (password: Uint8Array, salt: Uint8Array, rounds: number, length: number) => Promise<Uint8Array>;

/** The words that a recovery phrase is made of, in alphabetical order. */
export const mnemonicWords: readonly string[] = wordlist;

const knownWords: ReadonlySet<string> = new Set(wordlist);

/** A fresh recovery phrase. Takes some 256 short derivations, and leaves the thread free between them. */
export async function newMnemonic(pbkdf2: Pbkdf2, wordCount = 24): Promise<string[]> {
  for (;;) {
    const words = randomWords(wordCount);
    if (await hasVersionMark(words, pbkdf2)) return words;
  }
}

/**
 * Whether the words, in this order, are a recovery phrase. Expects them in lower case.
 * This is the chain's own scheme: the checksum of BIP-39 plays no part.
 */
export async function validateMnemonic(words: readonly string[], pbkdf2: Pbkdf2): Promise<boolean> {
  return words.every((word) => knownWords.has(word)) && (await hasVersionMark(words, pbkdf2));
}

/** The wallet's key pair. The words are taken exactly as given. */
export async function mnemonicToKeyPair(words: readonly string[], pbkdf2: Pbkdf2): Promise<KeyPair> {
  const seed = await mnemonicToSeed(words, 'TON default seed', pbkdf2);
  return keyPairFromSeed(seed.subarray(0, 32));
}

/** 64 bytes that only someone with the words can derive, different for each salt. */
export function mnemonicToSeed(words: readonly string[], salt: string, pbkdf2: Pbkdf2): Promise<Uint8Array> {
  return pbkdf2(entropy(words), utf8.encode(salt), 100_000, 64);
}

function entropy(words: readonly string[]): Uint8Array {
  return hmac(sha512, utf8.encode(words.join(' ')), new Uint8Array());
}

async function hasVersionMark(words: readonly string[], pbkdf2: Pbkdf2): Promise<boolean> {
  const mark = await pbkdf2(entropy(words), utf8.encode('TON seed version'), 390, 64);
  return mark[0] === 0;
}

function randomWords(count: number): string[] {
  const random = randomBytes(2 * count);
  // 2,048 words: 11 bits of each pair of bytes choose one evenly.
  return Array.from({ length: count }, (_, i) => wordlist[(random[2 * i]! | (random[2 * i + 1]! << 8)) & 2047]!);
}
