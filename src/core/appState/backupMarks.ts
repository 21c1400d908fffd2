import type { Address } from '@/ton/address';
import { storage } from '../stores/storage';
import { storeIfRoom } from '../stores/storeIfRoom';

const keyOf = (address: Address, testOnly: boolean) => `backup_${address.toString({ testOnly })}`;

/** Whether the account's recovery phrase was backed up. */
export const isAddressSecured = (address: Address, testOnly: boolean): boolean =>
  storage.getBoolean(keyOf(address, testOnly)) === true;

/** Holds on both networks. On a full device the question comes again at the next start, but keeps nobody out. */
export function markAddressSecured(address: Address): void {
  for (const testOnly of [false, true]) storeIfRoom(storage, keyOf(address, testOnly), true);
}

export function deleteBackupMarks(address: Address): void {
  storage.delete(keyOf(address, false));
  storage.delete(keyOf(address, true));
}
