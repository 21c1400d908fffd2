/*
 * Follows requests for wallet keys from a screen that calls useKeysAuth, through the device's
 * prompt, the passcode pad and the dialogs, to the outcome of the promise. The setup leaves two
 * accounts sealed under one application key, which both the code 1234 and biometrics open; each
 * test then takes something away or answers differently. Requests that need an answer are started
 * first and awaited later, because they settle only once the answer has come. The last two tests
 * drive createKeysAuth directly, without a screen.
 */
import { NavigationContext } from '@react-navigation/native';
import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { Provider } from 'jotai';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { getAppState, setAppState, type WalletAccount } from '@/core/appState/appState';
import {
  BiometricsState,
  getBiometricsState,
  PasscodeState,
  storeBiometricsState,
  storePasscodeState,
} from '@/core/secrets/securityState';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import type { BaseNavigation } from '@/navigation/navigate';
import { deleteFromVault } from '@/platform/vault';
import { Address } from '@/ton/address';
import { utf8 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { DialogHost } from '@/ui/feedback/DialogHost';
import { dialogs } from '@/ui/feedback/dialogs';
import { AppBlurContextProvider } from '../lock/AppBlur';
import { agree } from '../lock/agreement';
import { getLastAuthTimestamp } from '../lock/lock';
import { encryptData } from './appKey';
import { createKeysAuth } from './createKeysAuth';
import { AuthWalletKeysContextProvider, useKeysAuth } from './KeysAuthProvider';
import { loadKeyStorageRef } from './keyPlace';
import { type AuthParams, AuthRejectReason } from './keysAuth';
import { encryptAndStoreAppKeyWithBiometrics, generateNewKeyAndEncryptWithPasscode } from './protectAppKey';

const frame = { x: 0, y: 0, width: 390, height: 844 };
const metrics = { frame, insets: { top: 0, left: 0, right: 0, bottom: 0 } };

/**
 * Screen hands the hook's result out to the tests, so auth may be used only after show().
 */
let auth: ReturnType<typeof useKeysAuth>;
function Screen() {
  auth = useKeysAuth();
  return null;
}

/**
 * The least that the components under test ask of navigation; addListener has to answer a
 * function, as callers use it to unsubscribe.
 */
const navigation = { addListener: () => () => {}, canGoBack: () => false } as unknown as BaseNavigation;

/**
 * The store is fetched at each call, because beforeEach renews it. Screen has to stand inside
 * AuthWalletKeysContextProvider, or useKeysAuth throws.
 */
const show = () =>
  render(
    <Provider store={rootStore()}>
      <SafeAreaProvider initialMetrics={metrics}>
        <DialogHost />
        <AppBlurContextProvider>
          <NavigationContext value={navigation}>
            <AuthWalletKeysContextProvider>
              <Screen />
            </AuthWalletKeysContextProvider>
          </NavigationContext>
        </AppBlurContextProvider>
      </SafeAreaProvider>
    </Provider>,
  );

/** The outcome as a text, whichever it is. */
const outcome = (request: Promise<unknown>) =>
  request.then(
    () => 'keys',
    (reason: unknown) => (reason instanceof Error ? reason.message : reason),
  );
/**
 * A function and not a constant, since the accounts exist only after beforeEach has run.
 */
const ofFirst = (): AuthParams => ({ selectedAccount: getAppState().addresses[0]! });
const authenticate = () => outcome(auth.authenticate(ofFirst()));

/**
 * The search stays within the device's dialog, so that a "Cancel" elsewhere on the screen is not
 * pressed by mistake.
 */
const answerDevice = async (text: string) => {
  const dialog = await screen.findByRole('dialog', { name: 'Device confirmation' });
  await act(async () => within(dialog).getByText(text).click());
};
const press = async (text: string) => {
  fireEvent.click(await screen.findByText(text));
};
/**
 * Digits go in one after another, and there is no key to confirm: the last digit submits the code.
 */
const enter = async (code: string) => {
  for (const digit of code) await press(digit);
};
const findPad = () => screen.findByText('Enter your PIN code');
const isPadOpen = () => screen.queryByText('Enter your PIN code') !== null;

/**
 * The fill byte only keeps the addresses apart. The public key is not a real one, so nothing here
 * may check a signature against it.
 */
const accountOf = (fill: number, secretKeyEnc: Uint8Array): WalletAccount => {
  const address = new Address(0, new Uint8Array(32).fill(fill));
  const version = WalletVersions.v5R1;
  const utilityKey = new Uint8Array(64);
  return { address, addressString: address.toString(), publicKey: address.hash, secretKeyEnc, utilityKey, version };
};

// Both phrases are sealed under the same key: the first call makes it, the second reuses it
// through the code. Guarding it with biometrics waits for the device's prompt, so the promise is
// kept aside, the prompt answered, and only then is the promise awaited; awaiting it at once would
// hang. The root store is renewed last, after the states have been written.
beforeEach(async () => {
  const first = await generateNewKeyAndEncryptWithPasscode(utf8.encode('one'), '1234', storePasscodeState);
  const second = await encryptData(utf8.encode('two'), '1234');
  setAppState({ addresses: [accountOf(1, first), accountOf(2, second)], selected: 0 }, false);
  const guarded = encryptAndStoreAppKeyWithBiometrics('1234');
  await answerDevice('Confirm');
  await guarded;
  storeBiometricsState(BiometricsState.InUse);
  renewRootStore();
});

// The vault goes before the storage, because the ref that names its item is itself kept in the
// storage.
afterEach(async () => {
  cleanup();
  dialogs.set([]);
  await deleteFromVault(loadKeyStorageRef());
  storage.clearAll();
});

// The second account is asked for while the first is selected, so 'two' proves that the request's
// own account counts.
test('biometrics hand out the keys without the pad, and the pad follows when they do not', async () => {
  show();
  const first = auth.authenticate({ selectedAccount: getAppState().addresses[1]! });
  await answerDevice('Confirm');
  expect((await first).mnemonics).toEqual(['two']);
  expect([isPadOpen(), getLastAuthTimestamp()]).toEqual([false, expect.any(Number)]);

  // A cancelled prompt is the user's own choice: the pad opens without any dialog to explain it.
  const second = authenticate();
  await answerDevice('Cancel');
  await findPad();
  expect(dialogs.get()).toEqual([]);
  await enter('1234');
  expect(await second).toBe('keys');
  await waitFor(() => expect(isPadOpen()).toBe(false));
});

// Too many tries pass with time, so biometrics stay in use. A missing key or changed biometrics
// cannot be mended by waiting, and the state falls back to 'not-set'. In each case the pad still
// offers a way in.
test.each([
  ['Too many tries', 'Biometrics cooldown', 'in-use'],
  ['Key is missing', 'New biometrics detected', 'not-set'],
  ['Biometrics changed', 'New biometrics detected', 'not-set'],
])('"%s" explains itself over the pad', async (answer, title, state) => {
  show();
  authenticate();
  await answerDevice(answer);
  await screen.findByText(title);
  await findPad();
  expect(getBiometricsState()).toBe(state);
});

// In the first round the length is unknown and the pad has a button to switch to four digits. The
// code that opens the keys also brings the length back, so in the second round the button is gone
// and 1234 can be typed straight away.
test('where the length of the code is lost, the pad offers the other one until a code has opened the keys', async () => {
  storage.delete('passcode-length');
  storeBiometricsState(BiometricsState.DontUse);
  show();
  for (const isKnown of [false, true]) {
    const keys = authenticate();
    await findPad();
    expect(screen.queryByText('Use 4-digit PIN code') === null).toBe(isKnown);
    if (!isKnown) await press('Use 4-digit PIN code');
    await enter('1234');
    expect(await keys).toBe('keys');
    await waitFor(() => expect(isPadOpen()).toBe(false));
  }
});

// What is deleted is the salt that the passcode's copy of the key needs. Without it even the right
// code fails, so the user must read that the wallet can't be opened, and not that the code was
// incorrect.
test('a code is not called wrong when nothing is left that it could open', async () => {
  storage.delete('ton-storage-passcode-nacl');
  storeBiometricsState(BiometricsState.DontUse);
  show();
  const keys = authenticate();
  await findPad();
  await enter('1234');
  await screen.findByText("This wallet can't be opened");
  expect(await keys).toBe('Unable to load wallet keys');
});

// With no passcode there is no pad to fall back on. A lockout therefore just fails, with the
// wallets untouched, while a key that is gone brings the offer to log out; refusing that must
// leave the accounts as they were.
test('without a passcode, only a key that is gone offers to start over, and the user may refuse', async () => {
  storePasscodeState(PasscodeState.NotSet);
  show();
  const locked = authenticate();
  await answerDevice('Too many tries');
  expect(await locked).toBe('Failed to load keys');
  await press('OK');

  const gone = authenticate();
  await answerDevice('Key is missing');
  await screen.findByText('Biometrics corrupted and no PIN code set');
  const accounts = getAppState();
  await press('Cancel');
  expect(await gone).toBe('Failed to load keys');
  expect(getAppState()).toEqual(accounts);
  // The old dialog has to be gone before the next request, or the search for "Logout" could find
  // its button.
  await waitFor(() => expect(dialogs.get()).toEqual([]));

  // This time the device is given no answer: the offer to log out comes without one.
  const again = authenticate();
  await press('Logout');
  expect(await again).toBe('Failed to load keys, reason: storage corrupted');
  expect(getAppState().addresses).toEqual([]);
});

// The older request is turned down with InProgress and not left hanging. One "Confirm" then serves
// the newer one, and no second prompt may remain.
test('a newer request takes the place of one that waits for biometrics, and shares its prompt', async () => {
  show();
  const first = authenticate();
  const second = authenticate();
  expect(await first).toBe(AuthRejectReason.InProgress);
  await answerDevice('Confirm');
  expect(await second).toBe('keys');
  expect(screen.queryByRole('dialog')).toBeNull();
});

// A wrong code leaves the request open, so the same promise still resolves when 1234 follows. The
// selected account changes in between, yet the words are those of the first, 'one'.
test('the overlay takes the right passcode alone, and can be closed', async () => {
  show();
  const request = auth.authenticateWithPasscode(ofFirst());
  await findPad();
  // The request keeps its wallet.
  setAppState({ ...getAppState(), selected: 1 }, false);
  await enter('4321');
  await screen.findByText('Incorrect PIN code');
  await enter('1234');
  expect(await request).toMatchObject({ passcode: '1234', keys: { mnemonics: ['one'] } });

  // Both ways to close need cancelable, as the close button is drawn only then.
  for (const close of [
    async () => fireEvent.click(await screen.findByLabelText('Close')),
    async () => fireEvent.keyDown(await screen.findByLabelText('Close'), { key: 'Escape' }),
  ]) {
    const closed = outcome(auth.authenticateWithPasscode({ ...ofFirst(), cancelable: true }));
    await close();
    expect(await closed).toBe(AuthRejectReason.Canceled);
  }
  // Without a passcode the request is refused at once, and there is no overlay to wait for.
  storePasscodeState(PasscodeState.NotSet);
  expect(await outcome(auth.authenticateWithPasscode(ofFirst()))).toBe(AuthRejectReason.PasscodeNotSet);
});

// The first account's sealed text is 64 bytes that no key has sealed, while the application key
// itself is sound. Biometrics and the code thus both succeed, and only the words fail to open.
test('a wallet whose words do not open is called that, and never a wrong passcode', async () => {
  setAppState({ addresses: [accountOf(1, new Uint8Array(64)), getAppState().addresses[1]!], selected: 0 }, false);
  show();
  const byBiometrics = authenticate();
  await answerDevice('Confirm');
  await enter('1234');
  expect(await byBiometrics).toBe('Unable to load wallet keys');
  await press('OK');

  // Whoever only seals something gets on.
  const byPasscode = auth.authenticateWithPasscode(ofFirst());
  await enter('1234');
  expect(await byPasscode).toEqual({ passcode: '1234', keys: null });

  // With the passcode gone too, the failure shows right after the device's confirmation, with no
  // pad in between.
  storePasscodeState(PasscodeState.NotSet);
  const withoutPasscode = authenticate();
  await answerDevice('Confirm');
  await screen.findByText("This wallet can't be opened");
  expect(await withoutPasscode).toBe('Unable to load wallet keys');
});

// Only Date is faked; timers stay real, so that waiting and promises go on working. Each sleep
// jumps 301 seconds, one more than the five minutes allowed.
test('keys sign for five minutes, and a code on which the phone has slept is void', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  onTestFinished(() => void vi.useRealTimers());
  const sleep = () => vi.setSystemTime(Date.now() + 301_000);
  const { auth, overlay, enterPasscode } = createKeysAuth({ setAuthInProgress() {}, logoutAndReset() {} });
  storeBiometricsState(BiometricsState.DontUse);
  const ask = (params?: Partial<AuthParams>) => auth.authenticateWithPasscode({ ...ofFirst(), ...params });

  const request = ask();
  await enterPasscode('1234');
  const { keyPair } = (await request).keys!;
  expect(keyPair.secretKey).toHaveLength(64);
  // The key pair was handed out in time, but its secret key is checked at each access: the same
  // object that gave 64 bytes now throws.
  sleep();
  expect(() => keyPair.secretKey).toThrow('outdated');

  const agreement = agree();
  // The code is entered before the sleep and its work ends after it, so the request has outlived
  // its time when the keys are ready. It must then end as cancelled and take the overlay down,
  // with an agreement or without, and whether cancelable or not.
  for (const params of [{ cancelable: true, agreement }, {}]) {
    const cancelled = outcome(ask(params));
    const late = enterPasscode('1234');
    sleep();
    await late;
    expect(await cancelled).toBe(AuthRejectReason.Canceled);
    expect(overlay.get()).toBeNull();
  }
  // The agreement is by now more than ten minutes old, and a request that relies on it is refused
  // before any code is entered.
  expect(await outcome(ask({ agreement }))).toBe(AuthRejectReason.Canceled);
});

// The marks must come as a pair: if leave did not send the false, the app would go on believing
// that an authentication is under way.
test('a screen that goes away leaves no authentication in progress', async () => {
  storeBiometricsState(BiometricsState.DontUse);
  const marks: boolean[] = [];
  const { auth, overlay, leave } = createKeysAuth({
    setAuthInProgress: (on) => marks.push(on),
    logoutAndReset() {},
  });
  auth.authenticate(ofFirst());
  // Leaving earlier would prove less: the overlay must be up first, so that leave has something to
  // take down.
  await waitFor(() => expect(overlay.get()).not.toBeNull());
  leave();
  expect([marks, overlay.get()]).toEqual([[true, false], null]);
});
