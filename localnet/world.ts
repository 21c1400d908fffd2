import type { Chain } from './ton/chain';

export type NetworkName = 'mainnet' | 'testnet';

/** Something that the app reported to an outside party, kept for tests to look at. `at` is in unix seconds. */
export interface Received {
  name: string;
  at: number;
  body: unknown;
}

/** Everything one world remembers. A reset makes a new one, so no file may keep state of its own. */
export interface World {
  /** Unix seconds, for the chains and for every service. */
  now(): number;
  /** Moves that clock by whole seconds; history is played with it set back. */
  advance(seconds: number): void;
  readonly ton: Record<NetworkName, Chain>;
  /** What each service remembers, by the service's name. Read it through `stateOf`. */
  readonly state: Map<string, unknown>;
  readonly received: Received[];
}
