import { queryOptions } from '@tanstack/react-query';
import { type Network, solanaNetworkName } from '@/core/network';
import { decimalsOfMint } from '@/solana/tokenAccounts';
import { HttpError } from '@/ton/client/http';
import { queries } from '../cache/queries';
import { fetchOnce } from '../cache/queryClient';
import { guardedSolanaTokens } from '../jettons/solanaTokens';
import { askSolanaNode } from './solanaClients';

/** A mint's decimals and its program never change, so they are read once. */
export const mintInfoQuery = (mint: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaMint(solanaNetworkName(network), mint),
    async queryFn() {
      const account = await askSolanaNode(network, (client) => client.getAccountInfo(mint));
      const decimals = decimalsOfMint(account);
      if (!account || decimals === null) throw new HttpError('The address is no mint', 404);
      return { decimals, program: account.owner };
    },
  });

/** Raises when the mint can't be read, or is none. */
export const mintInfo = async (mint: string, network: Network): Promise<{ decimals: number; program?: string }> =>
  guardedSolanaTokens.get(mint) ?? fetchOnce(mintInfoQuery(mint, network));
