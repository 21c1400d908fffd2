import { QueryObserver } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react';
import { Provider } from 'jotai';
import { expect, test } from 'vitest';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';

test('an address is updating while it is read, also when that began before anybody asked', {
  timeout: 30_000,
}, async () => {
  const answers: (() => void)[] = [];
  const read = (address: string) => {
    const queryFn = () => new Promise<never>((resolve) => answers.push(() => resolve({} as never)));
    return new QueryObserver(queryClient, { queryKey: queries.account(address).lite, queryFn }).subscribe(() => {});
  };
  const stops = [read('A')];
  // A start runs only the modules that it uses.
  const { useSyncState } = await import('./useSyncState');
  const { result } = renderHook(() => [useSyncState('A'), useSyncState('B')], { wrapper: Provider });
  expect(result.current).toEqual(['updating', 'connecting']);

  stops.push(read('B'));
  await waitFor(() => expect(result.current).toEqual(['updating', 'updating']));
  answers[0]!();
  await waitFor(() => expect(result.current).toEqual(['connecting', 'updating']));
  for (const stop of stops) stop();
});
