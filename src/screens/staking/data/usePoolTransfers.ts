import { useNetwork } from '@/core/network';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { usePendingTransactions } from '@/sync/transfers/pendingTransfers';
import type { Address } from '@/ton/address';

/** An owner's transfers that are on their way to one of a pool's accounts, or through it. */
export function usePoolTransfers(owner: string, targets: readonly Address[]): PendingTransaction[] {
  const [records] = usePendingTransactions(owner, useNetwork().isTestnet);
  return records.filter(({ address, messageTarget }) =>
    targets.some((target) => address?.equals(target) || messageTarget?.equals(target)),
  );
}
