/*
 * Reads one member's deposits, withdrawals and profits in one pool from the indexer and keeps them
 * in the query cache. The hook builds the query from pool, member, period and current network; the
 * query's function sends the question, and the codec checks the answer and puts its profits in
 * order before they are cached. Each period has an entry of its own, so changing the period
 * doesn't overwrite another's history.
 */
import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { bignum } from '@/core/service/typedValues';
import { addressKey } from '@/sync/cache/addressKey';
import { queries } from '@/sync/cache/queries';
import type { Member } from '@/sync/staking/fields';
import type { Address } from '@/ton/address';
import { askIndexer } from './indexer';

export type NominatorPeriod = 'week' | 'month' | 'year' | 'allTime';

/**
 * The text stays a string. Refusing what `Date.parse` can't read keeps NaN out of the sorting
 * below.
 */
const time = z.string().refine((text) => !Number.isNaN(Date.parse(text)));
const profitCodec = z.object({ amount: bignum, time });
const nominatorOperationCodec = profitCodec.extend({ trigger: z.enum(['payload', 'comment']) });

/**
 * `nominator` may be null but not missing. For null the outer `profits` is an empty list, so
 * callers can go through it without a check.
 */
const nominatorInfoCodec = z
  .object({
    nominator: z
      .object({
        profitByTimespan: bignum.nullish(),
        profitAmount: bignum,
        totalDepositAmount: bignum,
        totalWithdrawAmount: bignum,
        withdraws: z.array(nominatorOperationCodec),
        deposits: z.array(nominatorOperationCodec),
        profits: z.array(profitCodec).transform((list) => list.sort((a, b) => Date.parse(a.time) - Date.parse(b.time))),
      })
      .nullable(),
  })
  .transform(({ nominator }) => ({ nominator, profits: nominator?.profits ?? [] }));

export type NominatorOperation = z.infer<typeof nominatorOperationCodec>;
/** One member's history in one pool, in nanotons. The profits are oldest first. */
export type NominatorInfo = z.infer<typeof nominatorInfoCodec>;

interface NominatorQuestion {
  pool: Address | string;
  nominator: Address;
  /** All time without one. */
  fixedPeriod?: Exclude<NominatorPeriod, 'allTime'>;
  isTestnet: boolean;
  timeout?: number;
}

export const fetchStakingNominator = ({ pool, nominator, fixedPeriod, isTestnet, timeout }: NominatorQuestion) =>
  askIndexer('/indexer/nominator', nominatorInfoCodec, {
    body: { pool: addressKey(pool, { isTestnet }), addr: addressKey(nominator, { isTestnet }), fixedPeriod },
    timeout,
    failed: 'Failed to fetch staking nominator info',
    invalid: 'Invalid staking nominator info',
  });

/**
 * Without a member the key is still built, but `skipToken` keeps the query from running. An answer
 * counts as fresh for an hour, so a mount within that time reads the cache.
 */
export function nominatorInfoQuery(pool: Address | string, member: Member, period: NominatorPeriod, network: Network) {
  const fixedPeriod = period === 'allTime' ? undefined : period;
  return queryOptions({
    queryKey: queries.stakingChart(addressKey(pool, { isTestnet: false }), period, addressKey(member ?? '', network)),
    queryFn: member
      ? () => fetchStakingNominator({ pool, nominator: member, fixedPeriod, ...network, timeout: 120_000 })
      : skipToken,
    staleTime: 3_600_000,
    refetchOnMount: true,
  });
}

/** `isLoading` ends at the first failure, though the read is tried again. */
export function useNominatorInfo(
  pool: Address | string,
  member: Member,
  period: NominatorPeriod,
): { data: NominatorInfo | undefined; isLoading: boolean } {
  // React Query leaves `isLoading` true between tries, while `failureReason` is set by the first
  // failed one.
  const { data, isLoading, failureReason } = useQuery(nominatorInfoQuery(pool, member, period, useNetwork()));
  return { data, isLoading: isLoading && !failureReason };
}
