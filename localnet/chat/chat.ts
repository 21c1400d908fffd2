import { Server as Engine } from 'engine.io';
import { Server, type Socket } from 'socket.io';
import { z } from 'zod';
import { networkOfHost, type User, userOfToken } from '../card/users';
import type { Host } from '../hosts';
import { addressText, readBody } from '../requests';
import { type Call, type RawCall, service } from '../service';
import { type Conversations, converse, plannedAnswer } from './conversation';

const outage = z.object({ down: z.boolean().default(false), noWebSocket: z.boolean().default(false) });

interface LoggedEvent {
  /** What the app sent, or "connect", "disconnect" or "refused". */
  name: string;
  /** The wallet of the handshake. */
  address: unknown;
  data?: unknown;
}

interface State extends Conversations, z.output<typeof outage> {
  /** Each is made when its host is first asked. */
  engines: Map<Host, Engine>;
  open: Map<Socket, User>;
  events: LoggedEvent[];
}

function engineOf({ state, world, host }: RawCall<State>): Engine {
  const known = state.engines.get(host);
  if (known) return known;
  const engine = new Engine({ cors: { origin: true, credentials: true } });
  state.engines.set(host, engine);
  const note = ({ handshake }: Socket, name: string, data?: unknown) =>
    state.events.push({ name, address: handshake.auth.walletAddress, data });

  const server = new Server().bind(engine);
  server.use((socket, next) => {
    const { token, walletAddress } = socket.handshake.auth;
    socket.data = userOfToken(world, networkOfHost(host), token);
    if (socket.data && addressText(socket.data) === walletAddress) return next();
    note(socket, 'refused');
    next(new Error('Unauthorized'));
  });
  server.on('connection', (socket) => {
    state.open.set(socket, socket.data);
    note(socket, 'connect');
    socket.onAny((name, data) => note(socket, name, data));
    socket.on('disconnect', () => {
      state.open.delete(socket);
      note(socket, 'disconnect');
    });
    converse(socket, socket.data, state, world);
  });
  return engine;
}

/** Ends the transports alone. A client that the server had sent away would not come back by itself. */
function drop({ open }: State) {
  for (const socket of open.keys()) socket.conn.close();
  return {};
}

/** The card service's assistant. */
export const chat = service({
  name: 'chat',
  host: ['chat', 'chatStage'],
  state: (): State => ({
    engines: new Map(),
    open: new Map(),
    events: [],
    sessions: new Map(),
    planned: [],
    release: Promise.withResolvers(),
    down: false,
    noWebSocket: false,
  }),
  raw: {
    request(request, response, call) {
      if (call.state.down) response.writeHead(503).end();
      else engineOf(call).handleRequest(request, response);
    },
    upgrade(request, stream, head, call) {
      if (call.state.down || call.state.noWebSocket) stream.end('HTTP/1.1 503 Service Unavailable\r\n\r\n');
      else engineOf(call).handleUpgrade(request, stream, head);
    },
  },
  controls: {
    /** The next answer. Several wait in their order. */
    chatAnswer: (call: Call<State, z.input<typeof plannedAnswer>>) => {
      call.state.planned.push(readBody(plannedAnswer, call));
      return {};
    },
    /** Lets the answers go on that have begun. */
    chatRelease: ({ state }) => {
      state.release.resolve();
      state.release = Promise.withResolvers();
      return {};
    },
    chatDrop: ({ state }) => drop(state),
    chatForget: ({ state }) => {
      state.sessions.clear();
      return {};
    },
    /** What is left out works again. Going down cuts the open connections. */
    chatService: (call: Call<State, z.input<typeof outage>>) => {
      const state = Object.assign(call.state, readBody(outage, call));
      return state.down ? drop(state) : {};
    },
    /** The open connections, and the events since the last call. */
    chatLog: ({ state }) => ({
      connections: [...state.open].map(([socket, user]) => ({
        address: addressText(user),
        userId: user.userId,
        token: socket.handshake.auth.token as string,
        transport: socket.conn.transport.name,
      })),
      events: state.events.splice(0),
    }),
  },
  close({ engines }) {
    for (const engine of engines.values()) engine.close();
  },
});
