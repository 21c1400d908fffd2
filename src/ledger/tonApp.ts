import { LockedDeviceError } from './errors';
import type { LedgerClient } from './LedgerClient.types';
import { pathFromAccountNumber } from './path';

const POLLS = 10;
const POLL_MS = 100;
const OLDEST_VERSION = [2, 4, 1];

export type Wait = (milliseconds: number) => Promise<void>;

export const wait: Wait = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));

export interface Polling {
  wait?: Wait;
  /** Nothing more is asked once it aborts. */
  signal?: AbortSignal;
}

/** Gives an app that is just opening about a second. Never fails. */
export async function tonAppState(
  client: LedgerClient,
  { wait: pause = wait, signal }: Polling = {},
): Promise<'ready' | 'locked' | 'closed'> {
  for (let poll = 0; poll < POLLS && !signal?.aborted; poll++) {
    try {
      if (await client.isAppOpen()) {
        // A locked device may still name its app: only a key shows that the app answers.
        await client.getAddress(pathFromAccountNumber(0, false), false);
        return 'ready';
      }
    } catch (error) {
      if (error instanceof LockedDeviceError) return 'locked';
    }
    await pause(POLL_MS);
  }
  return 'closed';
}

export const isLedgerTonAppReady = async (client: LedgerClient | undefined, polling?: Polling): Promise<boolean> =>
  !!client && (await tonAppState(client, polling)) === 'ready';

/** Whether the app is new enough for our commands. Never fails. */
export async function checkLedgerTonAppVersion(client: LedgerClient | undefined): Promise<boolean> {
  const version = await client?.getVersion().catch(() => undefined);
  const parts = /^(\d+)\.(\d+)\.(\d+)$/.exec(version ?? '');
  if (!parts) return false;
  const difference = OLDEST_VERSION.map((oldest, index) => Number(parts[index + 1]) - oldest).find(Boolean);
  return (difference ?? 0) >= 0;
}
