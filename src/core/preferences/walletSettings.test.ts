/*
 * Checks that wallet settings read the same through the atom and straight from storage, and that
 * writes from both sides add up. The root store is renewed after each test, because its atoms
 * could otherwise keep values that storage no longer has.
 */
import { afterEach, expect, test } from 'vitest';
import { renewRootStore, rootStore } from '../stores/rootStore';
import { sharedStoragePersistence } from '../stores/storage';
import { getWalletsSettings, setWalletsSettings, walletsSettingsAtom } from './walletSettings';

afterEach(() => {
  sharedStoragePersistence.clearAll();
  renewRootStore();
});

test('a bad entry in the wallet settings is dropped alone', () => {
  const write = (value: unknown) => sharedStoragePersistence.set('walletsSettings', JSON.stringify(value));
  // `a` gets its missing color as null; `b` goes because `name` may be null but not absent.
  write({ a: { name: 'Savings', avatar: 1 }, b: { avatar: 1 }, c: null, d: { name: null, avatar: null, color: 2 } });
  const expected = { a: { name: 'Savings', avatar: 1, color: null }, d: { name: null, avatar: null, color: 2 } };
  expect(getWalletsSettings()).toEqual(expected);
  expect(rootStore().get(walletsSettingsAtom)).toEqual(expected);
  write(['a']);
  expect(getWalletsSettings()).toEqual({});
});

test('settings written outside a screen survive the next change on a screen', () => {
  const savings = { name: 'Savings', avatar: null, color: null };
  // Reading first makes the atom hold the empty record before the outside write.
  expect(rootStore().get(walletsSettingsAtom)).toEqual({});
  setWalletsSettings({ a: savings });
  rootStore().set(walletsSettingsAtom, (all) => ({ ...all, b: savings }));
  expect(getWalletsSettings()).toEqual({ a: savings, b: savings });
});
