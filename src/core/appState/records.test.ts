/*
 * Runs the small device records against the real storage module: the instance key, connection
 * references with their pending lists, backup marks and the hardware-wallet list. Each test writes
 * through the modules' own functions and reads back. Storage is emptied after each, so no test
 * sees another's records.
 */
import { afterEach, expect, test } from 'vitest';
import { Address } from '@/ton/address';
import { storage } from '../stores/storage';
import {
  addConnectionReference,
  addPendingGrant,
  getConnectionReferences,
  getPendingGrant,
  getPendingRevoke,
  removeConnectionReference,
  removePendingGrant,
} from './appReferences';
import { isAddressSecured, markAddressSecured } from './backupMarks';
import { getAppInstanceKeyPair } from './instanceKey';
import { getLedgerWallets, setLedgerWallets } from './ledgerRecords';

afterEach(() => storage.clearAll());

test('the instance key is made once', async () => {
  // Both calls start before either is awaited. The seed is read and stored without a pause, so the
  // second call finds what the first wrote.
  const [one, two] = await Promise.all([getAppInstanceKeyPair(), getAppInstanceKeyPair()]);
  expect(one).toEqual(two);
  expect(await getAppInstanceKeyPair()).toEqual(one);
});

test('connection references and pending lists hold each key once', () => {
  addConnectionReference('a', 'App', 'https://a.io', 1);
  // A key that is already listed keeps its first entry, so name, address and date stay those of
  // the first call.
  addConnectionReference('a', 'Other', 'https://b.io', 2);
  addConnectionReference('b', 'App', 'https://a.io', 3);
  removeConnectionReference('b');
  expect(getConnectionReferences()).toEqual([{ key: 'a', name: 'App', url: 'https://a.io', date: 1 }]);

  for (const key of ['a', 'b', 'a']) addPendingGrant(key);
  removePendingGrant('a');
  // Removing a key that isn't listed changes nothing.
  removePendingGrant('c');
  expect([getPendingGrant(), getPendingRevoke()]).toEqual([['b'], []]);
});

test('a backup mark holds on both networks, for one account', () => {
  const [one, other] = [1, 2].map((fill) => new Address(0, new Uint8Array(32).fill(fill))) as [Address, Address];
  markAddressSecured(one);
  expect([isAddressSecured(one, false), isAddressSecured(one, true), isAddressSecured(other, false)]).toEqual([
    true,
    true,
    false,
  ]);
});

test('a bad entry in the hardware-wallet list is dropped alone', () => {
  const wallet = { acc: 0, address: 'EQ', deviceId: 'id', publicKey: new Uint8Array(32).fill(200) };
  setLedgerWallets([wallet]);
  const [stored] = JSON.parse(storage.getString('ledgerWalletsKey')!);
  expect(stored.publicKey.type).toBe('Buffer');
  // JSON drops the undefined `acc`, 256 is one above the highest byte, and null is no object:
  // three entries that fail for different reasons.
  const bad = [{ ...stored, acc: undefined }, { ...stored, publicKey: { type: 'Buffer', data: [256] } }, null];
  storage.set('ledgerWalletsKey', JSON.stringify([...bad, stored]));
  expect(getLedgerWallets()).toEqual([wallet]);
  storage.set('ledgerWalletsKey', '{');
  expect(getLedgerWallets()).toEqual([]);
});
