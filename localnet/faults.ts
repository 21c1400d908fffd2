import { hash } from 'node:crypto';
import { z } from 'zod';
import { milliseconds, readBody } from './requests';
import { type Call, service, stateOf } from './service';
import type { Block, Chain } from './ton/chain';
import type { NetworkName, World } from './world';

const holding = z.object({
  /** How the path begins. */
  path: z.string(),
  /** How many requests it meets; 1 if absent. 0 takes away all faults whose path begins so. */
  times: z.int().min(0).or(z.literal(Infinity)).optional(),
});
const loss = holding.extend({
  /** With a status, nothing is done and this is the answer. Without, the work is done as ever. */
  status: z.int().min(200).max(599).optional(),
  body: z.unknown().optional(),
});
const failure = loss.extend({
  /** Milliseconds that the answer waits. */
  delay: milliseconds.optional(),
});
export type Fault = z.infer<typeof failure>;

interface Planned extends Omit<Fault, 'times'> {
  left: number;
  /** The request is taken and never answered. */
  held?: boolean;
  /** The work is done, but its answer doesn't arrive. */
  lost?: boolean;
  /** The work is done, and the request comes once more. */
  repeated?: boolean;
}

/** A server that is behind the others. */
interface Lag {
  blocks: number;
  share: number;
  /** What came to the address since it is so. */
  requests: number;
  /** By so many blocks the service's index is behind the chain. */
  index: number;
}

interface Counted {
  planned: Planned[];
  requests: Map<string, number>;
  postponed: { blocks: number; left: number };
  lag: Lag;
}

const someBlocks = z.object({ blocks: z.int().min(0) });
const lagging = someBlocks.extend({
  /** Of the requests, how many this server gets; all if absent. */
  share: z.number().min(0).max(1).optional(),
  index: z.int().min(0).optional(),
});
const postponement = someBlocks.extend({ times: z.int().min(0).optional() });

function plan(state: Counted, { times = 1, ...fault }: Fault, kind: Pick<Planned, 'held' | 'lost' | 'repeated'> = {}) {
  if (times === 0) state.planned = state.planned.filter(({ path }) => !path.startsWith(fault.path));
  else state.planned.push({ ...fault, left: times, ...kind });
  return {};
}

/** Answers that fail, come late or never, and the count of what was asked. */
export const faults = service({
  name: 'faults',
  host: 'service',
  state: (): Counted => ({
    planned: [],
    requests: new Map(),
    postponed: { blocks: 0, left: 0 },
    lag: { blocks: 0, share: 0, requests: 0, index: 0 },
  }),
  controls: {
    fault: (call: Call<Counted, Fault>) => plan(call.state, readBody(failure, call)),
    hold: (call: Call<Counted, z.input<typeof holding>>) => plan(call.state, readBody(holding, call), { held: true }),
    /** The work is done; then the connection is cut, or this is answered. */
    lose: (call: Call<Counted, z.input<typeof loss>>) => plan(call.state, readBody(loss, call), { lost: true }),
    /** As when its connection breaks: Android and browsers hand it in again, and the app hears the second answer alone. */
    repeat: (call: Call<Counted, z.input<typeof holding>>) =>
      plan(call.state, readBody(holding, call), { repeated: true }),
    /** The next accepted message, or delivery of the relay, enters the chain so many blocks late. */
    postpone: (call: Call<Counted, z.input<typeof postponement>>) => {
      const { blocks, times = 1 } = readBody(postponement, call);
      call.state.postponed = { blocks, left: times };
      return {};
    },
    /** From now on one of TON's servers doesn't know the newest blocks, and the service's list of tokens those of `index`. */
    lag: (call: Call<Counted, z.input<typeof lagging>>) => {
      const { blocks, share = 1, index = 0 } = readBody(lagging, call);
      setLag(call.world, { blocks, share, index });
      return {};
    },
    /** Requests by path since the last call. */
    requests: ({ state }) => {
      const counts = Object.fromEntries(state.requests);
      state.requests.clear();
      return counts;
    },
  },
});

/** Counts the request and gives the fault that it meets, if any. */
export function meetFault(world: World, path: string): Planned | null {
  const state = stateOf(world, faults);
  state.requests.set(path, (state.requests.get(path) ?? 0) + 1);
  const fault = state.planned.find((one) => path.startsWith(one.path));
  if (!fault) return null;
  fault.left--;
  if (fault.left <= 0) state.planned.splice(state.planned.indexOf(fault), 1);
  return fault;
}

/** Blocks by which the message that was just accepted is late. */
export function takePostponement(world: World): number {
  const { postponed } = stateOf(world, faults);
  return postponed.left-- > 0 ? postponed.blocks : 0;
}

export function setLag(world: World, lag: Omit<Lag, 'requests'>): void {
  stateOf(world, faults).lag = { ...lag, requests: 0 };
}

const blockBefore = (chain: Chain, lag: number): Block =>
  chain.block(chain.newest.seqno - lag) ?? blockBefore(chain, lag >> 1);

/** The newest block that the service's index has. */
export const indexedBlock = (world: World, network: NetworkName): Block =>
  blockBefore(world.ton[network], stateOf(world, faults).lag.index);

/** The newest block that the server has which gets this request. Each run of a test chooses alike. */
export function takeNewest(world: World, network: NetworkName): Block {
  const { lag } = stateOf(world, faults);
  const choice = hash('sha256', `request ${lag.requests++}`, 'buffer').readUInt32LE() / 2 ** 32;
  return blockBefore(world.ton[network], choice < lag.share ? lag.blocks : 0);
}
