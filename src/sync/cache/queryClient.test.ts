/*
 * Checks when the shared query client asks for an answer again and what the cache holds meanwhile:
 * after a touch, after failures, and when the app comes back. Query functions that count their
 * reads or change their answers stand in for the services, and fake time is moved by hand, so the
 * numbers of reads are exact. The client outlives a test, so its cache is emptied after each.
 */
import { focusManager, type Query, type QueryFunction, QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { UnreadableAnswerError } from '@/core/service/schemas';
import { HttpError } from '@/ton/client/http';
import { queries } from './queries';
import { fetchOnce, fetchOrKnown, queryClient, setInStepWithChain, touch, touchDoubtful } from './queryClient';

beforeEach(() => {
  vi.useFakeTimers();
  setInStepWithChain(true);
});
afterEach(() => {
  queryClient.clear();
  vi.useRealTimers();
});

/**
 * Falls under the family `account/:address`, as a key may be longer than its pattern. That makes
 * it an answer of the chain, owned by `EQ`.
 */
const queryKey = ['account', 'EQ', 'lite'];
const find = (key: readonly unknown[] = queryKey) => queryClient.getQueryCache().find({ queryKey: key }) as Query;

/** A chain whose balance changes, and whose answers take a while. */
function chain(delay: number) {
  const state = { balance: 0, reads: 0 };
  const queryFn = async () => {
    state.reads++;
    // Taken before the wait, so a read that began before a change answers with the old balance.
    const { balance } = state;
    await new Promise((resolve) => setTimeout(resolve, delay));
    return balance;
  };
  return Object.assign(state, { queryFn });
}

test('an account touched during its first read ends with the new balance', async () => {
  const account = chain(100);
  const stop = new QueryObserver(queryClient, { queryKey, queryFn: account.queryFn }).subscribe(() => {});
  account.balance = 1;
  touch(find());
  await vi.advanceTimersByTimeAsync(100);
  // The first read took the balance 0 before the touch. Its answer is shown, but stays marked as
  // out of date, so a second read follows at once.
  expect(find().state).toMatchObject({ data: 0, isInvalidated: true });
  await vi.advanceTimersByTimeAsync(100);
  expect(find().state).toMatchObject({ data: 1, isInvalidated: false, fetchStatus: 'idle' });
  expect(account.reads).toBe(2);
  stop();
});

test('an account touched at every block gets answers, though a read takes longer than a block', async () => {
  const account = chain(700);
  const stop = new QueryObserver(queryClient, { queryKey, queryFn: account.queryFn }).subscribe(() => {});
  await vi.advanceTimersByTimeAsync(700);
  const seen = new Set();
  for (let block = 1; block <= 10; block++) {
    account.balance = block;
    // Touches come every 500 ms and a read takes 700. If a touch broke off the read under way,
    // none would ever finish; left alone, about seven fit into the ten blocks.
    touch(find());
    await vi.advanceTimersByTimeAsync(500);
    seen.add(find().state.data);
  }
  expect(seen.size).toBeGreaterThan(5);
  // Time for two whole reads: one that may have begun before the last block, and one that gets its
  // balance.
  await vi.advanceTimersByTimeAsync(1400);
  expect(find().state.data).toBe(10);
  stop();
});

test('an entry that nobody shows is read when it is next shown', async () => {
  const account = chain(0);
  const observer = new QueryObserver(queryClient, { queryKey, queryFn: account.queryFn });
  // Subscribes and leaves at once: the read starts and is counted, but nobody shows the entry any
  // more.
  observer.subscribe(() => {})();
  await vi.advanceTimersByTimeAsync(0);
  touch(find());
  await vi.advanceTimersByTimeAsync(10_000);
  expect(account.reads).toBe(1);
  const stop = observer.subscribe(() => {});
  await vi.advanceTimersByTimeAsync(0);
  expect(account.reads).toBe(2);
  stop();
  // Without another touch the answer is still good, so showing it again reads nothing.
  observer.subscribe(() => {})();
  expect(account.reads).toBe(2);
});

test('fetchOnce raises offline beside a hook that goes on trying, and stores what it gets', async () => {
  let isOnline = false;
  const queryFn: QueryFunction<string> = async () => {
    if (!isOnline) throw new Error('offline');
    return 'answer';
  };
  const stop = new QueryObserver(queryClient, { queryKey, queryFn }).subscribe(() => {});
  await vi.advanceTimersByTimeAsync(3000);
  // The hook's own read is still being retried. Had `fetchOnce` joined it, this would wait instead
  // of failing.
  await expect(fetchOnce({ queryKey, queryFn })).rejects.toThrow('offline');
  expect(find().state.fetchStatus).toBe('fetching');

  isOnline = true;
  expect(await fetchOnce({ queryKey, queryFn })).toBe('answer');
  isOnline = false;
  // Offline again, so this can only be the stored answer. The touch below makes it out of date,
  // and the next call has to ask.
  expect(await fetchOnce({ queryKey, queryFn })).toBe('answer');
  touch(find());
  await expect(fetchOnce({ queryKey, queryFn })).rejects.toThrow('offline');
  stop();
});

test('fetchOnce does not put an old answer in place of a newer one', async () => {
  const account = chain(100);
  const balance = fetchOnce({ queryKey, queryFn: account.queryFn });
  await vi.advanceTimersByTimeAsync(50);
  account.balance = 1;
  touch(find());
  expect(find().state.isInvalidated).toBe(true);
  queryClient.setQueryData(queryKey, 1);
  await vi.advanceTimersByTimeAsync(50);
  // The caller gets what its own read brought, while the cache keeps the newer 1 that was set
  // meanwhile.
  expect(await balance).toBe(0);
  expect(find().state.data).toBe(1);
});

test('who can do without an answer waits five seconds, and gets the last known one', async () => {
  let answer: () => Promise<string>;
  const ask = () => fetchOrKnown({ queryKey, queryFn: () => answer(), staleTime: 0 });
  const silence = () => new Promise<never>(() => {});
  const failure = () => Promise.reject(new Error('offline'));

  answer = failure;
  // No timer is moved here, so a failure has to end the call at once, without a delayed retry.
  expect(await ask()).toBeUndefined();
  answer = async () => 'answer';
  expect(await ask()).toBe('answer');
  answer = failure;
  expect(await ask()).toBe('answer');
  answer = silence;
  // A spy, since awaiting a call that ends only by its time limit would hang while the fake clock
  // stands still.
  const asked = vi.fn();
  ask().then(asked);
  await vi.advanceTimersByTimeAsync(4999);
  expect(asked).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(asked).toHaveBeenCalledWith('answer');
});

test.each([
  ['an answer that a wrong clock dated ahead', queryKey, 60_000, 1e9],
  ['what never changes, once a day,', queries.solanaMint('mainnet', 'A'), Number.POSITIVE_INFINITY, -86_400_001],
])('%s is read again', async (_, queryKey, staleTime, distance) => {
  const options = { queryKey, queryFn: async () => 'new', staleTime, refetchOnMount: true };
  queryClient.setQueryData(queryKey, 'old', { updatedAt: Date.now() + distance });
  const stop = new QueryObserver(queryClient, options).subscribe(() => {});
  await vi.advanceTimersByTimeAsync(0);
  // Mounting reads only what is stale, and by `staleTime` neither is: one has a date in the
  // future, the other never grows stale. So the read below is the work of `touchDoubtful`.
  expect(find(queryKey).state.data).toBe('old');
  touchDoubtful();
  await vi.advanceTimersByTimeAsync(0);
  expect(find(queryKey).state).toMatchObject({ data: 'new', isInvalidated: false });
  stop();
});

test('what is asked for regularly is read as soon as the app is back, unless it is fresh', async () => {
  const read = vi.fn(async () => 'answer');
  const options = { queryKey, queryFn: read, staleTime: 300_000, refetchInterval: 300_000 };
  // Only a mounted client listens to the focus manager; without this, coming back would go
  // unnoticed.
  queryClient.mount();
  const stop = new QueryObserver(queryClient, options).subscribe(() => {});
  const stayAway = async (milliseconds: number) => {
    focusManager.setFocused(false);
    await vi.advanceTimersByTimeAsync(milliseconds);
    focusManager.setFocused(true);
    await vi.advanceTimersByTimeAsync(0);
  };
  await stayAway(200_000);
  expect(read).toHaveBeenCalledTimes(1);
  await stayAway(200_000);
  // The answer is now 400 s old, past its 300 s. After the first absence it was 200 s old and was
  // left alone.
  expect(read).toHaveBeenCalledTimes(2);
  stop();
  queryClient.unmount();
});

test('a first answer that is on its way is not asked for again when the app comes to the front', async () => {
  const slow = chain(1000);
  const options = { queryKey: queries.solanaMint('mainnet', 'B'), queryFn: slow.queryFn };
  const stop = new QueryObserver(queryClient, options).subscribe(() => {});
  // A `touch` during an account's first read leads to a second one; this must not, as there is no
  // old answer to doubt.
  touchDoubtful();
  await vi.advanceTimersByTimeAsync(5000);
  expect(slow.reads).toBe(1);
  stop();
});

test('an answer that cannot be read leaves the last one, and is asked for again after a minute, or once touched', async () => {
  // One for each read. The first two touches cause reads 2 and 4, and the third causes read 5;
  // reads 3 and 6 come by themselves, a minute after an unreadable answer.
  const answers: unknown[] = ['good', 'rubbish', 'rubbish', 'better', 'rubbish', 'best'];
  let reads = 0;
  const queryFn = async () => {
    const answer = answers[reads++];
    if (answer === 'rubbish') throw new UnreadableAnswerError('No answer');
    return answer;
  };
  const stop = new QueryObserver(queryClient, { queryKey, queryFn }).subscribe(() => {});
  const after = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return [find().state.data, reads];
  };
  expect(await after(0)).toEqual(['good', 1]);
  touch(find());
  expect(await after(59_000)).toEqual(['good', 2]);
  expect(await after(1000)).toEqual(['good', 3]);
  touch(find());
  expect(await after(0)).toEqual(['better', 4]);
  touch(find());
  expect(await after(60_000)).toEqual(['best', 6]);
  // A readable answer ends the asking by the minute.
  expect(await after(120_000)).toEqual(['best', 6]);
  stop();
});

