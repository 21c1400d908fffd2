import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import type { ForcedAvatarChoice } from '@/sync/parties/forcedAvatar';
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
  forceAvatar?: ForcedAvatarChoice | null;
  /** Picks the route. */
  isLedger?: boolean;
}
