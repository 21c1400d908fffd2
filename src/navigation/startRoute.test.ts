/*
 * Checks which route `resolveOnboarding` gives for what is in storage. Each case writes its
 * records, renews the store, asks once, then asks again with the app lock on. The cases go from
 * empty storage through backup, key migration and passcode to a finished wallet.
 */
import { afterEach, expect, test } from 'vitest';
import { renewRootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage } from '@/core/stores/storage';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import { resolveOnboarding } from './startRoute';

// Without this, the lock flag set near the end of one case could turn the next one's first answer
// into `AppStartAuth`.
afterEach(() => {
  storage.clearAll();
  sharedStoragePersistence.clearAll();
});

const address = new Address(0, new Uint8Array(32).fill(1));
const bytes = toBase64(Uint8Array.of(1));
const account = {
  address: address.toString(),
  publicKey: toBase64(new Uint8Array(32)),
  secretKeyEnc: bytes,
  utilityKey: bytes,
};
/**
 * Yields `app_state` alone, so spreading `record(1)` over `backedUp` swaps the version and keeps
 * the backup flag.
 */
const record = (version: number, addresses: object[] = [account]) => ({
  app_state: JSON.stringify({ version, selected: 0, addresses }),
});

const wallet = record(2);
/**
 * The flag's key contains the address as text, so the testnet form of the same address makes
 * another key and doesn't count.
 */
const backedUp = { ...wallet, [`backup_${address}`]: true };
const withPasscode = { ...backedUp, 'passcode-state': 'set' };
const oldKey = { 'ton-storage-kind': 'key-store' };

test.each([
  ['Welcome', 'nothing', {}],
  ['Welcome', 'a record that is no JSON', { app_state: '{' }],
  ['Welcome', 'no accounts', record(2, [])],
  ['WalletUpgrade', 'a record of the first version', { ...backedUp, ...record(1) }],
  ['BackupIntro', 'a phrase that was not backed up', { ...wallet, ...oldKey }],
  [
    'BackupIntro',
    'a backup on the other network',
    { ...wallet, [`backup_${address.toString({ testOnly: true })}`]: true },
  ],
  ['KeyStoreMigration', 'a key in the old key store', { ...backedUp, ...oldKey }],
  ['PasscodeSetupInit', 'a migrated key', { ...backedUp, ...oldKey, 'key-store-migrated': true }],
  ['PasscodeSetupInit', 'an unknown key place', { ...backedUp, 'ton-storage-kind': 'cloud' }],
  ['Home', 'a passcode put off', { ...backedUp, 'passcode-setup-shown': true }],
  ['Home', 'everything set', withPasscode],
  ['LedgerApp', 'a hardware-wallet account in use', { ...withPasscode, app_ledger_selected: 'EQ' }],
])('"%s" after %s', (route, _, stored) => {
  for (const [key, value] of Object.entries(stored)) storage.set(key, value);
  renewRootStore();
  expect(resolveOnboarding(false, true)).toBe(route);

  // The lock asks first, but only at a start and only where there is something to guard.
  sharedStoragePersistence.set('lockAppWithAuthState', true);
  const isEmpty = route === 'Welcome' || route === 'WalletUpgrade';
  // A `Home` case gives `AppStartAuth` here, and `Home` again once the second argument is false.
  expect(resolveOnboarding(false, true)).toBe(isEmpty ? route : 'AppStartAuth');
  expect(resolveOnboarding(false, false)).toBe(route);
});
