/** Who asks for a payment or a signature. Only `domain` is the wallet's own knowledge; the rest is the asker's word. */
export interface SolanaRequestingApp {
  label?: string;
  image?: string;
  domain?: string;
  message?: string;
}

/** What is to be sent. Addresses are in Base58. */
export interface SolanaOrder {
  type: 'solana';
  /** A wallet; for tokens also a token account. */
  target: string;
  /** Whether the target was one when it was last paid, if it was: it has to be the same still. */
  isTokenAccount?: boolean;
  /** Lamports, or base units of the token. */
  amount: bigint;
  /** Null for SOL. With other decimals than these the chain doesn't take the payment. */
  token: { mint: string; decimals: number } | null;
  comment: string | null;
  /** The keys by which a shop finds its payment. */
  reference?: string[];
  app?: SolanaRequestingApp;
}

/** A transaction as it travels, legacy or versioned. A signature that is still missing is 64 zeros. */
export type WireTransaction = Uint8Array;

/** In lamports, for each signature of a transaction. */
export const SIGNATURE_FEE = 5000n;

/** No node takes more. */
export const MAX_TRANSACTION_BYTES = 1232;
