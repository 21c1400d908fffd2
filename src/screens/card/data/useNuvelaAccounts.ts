import type { Address } from '@/ton/address';

/** A spending or trust account of the card service. */
export interface NuvelaAccount {
  id: string;
  /** On its network. */
  address?: string | null;
  type?: 'crypto' | 'vesting';
  name?: string | null;
  /** 1 is the main account. */
  accountIndex: number;
  /** In base units, in decimal digits. */
  balance: string;
  cryptoCurrency?: { ticker: string; decimals: number; tokenContract?: string };
  network: 'ton-mainnet' | 'ton-testnet' | 'solana';
  contract: string;
  createdAt?: string | null;
}

export interface NuvelaAccounts {
  accounts: readonly NuvelaAccount[];
  /** The holder's own list, or what anybody may know of the address. */
  type: 'private' | 'public';
  /** Only in a private list. */
  prepaidCards?: readonly { id: string }[];
}

const none: NuvelaAccounts = { accounts: [], type: 'public' };

/** Undefined until they are known, and without an address. */
export const useNuvelaAccounts = (
  _address: Address | string | undefined,
  _solanaAddress?: string,
): NuvelaAccounts | undefined => none;
