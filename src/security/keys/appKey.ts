import { doDecrypt, doDecryptWithPasscode, doEncrypt, type EncryptedData } from '@/core/secrets/seal';
import { getPasscodeState, PasscodeState } from '@/core/secrets/securityState';
import { storedTogether } from '@/core/stores/storeTogether';
import { confirmOwner, getAuthenticationKinds } from '@/platform/deviceAuth';
import { readLegacyVault } from '@/platform/legacyVault';
import { readVault, type VaultOutcome } from '@/platform/vault';
import { fromBase64 } from '@/ton/bytes';
import { loadKeyStorageRef, loadKeyStorageType, loadPasscodeCopy, notePasscodeLength, plainCopyKey } from './keyPlace';

/** The device didn't give the application key, or didn't take it. */
export class VaultError extends Error {
  override readonly name = 'VaultError';

  constructor(
    readonly outcome: Exclude<VaultOutcome, 'confirmed'>,
    cause?: unknown,
  ) {
    super(outcome === 'missing' || outcome === 'invalidated' ? 'Broken keystore' : `The vault answers: ${outcome}`, {
      cause,
    });
  }
}

/** 32 bytes that seal every recovery phrase on this device. Without a passcode the device asks its owner for them. */
export async function getApplicationKey(passcode?: string): Promise<Uint8Array> {
  if (passcode === undefined) return readFromDevice();
  const { salt, wrapped } = loadPasscodeCopy();
  const key = await doDecryptWithPasscode(passcode, salt, wrapped);
  notePasscodeLength(passcode);
  return key;
}

export const encryptData = async (data: Uint8Array, passcode?: string): Promise<EncryptedData> =>
  doEncrypt(await getApplicationKey(passcode), data);

export const decryptData = async (data: EncryptedData, passcode?: string): Promise<Uint8Array> =>
  doDecrypt(await getApplicationKey(passcode), data);

let reading: Promise<Uint8Array> | undefined;

/** A device shows one prompt at a time: whoever asks meanwhile shares its answer. */
function readFromDevice(): Promise<Uint8Array> {
  reading ??= readPlace().finally(() => {
    reading = undefined;
  });
  return reading;
}

async function readPlace(): Promise<Uint8Array> {
  const text = await readers[loadKeyStorageType()]();
  if (!text) throw new VaultError('missing');
  return fromBase64(text);
}

const readers = {
  'secure-store': async () => {
    const read = await readVault(loadKeyStorageRef());
    if (read.outcome !== 'confirmed') throw new VaultError(read.outcome, read.error);
    return read.value;
  },
  // That store asks nobody: whoever holds the phone would get past the passcode.
  'key-store': async () =>
    getPasscodeState() === PasscodeState.Set ? undefined : readLegacyVault(loadKeyStorageRef()),
  'local-authentication': async () => {
    // A device that can't know its owner never kept anyone from this copy.
    const isAsked = (await getAuthenticationKinds()).length > 0;
    if (isAsked && (await confirmOwner()) === 'refused') throw new VaultError('cancelled');
    return storedTogether.getString(plainCopyKey());
  },
};
