/*
 * Runs `repeatReads` against servers made of plain functions, once inside a real client and once
 * on its own. The fake waits write down each pause instead of sitting it out, so the tests check
 * the exact order of requests and pauses.
 */
import { expect, test } from 'vitest';
import { TonClient4 } from '@/ton/client/TonClient4';
import { repeatReads } from './repeatReads';

function failingClient(longestPause = Number.POSITIVE_INFINITY) {
  const seen: (string | number)[] = [];
  const ask = async (_: string, { method }: RequestInit) => {
    seen.push(method!);
    return new Response('{}', { status: 500 });
  };
  const wait = async (pause: number, signal?: AbortSignal) => {
    seen.push(pause);
    // A pause beyond the limit ends only when the signal aborts, which leaves the client's real 50
    // ms time-out to decide.
    if (pause > longestPause) await new Promise((end) => signal!.addEventListener('abort', end));
  };
  return { seen, client: new TonClient4({ endpoint: '', timeout: 50, httpAdapter: repeatReads(ask, wait) }) };
}

test('a read is repeated within the time-out, and a message never', async () => {
  const reading = failingClient();
  await expect(reading.client.getLastBlock()).rejects.toThrow('500');
  expect(reading.seen).toEqual(['GET', 250, 'GET', 500, 'GET', 1000, 'GET']);

  // The pause of 250 passes and that of 500 hangs until the time-out, so no third GET may follow.
  const late = failingClient(250);
  await expect(late.client.getLastBlock()).rejects.toThrow('No answer within 50 ms');
  expect(late.seen).toEqual(['GET', 250, 'GET', 500]);

  const posting = failingClient();
  await expect(posting.client.sendMessage(new Uint8Array())).rejects.toThrow('500');
  expect(posting.seen).toEqual(['POST']);
});

test('a server that is seconds behind is waited for, and one that is broken is not', async () => {
  let newest = 93;
  const ask = async (url: string) => {
    if (url.endsWith('/latest')) return Response.json({ last: { seqno: newest } });
    const exist = newest >= Number(/\d+/.exec(url)![0]);
    return exist ? Response.json({ exist: true, block: { shards: [] } }) : new Response('{}', { status: 404 });
  };
  const waits: number[] = [];
  const wait = async (pause: number) => {
    waits.push(pause);
    newest++;
  };
  const read = repeatReads(ask, wait);
  expect((await read('/block/100', { method: 'GET' })).ok).toBe(true);
  // Each wait brings the server one block on. The first three take it from 93 to 96, and four more
  // at the steady pace reach 100.
  expect(waits).toEqual([250, 500, 1000, 500, 500, 500, 500]);

  // This server names a block past 99 and still fails, so it isn't behind: one last read, and its
  // 500 is handed on.
  const refused = repeatReads(
    async (url) => (url.endsWith('/latest') ? ask(url) : new Response('', { status: 500 })),
    wait,
  );
  expect((await refused('/block/99', { method: 'GET' })).status).toBe(500);
});
