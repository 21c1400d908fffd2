import {
  type DefaultError,
  type InfiniteData,
  infiniteQueryOptions,
  type QueryKey,
  replaceEqualDeep,
  useInfiniteQuery,
} from '@tanstack/react-query';
import { queryClient } from './queryClient';

export interface Page<Entry> {
  /** Newest first. */
  entries: Entry[];
  /** Whether older entries may follow. */
  hasMore: boolean;
}

type Pages<Entry> = InfiniteData<Page<Entry>, unknown>;

interface PagedQueryOptions<Entry, Cursor> {
  queryKey: QueryKey;
  /** Page one has no cursor. */
  readPage: (cursor: Cursor | null, signal: AbortSignal) => Promise<Page<Entry>>;
  /** Where the list goes on after all these entries. */
  cursorAfter: (entries: Entry[]) => Cursor | null;
  /** For entries that stay once they have come. Without it page one, read again, stands alone. */
  idOf?: (entry: Entry) => string;
  pageSize: number;
}

export const entriesOf = <Entry>(data: Pages<Entry> | undefined): Entry[] =>
  data?.pages.flatMap(({ entries }) => entries) ?? [];

/** A list that is read page by page. When it is out of date, only its first page is read again. */
export function pagedQuery<Entry, Cursor>(list: PagedQueryOptions<Entry, Cursor>) {
  return infiniteQueryOptions<Page<Entry>, DefaultError, Pages<Entry>, QueryKey, Cursor | null>({
    queryKey: list.queryKey,
    queryFn: ({ pageParam, signal }) => list.readPage(pageParam as Cursor | null, signal),
    initialPageParam: null,
    getNextPageParam: (last, pages) => (last.hasMore ? list.cursorAfter(entriesOf({ pages, pageParams: [] })) : null),
    structuralSharing: (previous, next) => {
      const { pages } = next as Pages<Entry>;
      const { idOf, pageSize } = list;
      if (!previous || !idOf || pages.length > 1) return next;
      return joinById(pages[0]!, previous as Pages<Entry>, idOf, pageSize);
    },
    // Every refetch follows it, though the types know it only for single fetches.
    ...{ pages: 1 },
  });
}

/**
 * Page one, read again, among the known entries. A history only grows: what a server lacks, it has yet to hear of. When none
 * of page one's entries was there before, something may be missing in between: then it stands alone. An entry that is as it
 * was keeps its object.
 *
 * What page one lacks stays behind all of its entries that it was behind, and new ones come before it. So one that came with a
 * later page, and stood further down than it belongs, says nothing about the others.
 */
function joinById<Entry>(
  first: Page<Entry>,
  previous: Pages<Entry>,
  idOf: (entry: Entry) => string,
  pageSize: number,
): Pages<Entry> {
  const known = entriesOf(previous);
  if (first.entries.length === 0 && known.length > 0) return previous;

  const before = new Map(known.map((entry) => [idOf(entry), entry]));
  const read = first.entries.map((entry) => replaceEqualDeep(before.get(idOf(entry)), entry));
  const places = new Map(read.map((entry, place) => [idOf(entry), place]));
  const isJoined = read.some((entry) => before.has(idOf(entry)));
  let passed = 0;
  const entries = (isJoined ? known : []).flatMap((entry) => {
    const from = passed;
    const place = places.get(idOf(entry));
    if (place !== undefined) {
      passed = Math.max(passed, place + 1);
      return read.slice(from, passed);
    }
    while (passed < read.length && !before.has(idOf(read[passed]!))) passed++;
    return [...read.slice(from, passed), entry];
  });
  entries.push(...read.slice(passed));
  const hadMore = previous.pages.at(-1)?.hasMore ?? false;
  const hasMore = isJoined ? hadMore : first.hasMore;
  const isSame = entries.length === known.length && entries.every((entry, position) => entry === known[position]);
  if (isSame && hasMore === hadMore) return previous;

  // Cut anew, or one page would grow with every entry that ever arrives, and the saved pages with it.
  const count = Math.max(1, Math.ceil(entries.length / pageSize));
  const pages = Array.from({ length: count }, (_, page) => ({
    entries: entries.slice(page * pageSize, (page + 1) * pageSize),
    hasMore: hasMore || page < count - 1,
  }));
  return { pages, pageParams: pages.map(() => null) };
}

/**
 * Has `fetchNextPage` called, unless there is no next page or it is on its way. A list says only once that its end is in
 * sight, so while page one is being read the wish waits.
 */
export async function readNextPage(queryKey: QueryKey, fetchNextPage: () => Promise<unknown>): Promise<void> {
  const query = queryClient.getQueryCache().find<Pages<unknown>>({ queryKey });
  if (!query) return;
  const isBusy = () => query.state.fetchStatus !== 'idle';
  const isDue = () => query.state.data?.pages.at(-1)?.hasMore && !(isBusy() && query.state.fetchMeta?.fetchMore);
  if (isDue() && isBusy()) await query.promise?.catch(() => {});
  if (isDue()) await fetchNextPage();
}

export type PagedQuery<Entry, Cursor> = ReturnType<typeof pagedQuery<Entry, Cursor>>;

export interface PagedList<Entry> {
  /** Null until page one has been answered. */
  entries: Entry[] | null;
  hasNext: boolean;
  next: () => void;
}

export function usePagedQuery<Entry, Cursor>(options: PagedQuery<Entry, Cursor>): PagedList<Entry> {
  const { data, hasNextPage, fetchNextPage } = useInfiniteQuery(options);
  return {
    entries: data ? entriesOf(data) : null,
    hasNext: hasNextPage,
    next: () => void readNextPage(options.queryKey, fetchNextPage),
  };
}
