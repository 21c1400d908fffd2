/*
 * Runs the sealing of recovery phrases against the real key code and checks two things: that the
 * sealed phrase opens again with the passcode, and where the user is led when it can't be sealed.
 * Only the biometrics triage and the opening of the system settings are mocked. The tests press
 * the buttons of real dialogs, drawn by a DialogHost that is rendered before each test, while a
 * recording step notes which callbacks ran and in what order. Storage, vault and dialogs are
 * shared by the tests, so they are emptied after each one.
 */
import { cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setAppState } from '@/core/appState/appState';
import {
  BiometricsState,
  getBiometricsState,
  PasscodeState,
  storeBiometricsState,
  storePasscodeState,
} from '@/core/secrets/securityState';
import { storage } from '@/core/stores/storage';
import { openAppSettings } from '@/platform/deviceAuth';
import { deleteFromVault } from '@/platform/vault';
import { accountsOfPhrase } from '@/security/keys/accountsOfPhrase';
import { decryptData } from '@/security/keys/appKey';
import { type BiometricsCheckResult, checkBiometricsPermissions } from '@/security/keys/biometricsTriage';
import { loadKeyStorageRef } from '@/security/keys/keyPlace';
import { encryptAndStoreAppKeyWithBiometrics } from '@/security/keys/protectAppKey';
import { utf8 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { DialogHost } from '@/ui/feedback/DialogHost';
import { dialogs } from '@/ui/feedback/dialogs';
import { sealFirstPhrase, sealFurtherPhrase } from './sealPhrase';

vi.mock('@/security/keys/biometricsTriage', () => ({ checkBiometricsPermissions: vi.fn() }));
vi.mock('@/platform/deviceAuth', async (original) => ({ ...(await original<object>()), openAppSettings: vi.fn() }));

const [first, further] = [utf8.encode('first phrase'), utf8.encode('further phrase')];
/**
 * Its address need not belong to the phrases above: sealing only looks at whether the app has any
 * addresses.
 */
const [account] = await accountsOfPhrase(['first', 'phrase'], [WalletVersions.v5R1], false);

/**
 * The phrase is sealed first, while no address is there, so that a new app key is made under 1234.
 * With the account added before, sealFirstPhrase would take its other branch and look for a key
 * that exists already.
 */
async function addWallet(): Promise<Uint8Array> {
  const secretKeyEnc = await sealFirstPhrase(first, '1234');
  setAppState({ addresses: [{ ...account!, secretKeyEnc }], selected: 0 }, false);
  return secretKeyEnc;
}
const answerDevice = async (text: string) => {
  const dialog = await screen.findByRole('dialog', { name: 'Device confirmation' });
  fireEvent.click(within(dialog).getByText(text));
};

beforeEach(() => {
  render(
    <SafeAreaProvider
      initialMetrics={{
        frame: { x: 0, y: 0, width: 390, height: 844 },
        insets: { top: 0, left: 0, right: 0, bottom: 0 },
      }}
    >
      <DialogHost />
    </SafeAreaProvider>,
  );
});

afterEach(async () => {
  cleanup();
  dialogs.set([]);
  await deleteFromVault(loadKeyStorageRef());
  storage.clearAll();
});

const [withPasscode, without] = [PasscodeState.Set, PasscodeState.NotSet];

// The columns are the outcome, the passcode state, the button pressed in the device's dialog, what
// the triage answers, the button pressed in the explanation, and the calls expected in order. In
// the fourth row the device reports too many tries, the user picks the passcode, the phrase is
// sealed after askForPasscode, and follow() then ends with goBack.
test.each<[string, PasscodeState, string, BiometricsCheckResult | null, string | null, string[]]>([
  ['seals', withPasscode, 'Confirm', null, null, []],
  ['seals', withPasscode, 'Cancel', null, null, ['askForPasscode']],
  ['ends', without, 'Cancel', null, null, ['goBack']],
  [
    'seals',
    withPasscode,
    'Too many tries',
    'biometrics-permission-check',
    'Authenticate with Passcode',
    ['askForPasscode', 'goBack'],
  ],
  ['ends', withPasscode, 'Too many tries', 'biometrics-permission-check', 'Open settings', ['settings', 'goBack']],
  ['ends', without, 'Too many tries', 'biometrics-permission-check', 'Cancel', ['goBack']],
  [
    'seals',
    withPasscode,
    'Biometrics changed',
    'biometrics-setup-again',
    'Continue with Passcode',
    ['askForPasscode', 'goBack'],
  ],
  ['ends', withPasscode, 'Biometrics changed', 'biometrics-setup-again', 'Setup', ['openBiometricsSetup']],
  ['ends', withPasscode, 'Too many tries', 'biometrics-cooldown', 'OK', ['goBack']],
  ['ends', without, 'Key is missing', 'corrupted', 'Cancel', ['goBack']],
  ['ends', without, 'Key is missing', 'corrupted', 'Restore', ['reset']],
  ['seals', withPasscode, 'Key is missing', 'use-passcode', null, ['askForPasscode']],
  ['fails', without, 'Key is missing', 'none', null, []],
  ['fails', without, 'Too many tries', 'biometrics-cancelled', null, []],
])('%s: passcode %s, "%s", %s, "%s"', async (outcome, passcodeState, answer, problem, button, expected) => {
  await addWallet();
  // Not awaited yet: it stays pending until the dialog is answered, so awaiting it here would
  // block the test.
  const guarded = encryptAndStoreAppKeyWithBiometrics('1234');
  await answerDevice('Confirm');
  await guarded;
  // Both states are set by hand, so a row can say that no passcode is set although the key was
  // made under 1234.
  storeBiometricsState(BiometricsState.InUse);
  storePasscodeState(passcodeState);
  if (problem) vi.mocked(checkBiometricsPermissions).mockResolvedValue(problem);

  const { calls, step } = recordingStep();
  // Goes into the same list as the step's calls, so that their order can be compared too.
  vi.mocked(openAppSettings).mockImplementation(async () => void calls.push('settings'));
  const sealing = outcomeOf(sealFurtherPhrase(further, step));
  await answerDevice(answer);
  if (button) fireEvent.click(await screen.findByText(button));
  expect(await sealing).toBe(outcome);
  expect(calls).toEqual(expected);
  // Just one problem changes the stored state: biometrics that must be set up again count as not
  // set, even if the user goes on with the passcode.
  expect(getBiometricsState()).toBe(problem === 'biometrics-setup-again' ? 'not-set' : 'in-use');
  await waitFor(() => expect(dialogs.get()).toEqual([]));
});

// No device dialog is answered here, as biometrics are not in use: the passcode is asked for at
// once, or there is no way to the key.
test.each([
  [withPasscode, 'seals', ['askForPasscode']],
  [without, 'fails', []],
])('without biometrics, passcode %s: %s', async (passcodeState, outcome, expected) => {
  await addWallet();
  storeBiometricsState(BiometricsState.DontUse);
  storePasscodeState(passcodeState);
  const { calls, step } = recordingStep();
  expect(await outcomeOf(sealFurtherPhrase(further, step))).toBe(outcome);
  expect(calls).toEqual(expected);
});

// While a passcode is set, another one can't open the key, so 9999 is refused and 1234 works. Once
// it counts as not set, the device opens the same key and 567890 is put on it, which is why the
// older phrase opens with 567890 as well.
test('a first passcode never shuts wallets that came meanwhile', async () => {
  const there = await addWallet();
  expect(getBiometricsState()).toBe('not-set');
  await expect(sealFirstPhrase(further, '9999')).rejects.toThrow('Unable to decrypt data');
  expect(await decryptData(await sealFirstPhrase(further, '1234'), '1234')).toEqual(further);

  const guarded = encryptAndStoreAppKeyWithBiometrics('1234');
  await answerDevice('Confirm');
  await guarded;
  storePasscodeState(without);
  const sealing = sealFirstPhrase(further, '567890');
  await answerDevice('Confirm');
  expect(await decryptData(await sealing, '567890')).toEqual(further);
  expect(await decryptData(there, '567890')).toEqual(first);
});

/**
 * The passcode it answers is the one that addWallet used, so asking for it leads to a sealed
 * phrase.
 */
function recordingStep() {
  const calls: string[] = [];
  const note = (name: string) => () => void calls.push(name);
  const step = {
    askForPasscode: async () => {
      calls.push('askForPasscode');
      return '1234';
    },
    goBack: note('goBack'),
    openBiometricsSetup: note('openBiometricsSetup'),
    reset: note('reset'),
  };
  return { calls, step };
}

/**
 * Turns the result into the word used in the tables; null means that the user was led elsewhere.
 * Any error but "Invalid app key" fails the test instead of counting as an outcome.
 */
const outcomeOf = (sealing: Promise<Uint8Array | null>) =>
  sealing.then(
    async (sealed) => {
      if (!sealed) return 'ends';
      expect(await decryptData(sealed, '1234')).toEqual(further);
      return 'seals';
    },
    (error: Error) => {
      expect(error.message).toBe('Invalid app key');
      return 'fails';
    },
  );
