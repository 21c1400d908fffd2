export interface SolanaAccountBalance {
  /** Lamports. */
  balance: bigint;
  address: string;
}

/** Null until it is known. */
export const useSolanaAccount = (_address: string): SolanaAccountBalance | null => null;
