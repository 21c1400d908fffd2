/*
 * Checks how the stored settings and the biometrics state hold up under damaged entries, writes
 * from outside the root store and a null, and which texts pass as Solana addresses. The tests
 * share the real storages and one root store.
 */
import { afterEach, expect, test } from 'vitest';
import { renewRootStore, rootStore } from './rootStore';
import { biometricsState, getBiometricsState, passcodeState } from './securityState';
import { isSolanaAddress, SOLANA_USDC_MINT_DEVNET, SOLANA_USDC_MINT_MAINNET } from './solanaAddress';
import { sharedStoragePersistence, storage } from './storage';
import { getWalletsSettings, setWalletsSettings, walletsSettingsAtom } from './walletSettings';

afterEach(() => {
  storage.clearAll();
  sharedStoragePersistence.clearAll();
  // Atoms keep their values in the store, so emptied storages need a new store beside them.
  renewRootStore();
});

test('a bad entry in the wallet settings is dropped alone', () => {
  const write = (value: unknown) => sharedStoragePersistence.set('walletsSettings', JSON.stringify(value));
  // `b` lacks a name and `c` is null, so both are dropped. `d` stays, since its name may be null,
  // and `a` gains its missing color as null.
  write({ a: { name: 'Savings', avatar: 1 }, b: { avatar: 1 }, c: null, d: { name: null, avatar: null, color: 2 } });
  const expected = { a: { name: 'Savings', avatar: 1, color: null }, d: { name: null, avatar: null, color: 2 } };
  expect(getWalletsSettings()).toEqual(expected);
  expect(rootStore().get(walletsSettingsAtom)).toEqual(expected);
  write(['a']);
  expect(getWalletsSettings()).toEqual({});
});

test('settings written outside a screen survive the next change on a screen', () => {
  const savings = { name: 'Savings', avatar: null, color: null };
  // Read before the outside write, so that a value kept from here would show as the loss of `a`.
  expect(rootStore().get(walletsSettingsAtom)).toEqual({});
  setWalletsSettings({ a: savings });
  rootStore().set(walletsSettingsAtom, (all) => ({ ...all, b: savings }));
  expect(getWalletsSettings()).toEqual({ a: savings, b: savings });
});

test('the biometrics state set to null keeps what is stored', () => {
  expect(rootStore().get(passcodeState)).toBe('not-set');
  expect(rootStore().get(biometricsState)).toBeNull();
  rootStore().set(biometricsState, 'in-use');
  rootStore().set(biometricsState, null);
  expect(getBiometricsState()).toBe('in-use');
});

// In base58 a leading "1" is a zero byte: 32 of them make a 32-byte key, 31 fall short.
test.each([
  [SOLANA_USDC_MINT_MAINNET, true],
  [SOLANA_USDC_MINT_DEVNET, true],
  ['11111111111111111111111111111111', true],
  ['1111111111111111111111111111111', false],
  ['EQAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAM9c', false],
  ['', false],
])('%j is a Solana address: %s', (text, expected) => {
  expect(isSolanaAddress(text)).toBe(expected);
});
