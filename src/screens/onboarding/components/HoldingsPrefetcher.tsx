import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { coinsQuery, tokensQuery } from '../data/holdings';

/** Reads what a wallet holds, and tries until it knows. `addWallets` and home find it in the cache. Draws nothing. */
export function HoldingsPrefetcher({ address }: { address: Address }): null {
  const network = useNetwork();
  useQuery({ ...coinsQuery(address, network), notifyOnChangeProps: [] });
  useQuery({ ...tokensQuery(address, network), notifyOnChangeProps: [] });
  return null;
}
