import { openDeviceStore } from './keyValueStore';

type Soon<Value> = Value | Promise<Value>;

/** Keeps large texts and may take a moment. */
export interface SnapshotStore {
  getString(key: string): Soon<string | undefined>;
  set(key: string, text: string): Soon<void>;
  delete(key: string): Soon<void>;
}

/** On phones, the key-value store of that name. */
export const openSnapshotStore = (name: string): SnapshotStore => openDeviceStore(name);
