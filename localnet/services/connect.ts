/*
 * Plays the server side of signing in to web apps. A session is opened for a page's URL, a wallet
 * looks it up and posts a signed answer, and the wallet may then grant or revoke the key.
 * Sessions, grants and refused keys share one state, and a refused key makes answers, grants and
 * revokes fail. Accepted bodies are handed to `keep` under the name of what they did.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { sampleNotes } from '../browser/catalogue';
import { keep, readBody } from '../requests';
import { type Call, Refusal, service, stateOf } from '../service';
import { verifyConnectAnswer } from '../tonconnect/verify';

import type { World } from '../world';

/** A sign-in of the older protocol. */
interface Session {
  name: string;
  url: string;
  openedAt: number;
  /** Of the wallet that has answered. */
  address: string | null;
}

const SESSION_SECONDS = 600;

interface State {
  sessions: Map<string, Session>;
  granted: Set<string>;
  /** Keys whose answers, grants and revokes fail. */
  refused: Set<string>;
}

const refusal = z.object({ key: z.string(), stop: z.boolean().optional() });
const signingIn = z.object({ url: z.string().default(sampleNotes.url) });
const answered = z.object({ key: z.string(), address: z.string(), kind: z.enum(['tonconnect-v2', 'quillon-x']) });
const keyOnly = z.strictObject({ key: z.string() });

/** What a web app does to have somebody sign in. */
export function openSession(world: World, url: string): { session: string; link: string } {
  // Standard base64 can contain slashes, so a path that carries this key may span several
  // segments.
  const session = randomBytes(32).toString('base64');
  const name = url === sampleNotes.url ? sampleNotes.name : url;
  stateOf(world, connect).sessions.set(session, { name, url, openedAt: world.now(), address: null });
  return { session, link: `ton://connect/${session}` };
}

export function sessionAt(world: World, key: string): Session | undefined {
  const session = stateOf(world, connect).sessions.get(key);
  // The end is exclusive: a session opened at 1000 is found up to 1599 and gone at 1600. It stays
  // in the map, so the `sessions` control still lists it, as "not_found".
  return session && world.now() < session.openedAt + SESSION_SECONDS ? session : undefined;
}

/**
 * The address alone separates "initing" from "ready", so storing it is what completes a sign-in.
 */
const stateName = (session?: Session) => (session ? (session.address ? 'ready' : 'initing') : 'not_found');

function receive(call: Call<State>, name: 'grant' | 'revoke') {
  const body = readBody(keyOnly, call);
  // This comes before the grant set changes and before `keep`, so a refused request leaves no
  // trace in either.
  if (call.state.refused.has(body.key)) throw new Refusal(403, 'This key is refused');
  if (name === 'grant') call.state.granted.add(body.key);
  else call.state.granted.delete(body.key);
  return keep(call.world, name, body);
}

function answer(call: Call<State>) {
  const { key, address, kind } = readBody(answered, call);
  // The verifier gets the body as it was sent, not the parsed copy, from which zod has stripped
  // the fields that `answered` doesn't name.
  if (!verifyConnectAnswer(call.body).ok || call.state.refused.has(key)) return { ok: false };
  // Only this kind needs a session opened here. A "tonconnect-v2" answer goes straight on to be
  // recorded.
  if (kind === 'quillon-x') {
    const session = sessionAt(call.world, key);
    // A session takes one answer. A second one is refused even within the time limit, so the first
    // wallet's address is never overwritten.
    if (!session || session.address) return { ok: false };
    session.address = address;
  }
  keep(call.world, 'answer', call.body);
  return { ok: true };
}

/** Which web apps may ask a wallet. `received` gives what was accepted, as "answer", "grant" and "revoke". */
export const connect = service({
  name: 'connect',
  host: 'service',
  state: (): State => ({ sessions: new Map(), granted: new Set(), refused: new Set() }),
  routes: {
    'GET /connect/:session*': ({ world, parameters }) => {
      const session = sessionAt(world, parameters.session!);
      return { state: stateName(session), name: session?.name, url: session?.url };
    },
    'POST /connect/answer': answer,
    'POST /connect/grant': (call) => receive(call, 'grant'),
    'POST /connect/revoke': (call) => receive(call, 'revoke'),
  },
  controls: {
    /** Makes a session, of "Sample notes" unless another address is given. */
    signIn: (call: Call<State, z.input<typeof signingIn>>) => openSession(call.world, readBody(signingIn, call).url),
    sessions: ({ world, state }) =>
      [...state.sessions].map(([session, { address }]) => ({
        session,
        state: stateName(sessionAt(world, session)),
        address,
        isGranted: state.granted.has(session),
      })),
    /** Refuses this key from now on, or with `stop` no more. */
    refuseKey: (call: Call<State, z.input<typeof refusal>>) => {
      const { key, stop } = readBody(refusal, call);
      if (stop) call.state.refused.delete(key);
      else call.state.refused.add(key);
      return {};
    },
  },
});
