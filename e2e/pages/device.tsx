/*
 * Puts a global function on the page that turns a short description of a device into the stored
 * state of one already set up. It derives each wallet, encrypts its phrase under a passcode,
 * writes the account list, and then bends the protection records to match the description. The
 * order matters: the application key is made and read back under a passcode before that passcode's
 * records may be removed.
 */
import { setAppState, type WalletAccount } from '@/core/appState/appState';
import { markAddressSecured } from '@/core/appState/backupMarks';
import { lockAppWithAuthState } from '@/core/preferences/appLock';
import { hiddenBanners } from '@/core/preferences/hiddenBanners';
import { passcodeEncKey, passcodeLengthKey, passcodeSaltKey, storageKindKey } from '@/core/secrets/applicationKeyNames';
import {
  BiometricsState,
  biometricsStateKey,
  PasscodeState,
  passcodeState,
  storeBiometricsState,
  storePasscodeState,
} from '@/core/secrets/securityState';
import { deriveUtilityKey } from '@/core/secrets/utilityKey';
import { rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { loadDeviceKey } from '@/platform/deviceKey';
import { fillLegacyVault } from '@/platform/legacyVault.web';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { encryptData, getApplicationKey } from '@/security/keys/appKey';
import { loadKeyStorageRef } from '@/security/keys/keyPlace';
import {
  encryptAndStoreAppKeyWithBiometrics,
  generateNewKeyAndEncryptWithPasscode,
} from '@/security/keys/protectAppKey';
import { updateLastAuthTimestamp } from '@/security/lock/lock';
import { switchNetwork } from '@/sync/accounts/switchNetwork';
import { toBase64, utf8 } from '@/ton/bytes';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { walletBanners } from '../../src/testing/rememberedWallets';
import type { Device, FilledDevice } from '../support/device';

/**
 * Declared with var because that is the form TypeScript also exposes as a property of globalThis.
 * Required obliges the caller to spell out each field, so a passcode of null is a deliberate
 * "none".
 */
declare global {
  var fillDevice: (device: Required<Device>) => Promise<FilledDevice>;
}

globalThis.fillDevice = async (device) => {
  const { wallets, passcode, biometrics, isBackedUp, isTestnet } = device;
  // Lets the key generator report the passcode state into the root store from outside React.
  const setState = (state: PasscodeState) => rootStore().set(passcodeState, state);
  // A key always begins under a passcode.
  const firstPasscode = passcode ?? '000000';

  await loadDeviceKey();
  rootStore().set(switchNetwork, isTestnet);
  const addresses: WalletAccount[] = [];
  // The wallets are handled one after another, not in parallel, because the first creates the key
  // that the later ones are encrypted with.
  for (const { phrase, version = WalletVersions.v5R1 } of wallets) {
    const words = phrase.split(' ');
    const { publicKey } = await mnemonicToKeyPair(words, pbkdf2Sha512);
    const { address } = contractFromPublicKey(publicKey, version, isTestnet);
    // An empty list marks the first wallet, which generates the key; with three wallets there is
    // one generation and two plain encryptions. Generating again would leave the earlier phrases
    // under a replaced key.
    const secretKeyEnc = addresses.length
      ? await encryptData(utf8.encode(phrase), firstPasscode)
      : await generateNewKeyAndEncryptWithPasscode(utf8.encode(phrase), firstPasscode, setState);
    const utilityKey = await deriveUtilityKey(words);
    addresses.push({ address, addressString: address.toString(), publicKey, secretKeyEnc, utilityKey, version });
    if (isBackedUp) markAddressSecured(address);
  }
  setAppState({ addresses, selected: 0 }, isTestnet);

  // Needs the passcode to reach the key, so it has to run before the passcode records are deleted
  // below.
  if (biometrics) {
    await encryptAndStoreAppKeyWithBiometrics(firstPasscode);
    storeBiometricsState(BiometricsState.InUse);
  } else storeBiometricsState(BiometricsState.DontUse);
  // Also read while the passcode records still exist. The result is handed to the legacy vault if
  // asked for, and returned to the caller.
  const applicationKey = toBase64(await getApplicationKey(firstPasscode));
  // The older layout keeps the key in the vault under the same reference. The biometrics state is
  // deleted here, after the branch above has stored one, so moving this block up would let that
  // state come back.
  if (device.oldKeyStore) {
    await fillLegacyVault(loadKeyStorageRef(), applicationKey);
    storage.set(storageKindKey, 'key-store');
    storage.delete(biometricsStateKey);
  }
  // Salt, wrapped key and length go together, so no half of a passcode is left. The wrapped key's
  // name ends in the key storage reference.
  if (passcode === null) {
    for (const key of [passcodeSaltKey, passcodeEncKey + loadKeyStorageRef(), passcodeLengthKey]) storage.delete(key);
    storePasscodeState(PasscodeState.NotSet);
  }
  // An empty list is respected and hides nothing; the banners computed from the wallets are used
  // when the field is null or undefined.
  rootStore().set(hiddenBanners, [...(device.hiddenBanners ?? walletBanners(addresses))]);
  rootStore().set(lockAppWithAuthState, device.lock);
  updateLastAuthTimestamp();
  return { applicationKey };
};
