/*
 * Finds out how many decimals a mint has. `mintInfo` looks among the known tokens first and runs
 * the query only for the others. The network's name is part of the query's key, which keeps the
 * networks' answers apart.
 */
import { queryOptions } from '@tanstack/react-query';
import { type Network, solanaNetworkName } from '@/core/network';
import { decimalsOfMint } from '@/solana/tokenAccounts';
import { queries } from '@/sync/cache/queries';
import { fetchOnce } from '@/sync/cache/queryClient';
import { knownSolanaTokens } from '@/sync/jettons/solanaTokens';
import { solanaClients } from './solanaClients';

/** A mint's decimals never change, so they are read once. */
export const mintInfoQuery = (mint: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaMint(solanaNetworkName(network), mint),
    async queryFn() {
      const { client, publicClient } = solanaClients(network);
      // The public client is asked only if the first one rejects, not if its answer turns out to
      // be no mint.
      const decimals = decimalsOfMint(await client.getAccountInfo(mint).catch(() => publicClient.getAccountInfo(mint)));
      // Thrown rather than returned, so that the query fails and no null is cached as an answer.
      if (decimals === null) throw new Error('The address is no mint');
      return { decimals };
    },
  });

/** Raises when the mint can't be read, or is none. */
export const mintInfo = async (mint: string, network: Network): Promise<{ decimals: number }> =>
  knownSolanaTokens.get(mint) ?? fetchOnce(mintInfoQuery(mint, network));
