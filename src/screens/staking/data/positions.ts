import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { postToService } from '@/core/service/serviceApi';
import { addressKey } from '@/sync/cache/addressKey';
import { queries } from '@/sync/cache/queries';
import { type KnownPools, useKnownPools } from '@/sync/parties/knownPools';
import { bigAmount, HALF_A_MINUTE, type Member } from '@/sync/staking/fields';
import type { StakingPoolMember } from '@/sync/staking/nominatorPool';
import { parseAddress } from '@/ton/address';

/** 0 for a text that is no amount. */
const safeParseBigInt = (text: string): bigint => bigAmount.safeParse(text).data ?? 0n;

const amount = z.string().transform(safeParseBigInt);
const positionsSchema = z.record(
  z.string(),
  z.object({ balance: amount, pendingDeposit: amount, pendingWithdraw: amount, withdraw: amount }),
);

/** In the service's order. An entry whose key is no address is dropped alone. */
export async function fetchStakingActive(
  address: string,
  pools: string[],
  network: Network,
): Promise<StakingPoolMember[]> {
  const body = { isTestnet: network.isTestnet, address, pools };
  const positions = await postToService('/staking/member/info', body, positionsSchema, { invalid: 'Invalid response' });
  return Object.entries(positions).flatMap(([pool, position]) =>
    parseAddress(pool) ? { ...position, pool: addressKey(pool, network) } : [],
  );
}

export function stakingActiveQuery(member: Member, pools: KnownPools, network: Network) {
  const key = addressKey(member ?? '', network);
  return queryOptions({
    queryKey: queries.stakingAccountInfo(key),
    queryFn: key ? () => fetchStakingActive(key, [...pools.keys()], network) : skipToken,
    staleTime: HALF_A_MINUTE,
    refetchOnMount: true,
  });
}

/** The pools in which the service knows of anything that the member has. Undefined until it has answered. */
export function useStakingActive(member: Member): StakingPoolMember[] | undefined {
  const network = useNetwork();
  const pools = useKnownPools(network.isTestnet);
  return useQuery(stakingActiveQuery(member, pools, network)).data;
}
