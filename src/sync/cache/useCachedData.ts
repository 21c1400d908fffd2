import { hashKey, type InferDataFromTag, notifyManager, type QueryKey } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { queryClient } from './queryClient';

const cache = queryClient.getQueryCache();

/**
 * What the cache holds under a key, for screens that must not fetch it. A query with `skipToken` would not do: it takes
 * the query function away from those that fetch the same key, and the next touch fails for ever.
 */
export function useCachedData<Key extends QueryKey>(queryKey: Key) {
  type Data = InferDataFromTag<unknown, Key>;
  const hash = hashKey(queryKey);
  const subscribe = (listener: () => void) =>
    cache.subscribe(({ query }) => {
      if (query.queryHash === hash) notifyManager.schedule(listener);
    });
  return useSyncExternalStore(subscribe, () => cache.get(hash)?.state.data as Data | undefined);
}
