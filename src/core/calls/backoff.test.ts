/*
 * Checks the retry loops with a step that fails a set number of times before it yields a value. A
 * made-up clock notes each wait and ends it at once, so sixty failures cost no time. Only the
 * abort test runs on the real clock, since there the signal itself has to cut a wait short.
 */
import { expect, test, vi } from 'vitest';
import { createBackoff, createBackoffFailable } from './backoff';

function fakeClock(random = () => 1) {
  const waits: number[] = [];
  return { waits, random, wait: async (milliseconds: number) => void waits.push(milliseconds) };
}

/**
 * The count drops before the text is built: failing(5) raises "4 left" first, then "3 left".
 */
const failing = (times: number) => {
  let left = times;
  return vi.fn(async () => {
    if (left-- > 0) throw new Error(`${left} left`);
    return 'value';
  });
};

test('retries for ever, with waits up to the longest from the first failure on', async () => {
  const clock = fakeClock();
  const onError = vi.fn();
  expect(await createBackoff({ clock, onError })('step', failing(0))).toBe('value');
  expect(clock.waits).toEqual([]);

  expect(await createBackoff({ clock, onError })('step', failing(60))).toBe('value');
  expect(clock.waits).toEqual(Array(60).fill(5000));
  // The reported count stops at 50, so failures 50 to 60 all arrive as 50: 11 calls.
  expect(onError.mock.calls.map(([, , count]) => count).filter((count) => count === 50)).toHaveLength(11);
});

// A limit of 0 still allows one attempt, because failures are compared with it only after the step
// has run.
test.each([
  [50, 50],
  [1, 1],
  [0, 1],
])('with a limit of %i it gives up after %i attempts and raises the last error', async (maxFailureCount, attempts) => {
  const clock = fakeClock(() => 0);
  const step = failing(100);
  await expect(createBackoffFailable({ clock, maxFailureCount })('step', step)).rejects.toThrow(
    `${100 - attempts} left`,
  );
  expect(step).toHaveBeenCalledTimes(attempts);
  expect(clock.waits).toEqual(Array(attempts - 1).fill(0));
});

test('an error that no attempt can mend is raised at once', async () => {
  const step = failing(5);
  const retry = createBackoffFailable({ clock: fakeClock(), failTrigger: (error) => String(error).includes('3 left') });
  await expect(retry('step', step)).rejects.toThrow('3 left');
  expect(step).toHaveBeenCalledTimes(2);
});

test('an aborted signal ends the wait and the retries', async () => {
  const abort = new AbortController();
  const step = vi.fn(async () => {
    throw new Error('offline');
  });
  // With up to 1e9 ms to wait, practically only the abort can end this in time.
  const run = createBackoff({ maxDelay: 1e9 })('step', step, { signal: abort.signal });
  setTimeout(() => abort.abort(new Error('screen closed')));
  await expect(run).rejects.toThrow('screen closed');
  expect(step).toHaveBeenCalledTimes(1);
});
