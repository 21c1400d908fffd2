import { afterEach, expect, test } from 'vitest';
import { getAppState, getCurrentAddress, setAppState } from '@/core/appState/appState';
import { doEncrypt } from '@/core/secrets/seal';
import { deriveUtilityKey, openUtilityKey } from '@/core/secrets/utilityKey';
import { storage } from '@/core/stores/storage';
import { loadDeviceKey } from '@/platform/deviceKey';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { toBase64 } from '@/ton/bytes';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { WalletVersions } from '@/ton/wallets/versions';
import { accountsOfPhrase } from './accountsOfPhrase';
import { renewUtilityKey } from './renewUtilityKey';

afterEach(() => storage.clearAll());

const mnemonics = Array(24).fill('word');

test('the utility key is stored sealed, and made anew when another device has sealed it', async () => {
  const [account] = await accountsOfPhrase(mnemonics, [WalletVersions.v5R1], false);
  const utilityKey = await deriveUtilityKey(mnemonics);
  const save = (key: Uint8Array) =>
    setAppState({ addresses: [{ ...account!, secretKeyEnc: Uint8Array.of(1), utilityKey: key }], selected: 0 }, false);
  const opened = () => openUtilityKey(getCurrentAddress().utilityKey);

  // Without the device key it waits in the clear for the next time that the record is written.
  save(utilityKey);
  expect(opened()).toEqual(utilityKey);
  await loadDeviceKey();
  setAppState(getAppState(), false);
  expect(storage.getString('app_state')).not.toContain(toBase64(utilityKey).slice(0, 80));
  expect(opened()).toEqual(utilityKey);

  save(doEncrypt(new Uint8Array(32), utilityKey));
  expect(opened).toThrow('The utility key does not open');
  await renewUtilityKey({ keyPair: await mnemonicToKeyPair(mnemonics, pbkdf2Sha512), mnemonics });
  expect(opened()).toEqual(utilityKey);
});
