import {
  deleteItemAsync,
  getItemAsync,
  type SecureStoreOptions,
  setItemAsync,
  WHEN_PASSCODE_SET_THIS_DEVICE_ONLY,
} from 'expo-secure-store';
import { isIos } from './os';

/**
 * How the device's secure store answers. Nobody can open a `missing` or an `invalidated` item again; after any other
 * outcome the item is as it was.
 */
export type VaultOutcome = 'confirmed' | 'cancelled' | 'lockedOut' | 'missing' | 'invalidated' | 'failed';

export type VaultRead =
  { outcome: 'confirmed'; value: string } | { outcome: Exclude<VaultOutcome, 'confirmed'>; error?: unknown };

export interface VaultWrite {
  outcome: Exclude<VaultOutcome, 'missing' | 'invalidated'>;
  error?: unknown;
}

interface WriteOptions {
  /** The item goes when the device's own passcode is switched off, and never leaves the device in a backup. */
  onlyWithDevicePasscode?: boolean;
}

/** Android's sheet has no title but this one. iOS words its own. */
const guarded: SecureStoreOptions = { requireAuthentication: true, ...(!isIos && { authenticationPrompt: 'Quillon' }) };

/** Reads an item. The system asks the user to confirm it. */
export async function readVault(name: string): Promise<VaultRead> {
  try {
    const value = await getItemAsync(name, guarded);
    return value === null ? { outcome: 'missing' } : { outcome: 'confirmed', value };
  } catch (error) {
    return { outcome: outcomeOf(error), error };
  }
}

/** Writes an item that only the device's owner can read. Android asks the user to confirm the writing too. */
export async function writeVault(
  name: string,
  value: string,
  { onlyWithDevicePasscode }: WriteOptions = {},
): Promise<VaultWrite> {
  const options: SecureStoreOptions = { ...guarded };
  if (onlyWithDevicePasscode) options.keychainAccessible = WHEN_PASSCODE_SET_THIS_DEVICE_ONLY;
  try {
    await setItemAsync(name, value, options);
    return { outcome: 'confirmed' };
  } catch (error) {
    return { outcome: outcomeOf(error), error };
  }
}

/** Asks the user nothing. */
export const deleteFromVault = (name: string): Promise<void> => deleteItemAsync(name, { requireAuthentication: true });

/** The store tells these apart by its English texts alone. */
function outcomeOf(error: unknown): 'cancelled' | 'lockedOut' | 'failed' {
  const text = String(error);
  // Android takes its prompt away when nobody touches the sensor, and, with code 5, when the user leaves the app.
  if (/User canceled the (authentication|operation)|: Timeout\.|Unknown error \(code: 5\)/.test(text))
    return 'cancelled';
  return text.includes('Lockout') ? 'lockedOut' : 'failed';
}
