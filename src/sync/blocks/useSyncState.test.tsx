/*
 * Checks the sync state of two addresses against reads that end only when the test answers them.
 * The module under test is imported late, so that it has to find the reads already under way in
 * the cache.
 */
import { type QueryKey, QueryObserver } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react';
import { Provider } from 'jotai';
import { expect, test } from 'vitest';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';

test('an address is updating while it is read, also when that began before anybody asked', {
  timeout: 30_000,
}, async () => {
  const answers: (() => void)[] = [];
  const read = (queryKey: QueryKey) => {
    const queryFn = () => new Promise<never>((resolve) => answers.push(() => resolve({} as never)));
    return new QueryObserver(queryClient, { queryKey, queryFn }).subscribe(() => {});
  };
  // The staking read is about B but is neither its account nor its full hints, so B must not count
  // as updating.
  const stops = [read(queries.account('A').lite), read(queries.stakingLiquidUsdeMember('minter', 'B'))];
  // A start runs only the modules that it uses.
  const { useSyncState } = await import('./useSyncState');
  const { result } = renderHook(() => [useSyncState('A'), useSyncState('B')], { wrapper: Provider });
  // A sign of a short read would only flicker.
  expect(result.current).toEqual(['connecting', 'connecting']);
  await waitFor(() => expect(result.current).toEqual(['updating', 'connecting']));

  stops.push(read(queries.hintsFull('B')));
  await waitFor(() => expect(result.current).toEqual(['updating', 'updating']));
  // The first answer belongs to A's account, its only read, so A falls back to the state of the
  // connection.
  answers[0]!();
  await waitFor(() => expect(result.current).toEqual(['connecting', 'updating']));
  for (const stop of stops) stop();
});
