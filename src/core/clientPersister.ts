import type { PersistedClient, Persister } from '@tanstack/react-query-persist-client';
import { openSnapshotStore, type SnapshotStore } from '@/platform/snapshotStore';
import { parseWithBigints, stringifyWithBigints } from './json';
import { errorText, logger } from './log';

/** Raise it when cached answers change their form: older snapshots are then thrown away. */
export const CACHE_BUSTER = '27';

const KEY = 'queryCache';
const WRITE_EVERY_MS = 1000;
const ATTEMPTS = 3;
const notes = logger('cache');

/** Keeps the query cache's snapshot on the device, written at most once a second. */
export function createClientPersister(store: SnapshotStore): Persister {
  let waiting: PersistedClient | undefined;
  let isScheduled = false;
  let queue: Promise<unknown> = Promise.resolve();

  /** One at a time, or a slow write could land after the removal that follows it. */
  const inTurn = <Value>(work: () => Promise<Value>): Promise<Value> => {
    const turn = queue.then(work);
    queue = turn.catch(() => {});
    return turn;
  };
  const writeWaiting = async () => {
    isScheduled = false;
    const snapshot = waiting;
    waiting = undefined;
    if (snapshot) await write(store, snapshot);
  };

  return {
    persistClient(snapshot) {
      waiting = snapshot;
      if (isScheduled) return;
      isScheduled = true;
      setTimeout(() => inTurn(writeWaiting), WRITE_EVERY_MS);
    },
    async restoreClient() {
      try {
        const text = await inTurn(async () => store.getString(KEY));
        return text === undefined ? undefined : asSnapshot(parseWithBigints(text));
      } catch (error) {
        notes.warn(`starts empty: ${errorText(error)}`);
        return undefined;
      }
    },
    removeClient() {
      waiting = undefined;
      return inTurn(async () => store.delete(KEY)).catch((error) => notes.warn(`not removed: ${errorText(error)}`));
    },
  };
}

export const clientPersister = createClientPersister(openSnapshotStore('query'));

/** A full device gets the newest half, then the newest quarter. */
async function write(store: SnapshotStore, snapshot: PersistedClient): Promise<void> {
  const newestFirst = snapshot.clientState.queries.toSorted((a, b) => b.state.dataUpdatedAt - a.state.dataUpdatedAt);
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const queries = newestFirst.slice(0, Math.ceil(newestFirst.length / 2 ** attempt));
    try {
      await store.set(KEY, stringifyWithBigints({ ...snapshot, clientState: { ...snapshot.clientState, queries } }));
      return;
    } catch (error) {
      notes.warn(`not saved: ${errorText(error)}`);
    }
  }
}

function asSnapshot(value: unknown): PersistedClient {
  const snapshot = value as PersistedClient | null;
  if (!Array.isArray(snapshot?.clientState?.queries)) throw new Error('no snapshot');
  return snapshot;
}
