import type { KnownPools } from '@/sync/parties/knownPools';
import type { StakingPoolMember } from '@/sync/staking/nominatorPool';
import { hasAnything } from '../../data/position';

const families = ['nominators', 'club', 'team', 'zadaduriz'] as const;
export type Family = (typeof families)[number];

export type PoolBlock =
  { kind: 'liquid' } | { kind: 'active' | 'best' | Family; rows: { pool: string; balance: bigint }[] };

/** Those of one family that aren't `shown` elsewhere. */
const filterPools = (
  records: readonly StakingPoolMember[],
  word: Family,
  shown: ReadonlySet<string>,
  known: KnownPools,
) => records.filter(({ pool }) => !shown.has(pool) && known.get(pool)?.name.toLowerCase().includes(word));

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
  const shown = new Set(active.map(({ pool }) => pool));
  const rowsOf = (list: readonly StakingPoolMember[]) =>
    list.map(({ pool, balance, pendingDeposit }) => ({ pool, balance: balance + pendingDeposit }));

  const blocks: PoolBlock[] = [
    { kind: 'active', rows: rowsOf(active) },
    { kind: 'best', rows: rowsOf(members.filter(({ pool }) => pool === recommended && !shown.has(pool))) },
    { kind: 'liquid' },
    ...families.map((kind) => ({ kind, rows: rowsOf(filterPools(members, kind, shown, known)) })),
  ];
  return blocks.filter((block) => block.kind === 'liquid' || block.rows.length > 0);
}
