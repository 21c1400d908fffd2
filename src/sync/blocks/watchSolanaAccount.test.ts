/*
 * Drives the Solana watcher through fake sockets and fake timers. The tests call the socket's
 * handlers by hand, and watched queries note their names in `reads` when they are read again. Both
 * lists start empty for each test.
 */
import { QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { watchSolanaAccount } from './watchSolanaAccount';

let sockets: FakeSocket[];
/** Whose answers were read again. */
let reads: string[];

class FakeSocket {
  url: string;
  isClosed = false;
  onopen?: () => void;
  onclose?: () => void;
  onerror?: () => void;
  onmessage?: (event: { data: string }) => void;

  constructor(url: string) {
    this.url = url;
    sockets.push(this);
  }

  close() {
    this.isClosed = true;
    // Reports the close later, as a real socket does, so a late event from a replaced socket is
    // covered too.
    setTimeout(() => this.onclose?.());
  }
}

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
/**
 * Without a slot, `JSON.stringify` leaves the key out and the frame fails the schema.
 */
const change = (slot?: number, event = 'message') => JSON.stringify({ event, data: { result: { context: { slot } } } });
const send = (data: string, socket = sockets.at(-1)!) => socket.onmessage?.({ data });
const watch = (address = 'A', isTestnet = false, count = 0) => watchSolanaAccount(address, { isTestnet }, { count });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', FakeSocket);
  [sockets, reads] = [[], []];
  // Only `balance` and `joint` belong to A on mainnet. Joint histories are found by the address at
  // the end of their key, whatever the network, so a devnet watcher reads `joint` too.
  const shown = {
    balance: queries.solanaAccount('A', 'mainnet').wallet,
    joint: queries.transactionsV3('EQ', 'A'),
    devnet: queries.solanaAccount('A', 'devnet').wallet,
    other: queries.solanaAccount('B', 'mainnet').wallet,
    fee: queries.solanaTransactionFees('mainnet', 'A'),
  };
  for (const [name, queryKey] of Object.entries(shown)) {
    new QueryObserver(queryClient, { queryKey, queryFn: () => reads.push(name), initialData: 0 }).subscribe(() => {});
  }
});
afterEach(() => {
  queryClient.clear();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a burst of changes is read once, 6 s after the last; other frames cause nothing', async () => {
  watch();
  sockets[0]!.onopen?.();
  for (const frame of [change(0), change(), change(5, 'ping'), 'null', '{']) send(frame);
  await pass(10_000);
  for (const slot of [1, 2, 3]) {
    await pass(1000);
    send(change(slot));
  }
  // Each change restarts the 6 s, so the time counts from slot 3 and not from slot 1.
  await pass(5999);
  expect(reads).toEqual([]);
  await pass(1);
  expect(reads).toEqual(['balance', 'joint']);
  await pass(60_000);
  expect([reads.length, sockets.length]).toEqual([2, 1]);
});

test('a dropped socket is replaced once, after 5 s, and what it may have missed is read', async () => {
  watch('A', true);
  // One failure may raise both events. They must lead to a single reconnect.
  sockets[0]!.onerror?.();
  sockets[0]!.onclose?.();
  await pass(4999);
  expect(sockets).toHaveLength(1);
  await pass(1);
  expect(sockets.map(({ isClosed }) => isClosed)).toEqual([true, false]);
  expect(sockets[1]!.url).toMatch(/^wss?:.*\/solana\/devnet\/account\/A\/ws$/);
  sockets[1]!.onopen?.();
  await pass(60_000);
  expect([reads, sockets.length]).toEqual([['devnet', 'joint'], 2]);
});

test('after its end nothing is heard and nothing reconnects, but a reported change is still read', async () => {
  const stop = watch();
  // The end closes the socket but leaves the settling timer running, so this change is read 6 s
  // later.
  send(change(1));
  stop();
  const stopOther = watch('B');
  sockets[1]!.onclose?.();
  stopOther();
  send(change(2));
  await pass(60_000);
  expect(reads).toEqual(['balance', 'joint']);
  expect(sockets.map(({ isClosed }) => isClosed)).toEqual([true, true]);
});

test('it gives up after 1000 reconnects', async () => {
  // Counting from 998, two drops reconnect and bring the count to 1000. The third and fourth open
  // nothing, which leaves the first socket and two more.
  watch('A', false, 998);
  for (let drop = 0; drop < 4; drop++) {
    sockets.at(-1)!.onclose?.();
    await pass(5000);
  }
  expect(sockets).toHaveLength(3);
});
