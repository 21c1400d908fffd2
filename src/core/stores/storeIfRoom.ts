import { captureError } from '../log';
import type { KeyValueStore } from './storage';

/** For what the app can do without: a full device is logged, and holds up nobody. */
export function storeIfRoom(store: KeyValueStore, key: string, value: string | number | boolean): void {
  try {
    store.set(key, value);
  } catch (error) {
    captureError(error, 'storeIfRoom', { key });
  }
}
