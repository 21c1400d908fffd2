import { useQuery } from '@tanstack/react-query';
import { type Network, solanaNetworkName } from '@/core/network';
import { SIGNATURE_FEE, type SolanaOrder } from '@/solana/order';
import { queries } from '@/sync/cache/queries';
import { solanaClients } from '@/sync/solana/solanaClients';
import { buildSolanaTransaction } from './buildSolanaTransaction';
import { payerShortfall } from './payerShortfall';
import { isNetworkFailure } from './solanaErrors';

/** The unsigned transaction of an order, to be priced. It fails only for an order that can't succeed. */
export const useSolanaTransactionFromOrder = (order: SolanaOrder, sender: string, network: Network) =>
  useQuery({
    queryKey: queries.solanaOrder(
      solanaNetworkName(network),
      sender,
      JSON.stringify(order, (_, value) => (typeof value === 'bigint' ? `${value}` : value)),
    ),
    async queryFn() {
      const nodes = solanaClients(network);
      const [built, shortfall] = await Promise.all([
        buildSolanaTransaction({ order, sender, solanaClients: nodes }),
        // A link may ask for any amount. Of tokens the building looks at this.
        order.token ? null : payerShortfall(sender, order.amount + SIGNATURE_FEE, nodes),
      ]);
      if (shortfall) throw shortfall;
      return built;
    },
    retry: (_, error) => isNetworkFailure(error),
    // Tokens move, and token accounts are opened and closed. The screen that has just paid the same may still be closing.
    gcTime: 0,
    refetchOnMount: 'always',
  });
