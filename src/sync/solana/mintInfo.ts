import { queryOptions } from '@tanstack/react-query';
import { type Network, solanaNetworkName } from '@/core/network';
import { decimalsOfMint, mintOfTokenAccount } from '@/solana/tokenAccounts';
import { queries } from '../cache/queries';
import { fetchOnce } from '../cache/queryClient';
import { knownSolanaTokens } from '../jettons/solanaTokens';
import { solanaClients } from './solanaClients';

function readAccount(address: string, network: Network) {
  const { client, publicClient } = solanaClients(network);
  return client.getAccountInfo(address).catch(() => publicClient.getAccountInfo(address));
}

/** Which token an account holds. Null for one that is no token account, or not yet. */
export const accountMintQuery = (account: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaAccountMint(solanaNetworkName(network), account),
    queryFn: async () => mintOfTokenAccount(await readAccount(account, network)),
    // An account can be closed, and made again for another token.
    gcTime: 0,
  });

/** A mint's decimals never change, so they are read once. */
export const mintInfoQuery = (mint: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaMint(solanaNetworkName(network), mint),
    async queryFn() {
      const decimals = decimalsOfMint(await readAccount(mint, network));
      if (decimals === null) throw new Error('The address is no mint');
      return { decimals };
    },
  });

/** Raises when the mint can't be read, or is none. */
export const mintInfo = async (mint: string, network: Network): Promise<{ decimals: number }> =>
  knownSolanaTokens.get(mint) ?? fetchOnce(mintInfoQuery(mint, network));
