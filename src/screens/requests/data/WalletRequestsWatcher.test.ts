/*
 * Drives WalletRequestsWatcher over fake sockets and fake timers, and pins down when it opens or
 * replaces a socket, what it emits and what it logs. watch() starts a watcher and gathers its
 * events in one array; a test then plays the server through the latest socket and moves the clock
 * by hand. The error log outlives a single test, so it is cleared before and after each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { fakeSockets } from '@/testing/fakeSockets';
import { Address } from '@/ton/address';
import { WalletRequestsWatcher } from './WalletRequestsWatcher';

beforeEach(() => {
  clearAllErrorLogs();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  clearAllErrorLogs();
});

const address = new Address(0, new Uint8Array(32).fill(1));
/** The random wait. */
const WAIT = 15_000;
const pass = (ms: number) => vi.advanceTimersByTime(ms);
/**
 * An entry's url holds the place that reported the error, such as
 * 'WalletRequestsWatcher:sendPing'.
 */
const places = () => getErrorLogs().map(({ url }) => url);

function watch() {
  const { sockets, surroundings } = fakeSockets(0.5);
  const watcher = new WalletRequestsWatcher(
    'https://service.test',
    address.toRawString(),
    { isTestnet: true },
    surroundings,
  );
  const events: unknown[] = [];
  // Events without data are recorded by name and the others by their payload, so one array shows
  // the order of both.
  for (const name of ['connected', 'disconnected'] as const) watcher.on(name, () => events.push(name));
  for (const name of ['notification', 'pending_requests', 'error'] as const)
    watcher.on(name, (data) => events.push(data));
  // Looks up the latest socket on each call, because the watcher replaces them. A test that needs
  // an earlier one has to keep it.
  const socket = () => sockets.at(-1)!;
  const send = (event: string, data?: object) => socket().deliver(JSON.stringify({ event, data }));
  /** A new socket opens after exactly this time. */
  const expectNextIn = (ms: number) => {
    const count = sockets.length;
    pass(ms - 1);
    expect(sockets).toHaveLength(count);
    pass(1);
    expect(sockets).toHaveLength(count + 1);
  };
  return { watcher, sockets, events, socket, send, expectNextIn };
}

test('the stream is opened for the non-bounceable address, and what is no address opens none', () => {
  const own = address.toString({ bounceable: false, testOnly: true });
  expect(watch().socket().url).toBe(`wss://service.test/wallet-request/${own}/testnet/watch/ws`);
  expect(() => new WalletRequestsWatcher('', 'x', { isTestnet: false })).toThrow('Invalid wallet address format: x');
});

test('a socket that is not open in 5 s, or closes before, is followed after the random wait', () => {
  const { sockets, events, socket, expectNextIn } = watch();
  // 5 s until the watcher gives the socket up, then 15 s of waiting: the next one comes at 20 s.
  expectNextIn(5000 + WAIT);
  // Giving up on a slow socket emits nothing, whereas the one that closes by itself below reports
  // 'disconnected'. The one timer left then is the wait.
  expect([sockets[0]!.isClosed, events]).toEqual([true, []]);
  socket().close();
  expect([events, vi.getTimerCount()]).toEqual([['disconnected'], 1]);
  expectNextIn(WAIT);
});

test('an open socket that closes is followed at once, but only once in 5 s', () => {
  const { watcher, sockets, events, socket, expectNextIn } = watch();
  const acceptAndClose = () => {
    socket().accept();
    socket().close();
  };
  acceptAndClose();
  expect([sockets.length, events, watcher.isConnected]).toEqual([2, ['disconnected'], false]);
  // No time has passed since the last immediate reconnect, so this close has to wait. After those
  // 15 s the limit is over, and the third close brings socket 4 at once.
  acceptAndClose();
  expectNextIn(WAIT);
  acceptAndClose();
  expect(sockets).toHaveLength(4);
});

