import { join } from 'node:path';
import { type Control, createControl, createRun } from './control';
import { APP_PORT, appOrigin, type Host, hosts } from './hosts';
import { type Door, openDoor } from './http';
import { type AnyService, ask, createResponder } from './respond';
import { historyLength, seed, seedByHand } from './seed';
import { service } from './service';
import { services } from './services/all';
import { PACE } from './ton/controls';
import { openChain } from './ton/genesis';
import { LocalChain } from './ton/LocalChain';
import type { NetworkName, World } from './world';

export interface LocalnetOptions {
  /** The port of the first host; the others take the next ones. With 0, each host takes any free port. */
  port?: number;
  /** Unix seconds. */
  now?: () => number;
  /** False for an empty world: nothing but the configuration, the treasury and the elector. */
  seeded?: boolean;
  /** True adds what is there to be tried by hand. It changes home, so a test asks for what it needs. */
  byHand?: boolean;
  /** Milliseconds between blocks. 0 makes blocks only on demand. */
  pace?: number;
  /** Called as soon as the ports are open, while the world is still being made. */
  onListening?: (urls: Localnet['urls']) => void;
}

export interface Localnet {
  readonly urls: Record<Host, string>;
  readonly control: Control;
  /** The world of the moment; a reset replaces it. */
  readonly world: World;
  /** Asks one of the `urls` in the same process, which takes a fraction of the time. */
  fetch(url: string, init?: RequestInit): Promise<Response>;
  close(): Promise<void>;
}

const all: readonly AnyService[] = services;

/** The clone that this network comes from. */
const folder = join(import.meta.dirname, '..');

/** `shift` is what the world's clock is ahead of the given one, in seconds. */
function createWorld(clock: () => number, shift: number, before?: World): World {
  const now = () => clock() + shift;
  const ledger = (network: NetworkName) =>
    new LocalChain({
      network,
      now,
      numberedAt: clock(),
      after: before?.ton[network].newest.seqno,
      onBlock(block) {
        for (const one of all) {
          const state = world.state.get(one.name);
          if (state !== undefined) one.onBlock?.(block, state, world);
        }
      },
    });
  const world: World = {
    now,
    advance(seconds) {
      shift += seconds;
    },
    ton: { mainnet: ledger('mainnet'), testnet: ledger('testnet') },
    state: new Map(),
    received: [],
  };
  for (const one of all) world.state.set(one.name, one.state(world));
  for (const chain of Object.values(world.ton)) openChain(chain);
  return world;
}

/** The local network that runs on this machine already, be it another clone's, or null. */
export async function findLocalnet(): Promise<{ urls: Localnet['urls']; folder: string } | null> {
  const urls = urlsOf(hosts.map((_, index) => APP_PORT + index));
  const answer = await fetch(`${urls.service}/_control`, { signal: AbortSignal.timeout(1000) }).catch(() => null);
  const found = answer?.ok && (await answer.json().catch(() => null));
  return found && typeof found.folder === 'string' ? { urls, folder: found.folder } : null;
}

const urlsOf = (ports: number[]) =>
  Object.fromEntries(hosts.map((host, index) => [host, `http://127.0.0.1:${ports[index]}`])) as Localnet['urls'];

/** An argument for Chromium that leads the app, which knows its own ports alone, to these. */
export const hostRules = (urls: Localnet['urls']): string => {
  const rules = Object.values(urls).map((url, index) => `MAP 127.0.0.1:${APP_PORT + index} ${new URL(url).host}`);
  const subdomains = `MAP *.localhost:${new URL(appOrigin('page')).port} ${new URL(urls.page).host}`;
  return `--host-resolver-rules=${[...rules, subdomains].join(', ')}`;
};

export async function startLocalnet({
  port = APP_PORT,
  now = () => Math.floor(Date.now() / 1000),
  seeded = true,
  byHand = false,
  pace = PACE,
  onListening,
}: LocalnetOptions = {}): Promise<Localnet> {
  const makeWorld = async (before?: World): Promise<World> => {
    // While a history is played, time passes only where the history says so.
    const start = now();
    let clock = () => start;
    const next = createWorld(() => clock(), seeded ? -historyLength : 0, before);
    const control = createControl(createRun(() => next));
    if (seeded) await seed(next, control);
    if (byHand) await seedByHand(control);
    clock = now;
    for (const network of ['mainnet', 'testnet'] as const) await control.pace({ network, ms: pace });
    return next;
  };
  const endWorld = (ended: World) => {
    for (const one of all) one.close?.(ended.state.get(one.name));
  };

  let world: World | undefined;
  const worldNow = () => world!;
  const doors: Door[] = [];

  let lastReset = Promise.resolve();
  const reset = () => {
    lastReset = lastReset
      .catch(() => {})
      .then(async () => {
        endWorld(worldNow());
        world = await makeWorld(world);
        for (const door of doors) door.clear();
      });
    return lastReset;
  };
  const run = createRun(worldNow, reset);
  const controls = service({
    name: 'controls',
    host: 'service',
    state: () => null,
    routes: {
      'GET /_control': () => ({ folder }),
      'POST /_control/:name': ({ parameters, body }) => run(parameters.name!, body),
    },
  });

  const responders = hosts.map((host) => createResponder(host, [...all, controls], worldNow));

  const close = async () => {
    if (world) endWorld(world);
    await Promise.all(doors.map((door) => door.close()));
  };

  // Whoever calls before the world is made waits for it.
  const made = Promise.withResolvers<void>();
  try {
    for (const [index, host] of hosts.entries()) {
      doors.push(await openDoor(host, port && port + index, all, responders[index]!, worldNow, made.promise));
    }
    const urls = urlsOf(doors.map((door) => door.port));
    onListening?.(urls);
    world = await makeWorld();
    made.resolve();
    return {
      urls,
      control: createControl(run),
      get world() {
        return worldNow();
      },
      fetch(url, init) {
        const index = hosts.findIndex((host) => urls[host] === new URL(url).origin);
        return ask(responders[index]!, url, init);
      },
      close,
    };
  } catch (error) {
    await close();
    throw error;
  }
}
