/*
 * Checks how the stored record of accounts is read, written, upgraded and rescued. Records are
 * built by small helpers and put straight into storage, often damaged on purpose, and then read
 * through the functions of `./appState`. The rule behind most tests is that no sealed key may be
 * lost, even one that can't be read now.
 */
import { afterEach, expect, test } from 'vitest';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { deriveUtilityKey, openUtilityKey } from '../secrets/utilityKey';
import { storage } from '../stores/storage';
import {
  type AppState,
  canUpgradeAppState,
  doUpgrade,
  getAppState,
  getBackup,
  getCurrentAddress,
  rescueUnreadAppState,
  setAppState,
} from './appState';

afterEach(() => storage.clearAll());

const address = (fill: number) => new Address(0, new Uint8Array(32).fill(fill));
/**
 * One number makes a whole account: it fills the address and the public key and is the only byte
 * of the sealed secret, so a test can tell accounts apart by it.
 */
const sealed = (fill: number) => ({
  address: address(fill).toString(),
  publicKey: toBase64(new Uint8Array(32).fill(fill)),
  secretKeyEnc: toBase64(Uint8Array.of(fill)),
});
const account = (fill: number) => ({ ...sealed(fill), utilityKey: toBase64(Uint8Array.of(fill)) });
/**
 * Texts are stored as they are, so that a test can write broken JSON.
 */
const write = (record: unknown) =>
  storage.set('app_state', typeof record === 'string' ? record : JSON.stringify(record));
const second = (fields: object) => ({ version: 2, selected: 0, addresses: [{ ...account(1), ...fields }] });
/**
 * One byte short of a public key's 32. It is valid base64, so only a check of the length finds it.
 */
const short = { ...account(9), publicKey: toBase64(new Uint8Array(31)) };
const first = { version: 1, selected: 1, addresses: [sealed(1), sealed(2)] };

// Columns: name, stored record, number of accounts read, index selected. The selection follows its
// account: stored index 2 behind one damaged account becomes 1. If the selected account itself is
// unreadable, the first one is taken. With no accounts the index is -1.
test.each([
  ['no record', undefined, 0, -1],
  ['text that is no JSON', '{', 0, -1],
  ['an unknown version', { ...second({}), version: 3 }, 0, -1],
  ['the first version', first, 0, -1],
  ['no accounts', { version: 2, selected: 0, addresses: [] }, 0, -1],
  ['an unknown contract', second({ version: 'v3R2' }), 0, -1],
  ['an unreadable address', second({ address: 'EQ' }), 0, -1],
  ['an unreadable key', second({ publicKey: '?' }), 0, -1],
  ['a key of 31 bytes', second(short), 0, -1],
  [
    'a selection behind a damaged account',
    { version: 2, selected: 2, addresses: [short, account(1), account(2)] },
    2,
    1,
  ],
  ['a selection of a damaged account', { version: 2, selected: 1, addresses: [account(1), null, account(2)] }, 2, 0],
  ['no contract version', second({}), 1, 0],
  ['a selection beyond the end', { version: 2, selected: 5, addresses: [account(1), account(2)] }, 2, 0],
  ['a selection below zero', { version: 2, selected: -1, addresses: [account(1), account(2)] }, 2, 0],
  ['a selection that is no number', { version: 2, selected: null, addresses: [account(1), account(2)] }, 2, 0],
  ['no utility key', { version: 2, selected: 0, addresses: [sealed(1)] }, 1, 0],
  ['a record that breaks off', JSON.stringify({ ...second({}), addresses: [1, 2, 3].map(account) }).slice(0, -9), 2, 0],
  ['a selection', { version: 2, selected: 1, addresses: [account(1), account(2)] }, 2, 1],
])('reads %s', (_name, record, count, selected) => {
  if (record) write(record);
  const state = getAppState();
  expect([state.addresses.length, state.selected]).toEqual([count, selected]);
  // No readable row names a contract version, so v4R2 is what an account without one gets.
  if (count === 0) expect(getCurrentAddress).toThrow('No active addresses');
  else expect(getCurrentAddress().version).toBe('v4R2');
});

