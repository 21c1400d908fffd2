/*
 * Keeps, in the app's storage, the web apps that the user signed in to, and two lists of session
 * ids still to be reported. Nothing is held in memory: each call reads the stored list, and a
 * change writes the whole list back.
 */
import { z } from 'zod';
import { readJson, storage } from '../stores/storage';

const referenceSchema = z.object({
  /** Session id of a web app that the user signed in to. */
  key: z.string(),
  name: z.string(),
  url: z.string(),
  /** In milliseconds. */
  date: z.number(),
});
export type ConnectionReference = z.infer<typeof referenceSchema>;

const REFERENCES = 'app_references';

export const getConnectionReferences = (): ConnectionReference[] =>
  readJson(storage, REFERENCES, z.array(referenceSchema)) ?? [];

export function addConnectionReference(key: string, name: string, url: string, date: number): void {
  const references = getConnectionReferences();
  // The first entry of a key wins: a repeated call changes neither name, link nor date.
  if (references.some((reference) => reference.key === key)) return;
  storage.set(REFERENCES, JSON.stringify([...references, { key, name, url, date }]));
}

export function removeConnectionReference(key: string): void {
  const references = getConnectionReferences();
  const rest = references.filter((reference) => reference.key !== key);
  if (rest.length < references.length) storage.set(REFERENCES, JSON.stringify(rest));
}

/** Session ids that wait until the service has heard of them. They outlive a restart. */
function pendingList(storeKey: string) {
  // No stored list reads as an empty one, so the first `add` needs no preparation.
  const get = () => readJson(storage, storeKey, z.array(z.string())) ?? [];
  const write = (keys: string[]) => storage.set(storeKey, JSON.stringify(keys));
  return {
    get,
    add(key: string) {
      const keys = get();
      if (!keys.includes(key)) write([...keys, key]);
    },
    remove(key: string) {
      const keys = get();
      if (keys.includes(key)) write(keys.filter((other) => other !== key));
    },
  };
}

/**
 * The functions close over their store key and don't use `this`, so they work when taken out of
 * the object.
 */
export const {
  get: getPendingGrant,
  add: addPendingGrant,
  remove: removePendingGrant,
} = pendingList('app_references_grant');

/**
 * Independent of the grants: adding a session id here doesn't take it off the other list, so a
 * caller who wants that must remove it there.
 */
export const {
  get: getPendingRevoke,
  add: addPendingRevoke,
  remove: removePendingRevoke,
} = pendingList('app_references_revoke');
