/*
 * Keeps an opened preview of a pending transfer up to date. Each hook looks in the wallet's
 * records on the current network for the one with the opened record's `id`, and lets `useNewest`
 * settle between the two. When none matches, it gets undefined beside the opened one.
 */
import { useNetwork } from '@/core/network';
import { useNewest } from '@/navigation/useNewest';
import type { PendingSolanaTransaction, PendingTransaction } from '@/sync/transfers/pendingRecords';
import { useHistoryRecords, useSolanaHistoryRecords } from '@/sync/transfers/pendingTransfers';
import type { Address } from '@/ton/address';

export function useFollowedRecord(opened: PendingTransaction, owner: Address): PendingTransaction {
  const records = useHistoryRecords(owner, useNetwork().isTestnet);
  return useNewest(
    opened,
    records.find(({ id }) => id === opened.id),
  );
}

export function useFollowedSolanaRecord(opened: PendingSolanaTransaction, owner: string): PendingSolanaTransaction {
  const records = useSolanaHistoryRecords(owner, useNetwork().isTestnet);
  return useNewest(
    opened,
    records.find(({ id }) => id === opened.id),
  );
}
