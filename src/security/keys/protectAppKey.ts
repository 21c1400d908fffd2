import { randomBytes } from '@noble/hashes/utils.js';
import { getBackup, rescueUnreadAppState } from '@/core/appState/appState';
import {
  passcodeEncKey,
  passcodeLengthKey,
  passcodeSaltKey,
  storageKindKey,
  storageRefKey,
} from '@/core/secrets/applicationKeyNames';
import { doEncrypt, type EncryptedData, generateKeyFromPasscode } from '@/core/secrets/seal';
import { PasscodeState, passcodeStateKey } from '@/core/secrets/securityState';
import { storage } from '@/core/stores/storage';
import { storeTogether } from '@/core/stores/storeTogether';
import { keyStoreMigratedKey } from '@/navigation/startRoute';
import { isAndroid } from '@/platform/os';
import { deleteFromVault, writeVault } from '@/platform/vault';
import { toBase64, toHex } from '@/ton/bytes';
import { getApplicationKey, VaultError } from './appKey';
import {
  hasPasscodeCopy,
  type KeyStorageKind,
  loadKeyStorageRef,
  loadKeyStorageType,
  plainCopyKey,
  storedKeyRef,
} from './keyPlace';

/** Sets the atom that screens follow. */
type SetPasscodeState = (state: PasscodeState) => void;

/** Puts the application key into the device's secure store, where biometrics open it. The passcode opens it as before. */
export async function encryptAndStoreAppKeyWithBiometrics(passcode?: string): Promise<void> {
  const key = toBase64(await getApplicationKey(passcode));
  const ref = refOfReadKey(passcode);
  const plainCopy = plainCopyKey();

  const write = () => writeVault(ref, key, { onlyWithDevicePasscode: true });
  let { outcome, error } = await write();
  // An item that is in the way may be the only copy of the key, so it goes only if the passcode opens another.
  if (outcome === 'failed' && hasPasscodeCopy()) {
    await deleteFromVault(ref).catch(() => {});
    ({ outcome, error } = await write());
  }
  if (outcome !== 'confirmed') throw new VaultError(outcome, error);
  storage.set(storageKindKey, 'secure-store' satisfies KeyStorageKind);
  storage.delete(plainCopy);
}

/** Wraps the key that the device guards under a new passcode too. */
export const encryptAndStoreAppKeyWithPasscode = (
  passcode: string,
  setPasscodeState: SetPasscodeState,
): Promise<void> =>
  orFail('Failed to encrypt and store app key with passcode', async () => {
    const key = await getApplicationKey();
    const ref = refOfReadKey();
    // In one step with the new copy, or the plain one might stay for good.
    await wrapKey(key, ref, passcode, loadKeyStorageType() === 'local-authentication' ? { [plainCopyKey()]: '' } : {});
    setPasscodeState(PasscodeState.Set);
  });

/**
 * Seals the first wallet's phrase under a new application key, which only the passcode opens. With wallets on the device
 * it refuses: a new key would shut them for ever.
 */
export const generateNewKeyAndEncryptWithPasscode = (
  data: Uint8Array,
  passcode: string,
  setPasscodeState: SetPasscodeState,
): Promise<EncryptedData> =>
  orFail('Failed to generate new key and encrypt data', async () => {
    const key = randomBytes(32);
    await wrapKey(key, toHex(randomBytes(32)), passcode);
    setPasscodeState(PasscodeState.Set);
    return doEncrypt(key, data);
  });

export const updatePasscode = (
  oldPasscode: string,
  newPasscode: string,
  setPasscodeState: SetPasscodeState,
): Promise<void> =>
  orFail('Unable to migrate to new passcode', async () => {
    await wrapKey(await getApplicationKey(oldPasscode), refOfReadKey(oldPasscode), newPasscode);
    setPasscodeState(PasscodeState.Set);
  });

/** On Android, moves the key out of the store of earlier releases. */
export async function migrateAndroidKeyStore(passcode?: string): Promise<void> {
  if (!isAndroid) return;
  const key = toBase64(await getApplicationKey(passcode));
  const ref = refOfReadKey(passcode);
  const { outcome, error } = await writeVault(ref, key);
  if (outcome !== 'confirmed') throw new VaultError(outcome, error);
  storage.set(storageKindKey, 'secure-store' satisfies KeyStorageKind);
  storage.set(keyStoreMigratedKey, true);
}

/** All or nothing: a new salt beside an old copy of the key would open with no code. */
async function wrapKey(
  key: Uint8Array,
  ref: string,
  passcode: string,
  changes: Record<string, string> = {},
): Promise<void> {
  const { key: passcodeKey, salt } = await generateKeyFromPasscode(passcode);
  if (ref !== storedKeyRef()) makeWayForNewKey();
  storeTogether({
    ...changes,
    [storageRefKey]: ref,
    [passcodeSaltKey]: salt,
    [passcodeEncKey + ref]: toBase64(doEncrypt(passcodeKey, key)),
    [passcodeLengthKey]: passcode.length,
    [passcodeStateKey]: PasscodeState.Set,
  });
}

/** To be asked in the same step as the key is stored: another wallet may have come meanwhile. */
function makeWayForNewKey(): void {
  if (hasAccounts()) throw new Error('There are wallets under the present key');
  rescueUnreadAppState();
}

/** A key that the device gave without a stored reference lay under the default name, which becomes the reference. */
function refOfReadKey(passcode?: string): string {
  const stored = storedKeyRef();
  if (stored !== undefined) return stored;
  if (passcode !== undefined) throw new Error('Invalid ref');
  const ref = loadKeyStorageRef();
  storage.set(storageRefKey, ref);
  return ref;
}

function hasAccounts(): boolean {
  try {
    getBackup();
    return true;
  } catch {
    return false;
  }
}

async function orFail<Result>(message: string, work: () => Promise<Result>): Promise<Result> {
  try {
    return await work();
  } catch (cause) {
    throw new Error(message, { cause });
  }
}
