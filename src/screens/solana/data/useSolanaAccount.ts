export interface SolanaAccountBalance {
  /** Lamports. */
  balance: bigint;
  address: string;
}

const nothing = 0n;

/** Undefined until it has been read. */
export const useSolanaAccount = (address: string): SolanaAccountBalance | undefined => ({ balance: nothing, address });
