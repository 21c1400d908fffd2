import type { StakingPoolMember } from '@/sync/staking/nominatorPool';
import { wholeStake } from '@/sync/staking/useStaking';
import type { PoolPosition } from '@/ton/contracts/nominatorPool';

export const NO_STAKE = 0n;

/** Whether a deposit or a withdrawal waits for the cycle's end. */
export const isPending = ({ pendingDeposit, pendingWithdraw }: StakingPoolMember) =>
  pendingDeposit > 0n || pendingWithdraw > 0n;

export const hasAnything = (member: StakingPoolMember) =>
  member.balance > 0n || member.withdraw > 0n || isPending(member);

/** What can still be asked for. A second request for the same coins would only cost its fee. */
export const withdrawable = (member: PoolPosition | null): bigint =>
  wholeStake(member) - (member?.pendingWithdraw ?? NO_STAKE);

/** A member's balance: undefined while it is unread, and 0 for one whom the pool doesn't know. */
export const balanceOf = (member: { balance: bigint } | null | undefined): bigint | undefined =>
  member === null ? 0n : member?.balance;
