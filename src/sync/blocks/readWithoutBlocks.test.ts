/*
 * Runs the polling loop of a silent stream on fake timers, with the server's newest block mocked
 * and answers watched in the shared query client. Each test starts the loop, moves the clock and
 * counts the reads. Stream state and cache outlive a test, so both are reset around each one.
 */
import { QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { realClock } from '@/core/calls/backoff';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { clients } from '../chain/clients';
import { forgetLastBlock, setStreamSilent } from './lastBlock';
import { readWithoutBlocks } from './readWithoutBlocks';
import { onAccountTouched } from './touchAccounts';

const mainnet = { isTestnet: false };
const latest = vi.spyOn(clients.ton.mainnet, 'getNewestBlock');
const ends: (() => void)[] = [];

/** An answer that is known, and in use. Gives the function that reads it. */
function watch(queryKey: readonly string[]) {
  const queryFn = vi.fn(async (): Promise<string> => 'new');
  queryClient.setQueryData<unknown>(queryKey, 'known');
  ends.push(new QueryObserver(queryClient, { queryKey, queryFn }).subscribe(() => {}));
  return queryFn;
}

/**
 * With `random` fixed at 0.5 the spread is 2.5 s: the first question comes at 2.5 s, each later
 * one 32.5 s after the last round ended.
 */
const start = () => ends.push(readWithoutBlocks(mainnet, { ...realClock, random: () => 0.5 }));
const stop = () => {
  for (const end of ends.splice(0)) end();
};

beforeEach(() => {
  vi.useFakeTimers();
  // Otherwise `lastBlock` would wait for a block that no stream names here, and no round would get
  // as far as a read.
  setStreamSilent(mainnet);
  latest.mockReset().mockResolvedValue({ seqno: 7, now: 0 });
});
afterEach(() => {
  stop();
  queryClient.clear();
  forgetLastBlock();
  vi.useRealTimers();
});

test('answers in use are read twice a minute, and servers in trouble are not asked again and again', async () => {
  const reads = [queries.account('A').lite, queries.transactionsV2('A'), queries.hintsExtra('A')].map(watch);
  const counts = () => reads.map(({ mock }) => mock.calls.length);
  reads[0]!.mockRejectedValue(new Error('in trouble'));
  latest.mockRejectedValue(new Error('offline'));
  start();
  await vi.advanceTimersByTimeAsync(60_000);
  expect([latest.mock.calls.length, ...counts()]).toEqual([2, 0, 0, 0]);

  latest.mockResolvedValue({ seqno: 7, now: 0 });
  // Questions at 2.5 s and 35 s have failed. The one at 67.5 s is answered, so this round reads.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(counts()).toEqual([1, 1, 1]);
  expect(queryClient.getQueryData(queries.account('A').lite)).toBe('known');
  await vi.advanceTimersByTimeAsync(30_000);
  expect(counts()).toEqual([2, 2, 2]);

  stop();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(counts()).toEqual([2, 2, 2]);
});

test('what a block touches during a read that fails is read until there is an answer', async () => {
  const { lite } = queries.account('A');
  const read = watch(lite);
  const { promise, reject } = Promise.withResolvers<string>();
  read.mockReturnValueOnce(promise);
  start();
  await vi.advanceTimersByTimeAsync(3000);
  expect(read).toHaveBeenCalledOnce();
  onAccountTouched('A', mainnet);
  reject(new Error('in trouble'));
  // The next round is more than 30 s away, so the new answer owes nothing to it.
  await vi.advanceTimersByTimeAsync(2000);
  expect(queryClient.getQueryData(lite)).toBe('new');
});
