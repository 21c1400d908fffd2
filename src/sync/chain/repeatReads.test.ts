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
    if (pause > longestPause) await new Promise((end) => signal!.addEventListener('abort', end));
  };
  return { seen, client: new TonClient4({ endpoint: '', timeout: 50, httpAdapter: repeatReads(ask, wait) }) };
}

test('a read is repeated within the time-out, and a message never', async () => {
  const reading = failingClient();
  await expect(reading.client.getLastBlock()).rejects.toThrow('500');
  expect(reading.seen).toEqual(['GET', 250, 'GET', 500, 'GET', 1000, 'GET']);

  const late = failingClient(250);
  await expect(late.client.getLastBlock()).rejects.toThrow('No answer within 50 ms');
  expect(late.seen).toEqual(['GET', 250, 'GET', 500]);

  const posting = failingClient();
  await expect(posting.client.sendMessage(new Uint8Array())).rejects.toThrow('500');
  expect(posting.seen).toEqual(['POST']);
});
