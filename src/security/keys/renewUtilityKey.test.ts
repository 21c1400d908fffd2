/*
 * Takes one wallet's utility key through three states: in the clear, sealed by this device, and
 * sealed under a foreign key. In the last, opening the wallet with its passcode starts a renewal
 * in the background, which stores a working key and then sends the edits that waited.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { getCurrentAddress, sealUtilityKeys, setAppState } from '@/core/appState/appState';
import { doEncrypt } from '@/core/secrets/seal';
import { deriveUtilityKey, openUtilityKey } from '@/core/secrets/utilityKey';
import { storage } from '@/core/stores/storage';
import { loadDeviceKey } from '@/platform/deviceKey';
import { setWaitingEdit } from '@/sync/shared/waitingEdits';
import { toBase64, utf8 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { accountsOfPhrase } from './accountsOfPhrase';
import { generateNewKeyAndEncryptWithPasscode } from './protectAppKey';
import { loadWalletKeys } from './walletKeys';

afterEach(() => {
  vi.unstubAllGlobals();
  storage.clearAll();
});

const mnemonics = Array(24).fill('word');

test('the utility key is stored sealed, and made anew when another device has sealed it', async () => {
  // Comes before any account is stored, because a new application key is refused once there are
  // wallets. The passcode copy it leaves is what '1234' opens below.
  const secretKeyEnc = await generateNewKeyAndEncryptWithPasscode(utf8.encode(mnemonics.join(' ')), '1234', () => {});
  const [account] = await accountsOfPhrase(mnemonics, [WalletVersions.v5R1], false);
  const utilityKey = await deriveUtilityKey(mnemonics);
  const save = (key: Uint8Array) =>
    setAppState({ addresses: [{ ...account!, secretKeyEnc, utilityKey: key }], selected: 0 }, false);
  const opened = () => openUtilityKey(getCurrentAddress().utilityKey);

  // As an earlier version left it, or a device key that could not be read.
  save(utilityKey);
  const inTheClear = JSON.parse(storage.getString('app_state')!);
  // Written straight into the stored JSON, so that the key lies there unsealed.
  inTheClear.addresses[0].utilityKey = toBase64(utilityKey);
  storage.set('app_state', JSON.stringify(inTheClear));
  expect(opened()).toEqual(utilityKey);
  await loadDeviceKey();
  sealUtilityKeys(false);
  expect(storage.getString('app_state')).not.toContain(toBase64(utilityKey).slice(0, 80));
  expect(opened()).toEqual(utilityKey);

  save(doEncrypt(new Uint8Array(32), utilityKey));
  expect(opened).toThrow('The utility key does not open');
  const edit = { address: account!.addressString, name: 'addressbook-v1', isTestnet: false, document: '' };
  // Gives the renewal something to send, which the request at the end proves.
  setWaitingEdit(storage, { ...edit, wallet: toBase64(account!.publicKey) });
  const ask = vi.fn(async () => new Response(null, { status: 400 }));
  vi.stubGlobal('fetch', ask);
  // Resolves without waiting for the renewal, so both results are polled for.
  await loadWalletKeys(secretKeyEnc, '1234');
  await vi.waitFor(() => expect(opened()).toEqual(utilityKey), { timeout: 10_000 });
  await vi.waitFor(() => expect(ask).toHaveBeenCalledWith(expect.stringContaining('/storage/read'), expect.anything()));
});
