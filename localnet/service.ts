import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import type { WebSocket } from 'ws';
import type { Host } from './hosts';
import type { Block } from './ton/chain';
import type { NetworkName, World } from './world';

// biome-ignore lint/suspicious/noExplicitAny: each route knows the body that it asks for
export interface Call<S, Body = any> {
  state: S;
  world: World;
  /** The one that was asked, for services with several. */
  host: Host;
  /** The `:names` of the route, decoded. */
  parameters: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** JSON as its value, other text as it is, and files as bytes. */
  body: Body;
  /** The body as it came. */
  text: string;
  /** 'http://127.0.0.1:4400' as the caller knows it; links in answers begin with it. */
  origin: string;
}

export type RawCall<S> = Pick<Call<S>, 'state' | 'world' | 'host'>;

/**
 * One outside party. Routes give a value that is sent as JSON, a `Reply` for anything else, or throw `Refusal`.
 * Wrap it in `service(…)` to have the types of its controls.
 */
export interface Service<S> {
  name: string;
  host: Host | readonly Host[];
  /** Made anew with each world. */
  state(world: World): S;
  /** 'GET /hints/full/:owner'. A last parameter with a star, ':path*', takes the rest of the path. */
  routes?: Record<string, (call: Call<S>) => unknown>;
  sockets?: Record<string, (socket: WebSocket, call: Call<S>) => void>;
  /** For a library that speaks HTTP itself: it gets all that comes to the host. Faults and counts don't see that. */
  raw?: {
    request(request: IncomingMessage, response: ServerResponse, call: RawCall<S>): void;
    upgrade(request: IncomingMessage, stream: Duplex, head: Buffer, call: RawCall<S>): void;
  };
  /** Where all calls have one path: what faults and counts see after it, by the body's text. */
  pathEnd?(text: string): string;
  /** False refuses a handshake. */
  admits?(call: Call<S>): boolean;
  /** `fund` answers POST /_control/fund and `localnet.control.fund(…)`. */
  controls?: Record<string, (call: Call<S>) => unknown>;
  onBlock?(block: Block, state: S, world: World): void;
  /** Ends what the state holds open: timers, sockets. */
  close?(state: S): void;
}

export const servesOn = ({ host }: Pick<Service<unknown>, 'host'>, asked: Host): boolean =>
  [host].flat().includes(asked);

export const service = <S, const T extends Service<S>>(definition: Service<S> & T): T => definition;

/** Ends a request with a status from 400 and `{error}`. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

/** Writes an answer that stays open, once its head is sent. */
export type Streaming = (response: ServerResponse) => void;

/** An answer that is not plain JSON with status 200. */
export class Reply {
  constructor(
    readonly status: number,
    readonly body: string | Uint8Array | Streaming,
    readonly headers: Record<string, string> = {},
  ) {}
}

/** What a service remembers in this world; other services and tests read it through this too. */
export function stateOf<S>(world: World, of: Pick<Service<S>, 'name' | 'state'>): S {
  if (!world.state.has(of.name)) world.state.set(of.name, of.state(world));
  return world.state.get(of.name) as S;
}

/** The network that a request names; the main one if it names none. */
export function networkOf({ network = 'mainnet' }: { network?: NetworkName }): NetworkName {
  if (network !== 'mainnet' && network !== 'testnet') throw new Refusal(400, `There is no network "${network}"`);
  return network;
}
