import type { Address } from '@/ton/address';

/** Stakes in the known pools, in nanotons. */
export interface Staking {
  /** In the order of the known pools. */
  pools: readonly { address: Address; balance: bigint }[];
  total: bigint;
  /** The pools on offer for this wallet. */
  config?: { pools: readonly string[]; recommended: string };
}

const nothing: Staking = { pools: [], total: 0n };

/** By default of the selected account. Undefined until it has been read. */
export const useStaking = (_address?: Address): Staking | undefined => nothing;
