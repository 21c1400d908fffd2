/*
 * Shows a wallet's Solana history, pending and settled items together, for either SOL or one
 * token. The feed is asked for by the token's mint, then narrowed to items that have something to
 * show, and handed to the shared list with a row, a header and an empty state.
 */
import type { ReactElement } from 'react';
import type { SolanaReceiveParams } from '@/navigation/params/links';
import type { SolanaItem } from '@/sync/history/mergeFeeds';
import { movementsOf } from '@/sync/history/solanaMovements';
import { useUnifiedSolanaTransactions } from '@/sync/history/useHistory';
import { HistoryList } from '../../list/components/HistoryList';
import { TransactionsEmptyState } from '../../list/components/TransactionsEmptyState';
import { UnifiedSolanaTransactionView } from './UnifiedSolanaTransactionView';

interface SolanaTransactionsProps {
  owner: string;
  /** SOL when absent. */
  asset?: SolanaReceiveParams['asset'];
  header?: ReactElement;
}

/** The history of a wallet's SOL, or of one of its tokens. */
export function SolanaTransactions({ owner, asset, header }: SolanaTransactionsProps) {
  const feed = useUnifiedSolanaTransactions(owner, asset?.mint);
  const type = asset ? 'token' : 'native';
  // A settled transaction can be in the feed without moving the kind of asset shown, and is
  // dropped here, as its row would have no movement to draw. Pending items stay in any case, since
  // they have no settled data to read movements from.
  const transactions = feed.transactions.filter(
    (item) => item.type === 'pending' || movementsOf(item.data, owner, type).length > 0,
  );
  const renderRow = (item: SolanaItem) => <UnifiedSolanaTransactionView item={item} owner={owner} type={type} />;
  // Only `transactions` is replaced. The feed's other fields reach the list as they came from the
  // hook.
  return (
    <HistoryList
      feed={{ ...feed, transactions }}
      renderRow={renderRow}
      header={header}
      empty={<TransactionsEmptyState type="solana" addr={owner} asset={asset} />}
      endDistance={0.2}
    />
  );
}
