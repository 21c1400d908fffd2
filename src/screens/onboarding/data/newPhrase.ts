import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { newMnemonic } from '@/ton/keys/mnemonic';

/** A fresh recovery phrase: 24 words, joined by single blanks. */
export const makePhrase = async (): Promise<string> => (await newMnemonic(pbkdf2Sha512)).join(' ');

let left: { id: string; phrase: string } | null = null;
let count = 0;

/** Leaves a phrase for the next screen, which takes it by the returned id. There is room for one. */
export function leavePhrase(phrase: string): string {
  left = { id: `${++count}`, phrase };
  return left.id;
}

/** Gives the phrase once and forgets it. */
export function takePhrase(id: string | undefined): string | undefined {
  if (!left || left.id !== id) return undefined;
  const { phrase } = left;
  left = null;
  return phrase;
}