test('what is written reads the same, with the address text of the given network', () => {
  const state: AppState = {
    selected: 0,
    addresses: [
      {
        address: address(7),
        addressString: address(7).toString({ testOnly: true }),
        publicKey: new Uint8Array(32).fill(7),
        secretKeyEnc: Uint8Array.of(0, 255),
        utilityKey: Uint8Array.of(9),
        version: WalletVersions.v5R1,
      },
    ],
  };
  // The flag has to match the `testOnly` text above, or the address text would come back in the
  // other network's form.
  setAppState(state, true);
  expect(getAppState()).toEqual(state);
  setAppState(null, true);
  expect(storage.keys()).toEqual([]);
});

test('a record that breaks off is copied aside before the rest of it is written anew', () => {
  // Cuts off the last account's utility key and the closing brackets, so only the first account is
  // still whole.
  const half = JSON.stringify({ version: 2, selected: 1, addresses: [account(1), account(2)] }).slice(0, -9);
  write(half);
  // Writing back what was read would drop the broken account for good; the copy keeps the full
  // text.
  setAppState(getAppState(), false);
  expect(getAppState().addresses).toHaveLength(1);
  expect(JSON.parse(storage.getString('app_state_rescue')!).record).toBe(half);
});

test('a damaged account stays in the record, and is rescued before a new key shuts it', () => {
  write({ version: 2, selected: 0, addresses: [short, account(1), account(2)] });
  // Index 1 counts readable accounts only, so it means `account(2)`, which is third in the record.
  setAppState({ ...getAppState(), selected: 1 }, false);
  expect(getCurrentAddress().address).toEqual(address(2));
  // No copy yet, because the damaged account still stands in the record itself.
  expect(storage.keys()).toEqual(['app_state']);

  setAppState({ addresses: [], selected: -1 }, false);
  rescueUnreadAppState();
  // Parsed twice, as the copy holds the record as text. After the readable accounts are removed,
  // only the damaged one is left in it.
  expect(JSON.parse(JSON.parse(storage.getString('app_state_rescue')!).record).addresses).toEqual([short]);
});

test('an upgrade takes every account along, or leaves the record as it was', async () => {
  write(first);
  expect(canUpgradeAppState()).toBe(true);
  expect(getBackup().address.equals(address(2))).toBe(true);

  const before = storage.getString('app_state');
  // Gets an account's sealed secret, whose first byte is the account's number. The first account
  // succeeds before the second fails, so a partly written upgrade would show in the comparison
  // below.
  const refuseSecond = async ([fill]: Uint8Array) => {
    if (fill === 2) throw new Error('Authentication cancelled');
    return { mnemonics: [] };
  };
  await expect(doUpgrade(false, refuseSecond)).rejects.toThrow('Authentication cancelled');
  expect(storage.getString('app_state')).toBe(before);

  const mnemonics = Array(24).fill('word');
  await doUpgrade(false, async () => ({ mnemonics }));
  expect(canUpgradeAppState()).toBe(false);
  expect(getCurrentAddress()).toMatchObject({
    addressString: address(2).toString(),
    secretKeyEnc: Uint8Array.of(2),
    version: 'v4R2',
  });
  // The upgrade adds a utility key derived from the words, while the sealed secret stays as it
  // was.
  expect(openUtilityKey(getCurrentAddress().utilityKey)).toEqual(await deriveUtilityKey(mnemonics));
  expect(storage.keys()).toEqual(['app_state']);
});

test('a record that this version can not read is copied aside with its keys, once', () => {
  const rescued = () => JSON.parse(storage.getString('app_state_rescue') ?? 'null');
  // An empty record of the known version is readable, so there is nothing to rescue.
  write({ version: 2, selected: -1, addresses: [] });
  rescueUnreadAppState();
  expect(rescued()).toBeNull();

  const newer = JSON.stringify({ version: 3, wallets: ['sealed'] });
  write(newer);
  // These entries lie beside the record and are copied with it, so that later changes to them
  // don't part the sealed record from its keys.
  storage.set('ton-storage-ref', 'ref');
  storage.set('ton-storage-passcode-nacl', 'salt');
  storage.set('ton-storage-passcode-enc-key-ref', 'wrapped');
  storage.set('passcode-length', 4);
  // Writing makes the copy by itself, before the unreadable record is replaced.
  setAppState({ addresses: [], selected: -1 }, false);
  const copy = { record: newer, ref: 'ref', salt: 'salt', wrappedKey: 'wrapped', passcodeLength: 4 };
  expect(rescued()).toEqual(copy);

  // A second unreadable record, with another ref, must not overwrite the first copy.
  write('{');
  storage.set('ton-storage-ref', 'newer ref');
  setAppState(null, false);
  expect(rescued()).toEqual(copy);
});
