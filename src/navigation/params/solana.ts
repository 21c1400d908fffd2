import type { SolanaOrder, SolanaRequestingApp } from '@/solana/order';
import type { SolanaTransaction, SolanaTransfer } from '@/sync/history/transactionRecords';
import type { PendingSolanaTransaction } from '@/sync/transfers/pendingRecords';
import type { AskedByLink, IsDue } from './transfer';

/** Addresses and mints are Base58 texts. */
export interface SolanaWalletParams {
  owner: string;
}

export interface SolanaTokenWalletParams {
  owner: string;
  mint: string;
}

/** The signature is in Base58 for an order, and in Base64 for what others built. */
type SolanaCallback = (ok: boolean, signature: string | null) => void;

/** Transactions and messages are in Base64, `validUntil` is in Unix seconds. */
export type SolanaTransferParams = AskedByLink & SolanaTransferKinds;

type SolanaTransferKinds =
  | { type: 'order'; order: SolanaOrder; callback?: SolanaCallback; validUntil?: number; isDue?: IsDue }
  | { type: 'transaction'; transaction: string; app?: SolanaRequestingApp; callback?: SolanaCallback }
  | { type: 'message'; message: string; app?: SolanaRequestingApp; callback: SolanaCallback }
  | { type: 'versioned-transaction'; transaction: string; app?: SolanaRequestingApp; callback: SolanaCallback };

export interface SolanaTransactionParams {
  owner: string;
  transaction: SolanaTransaction;
  transfer: SolanaTransfer;
}

export interface PendingSolanaTransactionParams {
  owner: string;
  transaction: PendingSolanaTransaction;
}
