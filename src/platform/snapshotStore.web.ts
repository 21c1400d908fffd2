/*
 * Keeps texts in an IndexedDB database for each store name, and falls back to the key-value store
 * where the environment has no IndexedDB.
 */
import { openTable } from './indexedTable';
import { openDeviceStore } from './keyValueStore';
import type { SnapshotStore } from './snapshotStore';

/** IndexedDB: local storage ends at about 5 MB. */
export function openSnapshotStore(name: string): SnapshotStore {
  if (typeof indexedDB === 'undefined') return openDeviceStore(name);
  const { get, set, delete: remove } = openTable<string>(`quillon/${name}`, 'texts');
  return { getString: get, set, delete: remove };
}
