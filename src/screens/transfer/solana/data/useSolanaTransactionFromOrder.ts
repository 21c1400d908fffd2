import { useQuery } from '@tanstack/react-query';
import { type Network, solanaNetworkName } from '@/core/network';
import type { SolanaOrder } from '@/solana/order';
import { queries } from '@/sync/cache/queries';
import { solanaClients } from '@/sync/solana/solanaClients';
import { buildSolanaTransaction } from './buildSolanaTransaction';
import { isNetworkFailure } from './solanaErrors';

/** The unsigned transaction of an order, to be priced. It fails only for an order that can't succeed. */
export const useSolanaTransactionFromOrder = (order: SolanaOrder, sender: string, network: Network) =>
  useQuery({
    queryKey: queries.solanaOrder(
      solanaNetworkName(network),
      sender,
      JSON.stringify(order, (_, value) => (typeof value === 'bigint' ? `${value}` : value)),
    ),
    queryFn: () => buildSolanaTransaction({ order, sender, solanaClients: solanaClients(network) }),
    retry: (_, error) => isNetworkFailure(error),
    // Tokens move, and token accounts are opened and closed.
    gcTime: 0,
  });
