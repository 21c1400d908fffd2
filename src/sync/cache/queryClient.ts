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
import { UnreadableAnswerError } from '@/core/service/schemas';
import { isRefusal } from '@/ton/client/http';
import { about } from './queries';

/** Longer than a read waits for a silent block stream. */
const LONGEST_READ_MS = 20_000;
/** For what somebody waits for who can do without. */
const LONGEST_HELP_MS = 5000;
/** An old app may meet an answer that it will never be able to read, or ask for what no longer exists. */
const LONG_PAUSE_MS = 60_000;
/** A server that refuses may only be behind the others. */
const MOST_REFUSALS = 10;

const isHopeless = (failures: number, error: unknown) =>
  error instanceof UnreadableAnswerError || (failures > MOST_REFUSALS && isRefusal(error));

/** By then the service's index has got a block that the stream has just named. */
const INDEXED_MS = 5000;

/** Entries that have to be read once more when the read under way has ended. */
const again = new WeakSet<Query>();
const touches = new WeakMap<Query, number>();

const queryCache = new QueryCache({
  onSettled(_data, _error, query) {
    const entry = query as unknown as Query;
    // The late read of what has touched it is planned already.
    if (again.delete(entry)) touch(entry, true);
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
  // What touched it meanwhile must not wait for the end of a long pause. Whoever else hears of the failure does so first.
  if (action.type === 'failed' && again.has(query) && isHopeless(action.failureCount, action.error)) {
    void Promise.resolve().then(() => touch(query, true));
  }
  // A dropped read puts back the state from before it, when the entry may not have been touched yet.
  if (action.type === 'setState' && again.delete(query)) query.invalidate();
});

/**
 * The process's one query cache. Answers stay for ever and are fetched again only when they are touched or invalidated,
 * or when a query asks for more. One that is asked for regularly is read when the app comes back, too, if it is stale.
 *
 * Only an answer replaces an answer: a query function raises whatever goes wrong, also for what it can't read. The last
 * good answer then stands, and the cache asks until there is another.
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
      // A clock that rested while the app was away would begin anew.
      refetchOnWindowFocus: ({ observers }) => observers.some(({ options }) => !!options.refetchInterval),
      retry: true,
      retryDelay: (earlier, error) =>
        isHopeless(earlier + 1, error) ? LONG_PAUSE_MS : Math.min(1000 * 2 ** earlier, 5000),
    },
  },
});

// The app's own state says whether it is in front, on every platform.
focusManager.setEventListener(() => () => {});

export const allAnswers = () => queryCache.getAll() as Query[];

/** The account data of a TON address, as keys name it. */
export const answersOf = (address: string): Query[] =>
  allAnswers().filter(({ queryKey }) => about(queryKey).owner === address);

/** Removes every entry whose key names one of the addresses. A hook that is still mounted makes its entry again. */
export function forgetAnswersNaming(addresses: readonly string[]): void {
  const names = new Set<unknown>(addresses);
  queryClient.removeQueries({ predicate: ({ queryKey }) => queryKey.some((part) => names.has(part)) });
}

/**
 * Marks one entry as out of date: read again at once when a screen uses it, else when one does.
 *
 * Unlike `invalidateQueries`, it lets a read under way end and then reads once more. So an account that every block
 * changes still gets answers, and one that changed during its first read ends with the new balance.
 *
 * Ends with the read that it started, if any.
 */
export async function touch(query: Query, isLate = false): Promise<void> {
  // There is news now, which must not wait for the end of a long pause.
  const { fetchFailureCount, fetchFailureReason } = query.state;
  if (isHopeless(fetchFailureCount, fetchFailureReason) && query.isActive()) void query.cancel({ revert: true });
  mark(query, isLate);
  if (query.state.fetchStatus === 'idle' && query.isActive() && !query.isStatic()) await query.fetch().catch(() => {});
}

/** As `touch`, for what is read regularly: where there is an answer, a read that fails is given up until the next touch. */
export async function touchOnce(query: Query): Promise<void> {
  const stop = queryCache.subscribe((event) => {
    const hasFailed = event.type === 'updated' && event.action.type === 'failed' && (event.query as Query) === query;
    // What a block has touched meanwhile may not be touched again for long.
    if (hasFailed && query.state.data !== undefined && !again.has(query)) void query.cancel({ revert: true });
  });
  await touch(query, true);
  stop();
}

/** As `touch`, but starts no read. */
export function mark(query: Query, isLate = false): void {
  touches.set(query, (touches.get(query) ?? 0) + 1);
  query.invalidate();
  if (query.state.fetchStatus !== 'idle') again.add(query);
  if (!isLate && about(query.queryKey).isIndexed) readLater(query);
}

/** By hash, what the service may have said from before the last change. */
const early = new Map<string, ReturnType<typeof setTimeout>>();

export const isEarly = (queryHash: string): boolean => early.has(queryHash);

/** Has the service asked once more, and not again for that. */
function readLater({ queryHash }: Query): void {
  const read = () => {
    early.delete(queryHash);
    const query = queryCache.get(queryHash);
    if (query) void touch(query as Query, true);
  };
  clearTimeout(early.get(queryHash));
  early.set(queryHash, setTimeout(read, INDEXED_MS));
}

const DAY_MS = 86_400_000;

/**
 * Has the cache ask again for what may be wrong without anybody noticing. An answer that a wrong clock dated ahead would count
 * as fresh until that date. And much is kept for good because it never changes, such as a token's decimals: so would a
 * server's mistake be. What blocks keep fresh needs none of that.
 */
export function touchDoubtful(): void {
  for (const query of allAnswers()) {
    const { data, dataUpdatedAt } = query.state;
    const age = Date.now() - dataUpdatedAt;
    if (data !== undefined && (age < 0 || (age > DAY_MS && !about(query.queryKey).chain))) touch(query);
  }
}

let isInStep = false;

/** Says whether everything that the chain has changed until now is touched. */
export function setInStepWithChain(is: boolean): void {
  isInStep = is;
}

/**
 * The cached answer if it is fresh, else what one single read gives, which is cached as well. Account data is fresh only
 * while the cache is in step with the chain. Raises when the read fails or takes too long: for operations that have to
 * know, where a hook would go on trying.
 */
export async function fetchOnce<Data, Key extends QueryKey>(
  options: FetchQueryOptions<Data, DefaultError, Data, Key>,
  longest = LONGEST_READ_MS,
): Promise<Data> {
  const defaulted = queryClient.defaultQueryOptions(options);
  const query = queryCache.build(queryClient, defaulted);
  const { staleTime } = defaulted;
  const canBeFresh = isInStep || !about(options.queryKey).chain;
  if (canBeFresh && !query.isStaleByTime(typeof staleTime === 'function' ? staleTime(query) : staleTime)) {
    return query.state.data as Data;
  }
  const before = touches.get(query as unknown as Query);
  const read = options.queryFn as QueryFunction<Data, Key>;
  const data = await inTime(
    (signal) => read({ client: queryClient, queryKey: options.queryKey, signal, meta: options.meta }),
    longest,
  );
  // What was touched meanwhile is read again anyway, and may hold a newer answer by now.
  if (touches.get(query as unknown as Query) === before) query.setData(data, { manual: true });
  return data;
}

/**
 * For what an operation can do without, such as a warning: as `fetchOnce`, but after a failure, or five seconds, the last
 * known answer counts. Undefined if there is none. Never raises.
 */
export const fetchOrKnown = <Data, Key extends QueryKey>(
  options: FetchQueryOptions<Data, DefaultError, Data, Key>,
): Promise<Data | undefined> =>
  fetchOnce(options, LONGEST_HELP_MS).catch(() => queryClient.getQueryData<Data>(options.queryKey));

/** Also ends for a read that doesn't heed its signal. */
async function inTime<Data>(read: (signal: AbortSignal) => Data | Promise<Data>, milliseconds: number): Promise<Data> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), milliseconds);
  const tooLate = new Promise<never>((_, reject) => {
    limit.signal.addEventListener('abort', () => reject(new Error('No answer in time')));
  });
  try {
    return await Promise.race([tooLate, read(limit.signal)]);
  } finally {
    clearTimeout(timer);
  }
}
