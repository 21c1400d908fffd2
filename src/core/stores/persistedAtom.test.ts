/*
 * Checks what an atom reads, stores and deletes under one key of the real preferences store. Each
 * `createStore()` stands for a restart: the atom reads the key anew when a root first uses it. The
 * key is deleted after each test, as all of them share it.
 */
import { createStore } from 'jotai';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { z } from 'zod';
import { clearAllErrorLogs, getErrorLogs } from '../log';
import { persistedAtom } from './persistedAtom';
import { storagePersistence as store } from './storage';

const KEY = 'persisted-atom-test';
beforeEach(clearAllErrorLogs);
afterEach(() => store.delete(KEY));

// A check for truthiness instead of null would turn false, 0 and the empty text into the fallback.
test.each([
  ['boolean', false],
  ['number', 0],
  ['text', ''],
  ['bytes', Uint8Array.of(0, 255, 128)],
  [z.array(z.number()), []],
] as const)('a %s that only looks absent survives a restart; null deletes its key', (kind, value) => {
  const cell = persistedAtom(store, KEY, kind);
  const first = createStore();
  expect(first.get(cell)).toBeNull();
  first.set(cell, value as string);
  expect(first.get(cell)).toEqual(value);

  const second = createStore();
  expect(second.get(cell)).toEqual(value);
  second.set(cell, null);
  expect(second.get(cell)).toBeNull();
  expect(store.keys()).not.toContain(KEY);
});

test('a fallback stands in for what is absent or unreadable, and is not stored', () => {
  const cell = persistedAtom(store, KEY, z.object({ name: z.string() }), { name: 'fallback' });
  // No key, empty text, broken JSON, a name of the wrong type, and JSON that is no object. Reading
  // must leave each as it is in the store.
  for (const text of [undefined, '', '{', '{"name":1}', 'null']) {
    if (text !== undefined) store.set(KEY, text);
    expect(createStore().get(cell)).toEqual({ name: 'fallback' });
    expect(store.getString(KEY)).toBe(text);
  }
  const root = createStore();
  // The store still holds "null" from the loop, so the update starts from the fallback.
  root.set(cell, ({ name }) => ({ name: `${name}!` }));
  expect(createStore().get(cell)).toEqual({ name: 'fallback!' });
  root.set(cell, null);
  expect(root.get(cell)).toEqual({ name: 'fallback' });
});

test('what is no number reads as absent', () => {
  const cell = persistedAtom(store, KEY, 'number', 7);
  // 1e999 overflows to Infinity, so ruling out NaN alone would not do.
  for (const text of ['x', '{}', '1e999', 'NaN']) {
    store.set(KEY, text);
    expect(createStore().get(cell)).toBe(7);
  }
});

test('on a full device a preference changes in memory, and what must be stored does not change', () => {
  // A copy, so the real store keeps its own `set`. Both atoms can share the key because nothing
  // gets written.
  const full = { ...store, set: vi.fn().mockThrow(new Error('No space left')) };
  const preference = persistedAtom(full, KEY, 'boolean', false);
  const vital = persistedAtom(full, KEY, 'boolean', false, { mustBeStored: true });
  const root = createStore();
  root.set(preference, true);
  expect(() => root.set(vital, true)).toThrow('No space left');
  expect([root.get(preference), root.get(vital)]).toEqual([true, false]);
  expect(getErrorLogs()).toMatchObject([{ message: 'No space left', url: 'persistedAtom:write' }]);
});
