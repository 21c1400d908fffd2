import { useQueries } from '@tanstack/react-query';
import { sumOf } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { Address } from '@/ton/address';
import type { PoolPosition } from '@/ton/contracts/nominatorPool';
import { knownNominatorPools, useKnownPools } from '../parties/knownPools';
import { memberQueries } from './nominatorPool';
import { type StakingWalletConfig, useStakingWalletConfig } from './walletConfig';

/** Stakes in the known pools, in nanotons. The shares of the liquid pool and of USDe are tokens, and count 0 here. */
export interface Staking {
  /** In the order of the known pools. A balance is undefined until it has been read. */
  pools: { address: Address; balance: bigint | undefined }[];
  /** Undefined until every nominator pool has answered. */
  total: bigint | undefined;
  config: StakingWalletConfig | undefined;
}

/** All that the member could take out. A pending withdrawal is still part of the balance. */
export const wholeStake = (position: PoolPosition | null | undefined): bigint =>
  position ? position.balance + position.pendingDeposit + position.withdraw : 0n;

/** `stakes` has an entry for each nominator pool. */
export function calculatePoolsAndTotal(known: Iterable<string>, stakes: ReadonlyMap<string, bigint | undefined>) {
  const pools = Array.from(known, (pool) => ({
    address: Address.parse(pool),
    balance: stakes.has(pool) ? stakes.get(pool) : 0n,
  }));
  return { pools, total: sumOf(pools.map(({ balance }) => balance)) };
}

const stakesOf = (results: { data?: PoolPosition | null }[]) =>
  results.map(({ data }) => (data === undefined ? undefined : wholeStake(data)));

export function useStaking(address: Address): Staking {
  const network = useNetwork();
  const known = useKnownPools(network.isTestnet);
  const config = useStakingWalletConfig(address) ?? undefined;
  const stakes = useQueries({ queries: memberQueries(address, network), combine: stakesOf });
  const byPool = Array.from(knownNominatorPools(network.isTestnet).keys(), (pool, at) => [pool, stakes[at]] as const);
  return { ...calculatePoolsAndTotal(known.keys(), new Map(byPool)), config };
}
