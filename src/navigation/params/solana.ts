/** Addresses and mints are Base58 texts. */
export interface SolanaWalletParams {
  owner: string;
}

export interface SolanaTokenWalletParams {
  owner: string;
  mint: string;
}

type Callback = (ok: boolean, signature: string | null) => void;

/** Transactions and messages are in Base64. */
export type SolanaTransferParams =
  | { type: 'order'; order: unknown; callback?: Callback }
  | {
      type: 'transaction';
      transaction: string;
      app?: { label?: string; image?: string; domain?: string; message?: string };
      callback?: Callback;
    }
  | { type: 'message'; message: string; callback: Callback }
  | { type: 'versioned-transaction'; transaction: string; callback: Callback };

export interface SolanaTransactionParams {
  owner: string;
  transaction: unknown;
  transfer: { type: 'native' | 'token'; data: unknown };
}

export interface PendingSolanaTransactionParams {
  owner: string;
  transaction: unknown;
  statusText: string;
}
