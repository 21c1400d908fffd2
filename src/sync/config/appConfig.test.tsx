/*
 * Draws the flags that `useAppConfig` gives while a stubbed `fetch` plays the service and fake
 * timers move the clock past the minute for which an answer counts as fresh. The shared query
 * client keeps its data between drawings, which is what lets old flags outlive a bad answer.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { queryClient } from '../cache/queryClient';
import { useAppConfig } from './appConfig';

afterEach(() => {
  cleanup();
  queryClient.clear();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const Flags = () => <>{JSON.stringify(useAppConfig().features)}</>;
const draw = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <Flags />
    </QueryClientProvider>,
  );

test('flags replace the built-in ones, and outlive a failed request and an answer that is wrong', async () => {
  vi.useFakeTimers();
  const answer = { txTimeout: 1, features: { ethena: true }, changelly: { minAmount: 1, minAmountCurrency: 'usd' } };
  const fetch = vi.fn(async () => Response.json(answer));
  vi.stubGlobal('fetch', fetch);
  // Unmounts before the clock moves, so that the new mount finds the answer stale and asks again.
  // The last 10 ms let that request finish.
  const later = async (milliseconds: number) => {
    cleanup();
    vi.advanceTimersByTime(milliseconds);
    draw();
    await act(() => vi.advanceTimersByTimeAsync(10));
  };

  // Nothing has been answered at the first drawing, so the built-in flags show.
  draw();
  expect(screen.queryByText('{"swap":true}')).not.toBeNull();
  await act(() => vi.advanceTimersByTimeAsync(10));
  expect(screen.queryByText('{"ethena":true}')).not.toBeNull();

  fetch.mockRejectedValueOnce(new Error('offline'));
  await later(60_001);
  expect(fetch).toHaveBeenCalledTimes(2);
  expect(screen.queryByText('{"ethena":true}')).not.toBeNull();

  // `changelly` is required, so the whole answer is refused. Had it been accepted, the empty map
  // would show as {}.
  fetch.mockImplementation(async () => Response.json({ ...answer, features: {}, changelly: undefined }));
  await later(60_001);
  expect(fetch).toHaveBeenCalledTimes(3);
  expect(screen.queryByText('{"ethena":true}')).not.toBeNull();

  // It may be meant for newer versions, and must not keep the others from this one.
  fetch.mockImplementation(async () => Response.json({ ...answer, features: { ethena: false, rollout: 0.5 } }));
  await later(60_000);
  expect(screen.queryByText('{"ethena":false}')).not.toBeNull();
});
