/*
 * Keeps one value outside of React and tells its subscribers of each `set`, which the hook turns
 * into a new render.
 */
import { useSyncExternalStore } from 'react';

export interface Observable<Value> {
  get(): Value;
  subscribe(listener: () => void): () => void;
}

/** A value that code outside of the tree changes and that views follow. */
export function observable<Value>(value: Value): Observable<Value> & { set(next: Value): void } {
  const listeners = new Set<() => void>();
  return {
    get: () => value,
    set: (next) => {
      // Stored before the listeners run, since they get no argument and read it with `get`.
      value = next;
      for (const listener of listeners) listener();
    },
    subscribe: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

/**
 * React compares the values by identity, so an object changed in place and set again renders
 * nothing.
 */
export const useObservable = <Value>({ get, subscribe }: Observable<Value>): Value =>
  useSyncExternalStore(subscribe, get, get);
