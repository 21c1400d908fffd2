import type { IncomingHttpHeaders } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import { meetFault } from './faults';
import type { Host } from './hosts';
import { Router } from './router';
import { type Call, Refusal, Reply, type Service, servesOn, stateOf } from './service';
import type { World } from './world';

// biome-ignore lint/suspicious/noExplicitAny: each service knows its own state
export type AnyService = Service<any>;

/** What comes to a host, over the network or from the same process. */
export interface Asked {
  method: string;
  url: URL;
  headers: IncomingHttpHeaders;
  bytes: Buffer;
}

/** `cut`: the connection breaks after the head. `silence`: nothing ever comes. */
export type Answer = Reply | 'cut' | 'silence';

type RouteHandler = (call: Call<unknown>) => unknown;

export const toJson = (value: unknown): string =>
  // Not what the replacer is given: a toJSON of the app, which tests run in the same process, comes first.
  JSON.stringify(value === undefined ? {} : value, function (this: Record<string, unknown>, key, item) {
    const original = this[key];
    return typeof original === 'bigint' ? `${original}` : item;
  });

const json = (status: number, value: unknown) =>
  new Reply(status, toJson(value), { 'Content-Type': 'application/json; charset=utf-8' });

function readBody({ headers, bytes }: Asked): unknown {
  const type = headers['content-type'] ?? '';
  if (/octet-stream|multipart/.test(type)) return bytes;
  if (bytes.length === 0) return {};
  const text = bytes.toString();
  try {
    return JSON.parse(text);
  } catch {
    if (type.includes('json')) throw new Refusal(400, 'The body is not JSON');
    return text;
  }
}

export const callOf = (
  service: AnyService,
  asked: Asked,
  { world, host, parameters }: Pick<Call<unknown>, 'world' | 'host' | 'parameters'>,
): Call<unknown> => ({
  state: stateOf(world, service),
  world,
  host,
  parameters,
  query: asked.url.searchParams,
  headers: asked.headers,
  // Read when a route asks: one that takes any text must not be refused for its content type.
  get body() {
    return readBody(asked);
  },
  text: asked.bytes.toString(),
  origin: asked.url.origin,
});

/** One host's answers, with the faults that they meet. `world` gives the world of the moment. */
export function createResponder(host: Host, services: readonly AnyService[], world: () => World) {
  const routes = new Router<{ service: AnyService; handler: RouteHandler }>();
  for (const service of services) {
    if (!servesOn(service, host)) continue;
    for (const [route, handler] of Object.entries(service.routes ?? {})) routes.add(route, { service, handler });
  }

  const routeOf = ({ method, url }: Asked) => routes.find(method === 'HEAD' ? 'GET' : method, url.pathname);

  /** The path by which faults and counts know a request. */
  function pathOf(asked: Asked): string {
    const { pathname } = asked.url;
    try {
      return pathname + (routeOf(asked)?.value.service.pathEnd?.(asked.bytes.toString()) ?? '');
    } catch {
      return pathname;
    }
  }

  async function answer(asked: Asked): Promise<Reply> {
    const { method, url } = asked;
    try {
      const found = routeOf(asked);
      if (!found) throw new Refusal(404, `Nothing answers ${method} ${url.pathname}`);
      const { service, handler } = found.value;
      const { parameters } = found;
      const result = await handler(callOf(service, asked, { world: world(), host, parameters }));
      return result instanceof Reply ? result : json(200, result);
    } catch (error) {
      if (error instanceof Refusal) return json(error.status, { error: error.message });
      console.error(`${method} ${url.pathname}`, error);
      return json(500, { error: error instanceof Error ? error.message : String(error) });
    }
  }

  return async function respond(asked: Asked, signal?: AbortSignal): Promise<Answer> {
    // A test that stops everything must still be able to start it again.
    const fault = asked.url.pathname.startsWith('/_control/') ? null : meetFault(world(), pathOf(asked));
    if (fault?.held) return 'silence';
    if (fault?.lost || fault?.repeated) await answer(asked);
    if (fault?.repeated) return respond(asked, signal);
    if (fault?.lost && !fault.status) return 'cut';
    const reply = fault?.status ? json(fault.status, fault.body) : await answer(asked);
    if (fault?.delay) await sleep(fault.delay, undefined, { signal });
    return reply;
  };
}

export type Respond = ReturnType<typeof createResponder>;

/** Asks a host in the same process, as `fetch` does over the network. */
export async function ask(respond: Respond, url: string, init: RequestInit = {}): Promise<Response> {
  const { method = 'GET', headers, body, signal } = init;
  const bytes = Buffer.from(body instanceof Uint8Array ? body : String(body ?? ''));
  const answer = await respond({ method, url: new URL(url), headers: Object.fromEntries(new Headers(headers)), bytes });
  if (answer === 'silence') {
    return new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));
  }
  if (answer === 'cut') throw new TypeError('terminated');
  if (typeof answer.body === 'function') throw new Error('This answer needs a connection');
  return new Response(answer.body as BodyInit, { status: answer.status, headers: answer.headers });
}
