import { queryOptions } from '@tanstack/react-query';
import { type Network, solanaNetworkName } from '@/core/network';
import { tokensIn } from '@/solana/tokenAccounts';
import { queries } from '../cache/queries';
import { askSolanaNode } from './solanaClients';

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
