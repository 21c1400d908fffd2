import { useAtom } from 'jotai';
import { z } from 'zod';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { tolerantRecord } from '@/core/service/schemas';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { useNuvelaAccounts } from '../../card/data/useNuvelaAccounts';

/** Address of the main card-service account of each wallet, by the wallet's friendly address. */
export const favoriteNuvelaAccountsAtom = persistedAtom(
  sharedStoragePersistence,
  'favoriteNuvelaAccounts',
  tolerantRecord(z.string()),
  {},
);

/** The current wallet's main account and its setter. Until the user has chosen one, the last account is it. */
export function useFavoriteNuvelaAccount(): [address: string | undefined, setAddress: (address: string) => void] {
  const { tonAddress, tonAddressString: key } = useCurrentAddress();
  const accounts = useNuvelaAccounts(tonAddress)?.accounts;
  const [favorites, setFavorites] = useAtom(favoriteNuvelaAccountsAtom);

  const chosen = key && Object.hasOwn(favorites, key) ? favorites[key] : undefined;
  // A closed account's address must not be offered for deposits.
  const isGone = accounts && !accounts.some(({ address }) => address === chosen);
  const choose = (address: string) => key && setFavorites((latest) => ({ ...latest, [key]: address }));
  return [(isGone ? accounts.at(-1)?.address : chosen) || undefined, choose];
}
