import type { UnifiedPendingSolanaTransaction, UnifiedSolanaTransaction } from '@/sync/history/unified';

interface UnifiedSolanaTransactionViewProps {
  item: UnifiedSolanaTransaction | UnifiedPendingSolanaTransaction;
  owner: string;
  /** SOL when absent. */
  asset?: { mint: string };
}

/** A Solana transfer as a row of a history. */
export const UnifiedSolanaTransactionView = (_props: UnifiedSolanaTransactionViewProps) => null;
