import { getCurrentAddress } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import { doDecrypt, type EncryptedData } from '@/core/secrets/seal';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { utf8 } from '@/ton/bytes';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import type { KeyPair } from '@/ton/keys/sign';
import { getApplicationKey, VaultError } from './appKey';
import { renewUtilityKey } from './renewUtilityKey';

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

  constructor(
    cause?: unknown,
    /** The application key was there: it is this wallet's own secret that doesn't open. */
    readonly isSecretDamaged = false,
  ) {
    super('Unable to load wallet keys', { cause });
  }
}

/** Opens a wallet's secret. Without a passcode the device asks its owner. Raises only the two errors above. */
export async function loadWalletKeys(secretKeyEnc: EncryptedData, passcode?: string): Promise<WalletKeys> {
  let key: Uint8Array | undefined;
  try {
    key = await getApplicationKey(passcode);
    const mnemonics = utf8.decode(doDecrypt(key, secretKeyEnc)).split(' ');
    const keys = { keyPair: await mnemonicToKeyPair(mnemonics, pbkdf2Sha512), mnemonics };
    // Here, since for days a user may open no wallet but at the lock screen.
    renewUtilityKey(keys).catch((error) => captureError(error, 'walletKeys:utilityKey'));
    return keys;
  } catch (error) {
    if (error instanceof VaultError && error.outcome === 'cancelled') throw new SecureAuthenticationCancelledError();
    throw new SecureFailedLoadKeysError(error, key !== undefined);
  }
}

export const isSecretDamaged = (error: unknown): boolean =>
  error instanceof SecureFailedLoadKeysError && error.isSecretDamaged;

/** For whoever opens a wallet only to know that its owner is there: one damaged secret must not shut all the others. */
export async function proveOwner(opening: Promise<WalletKeys>): Promise<void> {
  try {
    await opening;
  } catch (error) {
    if (!isSecretDamaged(error)) throw error;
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
