import type { Address } from '@/ton/address';
import { captureError } from '../log';
import { storage } from '../stores/storage';

const keyOf = (address: Address, testOnly: boolean) => `backup_${address.toString({ testOnly })}`;

/** Whether the account's recovery phrase was backed up. */
export const isAddressSecured = (address: Address, testOnly: boolean): boolean =>
  storage.getBoolean(keyOf(address, testOnly)) === true;

/** Holds on both networks. On a full device the question comes again at the next start, but keeps nobody out. */
export function markAddressSecured(address: Address): void {
  try {
    storage.set(keyOf(address, false), true);
    storage.set(keyOf(address, true), true);
  } catch (error) {
    captureError(error, 'backupMarks:write');
  }
}

export function deleteBackupMarks(address: Address): void {
  storage.delete(keyOf(address, false));
  storage.delete(keyOf(address, true));
}
