/*
 * Reads how many lamports a Solana address holds and shares the answer through the query cache,
 * keyed by address and network. The cached form is decimal text, and the hook turns it into a
 * bigint for its callers.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { type Network, solanaNetworkName, useNetwork } from '@/core/network';
import { whileWatched } from '@/core/service/askSolanaService';
import { queries } from '../cache/queries';
import { askSolanaNode } from './solanaClients';

export interface SolanaAccountBalance {
  /** Lamports. */
  balance: bigint;
  address: string;
}

const solanaAccountQuery = (address: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaAccount(address, solanaNetworkName(network)).wallet,
    async queryFn() {
      const account = await askSolanaNode(network, (client) => client.getAccountInfo(address));
      // JSON has no bigint, so the balance is kept as text. An address without an account yields
      // "0", not an error.
      return { balance: `${account?.lamports ?? 0}`, address };
    },
    ...whileWatched,
  });

/** Undefined until it has been read. For an empty address nothing is asked. */
export function useSolanaAccount(address: string): SolanaAccountBalance | undefined {
  const { data } = useQuery({ ...solanaAccountQuery(address, useNetwork()), enabled: !!address });
  return data && { balance: BigInt(data.balance), address: data.address };
}
