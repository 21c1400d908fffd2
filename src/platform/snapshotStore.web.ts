import { openDeviceStore } from './keyValueStore';
import type { SnapshotStore } from './snapshotStore';

/** IndexedDB: local storage ends at about 5 MB. */
export function openSnapshotStore(name: string): SnapshotStore {
  if (typeof indexedDB === 'undefined') return openDeviceStore(name);

  let database: Promise<IDBDatabase> | undefined;
  const open = () => {
    const request = indexedDB.open(`quillon/${name}`, 1);
    request.onupgradeneeded = () => request.result.createObjectStore('texts');
    return answer(request);
  };
  const texts = async (mode: IDBTransactionMode) => {
    database ??= open();
    try {
      return (await database).transaction('texts', mode).objectStore('texts');
    } catch (error) {
      // The browser may close a database at any time: the next call opens it again.
      database = undefined;
      throw error;
    }
  };
  return {
    getString: async (key) => answer<string | undefined>((await texts('readonly')).get(key)),
    set: async (key, text) => void (await answer((await texts('readwrite')).put(text, key))),
    delete: async (key) => answer((await texts('readwrite')).delete(key)),
  };
}

const answer = <Value>(request: IDBRequest<Value>) =>
  new Promise<Value>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
