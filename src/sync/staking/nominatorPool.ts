import { type QueryKey, queryOptions, skipToken, useQueries, useQuery } from '@tanstack/react-query';
import { type Network, useNetwork } from '@/core/network';
import { Address } from '@/ton/address';
import { HttpError } from '@/ton/client/http';
import { ExitCodeError } from '@/ton/client/provider';
import {
  NominatorPool,
  type PoolPosition,
  type StakingPoolParams,
  type StakingPoolStatus,
} from '@/ton/contracts/nominatorPool';
import { lastBlock } from '../blocks/lastBlock';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { queryClient, touch } from '../cache/queryClient';
import { tonClient } from '../chain/clients';
import { knownNominatorPools } from '../parties/knownPools';
import { HALF_A_MINUTE, type Member } from './fields';

type Pool = Address | string;

export interface StakingPoolMember extends PoolPosition {
  /** In the network's friendly form. */
  pool: string;
}

export interface StakingPool {
  params: StakingPoolParams;
  status: StakingPoolStatus;
  /** Undefined until it has been read. */
  member: StakingPoolMember | null | undefined;
}

const openAt = (seqno: number, pool: string, network: Network) =>
  tonClient(network).openAt(seqno, new NominatorPool(Address.parse(pool)));

/** Null only where no contract stands: a pool whose method fails may well hold a stake. */
export async function fetchStakingMemberQueryFn(
  pool: string,
  member: Address,
  network: Network,
  seqno: number,
): Promise<StakingPoolMember | null> {
  const contract = openAt(seqno, pool, network);
  try {
    return { ...(await contract.getMember(member)), pool };
  } catch (error) {
    if (error instanceof HttpError || (await tonClient(network).isContractDeployed(seqno, contract.address))) {
      throw error;
    }
    return null;
  }
}

const fetchStakingParamsQueryFn = async (pool: string, network: Network) =>
  openAt(await lastBlock(network), pool, network).getParams();

const fetchStakingStatusQueryFn = async (pool: string, network: Network) =>
  openAt(await lastBlock(network), pool, network).getStakingStatus();

export function stakingPoolMemberQuery(pool: Pool, member: Member, network: Network) {
  const key = addressKey(pool, network);
  return queryOptions({
    queryKey: queries.stakingMember(key, addressKey(member ?? '', network)),
    queryFn: member ? async () => fetchStakingMemberQueryFn(key, member, network, await lastBlock(network)) : skipToken,
    staleTime: HALF_A_MINUTE,
    refetchOnMount: true,
    // What a cycle earned is in no message to the member.
    refetchOnWindowFocus: true,
  });
}

export function stakingPoolParamsQuery(pool: Pool | undefined, network: Network) {
  const key = addressKey(pool ?? '', network);
  return queryOptions({
    queryKey: queries.account(key).stakingPool.params,
    queryFn: key ? () => fetchStakingParamsQueryFn(key, network) : skipToken,
    refetchOnMount: true,
  });
}

/** What it has earned is in no message to the members. */
function onCycleEnded(pool: string): void {
  for (const query of queryClient.getQueryCache().findAll({ queryKey: queries.stakingMembers(pool) })) touch(query);
}

function stakingPoolStatusQuery(pool: Pool | undefined, network: Network) {
  const key = addressKey(pool ?? '', network);
  const queryKey = queries.account(key).stakingPool.status;
  const read = async () => {
    const wasLocked = queryClient.getQueryData<StakingPoolStatus>(queryKey)?.locked;
    const status = await fetchStakingStatusQueryFn(key, network);
    if (wasLocked && !status.locked) onCycleEnded(key);
    return status;
  };
  return queryOptions({ queryKey, queryFn: key ? read : skipToken, refetchOnMount: true });
}

/** One for each known nominator pool, in the table's order. */
export const memberQueries = (member: Member, network: Network) =>
  Array.from(knownNominatorPools(network.isTestnet).keys(), (pool) => stakingPoolMemberQuery(pool, member, network));

/** What a pull on a pool's screen reads again. */
export const poolKeys = (pool: Pool, member: Member, network: Network): QueryKey[] => [
  queries.stakingWalletConfig(addressKey(member ?? '', network)),
  stakingPoolParamsQuery(pool, network).queryKey,
  stakingPoolStatusQuery(pool, network).queryKey,
  stakingPoolMemberQuery(pool, member, network).queryKey,
];

/** Undefined until it has been read; null without a member. */
export function useStakingPoolMember(pool: Pool | undefined, member: Member): StakingPoolMember | null | undefined {
  const { data } = useQuery(stakingPoolMemberQuery(pool ?? '', pool ? member : null, useNetwork()));
  return member ? data : null;
}

const thoseRead = (results: { data?: StakingPoolMember | null }[]) => results.flatMap(({ data }) => data ?? []);

/** The positions in the known nominator pools that have been read, empty ones too, in the table's order. */
export const useStakingPoolMembers = (member: Member): StakingPoolMember[] =>
  useQueries({ queries: memberQueries(member, useNetwork()), combine: thoseRead });

/** Undefined until they have been read; null if the pool has answered that it has none. */
export function useStakingPoolParams(pool: Pool | undefined): StakingPoolParams | null | undefined {
  const { data, failureReason } = useQuery(stakingPoolParamsQuery(pool, useNetwork()));
  return data ?? (failureReason instanceof ExitCodeError ? null : undefined);
}

export const useStakingPoolStatus = (pool: Pool | undefined): StakingPoolStatus | undefined =>
  useQuery(stakingPoolStatusQuery(pool, useNetwork())).data;

/** Null until terms and status are both there, and without a pool. */
export function useStakingPool(pool: Pool | undefined, member: Member): StakingPool | null {
  const params = useStakingPoolParams(pool);
  const status = useStakingPoolStatus(pool);
  const position = useStakingPoolMember(pool, member);
  return params && status ? { params, status, member: position } : null;
}
