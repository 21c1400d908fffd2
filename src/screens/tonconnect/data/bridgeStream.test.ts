/*
 * Runs the bridge listener against streams that the test itself writes, closes or breaks. The
 * listener's own waits take no real time: the rig records the pauses and silence timers it asks
 * for, and the test ends or runs them by hand. Between an action and its check, `settled` lets the
 * pending promises finish.
 */
import { expect, test } from 'vitest';
import { utf8 } from '@/ton/bytes';
import { type BridgeEvent, createBridgeStream } from './bridgeStream';

/**
 * A timer runs only once the microtask queue is empty, so a whole chain of promise steps is done
 * by then. Awaiting a single resolved promise would let just one step through.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

/** A bridge whose streams the test writes, and a clock whose waits it ends. */
function rig({ status = 200, waitsAtOnce = false } = {}) {
  const streams: { query: string; signal: AbortSignal; body: ReadableStreamDefaultController<Uint8Array> }[] = [];
  const waits: { milliseconds: number; end(): void }[] = [];
  const events: BridgeEvent[] = [];
  const timers = new Set<{ run(): void }>();
  const listen = createBridgeStream({
    after(_, run) {
      const timer = { run };
      timers.add(timer);
      return () => timers.delete(timer);
    },
    clock: {
      wait: (milliseconds, signal) =>
        new Promise((end) => {
          waits.push({ milliseconds, end });
          signal?.addEventListener('abort', () => end());
          if (waitsAtOnce) end();
        }),
    },
    async fetch(url, { signal }) {
      const start = (body: ReadableStreamDefaultController) => {
        streams.push({ query: new URL(url).search, signal: signal!, body });
        // Fails a pending read, as aborting a real request does. The listener also aborts after a
        // normal end, and there `error` does nothing, because the stream is closed already.
        signal!.addEventListener('abort', () => body.error(signal!.reason));
      };
      return new Response(new ReadableStream({ start }), { status });
    },
  });
  const open = () => {
    const closing = new AbortController();
    const lastEventId = () => events.at(-1)?.id;
    const ended = listen({ sessionIds: ['a', 'b'], lastEventId, onEvent: (one) => events.push(one) }, closing.signal);
    return { ended, close: () => closing.abort() };
  };
  return { streams, waits, timers, events, open };
}

test('events arrive whole however they are cut, and heartbeats of both forms are skipped', async () => {
  const { streams, events, open } = rig();
  // The listener reaches `fetch` without awaiting anything, so `streams[0]` exists as soon as this
  // returns.
  const { close } = open();
  const text =
    'event: heartbeat\ndata: x\n\nevent: message\nid: 1\ndata: heartbeat\n\n' +
    'event: message\r\nid: 9007199254740993\r\ndata: Привет\r\n\r\ndata: plain\n\n';
  // One byte a chunk splits the two-byte Cyrillic letters and the CRLF pairs, so decoder and
  // parser must both carry state over. The long id is 2^53 + 1, which would change if it became a
  // number.
  for (const byte of utf8.encode(text)) streams[0]!.body.enqueue(Uint8Array.of(byte));
  await settled();
  expect(events).toEqual([{ id: '9007199254740993', data: 'Привет' }, { data: 'plain' }]);
  close();
});

test.each(['close', 'error'] as const)('after a %s inside an event it goes on from the last whole one', async (end) => {
  const { streams, waits, events, open } = rig();
  const { close, ended } = open();
  // Event 8 lacks its closing blank line, so it is never handed on and the id to resume from stays
  // 7.
  streams[0]!.body.enqueue(utf8.encode('id: 7\ndata: first\n\nid: 8\ndata: sec'));
  await settled();
  streams[0]!.body[end]();
  await settled();
  expect(waits.map(({ milliseconds }) => milliseconds)).toEqual([5000]);
  expect(streams).toHaveLength(1);

  waits[0]!.end();
  await settled();
  streams[1]!.body.enqueue(utf8.encode('id: 8\ndata: second\n\n'));
  await settled();
  expect(streams.map(({ query }) => query)).toEqual(['?client_id=a,b', '?client_id=a,b&last_event_id=7']);
  expect(events.map(({ data }) => data)).toEqual(['first', 'second']);

  close();
  await ended;
  expect([streams.length, waits.length]).toEqual([2, 1]);
});

test('a stream that falls silent is cut and opened again, and a heartbeat puts that off', async () => {
  const { streams, waits, timers, open } = rig();
  const { close, ended } = open();
  const [first] = timers;
  // The heartbeat yields no event, yet its bytes replace the first timer with a new one.
  streams[0]!.body.enqueue(utf8.encode('event: heartbeat\n\n'));
  await settled();
  expect([timers.size, timers.has(first!)]).toEqual([1, false]);

  for (const { run } of timers) run();
  await settled();
  waits[0]!.end();
  await settled();
  expect(streams.map(({ signal }) => signal.aborted)).toEqual([true, false]);
  close();
  await ended;
  expect([timers.size, streams[1]!.signal.aborted]).toEqual([0, true]);
});

test('closing calls a reopening off', async () => {
  const { streams, open } = rig({ status: 503 });
  const { close, ended } = open();
  await settled();
  // The 503 has left the listener in its pause. Aborting ends that pause, and the signal is
  // checked again before another stream is opened.
  close();
  await ended;
  expect(streams).toHaveLength(1);
});

test('the 1000th reopening is the last, also for later streams', async () => {
  const { streams, open } = rig({ status: 503, waitsAtOnce: true });
  await open().ended;
  // One opening and 1000 reopenings. The count belongs to the bridge, not to a listener, so the
  // second one gets its first opening and no more.
  expect(streams).toHaveLength(1001);
  await open().ended;
  expect(streams).toHaveLength(1002);
});
