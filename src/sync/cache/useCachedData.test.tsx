/*
 * Mounts a component that only looks at a cached answer, next to an observer that fetches the same
 * key, and checks that the looker follows each new answer without making an entry or disturbing
 * the reads.
 */
import { QueryObserver } from '@tanstack/react-query';
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { queryClient, touch } from './queryClient';
import { useCachedData } from './useCachedData';

afterEach(() => {
  cleanup();
  queryClient.clear();
});

const queryKey = ['nuvela', 'A', 'status'];
const Reader = () => <>{String(useCachedData(queryKey))}</>;

test('whoever only looks at an answer sees each new one, and keeps nobody from reading it', async () => {
  render(<Reader />);
  expect(screen.queryByText('undefined')).not.toBeNull();
  expect(queryClient.getQueryCache().getAll()).toHaveLength(0);

  let reads = 0;
  const stop = new QueryObserver(queryClient, { queryKey, queryFn: async () => ++reads }).subscribe(() => {});
  await screen.findByText('1');
  render(<Reader />);
  // The observer makes the entry active, so the touch reads at once and ends with that read.
  await act(() => touch(queryClient.getQueryCache().find({ queryKey })!));
  expect(await screen.findAllByText('2')).toHaveLength(2);
  stop();
});
