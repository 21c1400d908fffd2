/*
 * Checks the service calls against a real HTTP server on this machine, so that statuses, bodies
 * and time limits pass through the platform's own `fetch`. `serve` starts the server, points the
 * settings at it and only then loads the module under test; the hook undoes all this.
 */
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { afterEach, expect, test, vi } from 'vitest';
import { z } from 'zod';

const schema = z.object({ ok: z.literal(true) });
let close = () => {};
afterEach(() => {
  close();
  vi.unstubAllEnvs();
  vi.resetModules();
});

async function serve(answer: RequestListener) {
  const server = createServer(answer);
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  close = () => {
    server.close();
    // `close` alone leaves a connection open whose answer never ends, as in the last test.
    server.closeAllConnections();
  };
  vi.stubEnv('EXPO_PUBLIC_SERVICE_URL', `http://127.0.0.1:${(server.address() as AddressInfo).port}`);
  // The settings read the variable once, while they load, so a cached module would keep the
  // earlier address.
  vi.resetModules();
  return import('./serviceApi');
}

test('only a 2xx answer of the right form counts', async () => {
  const { getFromService, postToService } = await serve(async (request, response) => {
    const body = await text(request);
    // The path names the status to answer with: "/404" gives 404.
    response.statusCode = Number(request.url!.slice(1));
    response.end(request.method === 'POST' && body === '{"amount":"bn=5"}' ? '{"ok":true,"more":1}' : 'no JSON');
  });
  expect(await postToService('/201', { amount: 5n }, schema)).toEqual({ ok: true });
  expect(await getFromService('/204', schema.nullable())).toBeNull();
  await expect(getFromService('/204', schema, { invalid: 'Invalid' })).rejects.toThrow('Invalid');
  // Text that is no JSON reads as undefined, not null, so even a nullable schema refuses it.
  await expect(getFromService('/200', schema.nullable())).rejects.toThrow('Invalid response data for /200');
  await expect(getFromService('/404', schema)).rejects.toThrow('/404 answered with status 404');
  await expect(postToService('/500', { amount: 5n }, schema)).rejects.toMatchObject({
    status: 500,
    body: { ok: true },
  });
});

test('an answer that takes too long, body included, raises', async () => {
  // The headers arrive and the body never ends, so the limit has to cover the reading as well.
  const { getFromService } = await serve((_request, response) => void response.write('{"ok":'));
  await expect(getFromService('/', schema, { timeout: 50 })).rejects.toThrow();
});
