/*
 * Runs importWallet against real encryption and storage, with a testnet import and a passcode
 * prompt that answers '1234'. importOf encrypts phrases to the key from the JSON file and feeds
 * the message straight back in. The tests then read the app state and the wallet settings to see
 * what was kept.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { getAppState, setAppState } from '@/core/appState/appState';
import { getWalletsSettings } from '@/core/preferences/walletSettings';
import { renewRootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage } from '@/core/stores/storage';
import { utf8 } from '@/ton/bytes';
import { decryptData } from '../keys/appKey';
import { generateNewKeyAndEncryptWithPasscode } from '../keys/protectAppKey';
import keys from './gnupgMessage.json' with { type: 'json' };
import { importWallet } from './importWallet';
import { encryptWalletData } from './message';

const phrase =
  'hospital stove relief fringe tongue always charge angry urge sentence again match ' +
  'nerve inquiry senior coconut label tumble carry category beauty bean road solution';

// The root store goes last: its atoms could still hold accounts that the emptied stores no longer
// have.
afterEach(() => {
  storage.clearAll();
  sharedStoragePersistence.clearAll();
  renewRootStore();
});

const askForPasscode = vi.fn(async () => '1234');
const importOf = async (...phrases: string[]) => {
  const wallets = phrases.map((mnemonic, index) => ({ name: `Savings ${index}`, address: '', mnemonic }));
  return importWallet(await encryptWalletData({ version: 1, wallets }, keys.publicKey), keys, true, askForPasscode);
};
const versions = () => getAppState().addresses.map(({ version }) => version);

test('adds the first wallet in both versions, and later only what is missing', async () => {
  // Must come before the import, which seals each phrase under the application key and opens that
  // key with the same passcode.
  await generateNewKeyAndEncryptWithPasscode(new Uint8Array(1), '1234', () => {});
  // The capitals show that words are lowercased before they are checked. 'another phrase' would
  // not pass as a mnemonic, but only the first wallet is read.
  expect(await importOf(phrase.toUpperCase(), 'another phrase')).toEqual({
    name: 'Savings 0',
    versions: ['v5R1', 'v4R2'],
  });
  const { addresses, selected } = getAppState();
  expect([versions(), selected]).toEqual([['v5R1', 'v4R2'], 0]);
  expect(utf8.decode(await decryptData(addresses[1]!.secretKeyEnc, '1234'))).toBe(phrase);
  const names = addresses.map(({ address }) => getWalletsSettings()[address.toString({ testOnly: true })]?.name);
  expect(names).toEqual(['Savings 0 (v5)', 'Savings 0 (v4)']);
  await expect(importOf(phrase)).rejects.toThrow('Both wallet versions already exist');

  // Keeps only the v5R1 account, so the next import adds just v4R2. It lands at index 1, which
  // becomes the selected one.
  setAppState({ addresses: addresses.slice(0, 1), selected: 0 }, true);
  expect((await importOf(phrase)).versions).toEqual(['v4R2']);
  expect([versions(), getAppState().selected]).toEqual([['v5R1', 'v4R2'], 1]);
});

test('refuses what holds no wallet, and asks for no passcode then', async () => {
  askForPasscode.mockClear();
  await expect(importOf()).rejects.toThrow('No wallet found in decrypted data');
  // Only the first blank is doubled. Splitting then gives 25 entries, one of them empty, and the
  // check refuses them.
  await expect(importOf(phrase.replace(' ', '  '))).rejects.toThrow('Invalid seed phrase in the encrypted data');
  expect([askForPasscode.mock.calls, getAppState().addresses]).toEqual([[], []]);
});
