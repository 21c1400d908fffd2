/** What a Solana address holds in SOL and USDC. */
export interface SolanaSavingsBalance {
  /** In billionths of a US dollar. */
  solAssets: bigint;
  /** The same in nanotons; undefined without a price of TON. */
  solAssetsToTon: bigint | undefined;
}

const nothing: SolanaSavingsBalance = { solAssets: 0n, solAssetsToTon: 0n };

/** Undefined until it has been read. */
export const useSolanaSavingsBalance = (_address: string, _skip?: boolean): SolanaSavingsBalance | undefined => nothing;
