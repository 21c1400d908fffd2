import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import type { GeneralNuvelaAccount } from './cardRecords';
import { isOpenHere } from './directDeposit';
import { useNuvelaAccounts } from './useNuvelaAccounts';

/** Those of a wallet's accounts that may be offered for a deposit. None until the list is known. */
export function useOpenAccounts(owner: Address | string | undefined): GeneralNuvelaAccount[] {
  const network = useNetwork();
  return useNuvelaAccounts(owner)?.accounts.filter((account) => isOpenHere(account, network)) ?? [];
}
