import { type Network, useNetwork } from '@/core/network';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';
import { demandedMemo, isTonRecipient, TOP_UP_MEMO } from '@/sync/card/directDeposit';
import { type NuvelaAccountsResult, useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import { Address } from '@/ton/address';

/** An account of the card service as a recipient. */
export interface NuvelaAccountTarget {
  address: Address;
  /** The comment that a transfer there must carry. */
  memo?: string;
  name?: string | null;
  accountIndex: number;
  accountType: NonNullable<GeneralNuvelaAccount['type']>;
  /** Absent for an account in TON. */
  jettonMaster?: string;
  symbol: string;
}

/** Throws for an account without a TON address. */
export const mapNuvelaAccountTarget = (account: GeneralNuvelaAccount): NuvelaAccountTarget => ({
  address: Address.parse(account.address ?? ''),
  memo: account.cryptoCurrency?.ticker === 'TON' ? TOP_UP_MEMO : undefined,
  name: account.name,
  accountIndex: account.accountIndex,
  accountType: account.type ?? 'crypto',
  jettonMaster: account.cryptoCurrency?.tokenContract,
  symbol: account.cryptoCurrency?.ticker ?? '',
});

/** Undefined for an account that a plain transfer doesn't top up. */
export const nuvelaTargetOf = (account: GeneralNuvelaAccount, network: Network): NuvelaAccountTarget | undefined =>
  isTonRecipient(account, network) ? { ...mapNuvelaAccountTarget(account), memo: demandedMemo(account) } : undefined;

export const nuvelaTargetsOf = ({ accounts }: NuvelaAccountsResult, network: Network): NuvelaAccountTarget[] =>
  accounts.flatMap((account) => nuvelaTargetOf(account, network) ?? []);

/** Those of a wallet's accounts at the card service that a plain transfer tops up. */
export function useNuvelaAccountTargets(address: Address | string): NuvelaAccountTarget[] {
  const network = useNetwork();
  const accounts = useNuvelaAccounts(address);
  return accounts ? nuvelaTargetsOf(accounts, network) : [];
}
