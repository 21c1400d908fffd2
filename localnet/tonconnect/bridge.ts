/*
 * Takes in messages by POST and passes them on as server-sent events to the clients they are
 * addressed to. A message goes to the streams open at that moment and is held until it expires, so
 * that a later stream can catch up from the last id it saw. Both routes and the controls share one
 * state of held messages, open streams and the last id.
 */
import type { ServerResponse } from 'node:http';
import { performance } from 'node:perf_hooks';
import { setImmediate } from 'node:timers/promises';
import { type Call, Refusal, Reply, service } from '../service';

/**
 * In seconds, like the "ttl" it limits.
 */
const LONGEST_TTL = 300;
const HEARTBEAT_MS = 10_000;

interface Held {
  id: number;
  from: string;
  to: string;
  message: string;
  /** Unix seconds. */
  until: number;
}

interface Listener {
  ids: string[];
  response: ServerResponse;
  beat(): void;
}

interface State {
  held: Held[];
  listeners: Set<Listener>;
  /**
   * Must keep rising, since listeners resume by it; two messages in the same microsecond still get
   * different ids.
   */
  lastId: number;
}

/**
 * JSON escapes line breaks, so a message cannot end its data line early and break the event
 * framing.
 */
const write = ({ response }: Listener, { id, from, message }: Held) =>
  response.write(`event: message\nid: ${id}\ndata: ${JSON.stringify({ from, message })}\n\n`);

function post({ state, world, query, text }: Call<State>) {
  const [from, to, ttl] = [query.get('client_id'), query.get('to'), query.get('ttl') ?? ''];
  if (!from || !to) throw new Refusal(400, '"client_id" and "to" are needed');
  // The pattern also turns away an absent, negative or fractional value. A "ttl" of 0 passes: the
  // message reaches open streams but is never replayed.
  if (!/^\d+$/.test(ttl) || Number(ttl) > LONGEST_TTL) throw new Refusal(400, `"ttl" is ${LONGEST_TTL} at most`);
  if (!text) throw new Refusal(400, 'The message is empty');

  // Microseconds of the real clock, so that an id which a client stored before a reset or restart hides nothing.
  state.lastId = Math.max(state.lastId + 1, Math.round((performance.timeOrigin + performance.now()) * 1000));
  const held = { id: state.lastId, from, to, message: text, until: world.now() + Number(ttl) };
  // Expired messages are cleared only when a new one comes, so the replay checks the time again.
  state.held = [...state.held.filter(({ until }) => until > world.now()), held];
  // Chosen before the delay: a stream that opens in between gets the message from the held ones,
  // and so not twice.
  const hearing = [...state.listeners].filter(({ ids }) => ids.includes(to));
  // The sender gets its answer first: many apps begin to wait for the other side's only then.
  void setImmediate().then(() => {
    // A stream may have closed or been dropped during the delay, and must then not be written to.
    for (const listener of hearing) if (state.listeners.has(listener)) write(listener, held);
  });
  return { message: 'OK', statusCode: 200 };
}

function listen({ state, world, query }: Call<State>) {
  const ids = query.get('client_id')?.split(',') ?? [];
  // Without the parameter this is Number(null), which is 0, so everything held is replayed.
  const after = Number(query.get('last_event_id'));
  if (ids.length === 0 || ids.includes('')) throw new Refusal(400, '"client_id" is needed');
  if (!Number.isInteger(after)) throw new Refusal(400, '"last_event_id" is no whole number');
  const heartbeat =
    query.get('heartbeat') === 'message' ? 'event: message\ndata: heartbeat\n\n' : 'event: heartbeat\n\n';

  const stream = (response: ServerResponse) => {
    const listener = { ids, response, beat: () => response.write(heartbeat) };
    // Replay and registration run without a pause between them, so no post can slip in and be
    // missed.
    for (const held of state.held) {
      if (ids.includes(held.to) && held.id > after && held.until > world.now()) write(listener, held);
    }
    state.listeners.add(listener);
    const timer = setInterval(listener.beat, HEARTBEAT_MS);
    response.on('close', () => {
      clearInterval(timer);
      state.listeners.delete(listener);
    });
  };
  return new Reply(200, stream, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
}

/** Carries sealed messages between any two clients. It knows nothing of wallets. */
export const bridge = service({
  name: 'bridge',
  host: 'service',
  state: (): State => ({ held: [], listeners: new Set(), lastId: 0 }),
  routes: { 'POST /tonconnect/message': post, 'GET /tonconnect/events': listen },
  controls: {
    dropStreams: ({ state }) => {
      // Ending a response leads to its close handler, which stops the timer. Clearing the set at
      // once keeps later writes away until then.
      for (const { response } of state.listeners) response.end();
      state.listeners.clear();
      return {};
    },
    /** One heartbeat on every stream, now. */
    heartbeat: ({ state }) => {
      for (const { beat } of state.listeners) beat();
      return {};
    },
    /** For each open stream, the ids that it listens to. */
    bridgeStreams: ({ state }) => [...state.listeners].map(({ ids }) => ids),
  },
});
