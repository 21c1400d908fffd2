import type { z } from 'zod';
import { type DeviceStore, openDeviceStore } from '@/platform/keyValueStore';
import { fromBase64, toBase64 } from '@/ton/bytes';
import './json';

/** A synchronous store on the device. Absent reads undefined, which differs from false, 0 and the empty text. */
export interface KeyValueStore {
  getString(key: string): string | undefined;
  /** What is no finite number reads as absent. */
  getNumber(key: string): number | undefined;
  getBoolean(key: string): boolean | undefined;
  /** What is no Base64 reads as absent. */
  getBytes(key: string): Uint8Array | undefined;
  set(key: string, value: string | number | boolean | Uint8Array): void;
  delete(key: string): void;
  clearAll(): void;
  keys(): string[];
}

/** Everything tied to the device's accounts and keys. Emptied when the last wallet goes. */
export const storage = open();
/** Preferences and records that belong to one network. Emptied by a network switch. */
export const storagePersistence = open('persistence');
/** The saved query cache on phones. Emptied by a network switch. */
export const storageQuery = open('query');
/** Settings that outlive a network switch. Emptied only by the reset that removes every wallet. */
export const sharedStoragePersistence = open('sharedPersistence');
/** The error log, which no reset touches. */
export const errorLogStorage = open('error-logs');

/** A JSON record of a store, or undefined when it is absent or isn't what the schema says. */
export function readJson<Schema extends z.ZodType>(
  store: KeyValueStore,
  key: string,
  schema: Schema,
): z.output<Schema> | undefined {
  const text = store.getString(key);
  if (!text) return undefined;
  try {
    return schema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}

function open(id?: string): KeyValueStore {
  return withBytes(openDeviceStore(id));
}

/** Bytes are kept as Base64: not every device store gives binary values back unharmed. */
function withBytes(store: DeviceStore): KeyValueStore {
  return {
    ...store,
    getNumber: (key) => {
      const value = store.getNumber(key);
      return Number.isFinite(value) ? value : undefined;
    },
    getBytes: (key) => {
      const text = store.getString(key);
      try {
        return text === undefined ? undefined : fromBase64(text);
      } catch {
        return undefined;
      }
    },
    set: (key, value) => store.set(key, value instanceof Uint8Array ? toBase64(value) : value),
  };
}
