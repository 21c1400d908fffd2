import { useEffect, useState } from 'react';
import type { Network } from '@/core/network';
import type { SolanaOrder } from '@/solana/order';
import { solanaClients } from '@/sync/solana/solanaClients';
import { type BuiltTransaction, buildSolanaTransaction } from './buildSolanaTransaction';

/** The unsigned transaction of an order, to be priced. Undefined while it is built, and when that fails. */
export function useSolanaTransactionFromOrder(order: SolanaOrder, sender: string, network: Network) {
  const [built, setBuilt] = useState<BuiltTransaction>();
  useEffect(() => {
    let isWanted = true;
    buildSolanaTransaction({ order, sender, solanaClients: solanaClients(network) }).then(
      (built) => isWanted && setBuilt(built),
      // Confirm meets the same failure, and tells it.
      () => {},
    );
    return () => {
      isWanted = false;
      setBuilt(undefined);
    };
  }, [order, sender, network]);
  return built;
}
