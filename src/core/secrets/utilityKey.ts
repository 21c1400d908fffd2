import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { mnemonicToSeed } from '@/ton/keys/mnemonic';

/** Never changes: the values that a wallet's devices share are sealed with keys made from it. */
const LABEL = 'Wallet data key';

/** 64 bytes that every device with the same phrase derives. */
export function deriveUtilityKey(words: readonly string[]): Promise<Uint8Array> {
  const plain = words.map((word) => word.trim().toLowerCase());
  return mnemonicToSeed(plain, LABEL, pbkdf2Sha512);
}
