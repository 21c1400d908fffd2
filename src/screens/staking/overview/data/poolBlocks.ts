import type { KnownPools } from '@/sync/parties/knownPools';
import type { StakingPoolMember } from '../../data/nominatorPool';
import { hasAnything } from '../../data/position';

const families = ['nominators', 'club', 'team', 'zadaduriz'] as const;
export type Family = (typeof families)[number];

export type PoolBlock =
  { kind: 'liquid' } | { kind: 'active' | 'best' | Family; rows: { pool: string; balance: bigint }[] };

/**
 * The blocks under REZA, from top to bottom. `members` are the records that have been read. A pool in which the account
 * has anything stands only under "active"; the recommended one stands in its family too.
 */
export function poolBlocks(
  members: readonly StakingPoolMember[],
  recommended: string | undefined,
  known: KnownPools,
): PoolBlock[] {
  const active = members.filter(hasAnything);
  const others = members.filter((member) => !hasAnything(member));
  const rowsOf = (list: readonly StakingPoolMember[]) =>
    list.map(({ pool, balance, pendingDeposit }) => ({ pool, balance: balance + pendingDeposit }));
  const named = (word: string) => others.filter(({ pool }) => known.get(pool)?.name.toLowerCase().includes(word));

  const blocks: PoolBlock[] = [
    { kind: 'active', rows: rowsOf(active) },
    { kind: 'best', rows: rowsOf(others.filter(({ pool }) => pool === recommended)) },
    { kind: 'liquid' },
    ...families.map((kind) => ({ kind, rows: rowsOf(named(kind)) })),
  ];
  return blocks.filter((block) => block.kind === 'liquid' || block.rows.length > 0);
}
