import {
  type DefaultError,
  type InfiniteData,
  infiniteQueryOptions,
  type QueryFunction,
  type QueryKey,
  replaceEqualDeep,
} from '@tanstack/react-query';

interface PagedQueryOptions<Page, PageParam> {
  queryKey: QueryKey;
  queryFn: QueryFunction<Page, QueryKey, PageParam>;
  initialPageParam: PageParam;
  getNextPageParam: (lastPage: Page, pages: Page[], lastPageParam: PageParam) => PageParam | null | undefined;
  /**
   * Joins page one, read again, to the pages that were there. Gives all pages; the last one has to stay the last, for
   * the next page follows from it.
   */
  join: (first: Page, pages: Page[]) => Page[];
}

/** A list that is read page by page. When it is out of date, only its first page is read again. */
export function pagedQuery<Page, PageParam>({ join, ...options }: PagedQueryOptions<Page, PageParam>) {
  type Pages = InfiniteData<Page, PageParam>;
  const joined = (previous: Pages | undefined, next: Pages): Pages => {
    if (!previous || previous.pages.length < 2 || next.pages.length !== 1) return next;
    const pages = join(next.pages[0]!, previous.pages);
    return { pages, pageParams: [...next.pageParams, ...previous.pageParams.slice(1, pages.length)] };
  };
  return infiniteQueryOptions<Page, DefaultError, Pages, QueryKey, PageParam>({
    ...options,
    structuralSharing: (previous, next) =>
      replaceEqualDeep(previous, joined(previous as Pages | undefined, next as Pages)),
    // Every refetch follows it, though the types know it only for single fetches.
    ...{ pages: 1 },
  });
}

/**
 * For pages that are lists: new page one, then the entries that it pushed out, then the later pages. When none of its
 * entries was there before, something may be missing in between: then it stands alone.
 */
export const joinById =
  <Entry>(idOf: (entry: Entry) => string) =>
  (first: Entry[], pages: Entry[][]): Entry[][] => {
    const ids = new Set(first.map(idOf));
    const known = pages.flat();
    const lastKept = known.findLastIndex((entry) => ids.has(idOf(entry)));
    if (lastKept < 0) return [first];

    let toSkip = lastKept + 1;
    const rest = pages.map((page) => {
      const kept = page.slice(toSkip);
      toSkip = Math.max(0, toSkip - page.length);
      return kept;
    });
    const [pushedOut = [], second = [], ...later] = rest;
    return [first, [...pushedOut, ...second], ...later];
  };
