/*
 * Checks how the chain's clock follows block times while the phone's clock is wrong or being set.
 * The true time is derived from `performance.now()`, which `vi.setSystemTime` leaves alone, so a
 * test can move the phone's clock and still know the right answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sharedStoragePersistence } from '@/core/stores/storage';

const NOW = 1_800_000_000;
const HOUR = 3600;

/** The clock of a new run, and how many seconds it is off the true time. */
async function start() {
  // A fresh import clears the module's variables as a restart would, while the mock hands it the
  // same storage, so a stored lead survives. The mock has to be in place before the import.
  vi.resetModules();
  vi.doMock('@/core/stores/storage', () => ({ sharedStoragePersistence }));
  const { chainNow, setChainTime, startCounting } = await import('./chainClock');
  return { setChainTime, startCounting, error: () => Math.round(chainNow() / 1000 - trueTime()) };
}

let born: number;
const trueTime = () => NOW + (performance.now() - born) / 1000;
const setPhone = (error: number) => vi.setSystemTime((trueTime() + error) * 1000);

beforeEach(() => {
  vi.useFakeTimers();
  born = performance.now();
  sharedStoragePersistence.clearAll();
});
afterEach(() => {
  vi.useRealTimers();
  // Other test files go on in this process.
  vi.resetModules();
  sharedStoragePersistence.clearAll();
});

test('the first block makes up for a wrong clock, also for the next run', async () => {
  setPhone(HOUR);
  const first = await start();
  expect(first.error()).toBe(HOUR);
  // The block is 4 s old and the phone 3600 s ahead, so the lead becomes -3604 s and the error -4
  // s.
  first.setChainTime(trueTime() - 4);
  expect(first.error()).toBe(-4);
  expect((await start()).error()).toBe(-4);
});

test('what is counted goes on while a block makes up for a wrong clock', async () => {
  setPhone(-HOUR);
  const { setChainTime, startCounting } = await start();
  const passed = startCounting();
  vi.advanceTimersByTime(1000);
  setChainTime(trueTime());
  expect(passed()).toBe(1000);
});

test('a clock that is set while the app runs is made up for by the next block', async () => {
  const { setChainTime, error } = await start();
  // Each step moves the phone's clock by an hour or more, so one block is believed at once. The 3
  // s between steps are too short for the 5 s of agreement to explain it.
  for (const wrong of [-HOUR, 0, HOUR, -50 * 365 * 24 * HOUR, 0]) {
    setPhone(wrong);
    setChainTime(trueTime());
    expect(error()).toBe(0);
    vi.advanceTimersByTime(3000);
  }
});

test('a first block that was wrong is outvoted', async () => {
  setPhone(0);
  const { setChainTime, error } = await start();
  setChainTime(trueTime() - HOUR);
  // The blocks come at 0, 3 and 6 s. The middle one is 8 s older, which is within the tolerance,
  // so the third completes the 5 s.
  for (let second = 0; second <= 6; second += 3) {
    setChainTime(trueTime() - (second % 2) * 8);
    vi.advanceTimersByTime(3000);
  }
  expect(error()).toBe(0);
});

test.each([
  ['a wild block', [10 ** 12]],
  ['one without a time', [0]],
  ['old blocks that come in a heap', Array.from({ length: 720 }, (_, at) => NOW - HOUR + at * 5)],
])('%s turns no clock', async (_, times) => {
  const { setChainTime, error } = await start();
  setChainTime(trueTime());
  for (const time of times) {
    setChainTime(time);
    expect(error()).toBe(0);
  }
  // Time alone must not confirm the odd distance: the next good block discards it.
  vi.advanceTimersByTime(6000);
  setChainTime(trueTime());
  expect(error()).toBe(0);
});
