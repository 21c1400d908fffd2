/*
 * Drives a `BlocksWatcher` over fake sockets and fake timers, and checks what it reports and when
 * it opens another socket. `follow` builds the watcher, whose constructor opens the first socket
 * at once, and gives handles that act on the newest socket unless told otherwise. A test accepts a
 * socket, delivers frames to it and moves the timers on to let waits pass.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { fakeSockets } from '@/testing/fakeSockets';
import { BlocksWatcher } from './BlocksWatcher';

beforeEach(() => {
  clearAllErrorLogs();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

function follow() {
  // The 0.6 is the random share of the longest wait: 0.6 × 5000 ms makes a retry come after 3000
  // ms.
  const { sockets, surroundings } = fakeSockets(0.6);
  const events: string[] = [];
  const watcher = new BlocksWatcher('http://127.0.0.1:4401', surroundings);
  watcher.on('new_session', ({ seqno }) => events.push(`session ${seqno}`));
  watcher.on('block', ({ seqno }) => events.push(`block ${seqno}`));

  const drop = (socket = sockets.at(-1)!) => socket.close();
  const open = () => sockets.at(-1)!.accept();
  const send = (data: unknown, socket = sockets.at(-1)!) => socket.deliver(data);
  return { watcher, sockets, events, open, drop, send };
}

const changed = { EQ: { hash: 'aa', lt: '1' } };
const block = (seqno: number) => JSON.stringify({ changed, seqno, lastUtime: 1, more: true });

// In the fourth row 7 and 8 count as two rising numbers below the cursor, 11 clears the count, and
// 9, 9, 10 make just two again. In the fifth, 11, 12 and 13 make three below 1e15, so a session
// starts at 13. Text that is no JSON logs an error; JSON of the wrong shape is dropped without
// one.
test.each([
  { frames: [10, 11, 11, 12], events: ['session 10', 'block 11', 'block 12'] },
  { frames: [10, 13, 14], events: ['session 10', 'session 13', 'block 14'] },
  { frames: [10, 9, 11], events: ['session 10', 'block 11'] },
  { frames: [10, 7, 8, 11, 9, 9, 10], events: ['session 10', 'block 11'] },
  { frames: [10, 1e15, 11, 12, 13, 14], events: ['session 10', `session ${1e15}`, 'session 13', 'block 14'] },
  {
    frames: [
      new ArrayBuffer(8),
      'no JSON',
      'null',
      JSON.stringify({ changed, seqno: 8 }),
      JSON.stringify({ changed: { EQ: { hash: 'aa' } }, seqno: 9, lastUtime: 1 }),
      10,
    ],
    events: ['session 10'],
    errors: ['BlocksWatcher:parseMessage'],
  },
])('$frames give $events', ({ frames, events, errors = [] }) => {
  const stream = follow();
  stream.open();
  for (const frame of frames) stream.send(typeof frame === 'number' ? block(frame) : frame);
  expect(stream.events).toEqual(events);
  expect(getErrorLogs().map(({ url }) => url)).toEqual(errors);
  stream.watcher.stop();
});

test('a socket that does not open in time is replaced after a random wait', () => {
  const { sockets, watcher } = follow();
  expect(sockets[0]!.url).toBe('ws://127.0.0.1:4401/block/watch/changed');
  vi.advanceTimersByTime(5000 + 2999);
  expect(sockets).toHaveLength(1);
  vi.advanceTimersByTime(1);
  expect(sockets).toHaveLength(2);
  watcher.stop();
});

test('silence replaces the connection at once, and only valid messages break it', () => {
  const { sockets, open, send, watcher } = follow();
  open();
  send(block(10));
  // The second block 11 gives no event, but it restarts the connection's 15 s all the same. The
  // `{}` below fails the schema and does not.
  for (const frame of [block(11), block(11)]) {
    vi.advanceTimersByTime(14_999);
    send(frame);
  }
  expect(sockets).toHaveLength(1);
  vi.advanceTimersByTime(14_999);
  send('{}');
  vi.advanceTimersByTime(1);
  expect(sockets).toHaveLength(2);
  watcher.stop();
});

test('a connection that delivered is replaced at once and the session goes on; one that did not waits', () => {
  const { sockets, open, send, drop, events, watcher } = follow();
  open();
  send(block(10));
  drop();
  expect(sockets).toHaveLength(2);
  // A late frame from the replaced socket must not move the cursor, or block 11 would be no news
  // on the new one.
  send(block(11), sockets[0]);
  expect(events).toEqual(['session 10']);
  open();
  send(block(11));
  expect(events).toEqual(['session 10', 'block 11']);

  // The first drop ends a socket that delivered, the second its successor, which did not and so
  // waits 3000 ms.
  drop();
  drop();
  expect(sockets).toHaveLength(3);
  vi.advanceTimersByTime(3000);
  expect(sockets).toHaveLength(4);
  watcher.stop();
});

test('15 s without a new block are reported, whatever the connections do meanwhile', () => {
  const { open, send, drop, watcher } = follow();
  const onSilence = vi.fn();
  watcher.on('silence', onSilence);
  vi.advanceTimersByTime(4000);
  open();
  send(block(10));
  vi.advanceTimersByTime(14_999);
  drop();
  open();
  // Block 10 again restarts the connection's timer but not the one for new blocks.
  send(block(10));
  expect(onSilence).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onSilence).toHaveBeenCalledOnce();
  watcher.stop();
});

test('after stop nothing is reported and nothing is opened', () => {
  const { sockets, open, send, events, watcher } = follow();
  open();
  watcher.stop();
  send(block(10));
  vi.advanceTimersByTime(60_000);
  expect(sockets).toHaveLength(1);
  expect(events).toEqual([]);
});
