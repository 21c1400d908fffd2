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

/** The accounts that can be a wallet's main one. What comes to a trust account is paid out to its beneficiary. */
export const useSpendingAccounts = (owner: Address | undefined): GeneralNuvelaAccount[] =>
  useOpenAccounts(owner).filter(({ type }) => type !== 'vesting');

/**
 * A wallet's main account and its setter. Home offers its address for deposits, so a choice counts only while the list has
 * it as open. Without one, it is the last account that takes a direct deposit.
 */
export function useFavoriteNuvelaAccount(owner: Address | undefined): Favorite {
  const key = useOwner(owner);
  const accounts = useSpendingAccounts(owner);
  const [favorites, setFavorites] = useAtom(favoriteNuvelaAccountsAtom);

  const chosen = accounts.find(({ address }) => !!address && address === favorites[key]);
  const choose = (address: string) => key && setFavorites((latest) => ({ ...latest, [key]: address }));
  const account = chosen ?? accounts.filter((one) => !!one.address && hasDirectDeposit(one)).at(-1);
  return [account?.address || undefined, choose, account];
}
