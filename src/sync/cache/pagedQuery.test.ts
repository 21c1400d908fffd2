/*
 * Runs a paged list against a pretend server under fake time and checks how a first page that is
 * read again is joined to the pages already held. `openList` keeps the server's ids in an array
 * that a test changes through `know` or `arrive`; only `arrive` also touches the query, which
 * starts the read. The tests share one query client and one key, so the client is emptied after
 * each.
 */
import { InfiniteQueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { entriesOf, pagedQuery, readNextPage } from './pagedQuery';
import { queries } from './queries';
import { queryClient, touch } from './queryClient';
import { takeSnapshot } from './snapshot';

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  queryClient.clear();
  vi.useRealTimers();
});

const settle = () => vi.advanceTimersByTimeAsync(500);

/** A list of the numbers from `count` down to 1, in pages of three. */
async function openList(count: number) {
  const ids = Array.from({ length: count }, (_, index) => count - index);
  const reads: (number | null)[] = [];
  const queryKey = queries.transactionsV2('EQ');
  const observer = new InfiniteQueryObserver(
    queryClient,
    pagedQuery<{ id: number }, number>({
      queryKey,
      pageSize: 3,
      idOf: ({ id }) => `${id}`,
      cursorAfter: (entries) => entries.at(-1)!.id,
      async readPage(cursor) {
        reads.push(cursor);
        await new Promise((resolve) => setTimeout(resolve, 100));
        // The ids are looked at after the wait, so what arrives while a read is on its way is
        // still in its answer.
        const older = ids.filter((id) => cursor === null || id < cursor);
        return { entries: older.slice(0, 3).map((id) => ({ id })), hasMore: older.length > 3 };
      },
    }),
  );
  observer.subscribe(() => {});
  await settle();
  const entries = () => entriesOf(observer.getCurrentResult().data);
  return {
    reads,
    observer,
    entries,
    shown: () => entries().map(({ id }) => id),
    next: () => readNextPage(queryKey, observer.fetchNextPage),
    arrive(...newest: number[]) {
      ids.unshift(...newest);
      touch(queryClient.getQueryCache().find({ queryKey })!);
    },
    /** From now on another server answers. */
    know: (...known: number[]) => void ids.splice(0, ids.length, ...known),
  };
}

test('a touched list reads page one again and keeps the later pages', async () => {
  const { reads, observer, shown, next, arrive, know } = await openList(9);
  next();
  await settle();
  reads.length = 0;
  arrive(11, 10);
  await settle();
  expect(shown()).toEqual([11, 10, 9, 8, 7, 6, 5, 4]);
  expect(reads).toEqual([null]);

  // Fetching a next page drops the read of page one, which is made up for.
  arrive(12);
  observer.fetchNextPage();
  await settle();
  // The read after cursor 4 brings 3, 2 and 1, and the read of page one that follows brings 12.
  expect(shown()).toEqual([12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1]);
  expect(observer.getCurrentResult().hasNextPage).toBe(false);

  // Nothing known on page one: some entries in between may be missing.
  arrive(16, 15, 14, 13);
  await settle();
  expect(shown()).toEqual([16, 15, 14]);
  expect(observer.getCurrentResult().hasNextPage).toBe(true);

  // With no ids left the server answers an empty page, which must not wipe the known list.
  know();
  arrive();
  await settle();
  expect(shown()).toEqual([16, 15, 14]);
});

test('a server that is behind takes no entry back', async () => {
  const { shown, next, arrive, know } = await openList(9);
  next();
  await settle();
  know(7, 6, 5, 4);
  arrive();
  await settle();
  expect(shown()).toEqual([9, 8, 7, 6, 5, 4]);

  // It may be behind in one of several histories.
  know(10, 8, 7, 6);
  arrive();
  await settle();
  // Page one is 10, 8, 7 and lacks 9. As 10 is new it goes before 9, and 8 follows.
  expect(shown()).toEqual([10, 9, 8, 7, 6, 5, 4]);
});

test('an entry that first came with a later page moves none but itself', async () => {
  const { shown, next, arrive, know } = await openList(9);
  // The newest, of a history from which page one had nothing: the next page begins it.
  know(6.5, 9, 8, 7, 6, 5, 4, 3, 2, 1);
  next();
  await settle();
  expect(shown()).toEqual([9, 8, 7, 6.5, 6, 5]);
  arrive();
  await settle();
  // Page one is now 6.5, 9, 8. At the known 9 both 6.5 and 9 are put out, so 6.5 is passed over at
  // its old place after 7.
  expect(shown()).toEqual([6.5, 9, 8, 7, 6, 5]);
});

test('entries that stay as they are keep their objects, and so does a list without news', async () => {
  const { observer, entries, arrive } = await openList(2);
  const before = entries();
  arrive(3);
  await settle();
  // `readPage` makes new objects at every read, so only the joining can bring back the old ones
  // for 2 and 1.
  expect(entries().map((entry) => before.includes(entry))).toEqual([false, true, true]);
  const { data } = observer.getCurrentResult();
  arrive();
  await settle();
  expect(observer.getCurrentResult().data).toBe(data);
});

test('a wish for the next page waits for the read of page one, and is served once', async () => {
  const { reads, shown, next, arrive } = await openList(9);
  arrive(10);
  next();
  next();
  await vi.advanceTimersByTimeAsync(150);
  next();
  await settle();
  expect(shown()).toEqual([10, 9, 8, 7, 6, 5, 4]);
  // Both early wishes wait for the second null read. One of them then starts the read after 7, and
  // the others find it on its way.
  expect(reads).toEqual([null, null, 7]);
});

test('five pages are saved however many entries arrive, and more are known to follow', async () => {
  const { shown, arrive } = await openList(1);
  for (let id = 2; id <= 30; id++) {
    arrive(id);
    await settle();
  }
  expect(shown()).toHaveLength(30);
  const saved = takeSnapshot().clientState.queries[0]!.state.data as Parameters<typeof entriesOf>[0];
  expect(entriesOf(saved)).toEqual(
    shown()
      .slice(0, 15)
      .map((id) => ({ id })),
  );
  // The list itself has ended, but the fifth of its ten pages says that more follow, so paging can
  // go on after 16.
  expect(saved?.pages.at(-1)?.hasMore).toBe(true);
});
