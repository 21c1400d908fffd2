/*
 * Checks that an answer to an app outlives refusals, restarts and long sleep, and still arrives
 * only once. Storage is the real module, cleared before each test, while `fetch` is a stub that
 * refuses the next `refusals` posts and records the others in `taken`. A restart is a second
 * `createKeptAnswers` over the same storage. Where the first one must have ended, it gets a clock
 * of its own that nobody advances, so its retries never come.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { switchNetwork } from '@/sync/accounts/switchNetwork';
import { simulatedTime } from '@/testing/simulatedTime';
import { createKeptAnswers } from './keptAnswers';

/** How many posts the bridge refuses from now on. */
let refusals: number;
/**
 * The bodies the bridge has accepted. An answer delivered twice would show up here twice.
 */
let taken: string[];
let time: ReturnType<typeof newTime>;

/** A process whose own never passes has ended. */
const newTime = () =>
  simulatedTime(
    () => 0.5,
    60_000,
    () => {},
  );

beforeEach(() => {
  [refusals, taken] = [0, []];
  time = newTime();
  storage.clearAll();
  vi.stubGlobal('fetch', (_: string, { body }: { body: string }) => {
    // The count is compared before it drops: with 1, the first post is refused and the second
    // taken. Infinity stays infinite, so it refuses until a test resets it.
    if (refusals-- > 0) return time.tracked(Promise.resolve(new Response(null, { status: 503 })));
    taken.push(body);
    return time.tracked(Promise.resolve(Response.json({})));
  });
});

const answer = (message: string) => ({ from: 'wallet', to: 'app', message });

test('an answer that is refused twice is then delivered, once, and so is another to the same app', async () => {
  const answers = createKeptAnswers(time.clock);
  refusals = 3;
  answers.send(answer('first'));
  answers.send(answer('second'));
  await time.pass(60);
  // Three refusals over two answers mean that one of them is refused at least twice. Which arrives
  // first is left open, hence the sorting.
  expect(taken.sort()).toEqual(['first', 'second']);
  answers.takeUp();
  await time.pass(60);
  expect([taken.length, storage.keys()]).toEqual([2, []]);
});

test('a restart goes on with what the bridge has not taken', async () => {
  refusals = 1;
  createKeptAnswers(newTime().clock).send(answer('paid'));
  await time.pass(60);
  expect(taken).toEqual([]);
  createKeptAnswers(time.clock).takeUp();
  await time.pass(1);
  expect([taken, storage.keys()]).toEqual([['paid'], []]);
});

test('an answer that was under way when the phone put the wallet to sleep reaches its app hours later', async () => {
  refusals = 1;
  createKeptAnswers(newTime().clock).send(answer('paid'));
  await time.pass(2 * 3600);
  const answers = createKeptAnswers(time.clock);
  // The new process is refused once too. Its retry must still come within 10 seconds, although the
  // answer was sent two hours ago, far beyond the 300 seconds after which retries rest.
  refusals = 1;
  answers.takeUp();
  await time.pass(10);
  expect([taken, storage.keys()]).toEqual([['paid'], []]);
});

test('a post that breaks off when the phone wakes up, before the user is back in the app, loses no answer', async () => {
  const answers = createKeptAnswers(time.clock);
  const post = Promise.withResolvers<Response>();
  // Only the first post hangs on the promise. Later ones reach the stub from `beforeEach`, which
  // `fetch` still names when this argument is evaluated.
  vi.stubGlobal('fetch', vi.fn(fetch).mockReturnValueOnce(post.promise));
  answers.send(answer('paid'));
  await time.pass(2 * 3600);
  post.reject(new TypeError('The connection was lost'));
  await time.pass(10);
  answers.takeUp();
  await time.pass(1);
  expect([taken, storage.keys()]).toEqual([['paid'], []]);
});

test('neither another network nor a return to a full device loses an answer', async () => {
  refusals = 1;
  createKeptAnswers(newTime().clock).send(answer('elsewhere'));
  await time.pass(60);
  rootStore().set(switchNetwork, true);
  const answers = createKeptAnswers(time.clock);
  answers.takeUp();
  await time.pass(1);
  expect(taken).toEqual(['elsewhere']);

  taken = [];
  refusals = 1;
  const full = vi.spyOn(storage, 'set').mockImplementation(() => {
    throw new Error('Full');
  });
  answers.send(answer('unstored'));
  await time.pass(0);
  // The answer is not in storage, so taking up must not drop what this instance holds only in
  // memory.
  answers.takeUp();
  full.mockRestore();
  await time.pass(1);
  expect(taken).toEqual(['unstored']);
});

