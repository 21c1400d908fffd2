/*
 * Follows each road on which the app needs its key and finds it gone while no PIN code is set. One
 * shared test walks the roads from a table: it prepares the damaged device, goes to the loss,
 * cancels, comes back and then gives the wallets up. The stored record of the accounts is compared
 * at each step. Two further tests cover failures of biometrics that are no loss of the key.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { samplePhrase } from '../localnet/sample';
import {
  answerDevice,
  changeAppState,
  choosePasscode,
  type Device,
  emptyTable,
  fillDevice,
  stored,
} from './support/device';
import { phrase } from './support/phrase';
import { button, press, stack } from './support/screen';
import { expect, test } from './support/test';

/**
 * Describes how one road differs from the others; the shared test fills in what is left out. The
 * two steps are separate because after Cancel the app is often already further along than at the
 * start, so that the way back is shorter.
 */
interface Road {
  device: Device;
  /** What the phone knows its owner by. */
  enrolled?: 'biometric' | 'none';
  /** Of the record of its wallets. */
  version?: number;
  /** To the first screen that needs the key, and finds it gone. */
  go(page: Page): Promise<void>;
  /** There once more. */
  goAgain(page: Page): Promise<void>;
}

const start = (page: Page) => press(page, 'Start');
/**
 * Types only the repetition of the code. After a failure the pad still asks for the confirmation,
 * so choosing the code from the beginning would not fit there.
 */
const confirmPasscode = (page: Page) => page.keyboard.type('1234', { delay: 50 });
const upgrade = (page: Page) => press(page, 'Allow upgrade');
const twoOldWallets = [phrase, samplePhrase].map((phrase) => ({ phrase, version: WalletVersions.v4R2 }));
const useBiometrics = (page: Page) => press(page, 'Use biometrics');

const roads: Record<string, Road> = {
  'the move out of the old key store': { device: { oldKeyStore: true }, go: start, goAgain: start },
  'that move without biometrics': {
    device: { oldKeyStore: true },
    enrolled: 'none',
    async go(page) {
      await start(page);
      await choosePasscode(page, '1234');
    },
    goAgain: confirmPasscode,
  },
  'the first PIN code': {
    device: { biometrics: true },
    async go(page) {
      await choosePasscode(page, '1234');
      await answerDevice(page, 'Biometrics changed');
    },
    goAgain: confirmPasscode,
  },
  'the app lock': {
    device: { biometrics: true, lock: true },
    go: (page) => answerDevice(page, 'Key is missing'),
    goAgain: useBiometrics,
  },
  'the app lock before that move': {
    device: { oldKeyStore: true, lock: true },
    // Nothing is pressed or answered on this road: the loss shows up by itself once the page's
    // timers have run.
    go: (page) => page.clock.runFor(600),
    goAgain: useBiometrics,
  },
  'the upgrade of an early release': {
    device: { biometrics: true, wallets: twoOldWallets },
    version: 1,
    async go(page) {
      await upgrade(page);
      await answerDevice(page, 'Key is missing');
    },
    goAgain: upgrade,
  },
};

// A road that names neither field runs with biometrics enrolled and a record of version 2. Only
// the early release overrides the version, with 1.
for (const [name, { device, enrolled = 'biometric', version = 2, go, goAgain }] of Object.entries(roads)) {
  test(`without a PIN code, a lost key is told and can be given up: ${name}`, async ({ openPage, page }, info) => {
    // The null comes after the spread, so no road can bring a PIN code along. All the damage is
    // done before the app opens, which therefore starts with it.
    await fillDevice(openPage, { ...device, passcode: null });
    // On the roads with the old key store the key goes missing because its table is emptied. On
    // the others the device's answer tells of the loss.
    if (device.oldKeyStore) await emptyTable(page, 'device-legacy', 'items');
    await page.evaluate((enrolled) => localStorage.setItem('device', JSON.stringify({ enrolled })), enrolled);
    await changeAppState(page, { version });
    await openPage('app');

    const loss = page.getByRole('dialog', { name: 'Biometrics corrupted and no PIN code set' });
    await go(page);
    await expect(loss).toBeVisible();
    await page.clock.runFor(500);
    await page.screenshot({ path: info.outputPath('alert.png') });
    // Kept as raw text, so that the comparison after Cancel notices a change anywhere in the
    // record. Giving up the key must then change it.
    const accounts = await stored(page, 'app_state');
    await press(page, 'Cancel');
    await expect(loss).toHaveCount(0);
    expect(await stored(page, 'app_state')).toBe(accounts);

    await goAgain(page);
    // The button that gives the wallets up is called Logout for the early release and Restore on
    // the other roads.
    await button(page, version === 1 ? 'Logout' : 'Restore').click();
    await expect.poll(() => stack(page)).toEqual(['Welcome']);
    expect(await stored(page, 'app_state')).not.toBe(accounts);
  });
}

test('a right PIN code that comes back is explained, unless the user closed the prompt', async ({ openPage }) => {
  await fillDevice(openPage, { passcode: null, biometrics: true });
  const page = await openPage('app');
  await choosePasscode(page, '1234');
  await answerDevice(page, 'Too many tries');
  const reason = page.getByText('Biometrics cooldown');
  await expect(reason).toBeVisible();
  await press(page, 'OK');
  await expect(reason).toHaveCount(0);
  await confirmPasscode(page);
  await answerDevice(page, 'Cancel');
  // Gives an alert the time to appear, as the check for no dialog would otherwise pass too early.
  await page.clock.runFor(500);
  // The pad of the last try may still be on its way out.
  await expect(page.getByText('Confirm new PIN code')).toHaveCount(1);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await confirmPasscode(page);
  await answerDevice(page, 'Confirm');
  await expect(page.getByText('Wallet 1')).toBeVisible();
});

// The second value is the expected number of alerts: 1 without a PIN code, and 0 with one.
for (const [passcode, alerts] of [
  [null, 1],
  ['1234', 0],
] as const) {
  test(`the app lock explains biometrics only to those without a PIN code: ${passcode}`, async ({ openPage }) => {
    await fillDevice(openPage, { passcode, biometrics: true, lock: true });
    const page = await openPage('app');
    await answerDevice(page, 'Too many tries');
    // The expected count may be 0, which holds from the first moment, so a second must pass before
    // it means anything.
    await page.clock.runFor(1000);
    await expect(page.getByText('Biometrics cooldown')).toHaveCount(alerts);
  });
}
