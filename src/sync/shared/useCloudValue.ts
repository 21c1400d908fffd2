import { useQuery } from '@tanstack/react-query';
import type { WalletAccount } from '@/core/appState/appState';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { errorText, logger } from '@/core/log';
import { type Network, useNetwork } from '@/core/network';
import { storage } from '@/core/stores/storage';
import { queryClient } from '../cache/queryClient';
import type { Edit } from './AutomergeValue';
import { createSyncedValues } from './syncedValues';

export const syncedValues = createSyncedValues({ store: storage, cache: queryClient });

type Owner = Pick<WalletAccount, 'addressString' | 'publicKey' | 'utilityKey'>;

const noKey = new Uint8Array();
const nobody: Owner = { addressString: 'null-address-string', publicKey: noKey, utilityKey: noKey };

/** A value of a given wallet, for code outside screens. */
export const syncedValueOf = <T extends object>(
  { addressString, publicKey, utilityKey }: Owner,
  network: Network,
  name: string,
  initialise: Edit<T>,
) => ({ address: addressString, publicKey, utilityKey, network, name, initialise });

/** Takes note of an edit that didn't get through at once, where nothing waits for it. It is sent again by itself. */
export const noteUnsent = (error: unknown): void => logger('cloud').warn(errorText(error));

/**
 * A value that all devices of the selected wallet share, on the current network. `initialise` fills an empty document;
 * it must be the same for everyone who uses the name.
 *
 * The updater shows its edit at once and ends when the service has it. It raises the first error on the way there, after
 * which the edit is still kept and sent again. Without a wallet it does nothing.
 *
 * An edit runs again when another device has written meanwhile: it has to say what is wanted, not toggle what it finds.
 *
 * Until the value has been read its document is empty, whatever the wallet has: the last member says whether it has.
 */
export function useCloudValue<T extends object>(
  name: string,
  initialise: Edit<T>,
): [document: Readonly<T>, update: (edit: Edit<T>) => Promise<void>, isRead: boolean] {
  const network = useNetwork();
  const account = useSelectedAccount();
  const value = syncedValueOf(account ?? nobody, network, name, initialise);
  const { data: text } = useQuery({ ...syncedValues.query(value), enabled: account !== null });
  const update = async (edit: Edit<T>) => {
    // Not `value`: that is made anew at each drawing, and so would this function be, and all rows that hold it.
    if (account) await syncedValues.update(syncedValueOf(account, network, name, initialise), edit);
  };
  return [syncedValues.documentOf(value, text ?? null).getDoc(), update, text !== undefined];
}
