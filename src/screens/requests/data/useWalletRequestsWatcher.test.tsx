/*
 * Drives `followRequests` through a fake socket and checks what reaches the store: the connection
 * status, the list, and which of its requests wait for this wallet's answer. Each step builds on
 * the list that the one before has left.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { renewRootStore } from '@/core/stores/rootStore';
import { fakeSockets } from '@/testing/fakeSockets';
import { Address } from '@/ton/address';
import { walletRequestsConnectionState, walletRequestsState } from './requestLists';
import { followRequests } from './useWalletRequestsWatcher';
import { awaitsAnswerOf } from './walletRequest';

afterEach(() => {
  vi.useRealTimers();
});

const [own, other] = [1, 2].map((byte) => new Address(0, new Uint8Array(32).fill(byte))) as [Address, Address];
const key = own.toString({ bounceable: false });
const record = (requestId: string, more?: object) => ({ requestId, status: 'pending', requestor: `${other}`, ...more });

test("the list follows the stream, and only others' pending questions wait for an answer", () => {
  vi.useFakeTimers();
  const store = renewRootStore();
  const { sockets, surroundings } = fakeSockets(0);
  const stop = followRequests(key, { isTestnet: false }, surroundings);
  const send = (event: string, data?: object) => sockets[0]!.deliver(JSON.stringify({ event, data }));
  const tell = (type: string, request: object) => send('notification', { type, request });
  const list = () => store.get(walletRequestsState(key));
  const waiting = () => list().flatMap((request) => (awaitsAnswerOf(own, request) ? request.requestId : []));
  const status = () => store.get(walletRequestsConnectionState(key));

  expect(status()).toBe('connecting');
  send('connected');
  expect(status()).toBe('connected');
  // Gone after the next frame, because `pending_requests` replaces the whole list.
  tell('new_request', record('dropped'));
  // The own question is in raw form, so only a comparison of addresses, not of texts, can leave it
  // out. Of the two `a`, the later one with its `note` stays, in the first one's place.
  const listed = [record('a'), record('own', { requestor: own.toRawString() }), record('a', { note: 1 })];
  send('pending_requests', { requests: listed });
  for (const id of ['b', 'c', 'b']) tell('new_request', record(id));
  // An update for an id that isn't listed adds nothing, and neither does an unknown type.
  tell('request_response', record('unknown'));
  tell('novelty', record('d'));
  expect(waiting()).toEqual(['a', 'b', 'c']);

  tell('request_response', record('a', { status: 'confirmed', message: 'novel'.repeat(100_000) }));
  tell('expired', record('c'));
  expect(waiting()).toEqual(['b']);
  // In order: `a`, `own`, `b`, `c`. The `note` is still there because an update is merged into the
  // record. The message had 500,000 characters.
  expect(list()).toMatchObject([{ status: 'confirmed', note: 1 }, {}, {}, { status: 'expired' }]);
  expect(list()[0]!.message).toHaveLength(1000);
  stop();
  expect(status()).toBe('disconnected');
});
