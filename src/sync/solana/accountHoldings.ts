import { queryOptions, useQuery } from '@tanstack/react-query';
import { type Network, solanaNetworkName, useNetwork } from '@/core/network';
import { whileWatched } from '@/core/service/askSolanaService';
import { isSolanaAddress } from '@/solana/address';
import { associatedTokenAddress, tokensIn } from '@/solana/tokenAccounts';
import { queries } from '../cache/queries';
import { askSolanaNode } from './solanaClients';
import { useSolanaToken } from './useSolanaTokens';

/** All that any one account holds. Null for one that isn't there, or not yet. */
export const accountHoldingsQuery = (address: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaAccountHoldings(solanaNetworkName(network), address),
    queryFn: () =>
      askSolanaNode(network, async (client) => {
        const account = await client.getAccountInfo(address);
        if (!account) return null;
        const { lamports, data } = account;
        const excess = lamports - (await client.getMinimumBalanceForRentExemption(data.length));
        return { lamports, excess: excess > 0n ? excess : 0n, ...tokensIn(account) };
      }),
    // An account can be closed, and made again for another token.
    gcTime: 0,
  });

const NOTHING = 0n;

/**
 * What an owner has of a token, in base units. Of one that the service's list lacks, or while there is no list, the chain tells
 * it. Undefined until it has been read, and for an empty owner or mint.
 */
export function useTokenBalance(owner: string, mint: string | null): bigint | undefined {
  const listed = useSolanaToken(owner, mint);
  const isAsked = !listed && !!owner && !!mint && isSolanaAddress(mint);
  const account = isAsked ? associatedTokenAddress(owner, mint) : '';
  const { data } = useQuery({ ...accountHoldingsQuery(account, useNetwork()), ...whileWatched, enabled: isAsked });
  if (listed) return BigInt(listed.amount);
  return data === undefined ? undefined : (data?.owner === owner && data.tokens) || NOTHING;
}
