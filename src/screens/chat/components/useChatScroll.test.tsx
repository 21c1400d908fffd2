/*
 * Tests `useChatScroll` with fake timers and a list that is nothing but a `scrollToEnd` spy.
 * Scroll events are made up by hand and chunks come as re-renders, so the calls of the spy tell
 * whether the list was followed.
 */
import { act, renderHook } from '@testing-library/react';
import type { NativeScrollEvent, ScrollViewInstance } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useChatScroll } from './useChatScroll';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const answer = (text: string) => ({
  messages: [{ text, isBot: true, timestamp: '', streaming: true }],
  isStreaming: true,
});

test('a running answer is followed, but never pulls the list back from under a finger that moves it up', () => {
  const scrollToEnd = vi.fn();
  const list = { current: { scrollToEnd } as unknown as ScrollViewInstance };
  const { result, rerender } = renderHook((chat) => useChatScroll(list, chat), { initialProps: answer('a') });
  // With a content of 1000 and a frame of 500 the end is at 500, so `scrollTo(480)` stands 20
  // above it.
  const scrollTo = (y: number) => {
    const nativeEvent = { contentSize: { height: 1000 }, layoutMeasurement: { height: 500 }, contentOffset: { y } };
    act(() => result.current.onScroll({ nativeEvent: nativeEvent as NativeScrollEvent }));
  };
  /** How often the next chunk moves the list. */
  const movesAt = (text: string) => {
    // Lets timers that are still pending run out before the count is cleared, so that just the new
    // chunk is counted.
    act(() => void vi.advanceTimersByTime(100));
    scrollToEnd.mockClear();
    rerender(answer(text));
    act(() => void vi.advanceTimersByTime(10));
    return scrollToEnd.mock.calls.length;
  };

  scrollTo(500);
  expect(movesAt('b')).toBe(1);
  // The chunks come at 0, 6, 12 and 18 ms and the list moves at 10 and 22. With the one move for
  // 'b' that makes three.
  for (const text of ['b1', 'b2', 'b3', 'b4']) {
    rerender(answer(text));
    act(() => void vi.advanceTimersByTime(6));
  }
  expect(scrollToEnd, 'the chunks come quicker than it scrolls').toHaveBeenCalledTimes(3);
  // 20 and then 40 above the end is too near to count as away, yet each move up holds the list for
  // another 300 ms.
  scrollTo(480);
  expect(movesAt('c')).toBe(0);
  scrollTo(460);
  expect(movesAt('d')).toBe(0);
  expect(result.current.isAway).toBe(false);
  act(() => void vi.advanceTimersByTime(300));
  expect(movesAt('e'), 'it was let go near the end').toBe(1);

  // Exactly 50 above the end counts as away, and that, unlike the hold, doesn't run out with time.
  scrollTo(450);
  expect(result.current.isAway).toBe(true);
  act(() => void vi.advanceTimersByTime(300));
  expect(movesAt('f')).toBe(0);
});
