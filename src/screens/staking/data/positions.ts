import { queryOptions, skipToken, useQueries, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { postToService } from '@/core/service/serviceApi';
import { addressKey } from '@/sync/cache/addressKey';
import { queries } from '@/sync/cache/queries';
import { type KnownPools, knownNominatorPools, useKnownPools } from '@/sync/parties/knownPools';
import { bigAmount, HALF_A_MINUTE, type Member } from '@/sync/staking/fields';
import { memberQueries, type StakingPoolMember } from '@/sync/staking/nominatorPool';
import { parseAddress } from '@/ton/address';
import { hasAnything } from './position';

const positionsSchema = z.record(
  z.string(),
  z.object({ balance: bigAmount, pendingDeposit: bigAmount, pendingWithdraw: bigAmount, withdraw: bigAmount }),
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

interface Positions {
  /** Those in which the member has anything, in the order of the known pools. Undefined until all are known. */
  positions: StakingPoolMember[] | undefined;
  /** Whether the pools have said so themselves. The service may be late, and not know of a stake yet. */
  isSure: boolean;
}

type Answer = StakingPoolMember | null | undefined;
const answersOf = (results: { data?: Answer }[]): Answer[] => results.map(({ data }) => data);

/** What the nominator pools say of a member. For those that haven't answered, what the service knows. */
export function useStakingActive(member: Member): Positions {
  const network = useNetwork();
  const pools = useKnownPools(network.isTestnet);
  const answers = useQueries({ queries: memberQueries(member, network), combine: answersOf });
  const isSure = !answers.includes(undefined);
  const { data: listed } = useQuery({ ...stakingActiveQuery(member, pools, network), enabled: !isSure });
  if (!isSure && !listed) return { positions: undefined, isSure };
  const positions = [...knownNominatorPools(network.isTestnet).keys()].flatMap((key, at) => {
    const position = answers[at] === undefined ? listed?.find(({ pool }) => pool === key) : answers[at];
    return position && hasAnything(position) ? position : [];
  });
  return { positions, isSure };
}
