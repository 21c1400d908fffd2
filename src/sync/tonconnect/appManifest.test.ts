/*
 * Runs `getAppManifest` against a stubbed `fetch` that hands out queued answers, and checks what
 * is returned and what stays in the shared `queryClient`. Order matters: each request uses up one
 * answer, while a call served from the cache uses none.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { queryClient, touchDoubtful } from '../cache/queryClient';
import { getAppManifest } from './appManifest';

const url = 'https://app.test/manifest.json';
const good = { name: 'App', url: 'https://app.test', iconUrl: '' };
const isFit = (manifest: typeof good) => manifest.url === good.url;

afterEach(() => {
  vi.unstubAllGlobals();
  // The cache outlives a test, and all tests use one URL.
  queryClient.clear();
});

/** Gives the answers one after the other. */
function answer(...answers: unknown[]) {
  const fetch = vi.fn(async () => Response.json(answers.shift()));
  vi.stubGlobal('fetch', fetch);
  return fetch;
}

test('only a manifest that the caller can use is kept', async () => {
  // The unfit answer and the empty one aren't cached, so calls one to three each send a request.
  // The fourth finds `good`, which leaves the last '' for the caller below.
  const fetch = answer({ ...good, url: 'https://moved.test' }, '', good, '');
  expect(await getAppManifest(url, isFit)).toBe('unfit');
  expect(await getAppManifest(url, isFit)).toBeNull();
  expect(await getAppManifest(url, isFit)).toEqual(good);
  expect(await getAppManifest(url, isFit)).toEqual(good);
  expect(fetch).toHaveBeenCalledTimes(3);
  // Another caller may need another one. Until it is there, the first keeps its own.
  expect(await getAppManifest(url, () => false)).toBeNull();
  expect(await getAppManifest(url, isFit)).toEqual(good);
});

test('a site that has moved is known under its new address a day later, once its host has said so', async () => {
  // Only the date is faked, so real timers still run.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const moved = { ...good, url: 'https://moved.test' };
  const read = () => getAppManifest(url, () => true);
  answer(good, '', moved);
  expect(await read()).toEqual(good);
  vi.setSystemTime(Date.now() + 86_400_001);
  touchDoubtful();
  // The '' answer falls back to `good`; `moved` then replaces it, and the third read is cached.
  expect([await read(), await read(), await read()]).toEqual([good, moved, moved]);
});

test('a name has one line, and turns no other text around', async () => {
  answer({ ...good, name: 'Your\ncoins \u202eare\u2066 at risk' });
  expect(await getAppManifest(url, isFit)).toMatchObject({ name: 'Yourcoins are at risk' });
});
