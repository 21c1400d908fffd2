/*
 * Tests the bridge over HTTP on a localnet that both tests share: first what it refuses, then what
 * it holds, replays, streams and forgets. The clock starts at a fixed time and is moved by hand,
 * so expiry needs no waiting.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Localnet, startLocalnet } from '../start';

let localnet: Localnet;
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0, now: () => 1_800_000_000 });
});
afterAll(() => localnet.close());

const post = async (query: string, body: string) => {
  const request = { method: 'POST', body, headers: { 'Content-Type': 'application/json' } };
  return (await fetch(`${localnet.urls.service}/tonconnect/message?${query}`, request)).status;
};

/** Gives all that the stream carried, once it is dropped. */
async function listen(query: string) {
  // The fetch resolves with the headers while the stream is still open. The returned function ends
  // all open streams, not just this one, and then reads the text to its end.
  const response = await fetch(`${localnet.urls.service}/tonconnect/events?${query}`);
  return async () => {
    await localnet.control.dropStreams();
    return response.text();
  };
}
const messagesIn = (text: string) => [...text.matchAll(/"message":"(.*?)"/g)].map(([, message]) => message);
const lastIdIn = (text: string) => [...text.matchAll(/^id: (\d+)$/gm)].at(-1)![1];

test('refuses a message without ids, body or a fitting time to live', async () => {
  // Each query breaks one rule; 301 is one second above the longest time to live.
  const queries = [
    'to=b&ttl=1',
    'client_id=a&ttl=1',
    'client_id=a&to=b',
    'client_id=a&to=b&ttl=x',
    'client_id=a&to=b&ttl=301',
  ];
  for (const query of queries) expect(await post(query, 'AAAA')).toBe(400);
  expect(await post('client_id=a&to=b&ttl=1', '')).toBe(400);
});

test('gives each listener the held messages after its id, then the new ones', async () => {
  await post('client_id=a&to=b&ttl=10&topic=x', 'short');
  await post('client_id=a&to=c&ttl=300', 'long');
  // Nobody listens for 'd', so this text must not turn up in any stream.
  await post('client_id=a&to=d&ttl=300', 'other');
  const [both, one] = [await listen('client_id=b,c'), await listen('client_id=c&heartbeat=message')];
  expect(await localnet.control.bridgeStreams()).toEqual([['b', 'c'], ['c']]);
  await post('client_id=a&to=c&ttl=300', 'new');
  await localnet.control.heartbeat();
  // The first call already ends both streams; the second still finds its whole text.
  const [all, some] = [await both(), await one()];
  expect([messagesIn(all), messagesIn(some)]).toEqual([
    ['short', 'long', 'new'],
    ['long', 'new'],
  ]);
  expect([all, some]).toEqual([
    expect.stringMatching(/event: heartbeat\n\n$/),
    expect.stringMatching(/data: heartbeat\n\n$/),
  ]);

  // 'short' was given 10 seconds, so it is gone at exactly the tenth.
  await localnet.control.clock({ advance: 10 });
  expect(messagesIn(await (await listen('client_id=b,c'))())).toEqual(['long', 'new']);

  await localnet.control.reset();
  await post('client_id=a&to=c&ttl=300', 'after');
  // The id comes from before the reset, yet the new message has a higher one and is not hidden.
  const again = await (await listen(`client_id=c&last_event_id=${lastIdIn(all)}`))();
  expect(messagesIn(again)).toEqual(['after']);
  // Only higher ids are replayed, so the newest id yields an empty stream.
  expect(await (await listen(`client_id=c&last_event_id=${lastIdIn(again)}`))()).toBe('');
});
