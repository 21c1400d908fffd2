import { createMMKV } from 'react-native-mmkv';

/** What a device offers: named synchronous stores of typed values. Absent reads undefined. */
export interface DeviceStore {
  getString(key: string): string | undefined;
  getNumber(key: string): number | undefined;
  getBoolean(key: string): boolean | undefined;
  set(key: string, value: string | number | boolean): void;
  delete(key: string): void;
  clearAll(): void;
  keys(): string[];
}

/** Opens a store for the life of the process; without an id, the default one. */
export function openDeviceStore(id = 'mmkv.default'): DeviceStore {
  // Else one damaged page, after a crash or on a full disk, would empty the whole store, wallets included.
  const store = createMMKV({ id, recoveryStrategy: 'recover-on-error' });
  return {
    getString: (key) => store.getString(key),
    getNumber: (key) => store.getNumber(key),
    getBoolean: (key) => store.getBoolean(key),
    set: (key, value) => store.set(key, value),
    delete: (key) => void store.remove(key),
    clearAll: () => store.clearAll(),
    keys: () => store.getAllKeys(),
  };
}
