/*
 * Checks when a lost connection is reported, with a socket that never opens, so that the state
 * stays "connecting". The watcher hook and the screens share one store, through which the
 * watcher's timer reaches them all.
 */
import { act, renderHook } from '@testing-library/react';
import { createStore, Provider } from 'jotai';
import type { PropsWithChildren } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { blockWatcherAtom, useBlocksWatcher, useIsConnectionLost } from './useBlocksWatcher';

beforeEach(() => {
  vi.useFakeTimers();
  // It never opens.
  vi.stubGlobal(
    'WebSocket',
    vi.fn(
      class {
        close() {}
      },
    ),
  );
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const store = createStore();
const wrapper = ({ children }: PropsWithChildren) => <Provider store={store}>{children}</Provider>;

test('a screen that opens long after the connection was lost says so at once, until it is back', () => {
  renderHook(useBlocksWatcher, { wrapper });
  act(() => vi.advanceTimersByTime(4900));
  const { result } = renderHook(useIsConnectionLost, { wrapper });
  expect(result.current).toBe(false);
  act(() => vi.advanceTimersByTime(200));
  // The watcher has been connecting for 5.1 s, past the limit of 5 s. A timer started by this
  // screen would still say false.
  expect(renderHook(useIsConnectionLost, { wrapper }).result.current).toBe(true);
  act(() => store.set(blockWatcherAtom, 'connected'));
  expect(result.current).toBe(false);
});
