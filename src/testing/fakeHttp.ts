/*
 * Serves requests from a table and records each one before looking it up, so that requests without
 * an answer show in `paths()` too.
 */
import type { HttpAdapter } from '@/ton/client/http';

/** For tests: a transport that answers JSON by "METHOD /path" and remembers what it was asked. */
export function fakeHttp(answers: Record<string, unknown>) {
  const requests: { path: string; init: RequestInit }[] = [];
  const httpAdapter: HttpAdapter = async (url, init) => {
    const path = `${init.method} ${url.replace('https://api.test', '')}`;
    requests.push({ path, init });
    // Asks for the key, not the value, so that `null` can be an answer.
    if (!Object.hasOwn(answers, path)) {
      return new Response('no such path', { status: 404 });
    }
    const answer = answers[path];
    // A string goes out as it stands, which lets a test send malformed JSON.
    return new Response(typeof answer === 'string' ? answer : JSON.stringify(answer));
  };
  return { options: { endpoint: 'https://api.test', httpAdapter }, requests, paths: () => requests.map((r) => r.path) };
}

export const aBlock = { workchain: 0, seqno: 7, shard: '8000000000000000', rootHash: 'root', fileHash: 'file' };

export const aLastBlock = {
  last: { ...aBlock, workchain: -1, seqno: 100 },
  init: { fileHash: 'file', rootHash: 'root' },
  stateRootHash: 'state',
  now: 1700000000,
};
