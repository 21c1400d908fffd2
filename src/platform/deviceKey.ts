import { randomBytes } from '@noble/hashes/utils.js';
import { AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY, getItem, setItem } from 'expo-secure-store';
import { fromHex, toHex } from '@/ton/bytes';

const NAME = 'device-key';

let key: Uint8Array | undefined;

/** Ends when `getDeviceKey` can be asked, and never rejects. Absent where there is nothing to wait for. */
export const loadDeviceKey = (): Promise<void> | undefined => undefined;

/**
 * 32 bytes that the secure store hands out without asking the user. A key that is gone for good is made anew. Raises while
 * the store can't be read, as before the first unlock of the phone.
 */
export function getDeviceKey(): Uint8Array {
  if (key) return key;
  const options = { keychainAccessible: AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };
  const stored = getItem(NAME, options);
  const text = stored ?? toHex(randomBytes(32));
  if (stored === null) setItem(NAME, text, options);
  key = fromHex(text);
  return key;
}
