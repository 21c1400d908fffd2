import { getDeviceKey } from '@/platform/deviceKey';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { mnemonicToSeed } from '@/ton/keys/mnemonic';
import { doDecrypt, doEncrypt, SEAL_LENGTH } from './seal';

/** Never changes: the values that a wallet's devices share are sealed with keys made from it. */
const LABEL = 'Wallet data key';

/** 64 bytes that every device with the same phrase derives. */
export function deriveUtilityKey(words: readonly string[]): Promise<Uint8Array> {
  const plain = words.map((word) => word.trim().toLowerCase());
  return mnemonicToSeed(plain, LABEL, pbkdf2Sha512);
}

const LENGTH = 64;
const isSealed = (stored: Uint8Array) => stored.length === LENGTH + SEAL_LENGTH;

/** Another device has sealed the key, or there is none. The phrase gives it anew: `renewUtilityKey`. */
export class LostUtilityKeyError extends Error {}

/** As the device keeps it. While the device key can't be read it stays as it is: a wallet must be saved all the same. */
export function sealUtilityKey(key: Uint8Array): Uint8Array {
  if (key.length !== LENGTH) return key;
  try {
    return doEncrypt(getDeviceKey(), key);
  } catch {
    return key;
  }
}

/** Raises while the device key can't be read, and `LostUtilityKeyError`. */
export function openUtilityKey(stored: Uint8Array): Uint8Array {
  if (stored.length === 0) throw new LostUtilityKeyError('There is no utility key');
  if (!isSealed(stored)) return stored;
  const deviceKey = getDeviceKey();
  try {
    return doDecrypt(deviceKey, stored);
  } catch (cause) {
    throw new LostUtilityKeyError('The utility key does not open', { cause });
  }
}
