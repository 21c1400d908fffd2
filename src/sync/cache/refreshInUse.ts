import type { Query, QueryKey } from '@tanstack/react-query';
import { within } from '@/core/calls/within';
import { answersOf, queryClient, touch } from './queryClient';

/** Shortly after a start, reads of the chain wait for the first block, and neither end nor fail. */
const LONGEST_MS = 10_000;

/**
 * Reads again what screens use of an owner's account data, and under further keys. Ends when each read has been answered
 * or has failed once, since offline they go on trying for ever.
 */
export async function refreshInUse(owner: string | null, keys: readonly QueryKey[]): Promise<void> {
  const cache = queryClient.getQueryCache();
  const further = keys.flatMap((queryKey) => cache.findAll({ queryKey }) as Query[]);
  const inUse = [...(owner ? answersOf(owner) : []), ...further].filter((query) => query.isActive());
  await within(LONGEST_MS, Promise.all(inUse.map(readOnce)));
}

const readOnce = (query: Query) =>
  new Promise<void>((end) => {
    touch(query);
    if (query.state.fetchStatus === 'idle') return end();
    const stop = queryClient.getQueryCache().subscribe((event) => {
      if ((event.query as Query) !== query) return;
      const hasFailed = event.type === 'updated' && event.action.type === 'failed';
      if (!hasFailed && query.state.fetchStatus !== 'idle') return;
      stop();
      end();
    });
  });
