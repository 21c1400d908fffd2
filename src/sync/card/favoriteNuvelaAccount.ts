import { useAtom } from 'jotai';
import { z } from 'zod';
import { tolerantRecord } from '@/core/service/schemas';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { sharedStoragePersistence } from '@/core/stores/storage';
import type { Address } from '@/ton/address';
import type { GeneralNuvelaAccount } from './cardRecords';
import { hasDirectDeposit } from './directDeposit';
import { useOwner } from './polling';
import { useOpenAccounts } from './useOpenAccounts';

/** Address of the main card-service account of each wallet, by the wallet's friendly address. */
export const favoriteNuvelaAccountsAtom = persistedAtom(
  sharedStoragePersistence,
  'favoriteNuvelaAccounts',
  tolerantRecord(z.string()),
  {},
);

type Favorite = [
  address: string | undefined,
  setAddress: (address: string) => void,
  account: GeneralNuvelaAccount | undefined,
];

/**
 * A wallet's main account and its setter. Home offers its address for deposits, so a choice counts only while the list has
 * it as open. Without one, it is the last open account that takes a direct deposit, and no trust account: what comes to
 * one is paid out to its beneficiary.
 */
export function useFavoriteNuvelaAccount(owner: Address | undefined): Favorite {
  const key = useOwner(owner);
  const accounts = useOpenAccounts(owner);
  const [favorites, setFavorites] = useAtom(favoriteNuvelaAccountsAtom);

  const chosen = accounts.find(({ address }) => !!address && address === favorites[key]);
  const choose = (address: string) => key && setFavorites((latest) => ({ ...latest, [key]: address }));
  const usual = accounts.filter((account) => account.type !== 'vesting' && hasDirectDeposit(account)).at(-1);
  const account = chosen ?? usual;
  return [account?.address || undefined, choose, account];
}
