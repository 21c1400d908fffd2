/*
 * Checks the batching of reads and two jetton queries against a fake clock, so the waits below add
 * up to exact times. `source` supplies a reader with fixed delays that notes each read, while the
 * last two tests stub `fetch` and follow a query through observers. Batches take turns through one
 * promise that lives as long as the module, so each test has to let its reads end: one left
 * unanswered would hold up the batches of the next.
 */
import { QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { forgetLastBlock, setLastBlock } from '../blocks/lastBlock';
import { queryClient } from '../cache/queryClient';
import { batched } from './batch';
import { jettonWalletQuery } from './jettonWallet';
import { jettonMasterContentQuery } from './masterContent';

const mainnet = { isTestnet: false };
const testnet = { isTestnet: true };

beforeEach(() => {
  vi.useFakeTimers();
  // Only mainnet gets a block, so a testnet batch waits until a test sets one.
  setLastBlock(mainnet, 100);
});
afterEach(() => {
  forgetLastBlock();
  queryClient.clear();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** What was read, as "request@block". A request that begins with "dead" never gets an answer in time. */
function source() {
  const reads: string[] = [];
  const ask = batched({
    name: 'test',
    limit: 10,
    read: async (request: string, _network, block) => {
      // Noted before the wait, so `reads` shows what has begun, answered or not.
      reads.push(`${request}@${block}`);
      const isDead = request.startsWith('dead');
      await new Promise((resolve) => setTimeout(resolve, isDead ? 5000 : 300));
      if (isDead) throw new Error('timeout');
      return request.toUpperCase();
    },
  });
  return { reads, ask };
}

test('of eleven requests at once, ten are read together and the last one a second later', async () => {
  const { reads, ask } = source();
  const names = [...'abcdefghijk'];
  // The first ten fill a batch, which closes at once. `k` opens another, and the second `k` shares
  // its promise: twelve answers from eleven reads.
  const answers = Promise.all([...names, 'k'].map((name) => ask(name, mainnet)));
  await vi.advanceTimersByTimeAsync(999);
  expect(reads).toEqual(names.slice(0, 10).map((name) => `${name}@100`));
  // A batch takes its block when it closes, at 1000 ms for `k`, so this change at 999 still
  // counts.
  setLastBlock(mainnet, 101);
  await vi.advanceTimersByTimeAsync(1);
  expect(reads.slice(10)).toEqual(['k@101']);
  await vi.advanceTimersByTimeAsync(300);
  expect((await answers).join('')).toBe('ABCDEFGHIJKK');
});

test('a dead connection holds up the next batch, and nobody else’s answer', async () => {
  const { reads, ask } = source();
  // Caught right away, since the rejection comes while the test is still waiting for other things.
  const dead = ask('dead', mainnet).catch((error) => error.message);
  const beside = ask('a', mainnet);
  // Without a block there is nothing to read, and no reason for others to wait.
  ask('z', testnet);
  await vi.advanceTimersByTimeAsync(1300);
  expect(await beside).toBe('A');
  const next = ask('b', mainnet);
  // `b`, asked at 1300, has its batch closed at 2300, but the turn is taken until `dead` fails at
  // 6000. At 5900 nothing new is read; at 6300 `b` has its answer.
  await vi.advanceTimersByTimeAsync(4600);
  expect(reads).toEqual(['dead@100', 'a@100']);
  await vi.advanceTimersByTimeAsync(400);
  expect([await dead, await next]).toEqual(['timeout', 'B']);

  setLastBlock(testnet, 7);
  await vi.advanceTimersByTimeAsync(300);
  expect(reads.at(-1)).toBe('z@7');
});

test('offline is no answer, nor is an error page, and a no is one', async () => {
  let answer = (): Response => {
    throw new TypeError('offline');
  };
  const fetch = vi.fn(async () => answer());
  vi.stubGlobal('fetch', fetch);
  const wallet = 'EQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqB2N';
  const observer = new QueryObserver(queryClient, jettonWalletQuery(wallet, mainnet));
  const stop = observer.subscribe(() => {});
  await vi.advanceTimersByTimeAsync(30_000);
  expect(observer.getCurrentResult().data).toBeUndefined();
  for (const text of ['<html>Back soon</html>', '{"error":"busy"}', '']) {
    // A function, because the body of a `Response` can be read only once.
    answer = () => new Response(text);
    await vi.advanceTimersByTimeAsync(62_000);
    expect(observer.getCurrentResult().data, text).toBeUndefined();
  }

  answer = () => new Response(null, { status: 204 });
  await vi.advanceTimersByTimeAsync(62_000);
  expect(observer.getCurrentResult().data).toBeNull();
  // Counted after the no has arrived, to show that asking stops with it.
  const requests = fetch.mock.calls.length;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(fetch).toHaveBeenCalledTimes(requests);
  stop();
});

test('a token that the service does not know yet is asked for again an hour later, a known one never', async () => {
  const content = { name: 'Bean', symbol: 'BEAN', description: null };
  const answers = [new Response(null, { status: 204 }), Response.json(content), Response.json(content)];
  const fetch = vi.fn(async () => answers.shift());
  vi.stubGlobal('fetch', fetch);
  const query = jettonMasterContentQuery('EQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqB2N', mainnet);
  const show = async () => {
    const observer = new QueryObserver(queryClient, query);
    const stop = observer.subscribe(() => {});
    await vi.advanceTimersByTimeAsync(3000);
    stop();
    // Undefined for a null answer and for none at all, so the number of requests has to tell them
    // apart.
    return observer.getCurrentResult().data?.symbol;
  };
  // Elements are evaluated in order, so the count is taken after both showings.
  expect([await show(), await show(), fetch.mock.calls.length]).toEqual([undefined, undefined, 1]);
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(await show()).toBe('BEAN');
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect([await show(), fetch.mock.calls.length]).toEqual(['BEAN', 2]);
});
