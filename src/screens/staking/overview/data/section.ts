import { sumOf } from '@/core/money/amounts';
import type { LiquidStakingMemberInfo } from '@/sync/staking/liquidPool';
import type { StakingPoolMember } from '@/sync/staking/nominatorPool';
import type { LiquidUSDeStakingMemberInfo } from '@/sync/staking/usdeStake';
import { isPending } from '../../data/position';

export type SectionItem =
  { type: 'active'; pool: string; balance: bigint } | { type: 'liquid' | 'liquid-usde' | 'banner' | 'usde-banner' };

/** Each is undefined until it has been read. */
interface Stakes {
  positions: readonly StakingPoolMember[] | undefined;
  /** Whether the pools have said so themselves. */
  isSure: boolean;
  /** What the liquid pool's shares are worth. */
  liquid: bigint | undefined;
  /** tsUSDe. */
  usde: bigint | undefined;
  /** Whether shares of either kind have been given back, and not yet paid. */
  isLeaving: boolean;
  /** Whether the list of pools has USDe. */
  offersUsde: boolean;
}

/** What a member has asked for in exchange for shares. Each is undefined if there is nothing. */
export const withdrawalsOf = (
  liquid: LiquidStakingMemberInfo | null | undefined,
  usde: LiquidUSDeStakingMemberInfo | null | undefined,
) => ({
  requests: Object.values(liquid?.pendingWithdrawals ?? {}).some((amount) => BigInt(amount) > 0n)
    ? liquid?.pendingWithdrawals
    : undefined,
  lock: usde?.timeLocked?.balance && usde.timeLocked.limit ? usde.timeLocked : undefined,
});

/** Each card comes as soon as its stake is known. The invitations wait until it is known that there is none. */
export function sectionItems({ positions, isSure, liquid, usde, isLeaving, offersUsde }: Stakes): SectionItem[] {
  const items: SectionItem[] = (positions ?? [])
    .filter(({ balance }) => balance > 0n)
    .map(({ pool, balance }) => ({ type: 'active', pool, balance }));
  if (liquid) items.push({ type: 'liquid' });
  if (usde) items.push({ type: 'liquid-usde' });
  const isWaiting = isLeaving || positions?.some(isPending);
  const hasNothing = items.length === 0 && isSure && liquid === 0n && usde === 0n;
  if (!hasNothing || isWaiting) return items;
  return offersUsde ? [{ type: 'banner' }, { type: 'usde-banner' }] : [{ type: 'banner' }];
}

/** The REZA that are at work: nothing that waits, and no USDe. */
export const sectionTotal = ({ positions, liquid }: Pick<Stakes, 'positions' | 'liquid'>): bigint | undefined =>
  positions && sumOf([liquid, ...positions.map(({ balance }) => balance)]);
