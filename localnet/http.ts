import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';
import { type WebSocket, WebSocketServer } from 'ws';
import { meetFault } from './faults';
import { Router } from './router';
import { type Call, type Host, Refusal, Reply, type Service, servesOn, stateOf } from './service';
import type { World } from './world';

// biome-ignore lint/suspicious/noExplicitAny: each service knows its own state
export type AnyService = Service<any>;

type Bound<Handler> = { service: AnyService; handler: Handler };
type RouteHandler = (call: Call<unknown>) => unknown;
type SocketHandler = (socket: WebSocket, call: Call<unknown>) => void;

const cors = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Expose-Headers': '*',
};

const preflight = (request: IncomingMessage) => ({
  ...cors,
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE, HEAD',
  'Access-Control-Allow-Headers': request.headers['access-control-request-headers'] ?? '*',
  'Access-Control-Max-Age': '600',
});

export const toJson = (value: unknown): string =>
  // Not what the replacer is given: a toJSON of the app, which tests run in the same process, comes first.
  JSON.stringify(value === undefined ? {} : value, function (this: Record<string, unknown>, key, item) {
    const original = this[key];
    return typeof original === 'bigint' ? `${original}` : item;
  });

function readBody(request: IncomingMessage, bytes: Buffer): unknown {
  const type = request.headers['content-type'] ?? '';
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

export interface Door {
  readonly port: number;
  /** Ends every request and socket that is open, and goes on listening. */
  clear(): void;
  close(): Promise<void>;
}

/** One host of the local network, on 127.0.0.1. `world` gives the world of the moment, once there is one. */
export async function openDoor(
  host: Host,
  port: number,
  services: readonly AnyService[],
  world: () => World,
  ready: Promise<void>,
): Promise<Door> {
  const routes = new Router<Bound<RouteHandler>>();
  const sockets = new Router<Bound<SocketHandler>>();
  for (const service of services) {
    if (!servesOn(service, host)) continue;
    for (const [route, handler] of Object.entries(service.routes ?? {})) routes.add(route, { service, handler });
    for (const [route, handler] of Object.entries(service.sockets ?? {})) {
      sockets.add(`GET ${route}`, { service, handler });
    }
  }

  const taker = services.find((service) => service.raw && servesOn(service, host));
  const rawCall = (service: AnyService) => ({ state: stateOf(world(), service), world: world(), host });
  const upgraded = new Set<Duplex>();

  let open = new AbortController();

  const call = (
    { service }: Bound<unknown>,
    request: IncomingMessage,
    url: URL,
    parameters: Record<string, string>,
    bytes: Buffer,
  ): Call<unknown> => ({
    state: stateOf(world(), service),
    world: world(),
    host,
    parameters,
    query: url.searchParams,
    headers: request.headers,
    // Read when a route asks: one that takes any text must not be refused for its content type.
    get body() {
      return readBody(request, bytes);
    },
    text: bytes.toString(),
    origin: url.origin,
  });

  const routeOf = ({ method }: IncomingMessage, url: URL) =>
    routes.find(method === 'HEAD' ? 'GET' : method!, url.pathname);

  /** The path by which faults and counts know a request. */
  const pathOf = (request: IncomingMessage, url: URL, bytes: Buffer) => {
    try {
      return url.pathname + (routeOf(request, url)?.value.service.pathEnd?.(bytes.toString()) ?? '');
    } catch {
      return url.pathname;
    }
  };

  const answer = async (request: IncomingMessage, url: URL, bytes: Buffer): Promise<Reply> => {
    try {
      const found = routeOf(request, url);
      if (!found) throw new Refusal(404, `Nothing answers ${request.method} ${url.pathname}`);
      const result = await found.value.handler(call(found.value, request, url, found.parameters, bytes));
      return result instanceof Reply ? result : json(200, result);
    } catch (error) {
      if (error instanceof Refusal) return json(error.status, { error: error.message });
      console.error(`${request.method} ${url.pathname}`, error);
      return json(500, { error: error instanceof Error ? error.message : String(error) });
    }
  };

  const serve = async (request: IncomingMessage, response: ServerResponse, signal: AbortSignal) => {
    if (taker?.raw) {
      await ready;
      return taker.raw.request(request, response, rawCall(taker));
    }
    if (request.method === 'OPTIONS') {
      response.writeHead(204, preflight(request)).end();
      return;
    }
    const url = urlOf(request);
    const bytes = await buffer(request);
    await ready;
    // A test that stops everything must still be able to start it again.
    const fault = url.pathname.startsWith('/_control/') ? null : meetFault(world(), pathOf(request, url, bytes));
    if (fault?.held) return;
    if (fault?.lost) await answer(request, url, bytes);
    if (fault?.lost && !fault.status) {
      // Cut after the head: a browser that heard nothing at all would ask again by itself, and the app would never know.
      response.writeHead(200, { ...cors, 'Content-Length': 2 }).write('{', () => response.destroy());
      return;
    }
    const reply = fault?.status ? json(fault.status, fault.body) : await answer(request, url, bytes);
    if (fault?.delay) await sleep(fault.delay, undefined, { signal });
    if (signal.aborted) return;
    response.writeHead(reply.status, { ...cors, ...reply.headers });
    if (typeof reply.body !== 'function') response.end(reply.body);
    else if (!response.destroyed) {
      response.flushHeaders();
      reply.body(response);
    }
  };

  // Clients end idle connections themselves: one that ends just as the next request comes would fail that.
  const server = createServer({ keepAliveTimeout: 0 }, (request, response) => {
    // A reset ends all requests but its own.
    const { signal } = request.url === '/_control/reset' ? new AbortController() : open;
    const end = () => response.destroy();
    signal.addEventListener('abort', end);
    response.on('close', () => signal.removeEventListener('abort', end));
    serve(request, response, signal).catch(end);
  });

  const upgrader = new WebSocketServer({ noServer: true });
  const upgrade = async (request: IncomingMessage, stream: Duplex, head: Buffer) => {
    const url = urlOf(request);
    await ready;
    if (taker?.raw) return taker.raw.upgrade(request, stream, head, rawCall(taker));
    const found = sockets.find('GET', url.pathname);
    if (!found) throw new Refusal(404, 'Not Found');
    const given = call(found.value, request, url, found.parameters, Buffer.alloc(0));
    if (meetFault(world(), url.pathname) || found.value.service.admits?.(given) === false) {
      throw new Refusal(503, 'Service Unavailable');
    }
    upgrader.handleUpgrade(request, stream, head, (socket) => {
      socket.on('error', () => socket.terminate());
      found.value.handler(socket, given);
    });
  };
  server.on('upgrade', (request: IncomingMessage, stream: Duplex, head: Buffer) => {
    upgraded.add(stream);
    stream.on('close', () => upgraded.delete(stream));
    stream.on('error', () => stream.destroy());
    upgrade(request, stream, head).catch((error) => {
      const { status, message } = error instanceof Refusal ? error : new Refusal(400, 'Bad Request');
      stream.end(`HTTP/1.1 ${status} ${message}\r\nConnection: close\r\n\r\n`);
    });
  });

  await listen(server, port);

  const clear = () => {
    open.abort();
    open = new AbortController();
    for (const stream of upgraded) stream.destroy();
  };

  return {
    port: (server.address() as AddressInfo).port,
    clear,
    close() {
      clear();
      server.closeAllConnections();
      return new Promise((resolve) => server.close(() => resolve()));
    },
  };
}

const json = (status: number, value: unknown) =>
  new Reply(status, toJson(value), { 'Content-Type': 'application/json; charset=utf-8' });

const urlOf = (request: IncomingMessage) => new URL(request.url!, `http://${request.headers.host ?? '127.0.0.1'}`);

function listen(server: Server, port: number): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') error.message = `Port ${port} is taken. End what runs there.`;
      reject(error);
    });
    server.listen(port, '127.0.0.1', resolve);
  });
}
