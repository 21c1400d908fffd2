/*
 * Runs grants and revocations of sessions against a stubbed `fetch`, and checks the order of the
 * posts together with what is left in the stored lists. `service` notes each post and refuses
 * chosen keys, while `waiting` puts a test's own callback in place of the pause between two tries.
 * A test can so look at the lists, or change them, at exactly that moment. The lists live in
 * shared storage, which is emptied after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  addPendingGrant,
  addPendingRevoke,
  getConnectionReferences,
  getPendingGrant,
  getPendingRevoke,
} from '@/core/appState/appReferences';
import { createBackoff } from '@/core/calls/backoff';
import { storage } from '@/core/stores/storage';
import { flushPending } from './flushPending';
import { grantSession, groupConnections, revokeSession } from './sessions';

afterEach(() => {
  storage.clearAll();
  vi.unstubAllGlobals();
});

const waiting = (wait: () => Promise<void>) => createBackoff({ clock: { random: () => 1, wait } });

/** Answers with 500 for as long as `refused` holds the key. */
function service(refused: Set<string>, delay?: Promise<void>) {
  const posts: string[] = [];
  vi.stubGlobal('fetch', async (url: string, { body }: { body: string }) => {
    const { key } = JSON.parse(body);
    // Noted before the delay, so a test can see a request that has no answer yet.
    posts.push(`${new URL(url).pathname} ${key}`);
    await delay;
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
    // Only "b" is left at each pause, as "a" and "c" were accepted in the first round. The second
    // pause empties the set, so the second round is still refused and the third accepted: a, b, c,
    // b, b.
    expect(getPendingGrant()).toEqual(['b']);
    if (++rounds === 2) refused.clear();
  };
  await flushPending('grant', { retry: waiting(wait) });
  expect(posts).toEqual(['a', 'b', 'c', 'b', 'b'].map((key) => `/connect/grant ${key}`));
  expect(getPendingGrant()).toEqual([]);
});

test('the end of the screen tree ends the attempts, and an empty list asks for nothing', async () => {
  const posts = service(new Set(['a']));
  await flushPending('revoke');
  expect(posts).toEqual([]);

  addPendingRevoke('a');
  const gone = new AbortController();
  // The signal ends during the first pause. The flush then rejects instead of resolving, and "a"
  // stays on the list for a later flush.
  const wait = async () => gone.abort();
  const flush = flushPending('revoke', { signal: gone.signal, retry: waiting(wait) });
  await expect(flush).rejects.toThrow();
  expect([posts, getPendingRevoke()]).toEqual([['/connect/revoke a'], ['a']]);
});

const notes = { key: 'a', name: 'Notes', url: 'https://notes.test' };

test('a revocation ends a grant that waits for its next try', async () => {
  const refused = new Set(['a']);
  const posts = service(refused);
  const revokeMeanwhile = waiting(() => {
    expect(getConnectionReferences()).toMatchObject([notes]);
    // Emptied first, so that the revocation passes at its first try. It has taken the key off the
    // grants by the time the pause ends, so no second grant is posted.
    refused.clear();
    return revokeSession('a');
  });
  await grantSession(notes, revokeMeanwhile);
  expect(posts).toEqual(['/connect/grant a', '/connect/revoke a']);
  expect([getConnectionReferences(), getPendingGrant(), getPendingRevoke()]).toEqual([[], [], []]);
});

test('a revocation is posted only after a grant under way has ended', async () => {
  let answer = () => {};
  const posts = service(new Set(), new Promise((resolve) => (answer = resolve)));
  const granted = grantSession(notes);
  await vi.waitFor(() => expect(posts).toHaveLength(1));
  const revoked = revokeSession('a');
  // One turn of the timers gives a revocation that doesn't wait the chance to post. The connection
  // is gone from the list by then, though its grant is still unanswered.
  await new Promise((resolve) => setTimeout(resolve));
  expect([posts, getConnectionReferences()]).toEqual([['/connect/grant a'], []]);

  answer();
  await Promise.all([granted, revoked]);
  expect(posts).toEqual(['/connect/grant a', '/connect/revoke a']);
});

test('sessions of one address form a group under the newest name, whatever the capitals', () => {
  // By date the order is c, b, a. The first and the last share an address in small letters, so "a"
  // joins the group of "c" and takes its name and spelling.
  const groups = groupConnections([
    { key: 'a', name: 'Old notes', url: 'https://notes.test', date: 1 },
    { key: 'b', name: 'Chess', url: 'https://chess.test', date: 2 },
    { key: 'c', name: 'Notes', url: 'https://Notes.test', date: 3 },
  ]);
  expect(groups).toEqual([
    { name: 'Notes', url: 'https://Notes.test', keys: ['c', 'a'] },
    { name: 'Chess', url: 'https://chess.test', keys: ['b'] },
  ]);
});
