/*
 * Checks a start on which the stored snapshot arrives after the app has stopped waiting for it.
 * The store's answer is a promise that the test settles by hand, between steps of the fake clock.
 */
import { useIsRestoring } from '@tanstack/react-query';
import { act, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CacheProvider } from './CacheProvider';
import { queries } from './queries';
import { allAnswers, queryClient } from './queryClient';
import { takeSnapshot, whenSaved } from './snapshot';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs this object.
 */
const store = vi.hoisted(() => ({ ...Promise.withResolvers<string>(), set: vi.fn(), delete: vi.fn() }));
vi.mock('@/platform/snapshotStore', () => ({
  openSnapshotStore: () => ({ ...store, getString: () => store.promise }),
}));
afterEach(() => vi.useRealTimers());

const Screen = () => (useIsRestoring() ? 'Restoring' : 'Ready');

test('a store that is slow keeps nobody waiting, and its answers do not come back over newer ones', async () => {
  vi.useFakeTimers();
  const key = queries.account('A').lite;
  queryClient.setQueryData(key, 'old');
  const old = JSON.stringify(takeSnapshot());
  queryClient.clear();

  render(
    <CacheProvider>
      <Screen />
    </CacheProvider>,
  );
  expect(screen.queryByText('Restoring')).not.toBeNull();
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(screen.queryByText('Ready')).not.toBeNull();

  // The last block that was followed counts only once the old answers are gone.
  const noteBlock = vi.fn();
  // If the block were saved while the old snapshot is still stored, a start after an early close
  // would pair old answers with a newer block and miss the changes between them.
  whenSaved(noteBlock);
  expect(noteBlock).not.toHaveBeenCalled();
  store.resolve(old);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(allAnswers()).toEqual([]);
  expect(store.set.mock.calls).toEqual([['queryCache', expect.not.stringContaining('old')]]);
  expect(noteBlock).toHaveBeenCalled();
});
