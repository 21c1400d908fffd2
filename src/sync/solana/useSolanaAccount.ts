import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, solanaNetworkName, useNetwork } from '@/core/network';
import { amountSchema, askSolanaService, whileWatched } from '@/core/service/askSolanaService';
import { queries } from '../cache/queries';

export interface SolanaAccountBalance {
  /** Lamports. */
  balance: bigint;
  address: string;
}

const accountSchema = z.object({ balance: amountSchema, address: z.string() });

const solanaAccountQuery = (address: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaAccount(address, solanaNetworkName(network)).wallet,
    queryFn: () => askSolanaService(`/solana/account/${solanaNetworkName(network)}`, { address }, accountSchema),
    ...whileWatched,
  });

/** Undefined until it has been read. For an empty address nothing is asked. */
export function useSolanaAccount(address: string): SolanaAccountBalance | undefined {
  const { data } = useQuery({ ...solanaAccountQuery(address, useNetwork()), enabled: !!address });
  return data && { balance: BigInt(data.balance), address: data.address };
}
