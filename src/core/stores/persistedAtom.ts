import { atom, type WritableAtom } from 'jotai';
import { atomWithLazy } from 'jotai/utils';
import type { z } from 'zod';
import { captureError } from '../log';
import { rootStore } from './rootStore';
import { type KeyValueStore, readJson } from './storage';

interface Kinds {
  boolean: boolean;
  number: number;
  text: string;
  bytes: Uint8Array;
}
type Kind = keyof Kinds | z.ZodType;
type ValueOf<K extends Kind> = K extends keyof Kinds ? Kinds[K] : K extends z.ZodType ? z.output<K> : never;
type Update<Read, Written> = Written | null | ((previous: Read) => Written | null);

interface Options {
  /** For what is more than a preference: a write that fails is raised, and changes nothing. */
  mustBeStored?: boolean;
}

export type PersistedAtom<Read, Written = Read> = WritableAtom<Read, [Update<Read, Written>], void>;

/**
 * An atom that remembers its value under one key of a store.
 *
 * It reads the key when it is first used in a root, so a rebuilt tree starts from what the store holds then. A schema as
 * `kind` keeps JSON; text that doesn't pass it reads as absent. Absent reads the fallback, or null without one.
 * Setting null deletes the key. On a full device the value changes in memory alone, and that is logged.
 */
export function persistedAtom<K extends Kind>(
  store: KeyValueStore,
  key: string,
  kind: K,
): PersistedAtom<ValueOf<K> | null, ValueOf<K>>;
export function persistedAtom<K extends Kind>(
  store: KeyValueStore,
  key: string,
  kind: K,
  fallback: ValueOf<K>,
  options?: Options,
): PersistedAtom<ValueOf<K>>;
export function persistedAtom<Value>(
  store: KeyValueStore,
  key: string,
  kind: Kind,
  fallback: Value | null = null,
  { mustBeStored }: Options = {},
): PersistedAtom<Value | null, Value> {
  const current = atomWithLazy(() => (readValue(store, key, kind) as Value | undefined) ?? fallback);
  return atom(
    (get) => get(current),
    (get, set, update: Update<Value | null, Value>) => {
      const next =
        typeof update === 'function' ? (update as (previous: Value | null) => Value | null)(get(current)) : update;
      try {
        writeValue(store, key, kind, next);
      } catch (error) {
        if (mustBeStored) throw error;
        captureError(error, 'persistedAtom:write', { key });
      }
      set(current, next ?? fallback);
    },
  );
}

/** Takes entries out of a stored record. It goes through the atom, which would else write them back. */
export function deleteEntries<Value>(record: PersistedAtom<Record<string, Value>>, keys: readonly string[]): void {
  const entries = Object.entries(rootStore().get(record));
  const rest = entries.filter(([key]) => !keys.includes(key));
  if (rest.length < entries.length) rootStore().set(record, Object.fromEntries(rest));
}

function writeValue(store: KeyValueStore, key: string, kind: Kind, value: unknown): void {
  if (value === null) store.delete(key);
  else store.set(key, typeof kind === 'string' ? (value as Kinds[keyof Kinds]) : JSON.stringify(value));
}

function readValue(store: KeyValueStore, key: string, kind: Kind): unknown {
  switch (kind) {
    case 'boolean':
      return store.getBoolean(key);
    case 'number':
      return store.getNumber(key);
    case 'text':
      return store.getString(key);
    case 'bytes':
      return store.getBytes(key);
  }
  return typeof kind === 'string' ? undefined : readJson(store, key, kind);
}
