/*
 * Runs the countdown hooks on fake timers, and checks the numbers they give, the timers they leave
 * behind and how often they draw.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setChainTime } from '@/sync/blocks/chainClock';
import { useCountdown, useHasRunOut } from './useCountdown';

const start = 1_800_000_000;
/**
 * `act` has React apply the updates that the timers cause before the result is read.
 */
const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

// Starting 400 ms into a second leaves 99.6 s of the first 100, which is shown as 99.
beforeEach(() => void vi.useFakeTimers({ now: start * 1000 + 400 }));
// Unmounting comes first, so the hooks clear their timers while the fake ones are still in place.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('it follows the clock over a sleep, takes a new end at once, and rests at 0', () => {
  const { result, rerender } = renderHook(useCountdown, { initialProps: start + 100 });
  expect(result.current).toBe(99);
  pass(1000);
  expect(result.current).toBe(98);

  // Moves the clock without firing timers, as a sleep does. With the next second 62.4 s have
  // passed, and 37.6 are left.
  vi.setSystemTime(Date.now() + 60_000);
  pass(1000);
  expect(result.current).toBe(37);

  rerender(start + 65);
  // 65 - 62.4 leaves 2.6.
  expect(result.current).toBe(2);
  pass(9000);
  expect([result.current, vi.getTimerCount()]).toEqual([0, 0]);
});

test('covered it has no timer, and it is right at once when it shows again', () => {
  const { result, rerender } = renderHook((isCovered) => useCountdown(start + 100, isCovered), {
    initialProps: true,
  });
  expect(vi.getTimerCount()).toBe(0);
  pass(30_000);
  rerender(false);
  // No timer ran for 30 s, yet the value is read from the clock on drawing: 100 - 30.4 = 69.6.
  expect(result.current).toBe(69);
  pass(1000);
  expect(result.current).toBe(68);
});

test('what only asks for the end is drawn only then', () => {
  const seen: boolean[] = [];
  renderHook(() => seen.push(useHasRunOut(start + 5)));
  for (let second = 0; second < 8; second++) pass(1000);
  // Ticks go on each second, but the answer stays `false` until the end, and an equal answer draws
  // nothing.
  expect(seen).toEqual([false, true]);
});

test('one that has ended by a wrong clock goes on once the chain has named its time', () => {
  vi.setSystemTime((start + 3600) * 1000);
  const { result } = renderHook(() => [useCountdown(start + 100), useHasRunOut(start + 100)]);
  // An hour ahead, the clock puts the end in the past, so no timer is set. Only word from the
  // chain can start one.
  expect([result.current, vi.getTimerCount()]).toEqual([[0, true], 0]);
  /** Blocks tell the time until it counts. */
  const hearBlocks = () => {
    act(() => setChainTime(start));
    pass(5000);
    act(() => setChainTime(start + 5));
  };
  hearBlocks();
  expect(result.current).toEqual([95, false]);
  pass(1000);
  expect(result.current).toEqual([94, false]);
  // The device's clock jumps back by about an hour, and the next block times bring the count to 95
  // again.
  vi.setSystemTime(start * 1000);
  hearBlocks();
  expect(result.current).toEqual([95, false]);
});
