import { useState } from 'react';
import { useNetwork } from '@/core/network';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { usePendingTransactions } from '@/sync/transfers/pendingTransfers';
import type { Address } from '@/ton/address';
import { equalBytes } from '@/ton/bytes';

/** A record as it is now, or as it was last. Known by its hash: the next try at its sequence number has the same id. */
export function useFollowedRecord(opened: PendingTransaction, owner: Address): PendingTransaction {
  const [records] = usePendingTransactions(owner, useNetwork().isTestnet);
  const [last, setLast] = useState(opened);
  const current = records.find(({ hash }) => equalBytes(hash, opened.hash));
  if (current && current !== last) setLast(current);
  return current ?? last;
}
