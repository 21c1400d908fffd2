import { errorText, warn } from '@/core/log';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { validateMnemonic } from '@/ton/keys/mnemonic';

/** Whether the words, in lower case, are a recovery phrase. A check that fails counts as no. */
export async function isRecoveryPhrase(words: readonly string[]): Promise<boolean> {
  try {
    return await validateMnemonic(words, pbkdf2Sha512);
  } catch (error) {
    warn(`Failed to validate mnemonics: ${errorText(error)}`);
    return false;
  }
}
