import type { Network } from '@/core/network';
import { accountLiteQuery } from '@/sync/chain/accountLite';
import { hintsFullQuery } from '@/sync/jettons/hints';
import type { Address } from '@/ton/address';

/** Long enough for home, which asks the same and keeps it. Of a wallet that the user leaves out, nothing stays. */
const passing = { gcTime: 60_000 };

export const coinsQuery = (address: Address, network: Network) => ({
  ...accountLiteQuery(address, network),
  ...passing,
});

export const tokensQuery = (address: Address, network: Network) => ({
  ...hintsFullQuery(address, network),
  ...passing,
});
