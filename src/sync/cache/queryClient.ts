import {
  type DefaultError,
  type FetchQueryOptions,
  focusManager,
  type Query,
  QueryCache,
  QueryClient,
  type QueryFunction,
  type QueryKey,
} from '@tanstack/react-query';

/** Entries that have to be read once more when the read under way has ended. */
const again = new WeakSet<Query>();
const touches = new WeakMap<Query, number>();

const queryCache = new QueryCache({
  onSettled(_data, _error, query) {
    const entry = query as unknown as Query;
    if (again.delete(entry)) touch(entry);
  },
});

queryCache.subscribe((event) => {
  if (event.type !== 'updated') return;
  const { action, query } = event;
  if (action.type === 'fetch') {
    // Fetching a list's next page drops the read of page one that may be under way, and marks the whole as fresh.
    if (action.meta?.fetchMore && query.state.isInvalidated) again.add(query);
    else again.delete(query);
  }
  // A dropped read puts back the state from before it, when the entry may not have been touched yet.
  if (action.type === 'setState' && again.delete(query)) query.invalidate();
});

/**
 * The process's one query cache. Answers stay for ever and are fetched again only when they are touched or invalidated,
 * or when a query asks for more.
 */
export const queryClient = new QueryClient({
  queryCache,
  defaultOptions: {
    queries: {
      gcTime: Number.POSITIVE_INFINITY,
      staleTime: Number.POSITIVE_INFINITY,
      networkMode: 'always',
      refetchOnMount: (query) => (query.state.isInvalidated ? 'always' : false),
      refetchOnReconnect: false,
      refetchOnWindowFocus: false,
      retry: true,
      retryDelay: (failures) => Math.min(1000 * 2 ** failures, 5000),
    },
  },
});

// The app's own state says whether it is in front, on every platform.
focusManager.setEventListener(() => () => {});

/**
 * Marks one entry as out of date: read again at once when a screen uses it, else when one does.
 *
 * Unlike `invalidateQueries`, it lets a read under way end and then reads once more. So an account that every block
 * changes still gets answers, and one that changed during its first read ends with the new balance.
 *
 * Ends with the read that it started, if any.
 */
export async function touch(query: Query): Promise<void> {
  mark(query);
  if (query.state.fetchStatus === 'idle' && query.isActive() && !query.isStatic()) await query.fetch().catch(() => {});
}

/** As `touch`, but starts no read. */
export function mark(query: Query): void {
  touches.set(query, (touches.get(query) ?? 0) + 1);
  query.invalidate();
  if (query.state.fetchStatus !== 'idle') again.add(query);
}

/** An answer that a wrong clock dated ahead would count as fresh until that date. */
export function touchMisdated(): void {
  for (const query of queryCache.getAll() as Query[]) if (query.state.dataUpdatedAt > Date.now()) touch(query);
}

/**
 * The cached answer if it is fresh, else what one single read gives, which is cached as well. Raises when that read
 * fails: for operations that have to know, where a hook would go on trying.
 */
export async function fetchOnce<Data, Key extends QueryKey>(
  options: FetchQueryOptions<Data, DefaultError, Data, Key>,
): Promise<Data> {
  const defaulted = queryClient.defaultQueryOptions(options);
  const query = queryCache.build(queryClient, defaulted);
  const { staleTime } = defaulted;
  if (!query.isStaleByTime(typeof staleTime === 'function' ? staleTime(query) : staleTime)) {
    return query.state.data as Data;
  }
  const before = touches.get(query as unknown as Query);
  const read = options.queryFn as QueryFunction<Data, Key>;
  const data = await read({
    client: queryClient,
    queryKey: options.queryKey,
    signal: new AbortController().signal,
    meta: options.meta,
  });
  // What was touched meanwhile is read again anyway, and may hold a newer answer by now.
  if (touches.get(query as unknown as Query) === before) query.setData(data, { manual: true });
  return data;
}
