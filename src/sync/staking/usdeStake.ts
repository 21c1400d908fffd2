import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { z } from 'zod';
import { type Network, networkName, useNetwork } from '@/core/network';
import { getFromService, postToService } from '@/core/service/serviceApi';
import { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { refreshInUse } from '../cache/refreshInUse';
import { expectHint, findHint, useHintsFull } from '../jettons/hints';
import type { JettonFull } from '../jettons/hintsFull';
import { useEthena } from '../prices/usde';
import { addressText, bigAmount, HALF_A_MINUTE, type Member, ofMember } from './fields';
import { worthOfShares } from './rates';

export interface LiquidUSDeStakingMemberInfo {
  /** Shares, with 6 decimals. */
  balance: bigint;
  owner: Address;
  minter: Address;
  /** USDe with 6 decimals, and the Unix second from which they are free. */
  timeLocked: { balance: bigint; limit: bigint } | null;
}

const memberSchema = z
  .object({
    balance: bigAmount,
    owner: addressText,
    minter: addressText,
    timeLocked: z.object({ balance: bigAmount, limit: bigAmount }).nullable().default(null),
  })
  .nullable();

/** `address` in the network's friendly form. */
export const fetchLiquidUSDeStakingMember = async (address: string, { isTestnet }: Network) =>
  ofMember(
    await postToService('/usde/staking/member/liquid/info', { isTestnet, address }, memberSchema, {
      invalid: 'Invalid fetchLiquidUSDeStakingMemberQueryFn response',
    }),
    address,
  );

const readMember = (answer: z.infer<typeof memberSchema>): LiquidUSDeStakingMemberInfo | null =>
  answer && { ...answer, owner: Address.parse(answer.owner), minter: Address.parse(answer.minter) };

export function usdeMemberQuery(member: Member, tsMinter: Address, network: Network) {
  const key = addressKey(member ?? '', network);
  const master = addressKey(tsMinter, network);
  const read = async () => {
    const position = await fetchLiquidUSDeStakingMember(key, network);
    if (position?.balance) expectHint(key, master);
    return position;
  };
  return queryOptions({
    queryKey: queries.stakingLiquidUsdeMember(master, key),
    queryFn: key ? read : skipToken,
    select: readMember,
    staleTime: 6000,
    refetchInterval: HALF_A_MINUTE,
    refetchOnMount: true,
  });
}

const rateSchema = z.object({ usdeRate: z.number().positive() });

const usdeRateQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.usdeRate(networkName(network)),
    queryFn: () =>
      getFromService(`/usde/${networkName(network)}/rate`, rateSchema, {
        invalid: 'Invalid fetchLiquidUSDeStakingRateQueryFn response',
      }),
    staleTime: HALF_A_MINUTE,
    refetchInterval: HALF_A_MINUTE,
    refetchOnMount: true,
  });

/** Undefined until it has been read; null for one who never had shares, and without a member. */
export function useLiquidUSDeStakingMember(member: Member): LiquidUSDeStakingMemberInfo | null | undefined {
  const { data } = useQuery(usdeMemberQuery(member, useEthena().tsMinter, useNetwork()));
  return member ? data : null;
}

/** USDe for one share. Undefined until it has been read. */
export const useLiquidUSDeStakingRate = (): number | undefined => useQuery(usdeRateQuery(useNetwork())).data?.usdeRate;

const NOTHING = 0n;

/** What a member has unstaked and not yet got, in USDe with 6 decimals. */
export const unstakedBy = (member: LiquidUSDeStakingMemberInfo | null | undefined): bigint | undefined =>
  member === undefined ? undefined : (member?.timeLocked?.balance ?? NOTHING);

/** What the member's shares are worth, in USDe with 6 decimals. Undefined until that is known. */
export function useLiquidUSDeStakingBalance(member: Member): bigint | undefined {
  const position = useLiquidUSDeStakingMember(member);
  return worthOfShares(position === null ? NOTHING : position?.balance, useLiquidUSDeStakingRate());
}

export interface USDeAssets {
  usdeHint: JettonFull | null;
  tsUsdeHint: JettonFull | null;
}

/** The member's two tokens. Undefined until the list of tokens has been read; null if it has neither. */
export function useUSDeAssetsShares(member: Member): USDeAssets | null | undefined {
  const network = useNetwork();
  const { minter, tsMinter } = useEthena();
  const { data } = useHintsFull(member);
  if (!data) return member ? undefined : null;
  const usdeHint = findHint(data, { master: minter }, network);
  const tsUsdeHint = findHint(data, { master: tsMinter }, network);
  return usdeHint || tsUsdeHint ? { usdeHint, tsUsdeHint } : null;
}

/** A pull on the USDe screen: reads the position and the member's tokens again. */
export function useRefreshLiquidUSDeStaking(member: Member): { isRefetching: boolean; refetch: () => Promise<void> } {
  const network = useNetwork();
  const { tsMinter } = useEthena();
  const [isRefetching, setRefetching] = useState(false);
  const refetch = async () => {
    setRefetching(true);
    await refreshInUse(null, [
      usdeMemberQuery(member, tsMinter, network).queryKey,
      queries.hintsFull(addressKey(member ?? '', network)),
    ]);
    setRefetching(false);
  };
  return { isRefetching, refetch };
}
