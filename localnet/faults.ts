import { Refusal, service, stateOf } from './service';
import type { World } from './world';

export interface Fault {
  /** How the path begins. */
  path: string;
  /** How many requests it meets; 1 if absent. 0 takes the faults of this path away. */
  times?: number;
  /** With a status, nothing is done and this is the answer. Without, the work is done as ever. */
  status?: number;
  body?: unknown;
  /** Milliseconds that the answer waits. */
  delay?: number;
}

interface Planned extends Omit<Fault, 'times'> {
  left: number;
  /** The request is taken and never answered. */
  held: boolean;
}

interface Counted {
  planned: Planned[];
  requests: Map<string, number>;
}

function plan(state: Counted, { times = 1, ...fault }: Fault, held: boolean) {
  if (typeof fault.path !== 'string') throw new Refusal(400, 'A fault needs the path that it meets');
  if (times === 0) state.planned = state.planned.filter(({ path }) => path !== fault.path);
  else state.planned.push({ ...fault, left: times, held });
  return {};
}

/** Answers that fail, come late or never, and the count of what was asked. */
export const faults = service({
  name: 'faults',
  host: 'service',
  state: (): Counted => ({ planned: [], requests: new Map() }),
  controls: {
    fault: ({ state, body }: { state: Counted; body: Fault }) => plan(state, body, false),
    hold: ({ state, body }: { state: Counted; body: { path: string; times?: number } }) => plan(state, body, true),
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
