/*
 * Opens one HTTP server for a host and leads its traffic to the services that live there. A plain
 * request is read whole, waits until the world is ready and is answered through respond; an
 * upgrade is matched with a service's socket route. A raw service, if the host has one, takes both
 * kinds over by itself. Every request holds the abort signal that was current when it came, and
 * upgraded streams are kept in a set, so that clear can end them all while the server goes on
 * listening.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { type WebSocket, WebSocketServer } from 'ws';
import { meetFault } from './faults';
import type { Host } from './hosts';
import { type AnyService, type Asked, callOf, type Respond } from './respond';
import { Router } from './router';
import { type Call, Refusal, servesOn, stateOf } from './service';
import type { World } from './world';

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

export interface Door {
  /**
   * The port really listened on, which differs from the one asked for when that was 0.
   */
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
  respond: Respond,
  world: () => World,
  ready: Promise<void>,
): Promise<Door> {
  const sockets = new Router<{ service: AnyService; handler: SocketHandler }>();
  for (const service of services) {
    if (!servesOn(service, host)) continue;
    for (const [route, handler] of Object.entries(service.sockets ?? {})) {
      sockets.add(`GET ${route}`, { service, handler });
    }
  }

  // The first raw service of the host wins, and then neither respond nor the socket routes are
  // used here.
  const taker = services.find((service) => service.raw && servesOn(service, host));
  // Built anew for each call and only after ready, because the world may be replaced and doesn't
  // exist at first.
  const rawCall = (service: AnyService) => ({ state: stateOf(world(), service), world: world(), host });
  // Node no longer counts an upgraded stream among the server's connections, so
  // closeAllConnections would leave it open.
  const upgraded = new Set<Duplex>();

  let open = new AbortController();

  const serve = async (request: IncomingMessage, response: ServerResponse, signal: AbortSignal) => {
    if (taker?.raw) {
      await ready;
      return taker.raw.request(request, response, rawCall(taker));
    }
    if (request.method === 'OPTIONS') {
      response.writeHead(204, preflight(request)).end();
      return;
    }
    const bytes = await buffer(request);
    await ready;
    const reply = await respond(askedOf(request, bytes), signal);
    // Nothing is written or ended: the client waits until it gives up or clear cuts it off.
    if (reply === 'silence') return;
    // The head promises two bytes and only one is sent, so the client sees a broken body.
    if (reply === 'cut') {
      // Cut after the head: a browser that heard nothing at all would ask again by itself, and the app would never know.
      response.writeHead(200, { ...cors, 'Content-Length': 2 }).write('{', () => response.destroy());
      return;
    }
    if (signal.aborted) return;
    response.writeHead(reply.status, { ...cors, ...reply.headers });
    if (typeof reply.body !== 'function') response.end(reply.body);
    else if (!response.destroyed) {
      // Sends the head at once, so that a client of a stream knows it is open before the first
      // piece of the body.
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
    // Without this, the listeners of finished requests would pile up on the signal until the next
    // clear.
    response.on('close', () => signal.removeEventListener('abort', end));
    serve(request, response, signal).catch(end);
  });

  const upgrader = new WebSocketServer({ noServer: true });
  const upgrade = async (request: IncomingMessage, stream: Duplex, head: Buffer) => {
    await ready;
    if (taker?.raw) return taker.raw.upgrade(request, stream, head, rawCall(taker));
    const asked = askedOf(request, Buffer.alloc(0));
    const found = sockets.find('GET', asked.url.pathname);
    if (!found) throw new Refusal(404, 'Not Found');
    const { parameters } = found;
    const given = callOf(found.value.service, asked, { world: world(), host, parameters });
    // Only an explicit false refuses: a service without admits, or one that returns undefined,
    // lets the socket in.
    if (meetFault(world(), asked.url.pathname) || found.value.service.admits?.(given) === false) {
      throw new Refusal(503, 'Service Unavailable');
    }
    upgrader.handleUpgrade(request, stream, head, (socket) => {
      socket.on('error', () => socket.terminate());
      found.value.handler(socket, given);
    });
  };
  server.on('upgrade', (request: IncomingMessage, stream: Duplex, head: Buffer) => {
    // Added before the wait for ready, so clear also reaches an upgrade that is still pending.
    upgraded.add(stream);
    stream.on('close', () => upgraded.delete(stream));
    stream.on('error', () => stream.destroy());
    upgrade(request, stream, head).catch((error) => {
      const { status, message } = error instanceof Refusal ? error : new Refusal(400, 'Bad Request');
      // An upgrade has no response object, so the refusal is written as raw HTTP, such as
      // "HTTP/1.1 404 Not Found".
      stream.end(`HTTP/1.1 ${status} ${message}\r\nConnection: close\r\n\r\n`);
    });
  });

  await listen(server, port);

  const clear = () => {
    open.abort();
    // An aborted signal stays aborted, so requests to come need a new controller.
    open = new AbortController();
    for (const stream of upgraded) stream.destroy();
  };

  return {
    port: (server.address() as AddressInfo).port,
    clear,
    close() {
      clear();
      server.closeAllConnections();
      // The callback comes only when no connection is left, which is why streams and connections
      // are ended first.
      return new Promise((resolve) => server.close(() => resolve()));
    },
  };
}

const askedOf = (request: IncomingMessage, bytes: Buffer): Asked => ({
  method: request.method!,
  url: new URL(request.url!, `http://${request.headers.host ?? '127.0.0.1'}`),
  headers: request.headers,
  bytes,
});

function listen(server: Server, port: number): Promise<void> {
  return new Promise((resolve, reject) => {
    // A failed listen is reported as an event, not thrown, so it is turned into a rejection here.
    server.once('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') error.message = `Port ${port} is taken. End what runs there.`;
      reject(error);
    });
    server.listen(port, '127.0.0.1', resolve);
  });
}
