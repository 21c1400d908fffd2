import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, networkName, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { addressKey } from '@/sync/cache/addressKey';
import { queries } from '@/sync/cache/queries';
import { halfHourly } from '@/sync/staking/fields';
import { useLiquidStaking } from '@/sync/staking/liquidPool';
import type { Address } from '@/ton/address';
import { netApy } from './apyText';
import { askIndexer } from './indexer';
import { type StakingStatus, useStakingStatus } from './networkStatus';

const YEAR_MS = 31_536_000_000;
const invalid = 'Invalid apy';

const apySchema = z.object({ apy: z.string().transform(Number.parseFloat).pipe(z.number()) });
const pointsSchema = z.array(z.object({ poolApy: z.string(), globalApy: z.string(), time: z.string() }));
type PoolApyPoints = z.infer<typeof pointsSchema>;

const fetchApy = (network: Network) =>
  getFromService(`/net/${networkName(network)}/elections/latest/apy`, apySchema, { invalid });

export const stakingApyQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.stakingApy(networkName(network)),
    queryFn: () => fetchApy(network),
    ...halfHourly,
  });

/** What staking earns on the selected network, in percent a year. */
export const useStakingApy = (): { apy: number } | undefined => useQuery(stakingApyQuery(useNetwork())).data;

/** What the liquid pool leaves of that. */
export const useLiquidApy = (): number | undefined => netApy(useStakingApy()?.apy, useLiquidStaking()?.extras.poolFee);

export const fetchPoolApy = (address: string): Promise<PoolApyPoints> =>
  askIndexer('/indexer/pool/apy', pointsSchema, { body: { address, fixedPeriod: 'week' }, failed: invalid, invalid });

function poolApysQuery(pool: Address | string, network: Network) {
  const key = addressKey(pool, network);
  return queryOptions({
    queryKey: queries.stakingPoolApy(key),
    queryFn: () => fetchPoolApy(key),
    ...halfHourly,
  });
}

/**
 * What a year of elections like this one would earn, in percent with five decimals. A stake takes part in every second
 * round, whose length is given in milliseconds.
 */
export function calculateApy(totalStake: bigint, bonuses: bigint, validatorsElectedFor: number): string {
  if (totalStake <= 0n || validatorsElectedFor <= 0) return '0.00000';
  const periods = Math.floor(YEAR_MS / (2 * validatorsElectedFor));
  const rate = Number((bonuses * 1_000_000n) / totalStake) / 1_000_000;
  return (((1 + rate) ** periods - 1) * 100).toFixed(5);
}

type Elections = Pick<StakingStatus, 'electionsHistory' | 'startWorkTime' | 'validatorsElectedFor'>;

/** Of the last two rounds that have ended, newest first. 0 for one that is missing. */
export function lastTwoApys(status: Elections | undefined): [number, number] {
  if (!status) return [0, 0];
  const [first = 0, second = 0] = status.electionsHistory
    .filter(({ id }) => id * 1000 < status.startWorkTime)
    .map(({ totalStake, bonuses }) => Number(calculateApy(totalStake, bonuses, status.validatorsElectedFor)));
  return [first, second];
}

/** The pools take turns: one whose last point names the older round's yield staked in that round. */
export function poolApyOf(points: PoolApyPoints | undefined, status: Elections | undefined): number {
  const [first, second] = lastTwoApys(status);
  return Number.parseFloat(points?.at(-1)?.globalApy ?? '0') === second ? second : first;
}

/** A nominator pool's yield before its fee, in percent a year. 0 until it is known. */
export const usePoolApy = (pool: Address | string): number =>
  poolApyOf(useQuery(poolApysQuery(pool, useNetwork())).data, useStakingStatus());

/** What an estimate for a nominator pool counts with: the network's yield while the pool's own isn't known. */
export function useExpectedApy(pool: Address | string): number | undefined {
  const ofNetwork = useStakingApy()?.apy;
  return usePoolApy(pool) || ofNetwork;
}
