import { useEffect, useState } from 'react';
import type { Network } from '@/core/network';
import type { SolanaOrder, WireTransaction } from '@/solana/order';
import { solanaClients } from '@/sync/solana/solanaClients';
import { buildSolanaTransaction } from './buildSolanaTransaction';

/** The unsigned transaction of an order, to be priced. Undefined while it is built, and when that fails. */
export function useSolanaTransactionFromOrder(order: SolanaOrder, sender: string, network: Network) {
  const [transaction, setTransaction] = useState<WireTransaction>();
  useEffect(() => {
    let isWanted = true;
    buildSolanaTransaction({ order, sender, solanaClients: solanaClients(network) }).then(
      (built) => isWanted && setTransaction(built.transaction),
      // Confirm meets the same failure, and tells it.
      () => {},
    );
    return () => {
      isWanted = false;
      setTransaction(undefined);
    };
  }, [order, sender, network]);
  return transaction;
}
