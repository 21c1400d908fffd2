import { type QueryKey, queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { sumOf } from '@/core/money/amounts';
import { type Network, networkName, useNetwork } from '@/core/network';
import { getFromService, postToService } from '@/core/service/serviceApi';
import { Address } from '@/ton/address';
import type { LiquidStakingStatus } from '@/ton/contracts/liquidPool';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { amountSchema } from '../jettons/fields';
import { expectHint } from '../jettons/hints';
import { getLiquidStakingAddress } from '../parties/knownPools';
import { addressText, bigAmount, FIVE_MINUTES, HALF_A_MINUTE, type Member, ofMember } from './fields';
import { readLiquidPool } from './liquidPoolOnChain';
import { worthOfShares } from './rates';

const statusSchema = z.object({
  rateDeposit: bigAmount,
  rateWithdraw: bigAmount,
  roundId: z.number(),
  extras: z.object({
    minStake: bigAmount,
    depositFee: bigAmount,
    withdrawFee: bigAmount,
    receiptPrice: bigAmount,
    address: addressText,
    enabled: z.boolean(),
    upgradable: z.boolean(),
    poolFee: z.number(),
    roundEnd: z.number(),
    proxyZeroStakeUntil: z.number(),
    proxyOneStakeUntil: z.number(),
  }),
  balances: z.object({
    minterSupply: bigAmount,
    totalBalance: bigAmount,
    totalSent: bigAmount,
    totalPendingWithdraw: bigAmount,
    totalBalanceWithdraw: bigAmount,
  }),
});
type StatusAnswer = z.infer<typeof statusSchema>;

const memberSchema = z.object({
  /** Shares, in billionths. */
  balance: bigAmount,
  owner: z.string(),
  master: z.string(),
  code: z.string(),
  /** Nanotons by the round in which they were asked for, both in decimal digits. */
  pendingWithdrawals: z.record(amountSchema, amountSchema),
});
export type LiquidStakingMemberInfo = z.infer<typeof memberSchema>;

const options = { invalid: 'Invalid response' };

/** In the network's friendly form. */
export const liquidPoolKey = (network: Network): string =>
  addressKey(getLiquidStakingAddress(network.isTestnet), network);

export const fetchLiquidStakingStatus = (network: Network): Promise<StatusAnswer> =>
  getFromService(`/staking/${networkName(network)}/pool/liquid/info`, statusSchema, options);

/** `address` in the network's friendly form. */
export const fetchLiquidStakingMember = async (address: string, { isTestnet }: Network) =>
  ofMember(
    await postToService('/staking/member/liquid/info', { isTestnet, address }, memberSchema.nullable(), options),
    address,
  );

export const readLiquidStatus = (answer: StatusAnswer): LiquidStakingStatus => ({
  ...answer,
  extras: { ...answer.extras, address: Address.parse(answer.extras.address) },
});

export const liquidStakingQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.stakingLiquid(liquidPoolKey(network)),
    queryFn: ({ client, queryKey }) =>
      fetchLiquidStakingStatus(network).catch((error) => {
        // The last answer stands. A phone that has none asks the pool itself.
        if (client.getQueryData(queryKey)) throw error;
        return readLiquidPool(network);
      }),
    select: readLiquidStatus,
    staleTime: FIVE_MINUTES,
    refetchInterval: FIVE_MINUTES,
    refetchOnMount: true,
  });

export function liquidStakingMemberQuery(member: Member, network: Network) {
  const key = addressKey(member ?? '', network);
  const pool = liquidPoolKey(network);
  const read = async () => {
    const position = await fetchLiquidStakingMember(key, network);
    if (position?.balance) expectHint(key, pool);
    return position;
  };
  return queryOptions({
    queryKey: queries.stakingLiquidMember(pool, key),
    queryFn: key ? read : skipToken,
    staleTime: HALF_A_MINUTE,
    refetchOnMount: true,
  });
}

/** What a pull on the liquid pool's screen reads again. */
export const liquidKeys = (member: Member, network: Network): QueryKey[] => [
  liquidStakingQuery(network).queryKey,
  liquidStakingMemberQuery(member, network).queryKey,
  queries.stakingApy(networkName(network)),
];

/** Undefined until it has been read. */
export const useLiquidStaking = (): LiquidStakingStatus | undefined => useQuery(liquidStakingQuery(useNetwork())).data;

/** Undefined until it has been read; null for one who never had shares, and without a member. */
export function useLiquidStakingMember(member: Member): LiquidStakingMemberInfo | null | undefined {
  const { data } = useQuery(liquidStakingMemberQuery(member, useNetwork()));
  return member ? data : null;
}

const NOTHING = 0n;

/** All that a member has asked for in exchange for shares and not yet got, in nanotons. */
export const requestedBy = (member: LiquidStakingMemberInfo | null | undefined): bigint | undefined =>
  member === undefined ? undefined : sumOf(Object.values(member?.pendingWithdrawals ?? {}).map(BigInt));

/** What the member's shares are worth, in nanotons. Undefined until that is known. */
export function useLiquidStakingBalance(member: Member): bigint | undefined {
  const position = useLiquidStakingMember(member);
  return worthOfShares(position === null ? NOTHING : position?.balance, useLiquidStaking()?.rateWithdraw);
}