test('a transfer that lands after a restart is answered then, and otherwise by whoever waits for it', async () => {
  const answers = createKeptAnswers(time.clock);
  const forget = answers.prepare('a', answer('first'), answer('no first'));
  answers.prepare('b', answer('second'), answer('no second'));
  answers.takeUp();
  // The process that prepared an answer doesn't send it on an outcome, since whoever waits there
  // replies and then calls `forget`. That also removes it from storage, so the next process has
  // nothing to send for "a".
  answers.onOutcome('a', true);
  forget();
  const next = createKeptAnswers(time.clock);
  next.takeUp();
  next.onOutcome('a', true);
  await time.pass(1);
  expect(taken).toEqual([]);

  // A transfer without expiry is the same when it is signed again, for another request.
  const forgetAgain = next.prepare('b', answer('again'), answer('no again'));
  // Two answers now share the key "b". Only "second", left by the earlier process, is sent, and
  // the repeated outcome doesn't send it again. "again" is left to its own waiter.
  next.onOutcome('b', true);
  next.onOutcome('b', true);
  forgetAgain();
  await time.pass(1);
  expect([taken, storage.keys()]).toEqual([['second'], []]);

  // Its wallet has been deleted.
  next.prepare('c', answer('third'), answer('no third'));
  // After 24 × 3600 seconds, one day, taking up drops the pair and posts neither of its answers.
  for (let hour = 0; hour < 24; hour++) await time.pass(3600);
  next.takeUp();
  await time.pass(1);
  expect([taken, storage.keys()]).toEqual([['second'], []]);
});

// Each row gives the outcomes in order and the one answer the app should hear. "a" and "b" are two
// tries at one payment with the same refusal. In "failed once", the failure of "a" sends nothing
// while "b" is open, and then "b" lands and "second" goes out. A success is final, so a later
// failure adds nothing.
test.each([
  ['failed', [['a', false]], 'no'],
  [
    'failed at each try',
    [
      ['a', false],
      ['b', false],
    ],
    'no',
  ],
  [
    'failed once',
    [
      ['a', false],
      ['b', true],
    ],
    'second',
  ],
  [
    'landed before its next try failed',
    [
      ['a', true],
      ['b', false],
    ],
    'first',
  ],
] as [string, [string, boolean][], string][])(
  'after a restart an app hears once what became of a payment that %s',
  async (_, outcomes, heard) => {
    const ended = createKeptAnswers(newTime().clock);
    ended.prepare('a', answer('first'), answer('no'));
    // Both tries are prepared before any outcome is told, so the first failure always finds the
    // other try still open.
    if (outcomes.length > 1) ended.prepare('b', answer('second'), answer('no'));
    const answers = createKeptAnswers(time.clock);
    answers.takeUp();
    for (const outcome of outcomes) answers.onOutcome(...outcome);
    await time.pass(1);
    expect([taken, storage.keys()]).toEqual([[heard], []]);
  },
);

test('a refused answer rests after 300 seconds until the next return, and is forgotten after a day', async () => {
  const answers = createKeptAnswers(time.clock);
  // The bridge accepts posts again before the 60 seconds pass, so an empty `taken` proves that no
  // retry was still running. Only `takeUp` may bring the answer back.
  const returnAfter = async (seconds: number) => {
    await time.pass(seconds);
    refusals = 0;
    await time.pass(60);
    expect(taken).toEqual([]);
    answers.takeUp();
    await time.pass(1);
  };
  refusals = Number.POSITIVE_INFINITY;
  answers.send(answer('late'));
  await returnAfter(310);
  expect([taken, storage.keys()]).toEqual([['late'], []]);

  taken = [];
  refusals = Number.POSITIVE_INFINITY;
  answers.send(answer('too late'));
  for (let hour = 0; hour < 24; hour++) await time.pass(3600);
  // The day has passed already, so nothing is added. This time the return must forget the answer,
  // though the bridge would now take it.
  await returnAfter(0);
  expect([taken, storage.keys()]).toEqual([[], []]);
});

test('an answer that cannot be stored is posted all the same', async () => {
  const answers = createKeptAnswers(time.clock);
  // Only the first write fails. That error must not keep `send` from posting.
  vi.spyOn(storage, 'set').mockImplementationOnce(() => {
    throw new Error('Full');
  });
  answers.send(answer('unstored'));
  await time.pass(1);
  expect(taken).toEqual(['unstored']);
});
