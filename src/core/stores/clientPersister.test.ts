/*
 * Runs the persister against a store in memory and under fake timers, so that its one-second delay
 * passes without waiting. Most tests go the same way: `save` hands over a snapshot, the clock
 * moves on by 1000 ms so that the write happens, and `restore` reads the answers back. The store's
 * `set` is a spy, which lets a test count the writes or make them fail as a full device would.
 */
import { dehydrate, QueryClient } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clearAllErrorLogs, getErrorLogs } from '../log';
import { CACHE_BUSTER, type ClientPersister, createClientPersister } from './clientPersister';

beforeEach(() => {
  clearAllErrorLogs();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

function memory() {
  const texts = new Map<string, string>();
  return {
    texts,
    getString: (key: string) => texts.get(key),
    set: vi.fn((key: string, text: string) => void texts.set(key, text)),
    delete: (key: string) => void texts.delete(key),
  };
}

function save(persister: ClientPersister, answers: Record<string, unknown>) {
  const queryClient = new QueryClient();
  for (const [key, data] of Object.entries(answers)) {
    queryClient.setQueryData([key], data);
    vi.advanceTimersByTime(1);
  }
  const { queries } = dehydrate(queryClient);
  // `dehydrate` lists queries in the order they were added. Reversed, the last answer given to
  // `save` stands first, and is the last to be dropped when room runs out.
  const snapshot = { buster: CACHE_BUSTER, clientState: { mutations: [], queries: queries.reverse() } };
  const onWritten = vi.fn();
  persister.persistSoon(() => snapshot, onWritten);
  queryClient.clear();
  return onWritten;
}

async function restore(persister: ClientPersister) {
  const snapshot = await persister.restoreClient();
  // A missing snapshot and one without queries both come out as `{}`.
  return Object.fromEntries(snapshot?.clientState.queries.map(({ queryKey: [key], state }) => [key, state.data]) ?? []);
}

test('a snapshot comes back as it was, whatever others wrote into it', async () => {
  const persister = createClientPersister(memory());
  // "bn=7" is written as "text=bn=7", and "text=bn=7" as "text=text=bn=7"; reading cuts off one
  // prefix. " bn=7" starts with a space, so it needs no escape. 10n ** 30n would lose digits as a
  // number.
  const answers = {
    balance: 10n ** 30n,
    owed: [{ amount: -5n }],
    comments: ['bn=7', 'bn=', 'bn=x', 'text=bn=7', 'text=', ' bn=7'],
    'bn=1': 'key',
  };
  save(persister, answers);
  await vi.advanceTimersByTimeAsync(1000);
  expect(await restore(persister)).toEqual(answers);
});

test('a text that is no snapshot means an empty cache', async () => {
  const store = memory();
  const persister = createClientPersister(store);
  save(persister, { balance: 1n });
  await vi.advanceTimersByTimeAsync(1000);
  const [key] = [...store.texts.keys()];
  // The first two fail in `JSON.parse`; the others parse, but have no array of queries. All four
  // end in the removal of the key.
  for (const text of ['', '{', 'null', '{"timestamp":1,"buster":"27","clientState":{}}']) {
    store.texts.set(key!, text);
    expect(await restore(persister)).toEqual({});
    expect(store.texts.size).toBe(0);
  }
});

test('a second of changes is one copy and one write; a removal in between wins', async () => {
  const store = memory();
  const persister = createClientPersister(store);
  const queryClient = new QueryClient();
  // Runs when the write does, not when it is asked for. The first call's `take` is kept, and still
  // sees balance 3.
  const take = vi.fn(() => ({ buster: CACHE_BUSTER, clientState: dehydrate(queryClient) }));
  for (const balance of [1, 2, 3]) {
    queryClient.setQueryData(['balance'], balance);
    persister.persistSoon(take);
  }
  await vi.advanceTimersByTimeAsync(1000);
  expect(take).toHaveBeenCalledTimes(1);
  expect(store.set).toHaveBeenCalledTimes(1);
  expect(await restore(persister)).toEqual({ balance: 3 });

  const onWritten = save(persister, { balance: 4 });
  await persister.removeClient();
  await vi.advanceTimersByTimeAsync(1000);
  // The timer still fires after the removal, but finds nothing waiting. The balance of 3 written
  // earlier is gone too.
  expect(store.texts.size).toBe(0);
  expect(onWritten).not.toHaveBeenCalled();
  queryClient.clear();
});

test('a full device keeps the newest entries, after at most three attempts', async () => {
  const store = memory();
  const persister = createClientPersister(store);
  const write = store.set.getMockImplementation()!;
  store.set.mockImplementation((key, text) => {
    // Four queries are refused; the second attempt keeps ceil(4 / 2) = 2, which fit.
    if (text.match(/queryKey/g)!.length > 2 || text.length > 5000) throw new Error('full');
    write(key, text);
  });
  save(persister, { oldest: 1, old: 2, newer: 3, newest: 4 });
  await vi.advanceTimersByTimeAsync(1000);
  expect(Object.keys(await restore(persister)).sort()).toEqual(['newer', 'newest']);

  store.set.mockClear();
  const onWritten = save(persister, { balance: 'x'.repeat(5000) });
  await vi.advanceTimersByTimeAsync(1000);
  // Half of one query rounds up to one, so all three attempts carry the same text that is too
  // long.
  expect(store.set).toHaveBeenCalledTimes(3);
  expect(onWritten).not.toHaveBeenCalled();

  save(persister, { balance: 'y'.repeat(5000) });
  await vi.advanceTimersByTimeAsync(1000);
  // Two snapshots in a row failed, but a failure is logged again only after a write has succeeded.
  expect(getErrorLogs().filter(({ url }) => url === 'cache:write')).toMatchObject([{ message: 'full' }]);
});

test('what strangers send never makes the store too large to start from, and what stays is written out once', async () => {
  const store = memory();
  const persister = createClientPersister(store);
  // Balance and history come first and leave less than 500,000 of the 2,000,000 letters. Tokens
  // doesn't fit and is passed over, while the small contact after it still does.
  save(persister, { contact: 1, tokens: 'x'.repeat(1_500_000), history: 'y'.repeat(1_500_000), balance: 2 });
  await vi.advanceTimersByTimeAsync(1000);
  expect(Object.keys(await restore(persister)).sort()).toEqual(['balance', 'contact', 'history']);

  const queryClient = new QueryClient();
  const toJSON = vi.fn(() => 'written');
  queryClient.setQueryData(['tokens'], { toJSON });
  const snapshot = { buster: CACHE_BUSTER, clientState: dehydrate(queryClient) };
  queryClient.clear();
  for (let times = 0; times < 2; times++) {
    // The outer object is new each time, but the query objects in it are the same, and the written
    // text is remembered by query object.
    persister.persistSoon(() => ({ ...snapshot }));
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(toJSON).toHaveBeenCalledTimes(1);
  expect(await restore(persister)).toEqual({ tokens: 'written' });
});
