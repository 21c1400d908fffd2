/** What a Solana address holds in SOL and USDC. */
export interface SolanaSavingsBalance {
  /** In billionths of a US dollar. */
  solAssets: bigint;
  /** The same in nanotons; 0 without a price of TON. */
  solAssetsToTon: bigint;
}

const nothing: SolanaSavingsBalance = { solAssets: 0n, solAssetsToTon: 0n };

export const useSolanaSavingsBalance = (_address: string, _skip?: boolean): SolanaSavingsBalance => nothing;
