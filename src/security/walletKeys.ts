import { getCurrentAddress } from '@/core/appState/appState';
import type { EncryptedData } from '@/core/secrets/seal';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { utf8 } from '@/ton/bytes';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import type { KeyPair } from '@/ton/keys/sign';
import { decryptData, VaultError } from './appKey';

/** What a wallet's sealed secret holds. */
export interface WalletKeys {
  keyPair: KeyPair;
  /** The recovery phrase, word by word. */
  mnemonics: string[];
}

/** The user closed the device's own prompt. */
export class SecureAuthenticationCancelledError extends Error {
  override readonly name = 'AuthenticationCancelled';

  constructor() {
    super('Authentication cancelled');
  }
}

/** Any other failure; `cause` says which. */
export class SecureFailedLoadKeysError extends Error {
  override readonly name = 'FailedToLoadKeys';

  constructor(cause?: unknown) {
    super('Unable to load wallet keys', { cause });
  }
}

/** Opens a wallet's secret. Without a passcode the device asks its owner. Raises only the two errors above. */
export async function loadWalletKeys(secretKeyEnc: EncryptedData, passcode?: string): Promise<WalletKeys> {
  try {
    const mnemonics = utf8.decode(await decryptData(secretKeyEnc, passcode)).split(' ');
    return { keyPair: await mnemonicToKeyPair(mnemonics, pbkdf2Sha512), mnemonics };
  } catch (error) {
    if (error instanceof VaultError && error.outcome === 'cancelled') throw new SecureAuthenticationCancelledError();
    throw new SecureFailedLoadKeysError(error);
  }
}

const ATTEMPT_MS = 700;

/** For passcodes that someone types: an attempt takes as long whether it is right or wrong. */
export async function loadWalletKeysWithDelay(secretKeyEnc: EncryptedData, passcode?: string): Promise<WalletKeys> {
  const keys = loadWalletKeys(secretKeyEnc, passcode);
  await Promise.allSettled([keys, new Promise((resolve) => setTimeout(resolve, ATTEMPT_MS))]);
  return keys;
}

export const loadCurrentWalletKeysWithDelay = async (passcode: string): Promise<WalletKeys> =>
  loadWalletKeysWithDelay(getCurrentAddress().secretKeyEnc, passcode);
