/*
 * Parameters for the routes of a single transaction: the caller hands over the whole record it
 * holds, and the jetton form adds owner, master and wallet as text.
 */
import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';

export interface TransactionParams {
  transaction: TonTransaction;
}

export interface JettonTransactionParams {
  transaction: JettonTransfer;
  /** These three are friendly addresses. */
  owner: string;
  master: string;
  wallet: string;
}

export interface PendingTxPreviewParams {
  transaction: PendingTransaction;
  /** Picks the route. */
  isLedger?: boolean;
}
