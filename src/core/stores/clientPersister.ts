import type { DehydratedState } from '@tanstack/react-query';
import { appVersion } from '@/platform/appVersion';
import { openSnapshotStore, type SnapshotStore } from '@/platform/snapshotStore';
import { captureError, errorText, logger } from '../log';
import { settings } from '../settings';
import { parseWithBigints, stringifyWithBigints } from './json';

/** Names the build that took a snapshot: in another's, answers may have another form. */
export const CACHE_BUSTER = `27/${appVersion}/${settings.BUILD_NUMBER}`;

const KEY = 'queryCache';
const WRITE_EVERY_MS = 1000;
/**
 * Every start reads them all. Whoever pays the wallet leaves something here, and strangers can be thousands, with texts as long
 * as they like.
 */
const MOST_LETTERS = 2_000_000;
const ATTEMPTS = 3;
const notes = logger('cache');

/** The query cache as it was at one moment. */
export interface CacheSnapshot {
  buster: string;
  /** The queries that are to be kept first stand first. One that is as it was in the last snapshot is the same object. */
  clientState: DehydratedState;
}

export interface ClientPersister {
  /** Within a second, takes a snapshot and writes it. Later calls until then change nothing. */
  persistSoon(take: () => CacheSnapshot, onWritten?: () => void): void;
  /** Also one of another build. Undefined when there is none. */
  restoreClient(): Promise<CacheSnapshot | undefined>;
  /** Removes what was written and what is about to be. */
  removeClient(): Promise<void>;
}

/** Keeps the query cache's snapshot on the device. */
export function createClientPersister(store: SnapshotStore): ClientPersister {
  let waiting: { take: () => CacheSnapshot; onWritten?: () => void } | undefined;
  let isScheduled = false;
  let isFailing = false;
  let queue: Promise<unknown> = Promise.resolve();

  /** One at a time, or a slow write could land after the removal that follows it. */
  const inTurn = <Value>(work: () => Promise<Value>): Promise<Value> => {
    const turn = queue.then(work);
    queue = turn.catch(() => {});
    return turn;
  };
  const writeWaiting = async () => {
    isScheduled = false;
    const next = waiting;
    waiting = undefined;
    if (!next) return;
    try {
      await write(store, next.take());
      next.onWritten?.();
      isFailing = false;
    } catch (error) {
      // Once in a row, or it would push all else out of the log.
      if (!isFailing) captureError(error, 'cache:write');
      isFailing = true;
    }
  };

  const removeClient = () => {
    waiting = undefined;
    return inTurn(async () => store.delete(KEY)).catch((error) => notes.warn(`not removed: ${errorText(error)}`));
  };

  return {
    persistSoon(take, onWritten) {
      waiting ??= { take, onWritten };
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
        await removeClient();
        return undefined;
      }
    },
    removeClient,
  };
}

export const clientPersister = createClientPersister(openSnapshotStore('query'));

/** A full device gets the first half, then the first quarter. */
async function write(store: SnapshotStore, { buster, clientState }: CacheSnapshot): Promise<void> {
  let room = MOST_LETTERS;
  const queries = clientState.queries.map(writtenOut).filter((text) => {
    const hasRoom = text.length <= room;
    if (hasRoom) room -= text.length;
    return hasRoom;
  });
  for (let attempt = 0; ; attempt++) {
    const kept = queries.slice(0, Math.ceil(queries.length / 2 ** attempt));
    try {
      await store.set(
        KEY,
        `{"buster":${JSON.stringify(buster)},"clientState":{"mutations":[],"queries":[${kept.join()}]}}`,
      );
      return;
    } catch (error) {
      if (attempt === ATTEMPTS - 1) throw error;
      notes.warn(`not saved: ${errorText(error)}`);
    }
  }
}

type SavedQuery = DehydratedState['queries'][number];

const texts = new WeakMap<SavedQuery, string>();

/** Most answers stay as they are from one write to the next. */
function writtenOut(query: SavedQuery): string {
  const text = texts.get(query) ?? stringifyWithBigints(query);
  texts.set(query, text);
  return text;
}

function asSnapshot(value: unknown): CacheSnapshot {
  const snapshot = value as CacheSnapshot | null;
  if (!Array.isArray(snapshot?.clientState?.queries)) throw new Error('no snapshot');
  return snapshot;
}
