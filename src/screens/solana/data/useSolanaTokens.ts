/** A token that a Solana address holds. */
export interface SolanaTokenBalance {
  /** The mint. */
  address: string;
  symbol: string;
  name: string;
  decimals: number;
  logoURI?: string | null;
  /** In base units, in decimal digits. */
  amount: string;
  /** In whole tokens. */
  uiAmount?: number | null;
}

const none: readonly SolanaTokenBalance[] = [];

/** In the service's order. Undefined until they are known; with `skip`, which hardware wallets set, there are none. */
export const useSolanaTokens = (_address: string, _skip?: boolean): readonly SolanaTokenBalance[] | undefined => none;
