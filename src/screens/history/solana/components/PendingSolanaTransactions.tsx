/*
 * Lists a wallet's pending Solana records on the current network as rows on home's card.
 * `PendingBlock` stays mounted with no records and only its group goes away, while its key makes a
 * change of wallet start a fresh block.
 */
import { useNetwork } from '@/core/network';
import { usePendingSolanaTransactions } from '@/sync/transfers/pendingTransfers';
import { PendingBlock, PendingGroup } from '../../pending/components/PendingBlock';
import { PendingSolanaTransactionView } from './PendingSolanaTransactionView';

/** The Solana transfers of a wallet that are under way, as a block of home. */
export function PendingSolanaTransactions({ solanaAddress }: { solanaAddress: string }) {
  const [records] = usePendingSolanaTransactions(solanaAddress, useNetwork().isTestnet);
  return (
    <PendingBlock key={solanaAddress}>
      {records.length > 0 ? (
        <PendingGroup isOnCard>
          {records.map((record) => (
            <PendingSolanaTransactionView key={record.id} transaction={record} owner={solanaAddress} isOnCard />
          ))}
        </PendingGroup>
      ) : null}
    </PendingBlock>
  );
}
