/*
 * Runs `flushPending` against the real pending lists and a stubbed `fetch` that records the posts.
 * The `wait` of the backoff's clock is replaced, so no time passes between rounds, and the tests
 * use it to look at the list or to change what happens next.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { addPendingGrant, addPendingRevoke, getPendingGrant, getPendingRevoke } from '@/core/appState/appReferences';
import { createBackoff } from '@/core/calls/backoff';
import { storage } from '@/core/stores/storage';
import { flushPending } from './flushPending';

// The lists live in `storage`, so a key left by one test would be posted in the next.
afterEach(() => {
  storage.clearAll();
  vi.unstubAllGlobals();
});

/** Answers with 500 for as long as `refused` holds the key. */
function service(refused: Set<string>) {
  const posts: string[] = [];
  vi.stubGlobal('fetch', async (url: string, { body }: { body: string }) => {
    const { key } = JSON.parse(body);
    posts.push(`${new URL(url).pathname} ${key}`);
    return new Response('{}', { status: refused.has(key) ? 500 : 200 });
  });
  return posts;
}

test('one refused key is tried again by itself', async () => {
  for (const key of ['a', 'b', 'c']) addPendingGrant(key);
  const refused = new Set(['b']);
  const posts = service(refused);
  let rounds = 0;
  const wait = async () => {
    // `a` and `c` have left the list though `b` between them was refused.
    expect(getPendingGrant()).toEqual(['b']);
    if (++rounds === 2) refused.clear();
  };
  await flushPending('grant', new AbortController().signal, createBackoff({ clock: { random: () => 1, wait } }));
  // The first round posts all three keys, the second only `b`, which is refused again. The second
  // wait then lifts the refusal, and the third round gets through.
  expect(posts).toEqual(['a', 'b', 'c', 'b', 'b'].map((key) => `/connect/grant ${key}`));
  expect(getPendingGrant()).toEqual([]);
});

test('the end of the screen tree ends the attempts, and an empty list asks for nothing', async () => {
  const posts = service(new Set(['a']));
  await flushPending('revoke', new AbortController().signal);
  expect(posts).toEqual([]);

  addPendingRevoke('a');
  const gone = new AbortController();
  // Aborts between two rounds: one post is made, and the key stays for a later run.
  const wait = async () => gone.abort();
  const flush = flushPending('revoke', gone.signal, createBackoff({ clock: { random: () => 1, wait } }));
  await expect(flush).rejects.toThrow();
  expect([posts, getPendingRevoke()]).toEqual([['/connect/revoke a'], ['a']]);
});
