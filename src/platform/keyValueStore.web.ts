/*
 * Offers typed stores over one flat space of texts, either local storage or a map. Each store
 * marks its names with a prefix, and values are written as text and turned back by the getter that
 * asks. The type isn't stored, so a key must be read as what it was written.
 */
import type { DeviceStore } from './keyValueStore';

type Texts = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'> & { names(): string[] };

/** Local storage where there is a browser, memory elsewhere (unit tests, scripts). */
const texts: Texts = typeof window === 'undefined' ? memory() : browser(window.localStorage);

export function openDeviceStore(id = 'default'): DeviceStore {
  // The closing slash keeps stores apart: without it the store "a" would also list the keys of
  // "ab".
  const prefix = `quillon/${id}/`;
  const read = (key: string) => texts.getItem(prefix + key) ?? undefined;
  const keys = () =>
    texts
      .names()
      .filter((name) => name.startsWith(prefix))
      .map((name) => name.slice(prefix.length));
  return {
    getString: read,
    getNumber: (key) => {
      const text = read(key);
      return text === undefined ? undefined : Number(text);
    },
    getBoolean: (key) => {
      const text = read(key);
      // Any text but "true" reads as false, a stored number 1 included.
      return text === undefined ? undefined : text === 'true';
    },
    set: (key, value) => texts.setItem(prefix + key, String(value)),
    delete: (key) => texts.removeItem(prefix + key),
    clearAll: () => {
      // `keys()` has made its whole list before the first removal, so none is skipped.
      for (const key of keys()) texts.removeItem(prefix + key);
    },
    keys,
  };
}

function browser(storage: Storage): Texts {
  return {
    getItem: (name) => storage.getItem(name),
    setItem: (name, text) => storage.setItem(name, text),
    removeItem: (name) => storage.removeItem(name),
    names: () => Object.keys(storage),
  };
}

function memory(): Texts {
  const values = new Map<string, string>();
  return {
    getItem: (name) => values.get(name) ?? null,
    setItem: (name, text) => void values.set(name, text),
    removeItem: (name) => void values.delete(name),
    names: () => [...values.keys()],
  };
}
