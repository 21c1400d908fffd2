import { sumOf } from '@/core/money/amounts';
import type { StakingPoolMember } from '../../data/nominatorPool';
import { isPending } from '../../data/position';

export type SectionItem =
  { type: 'active'; pool: string; balance: bigint } | { type: 'liquid' | 'liquid-usde' | 'banner' | 'usde-banner' };

/** Each is undefined until it has been read. */
interface Stakes {
  positions: readonly StakingPoolMember[] | undefined;
  /** What the liquid pool's shares are worth. */
  liquid: bigint | undefined;
  /** tsUSDe. */
  usde: bigint | undefined;
}

/** Each card comes as soon as its stake is known. The invitations wait until it is known that there is none. */
export function sectionItems({ positions, liquid, usde }: Stakes): SectionItem[] {
  const items: SectionItem[] = (positions ?? [])
    .filter(({ balance }) => balance > 0n)
    .map(({ pool, balance }) => ({ type: 'active', pool, balance }));
  if (liquid) items.push({ type: 'liquid' });
  if (usde) items.push({ type: 'liquid-usde' });
  const hasNothing = items.length === 0 && positions && !positions.some(isPending) && liquid === 0n && usde === 0n;
  return hasNothing ? [{ type: 'banner' }, { type: 'usde-banner' }] : items;
}

/** The REZA that are at work: nothing that waits, and no USDe. */
export const sectionTotal = ({ positions, liquid }: Stakes): bigint | undefined =>
  positions && sumOf([liquid, ...positions.map(({ balance }) => balance)]);
