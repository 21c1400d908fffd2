import type { Unified } from '@/sync/history/unified';
import type { NominatorInfo, NominatorOperation } from '../../data/nominatorInfo';

export type Operation = Unified<'deposit' | 'withdraw', 'ton', NominatorOperation>;

/** Newest first. Of the same time, deposits come before withdrawals. */
export function operationsOf(info: NominatorInfo | undefined): Operation[] {
  const tagged = (type: Operation['type'], list: readonly NominatorOperation[] = []) =>
    list.map((data, index): Operation => {
      const time = Date.parse(data.time) / 1000;
      // Two operations may be alike in all else.
      return { type, network: 'ton', id: `${data.time}-${data.trigger}-${index}`, time, status: 'success', data };
    });
  const all = [...tagged('deposit', info?.nominator?.deposits), ...tagged('withdraw', info?.nominator?.withdraws)];
  return all.sort((one, other) => other.time - one.time);
}
