import { dehydrate, hydrate, type Query } from '@tanstack/react-query';
import { within } from '@/core/calls/within';
import { errorText, logger } from '@/core/log';
import { CACHE_BUSTER, type CacheSnapshot, clientPersister } from '@/core/stores/clientPersister';
import { about } from './queries';
import { isEarly, queryClient } from './queryClient';

const notes = logger('cache');

type SavedQuery = CacheSnapshot['clientState']['queries'][number];

/** By the state that it shows. */
const taken = new WeakMap<object, SavedQuery>();

/**
 * Every answer whose family says that it is saved, also when its last refetch failed. What the user has entered comes first,
 * then the newest.
 */
export function takeSnapshot(client = queryClient): CacheSnapshot {
  const { queries } = dehydrate(client, {
    shouldDehydrateMutation: () => false,
    shouldDehydrateQuery: ({ state, queryKey }) => state.data !== undefined && !!about(queryKey).saved,
  });
  const saved = queries.map((entry) => {
    const { state } = client.getQueryCache().get(entry.queryHash)!;
    // The second read may come too late for this run of the app.
    const isInvalidated = state.isInvalidated || isEarly(entry.queryHash);
    const last = taken.get(state);
    if (last?.state.isInvalidated === isInvalidated) return last;
    const next = savedQuery(entry, isInvalidated);
    taken.set(state, next);
    return next;
  });
  const rank = ({ queryKey }: SavedQuery) => (about(queryKey).isOwn ? 0 : 1);
  saved.sort((one, other) => rank(one) - rank(other) || other.state.dataUpdatedAt - one.state.dataUpdatedAt);
  return { buster: CACHE_BUSTER, clientState: { mutations: [], queries: saved } };
}

function savedQuery(entry: SavedQuery, isInvalidated: boolean): SavedQuery {
  const { saved } = about(entry.queryKey);
  const data = typeof saved === 'function' ? saved(entry.state.data as never) : entry.state.data;
  const settled = { status: 'success', error: null, fetchFailureCount: 0, fetchFailureReason: null } as const;
  return { ...entry, state: { ...entry.state, ...settled, isInvalidated, data } };
}

let restored: Promise<void> | undefined;
let isRestored = false;

export const isCacheRestored = (): boolean => isRestored;

/** A browser's store may be slow, or never answer. The app starts without the last run's answers rather than not at all. */
const PATIENCE_MS = 3000;

/**
 * Brings back the answers of the last run, and keeps all later ones on the device. Does so once for the process, and ends
 * in a few seconds.
 */
export function restoreCache(): Promise<void> {
  restored ??= readSnapshot()
    .catch((error) => notes.warn(`starts empty: ${errorText(error)}`))
    .then(() => {
      saveChanges();
      isRestored = true;
    });
  return restored;
}

async function readSnapshot(): Promise<void> {
  const read = await within(
    PATIENCE_MS,
    clientPersister.restoreClient().then((snapshot) => ({ snapshot })),
  );
  // It must never come back: from now on nobody notes what the chain changes of it.
  if (!read) save();
  else if (read.snapshot) hydrate(queryClient, { queries: readable(read.snapshot) });
}

/** After an update the service may be down, and contacts must not be strangers until it is back. */
const readable = ({ buster, clientState }: CacheSnapshot) =>
  clientState.queries.filter(({ queryKey }) => buster === CACHE_BUSTER || about(queryKey).isOwn);

let version = 0;
let savedVersion = 0;
let afterSave: { version: number; work: () => void } | undefined;

/** Runs `work` as soon as the device has all that the cache holds now. A later call replaces one that waits. */
export function whenSaved(work: () => void): void {
  afterSave = { version, work };
  runAfterSave();
}

function runAfterSave(): void {
  if (!afterSave || afterSave.version > savedVersion) return;
  const { work } = afterSave;
  afterSave = undefined;
  work();
}

function saveChanges(): void {
  const known = new WeakMap<Query, unknown>();
  queryClient.getQueryCache().subscribe((event) => {
    if (event.type !== 'updated' && event.type !== 'removed') return;
    if (!about(event.query.queryKey).saved) return;
    const { data } = event.query.state;
    // A refetch that brings nothing new, or that fails, is not worth a write.
    const isNews = event.type === 'removed' || event.action.type === 'invalidate' || known.get(event.query) !== data;
    known.set(event.query, data);
    if (isNews && data !== undefined) save();
  });
}

function save(): void {
  version++;
  let taken = version;
  const take = () => {
    taken = version;
    return takeSnapshot();
  };
  clientPersister.persistSoon(take, () => {
    savedVersion = taken;
    runAfterSave();
  });
}