test('what a server refuses for good is soon asked for once a minute; one that is down is asked on', async () => {
  const readsInTenMinutes = async (status: number) => {
    const queryFn = vi.fn(() => Promise.reject(new HttpError('No', status)));
    // Fits no family, and the status keeps the two runs apart in the cache.
    const key = ['refused', status];
    const stop = new QueryObserver(queryClient, { queryKey: key, queryFn }).subscribe(() => {});
    await vi.advanceTimersByTimeAsync(600_000);
    const reads = queryFn.mock.calls.length;
    touch(find(key));
    await vi.advanceTimersByTimeAsync(0);
    const hasAskedAtOnce = queryFn.mock.calls.length > reads;
    stop();
    return [reads, hasAskedAtOnce];
  };
  // Once a minute alone would make about ten reads, so the others are the closer tries at the
  // start. A touch doesn't wait for the minute to pass.
  expect(await readsInTenMinutes(404)).toEqual([20, true]);
  // About one read every five seconds to the end. The tries are still going on, so a touch adds
  // none.
  expect(await readsInTenMinutes(503)).toEqual([122, false]);
});

test('a service that takes longer than its index is still asked just once more', async () => {
  const tokens = chain(7000);
  const key = ['hints', 'full', 'EQ'];
  const stop = new QueryObserver(queryClient, { queryKey: key, queryFn: tokens.queryFn }).subscribe(() => {});
  await vi.advanceTimersByTimeAsync(7000);
  touch(find(key));
  await vi.advanceTimersByTimeAsync(60_000);
  // The first read, the one after the touch, and one more because the family `hints/full/:address`
  // is marked `isIndexed`.
  expect(tokens.reads).toBe(3);
  stop();
});