test('each frame that parses keeps the socket for 30 s; then it is replaced without a word', () => {
  const { sockets, events, socket, send, expectNextIn } = watch();
  socket().accept();
  // Each frame comes a second before the 30 s run out, and counts whatever its event is called.
  for (const event of ['heartbeat', 'pong', 'novelty']) {
    pass(29_000);
    send(event);
  }
  // 87 s have passed since the socket opened. With a ping every 30 s that makes two, at 30 and 60.
  expect(socket().sent).toEqual(['{"type":"ping"}', '{"type":"ping"}']);
  // These frames arrive 10 s after the last one that parsed and don't extend the limit, so the
  // replacement still comes 20 s later.
  pass(10_000);
  socket().deliver(new ArrayBuffer(1));
  socket().deliver('no JSON');
  expectNextIn(20_000);
  expect([sockets[0]!.isClosed, events, places()]).toEqual([true, [], ['WalletRequestsWatcher:parseMessage']]);
});

test('a ping that cannot be sent replaces the socket', () => {
  const { socket, send, expectNextIn } = watch();
  socket().accept();
  socket().send = () => {
    throw new Error('Broken');
  };
  pass(20_000);
  // This frame moves the limit for silence to 50 s, so a replacement at 30 s can only come from
  // the failed ping.
  send('heartbeat');
  expectNextIn(10_000);
  expect([places(), vi.getTimerCount()]).toEqual([['WalletRequestsWatcher:sendPing'], 1]);
});

test('a replaced socket has no say', () => {
  const { watcher, sockets, events, socket } = watch();
  const old = socket();
  watcher.restart();
  old.accept();
  old.deliver('{"event":"connected"}');
  old.onerror?.({} as Event);
  old.close();
  // The two sockets are the first one and the one that restart() opened; the old one's close must
  // not bring a third.
  expect([sockets.length, events, watcher.isConnected, places()]).toEqual([2, [], false, []]);
});

test.each(['connecting', 'open', 'waiting', 'reopened'])(
  'stop while %s leaves nothing, and restart begins anew',
  (state) => {
    const { watcher, sockets, events, socket } = watch();
    // 'waiting' closes before it ever opened, so only the timer is left. 'reopened' closes after
    // it was open, which brings a second socket at once, and that one is still connecting when
    // stop() comes.
    if (state === 'open' || state === 'reopened') socket().accept();
    if (state === 'waiting' || state === 'reopened') socket().close();
    // Drops what the close above has emitted, so the comparison sees only the events of stop().
    events.length = 0;
    watcher.stop();
    // A second stop must add nothing: one 'disconnected' is expected for both calls.
    watcher.stop();
    expect([events, socket().isClosed, vi.getTimerCount()]).toEqual([['disconnected'], true, 0]);
    // Only an open socket is told to unsubscribe; in the other states nothing is sent.
    expect(socket().sent).toEqual(state === 'open' ? ['{"type":"unsubscribe"}'] : []);

    const count = sockets.length;
    watcher.restart();
    expect(sockets).toHaveLength(count + 1);
  },
);

test('records keep what is unknown about them, and one that cannot be read is dropped alone', () => {
  const { events, send } = watch();
  const good = { requestId: '1', status: 'pending', requestor: address.toString(), expiresAt: 5 };
  // Only the second of these four can be read. The others have a requestor that is no address, a
  // message that is no text, and no record at all.
  send('pending_requests', { requests: [{ ...good, requestor: 'nobody' }, good, { ...good, message: {} }, null] });
  // A frame without data counts as an empty list, the second event expected below.
  send('pending_requests');
  send('notification', { type: 'new_request', request: { ...good, requestId: 2 } });
  // An id with separators in it is refused, and so is the numeric one above.
  send('notification', { type: 'new_request', request: { ...good, requestId: `1|${address}|confirmed` } });
  send('notification', { type: 'expired' });
  send('notification', { type: 'expired', request: good });
  send('error', { message: 'Busy' });
  expect(events).toEqual([
    { requests: [good] },
    { requests: [] },
    { type: 'expired', request: good },
    { message: 'Busy' },
  ]);
  expect(places()).toEqual(Array(3).fill('walletRequest:read'));
});

test('an outage is logged once, a certificate not at all', () => {
  const { events, socket } = watch();
  for (const message of ['Bad TLS record', 'Refused']) socket().onerror?.({ message } as never);
  socket().close();
  pass(WAIT);
  // The next socket fails as well. The event is emitted again, but the outage already has its one
  // log entry.
  socket().onerror?.({} as Event);
  expect(events).toMatchObject([
    { type: 'certificate_error' },
    { type: 'connection_error' },
    'disconnected',
    { type: 'connection_error' },
  ]);
  expect(places()).toEqual(['WalletRequestsWatcher:onError']);
});
