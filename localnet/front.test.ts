/*
 * Exercises a localnet from outside, over real HTTP and WebSocket connections, while its control
 * handle changes how it behaves. One server is shared by the tests and reset before each, so a
 * test may leave faults, lag or open sockets behind. With a pace of 0 the chain stands still until
 * a test asks for blocks, which lets sequence numbers be compared exactly.
 */
import { once } from 'node:events';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { Address } from '@/ton/address';
import { type Localnet, startLocalnet } from './start';

const address = new Address(0, new Uint8Array(32).fill(1)).toString();

let localnet: Localnet;
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
});
beforeEach(() => localnet.control.reset());
afterAll(() => localnet.close());

const get = (path: string) => fetch(`${localnet.urls.mainnet}${path}`);

/**
 * The message handler is attached before the wait, so no early frame is missed. `once` rejects if
 * the socket emits an error first, which is how a refused connection reaches the caller.
 */
async function listen() {
  const socket = new WebSocket(`${localnet.urls.mainnet.replace('http', 'ws')}/block/watch/changed`);
  const frames: { seqno: number; changed: object }[] = [];
  socket.on('message', (data) => frames.push(JSON.parse(String(data))));
  await once(socket, 'open');
  return { socket, frames };
}

test('names each block with its accounts to the stream, unless that is silent or closed', async () => {
  const { control } = localnet;
  const { socket, frames } = await listen();
  await control.fund({ address, amount: '5' });
  const { seqno } = await control.blocks();
  await expect.poll(() => frames.map((frame) => frame.seqno)).toEqual([seqno - 1, seqno]);
  const state = await (await get(`/block/${seqno}/${address}/lite`)).json();
  expect(frames[1]!.changed).toEqual({ [address]: state.account.last });

  await control.stream({ state: 'silent' });
  await control.blocks({ count: 2 });
  await control.stream({ state: 'open' });
  await control.blocks({ count: 1 });
  // The silent blocks, seqno + 1 and seqno + 2, are not sent later: two earlier frames and the one
  // for seqno + 3 make three. Waiting for that last frame first keeps the count from being taken
  // too early.
  await expect.poll(() => frames.at(-1)!.seqno).toBe(seqno + 3);
  expect(frames).toHaveLength(3);

  const closed = once(socket, 'close');
  await control.stream({ state: 'closed' });
  await closed;
  await expect(listen()).rejects.toThrow('503');
});

test('meets the next requests of a path with faults', async () => {
  const { control } = localnet;
  // Faults match by prefix, so this one meets `/block/latest`. Its `left` goes from 2 to 1 to 0,
  // then it is removed and the third request gets the real answer.
  await control.fault({ path: '/block/la', times: 2, status: 502, body: { error: 'down' } });
  const answers = [await get('/block/latest'), await get('/block/latest'), await get('/block/latest')];
  expect(answers.map(({ status }) => status)).toEqual([502, 502, 200]);
  expect(await answers[0]!.json()).toEqual({ error: 'down' });
  expect(await control.requests()).toEqual({ '/block/latest': 3 });
  expect(await control.requests()).toEqual({});

  // Passed on, and answered with an error all the same.
  const body = { error: { code: -32603 } };
  await control.lose({ path: '/block', status: 200, body });
  expect(await (await get('/block/latest')).json()).toEqual(body);

  await control.fault({ path: '/block', delay: 50 });
  const asked = performance.now();
  expect((await get('/block/latest')).status).toBe(200);
  expect(performance.now() - asked).toBeGreaterThan(45);
});

test('one of two servers behind an address lacks the newest block, and what is in it', async () => {
  const { control } = localnet;
  await control.fund({ address, amount: '5' });
  const { seqno } = await control.blocks();
  const { account } = await (await get(`/block/${seqno}/${address}/lite`)).json();
  const history = `/account/${address}/tx/${account.last.lt}/${encodeURIComponent(account.last.hash)}`;
  const answers = async (path: string) =>
    Promise.all(Array.from({ length: 200 }, async () => JSON.stringify(await (await get(path)).json())));
  // With 200 requests and a share of 0.1, about 20 answers per path should come from the late
  // server; the bounds below accept 9 to 34. The choice hashes a running number instead of drawing
  // at random, so it doesn't vary between runs.
  await control.lag({ blocks: 1, share: 0.1 });
  const missed = {
    [`/block/${seqno}/${address}`]: 'is not known',
    [history]: 'not found',
    [`/block/${seqno}`]: 'false',
  };
  for (const [path, words] of Object.entries({ ...missed, '/block/latest': `"seqno":${seqno - 1}` })) {
    const behind = (await answers(path)).filter((answer) => answer.includes(words)).length;
    expect([path, behind > 8 && behind < 35]).toEqual([path, true]);
  }
  // The late server lacks one block alone, so the block before the newest is found whichever
  // server answers.
  expect((await answers(`/block/${seqno - 1}/${address}`)).filter((answer) => answer.includes('error'))).toEqual([]);
});

test('a reset over HTTP leaves nothing of the old world', async () => {
  const { control, urls } = localnet;
  await control.fund({ address, amount: '5' });
  const { seqno } = await control.blocks();
  await control.pace({ ms: 5 });
  await control.hold({ path: '/block/latest', times: 9 });
  // The `catch` is attached at once, because the request fails while the test is still waiting for
  // other things.
  const held = get('/block/latest').catch(() => 'ended');
  const { socket } = await listen();
  const closed = once(socket, 'close');

  const reset = await fetch(`${urls.service}/_control/reset`, { method: 'POST', body: '{}' });
  expect(reset.status).toBe(200);
  await closed;
  expect(await held).toBe('ended');

  const { last } = await (await get('/block/latest')).json();
  // The new chain's numbers continue above the old ones instead of starting over.
  expect(last.seqno).toBeGreaterThanOrEqual(seqno + 10);
  expect((await (await get(`/block/${last.seqno}/${address}/lite`)).json()).account.last).toBeNull();
  // Four times the old pace of 5 ms: if the old timer still ran, or the pace had outlived the
  // reset, the newest block would have moved by now.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect((await (await get('/block/latest')).json()).last.seqno).toBe(last.seqno);
});

test('answers bad requests with their fault, and a page from any origin', async () => {
  const { control, urls } = localnet;
  const { seqno } = await control.blocks({ count: 1 });
  // What can't be parsed gets 400, even when just one item of a list is bad. A well-formed request
  // for an unknown route or block gets 404.
  const table = {
    '/nope': 404,
    '/block/%zz': 400,
    [`/block/${seqno}/abc`]: 400,
    [`/block/${seqno}/config/4,x`]: 400,
    [`/block/5/${address}`]: 404,
  };
  for (const [path, status] of Object.entries(table)) {
    const answer = await get(path);
    expect([path, answer.status]).toEqual([path, status]);
    expect(await answer.json()).toHaveProperty('error');
  }
  const unreadable = await fetch(`${urls.mainnet}/send`, { method: 'POST', body: '{"boc":"AAAA"}' });
  expect(unreadable.status).toBe(400);

  const preflight = await fetch(`${urls.mainnet}/send`, {
    method: 'OPTIONS',
    headers: { 'Access-Control-Request-Headers': 'content-type' },
  });
  expect([preflight.status, preflight.headers.get('access-control-allow-headers')]).toEqual([204, 'content-type']);
});
