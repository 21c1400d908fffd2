import type { Address } from '@/ton/address';
import { storage } from '../stores/storage';

const keyOf = (address: Address, testOnly: boolean) => `backup_${address.toString({ testOnly })}`;

/** Whether the account's recovery phrase was backed up. */
export const isAddressSecured = (address: Address, testOnly: boolean): boolean =>
  storage.getBoolean(keyOf(address, testOnly)) === true;

/** Holds on both networks. */
export function markAddressSecured(address: Address): void {
  storage.set(keyOf(address, false), true);
  storage.set(keyOf(address, true), true);
}

export function deleteBackupMarks(address: Address): void {
  storage.delete(keyOf(address, false));
  storage.delete(keyOf(address, true));
}
