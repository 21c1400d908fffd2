import { useAccountLite } from '@/sync/chain/accountLite';
import { HintsPrefetcher } from '@/sync/jettons/HintsPrefetcher';
import type { Address } from '@/ton/address';

/** Reads what a wallet holds, and tries until it knows. `addWallets` and home find it in the cache. Draws nothing. */
export function HoldingsPrefetcher({ address }: { address: Address }) {
  useAccountLite(address);
  return <HintsPrefetcher address={address} />;
}
