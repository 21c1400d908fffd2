export interface TransactionParams {
  transaction: unknown;
}

export interface JettonTransactionParams {
  transaction: unknown;
  /** These three are friendly addresses. */
  owner: string;
  master: string;
  wallet: string;
}

export interface PendingTxPreviewParams {
  transaction: unknown;
  timedOut?: boolean;
  forceAvatar?: string;
  isLedgerTarget?: boolean;
  /** Picks the route. */
  isLedger?: boolean;
}
