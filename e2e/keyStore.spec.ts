/*
 * Follows a wallet key out of an older key store and checks what opens it afterwards: biometrics,
 * a PIN code or both. Four tests prepare the device through migrate, answer its questions, and
 * then hand the page to expectWordsBy, which restarts the app and opens the recovery words with
 * the answer expected of that setup. The last test writes its own older state straight into
 * localStorage instead. What a device can do is settled before the app opens, so the preparation
 * comes first.
 */
import type { Page } from '@playwright/test';
import { answerDevice, choosePasscode, enterPasscode, fillDevice, stored } from './support/device';
import { press, stack } from './support/screen';
import { expect, test } from './support/test';

/** Starts on a device whose key lies in the store of earlier releases, and agrees to move it. */
async function migrate(openPage: (name: string) => Promise<Page>, passcode: string | null, enrolled: string) {
  await fillDevice(openPage, { passcode, oldKeyStore: true });
  const page = await openPage('device');
  // Written while the device page is open and before the app starts, so the app finds the enrolled
  // kind of biometrics at its first question.
  await page.evaluate((enrolled) => localStorage.setItem('device', JSON.stringify({ enrolled })), enrolled);
  await openPage('app');
  await press(page, 'Start');
  return page;
}

/** After a restart, the words open by `answer`, and nothing else has been said. */
async function expectWordsBy(page: Page, answer: () => Promise<void>): Promise<void> {
  await expect(page.getByText('Wallet 1')).toBeVisible();
  // The reload drops whatever the app held in memory, so the words must be opened from what the
  // move has stored.
  await page.reload();
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.evaluate(() => testHook.open('WalletBackup'));
  await answer();
  await expect(page.getByRole('listitem')).toHaveCount(24);
}

/**
 * Returns a function instead of acting at once, because expectWordsBy has to reload and open the
 * backup screen before the PIN code can be entered.
 */
const byPasscode = (page: Page) => async () => {
  await expect(page.getByText('Enter your PIN code')).toBeVisible();
  // The PIN code prompt must stand alone: a device without biometrics is not to be taken for one
  // whose biometrics have changed.
  await expect(page.getByText('New biometrics detected')).toHaveCount(0);
  await enterPasscode(page, '1234');
};

test('the key moves behind biometrics, at the second try too', async ({ openPage }) => {
  const page = await migrate(openPage, null, 'biometric');
  await answerDevice(page, 'Cancel');
  await expect(page.getByText('Migration failed')).toBeVisible();
  await press(page, 'OK');
  // A cancelled move leaves both the screen and the stored kind as they were, which is what makes
  // the second Start possible.
  expect([await stack(page), await stored(page, 'ton-storage-kind')]).toEqual([['KeyStoreMigration'], 'key-store']);

  await press(page, 'Start');
  await answerDevice(page, 'Confirm');
  await press(page, 'Later');
  await expectWordsBy(page, () => answerDevice(page, 'Confirm'));
});

test('a PIN code that is there opens the key for its move', async ({ openPage }) => {
  const page = await migrate(openPage, '1234', 'biometric');
  await enterPasscode(page, '1234');
  await answerDevice(page, 'Confirm');
  await expectWordsBy(page, () => answerDevice(page, 'Confirm'));
});

test('without biometrics a PIN code has to be set, and opens from then on', async ({ openPage }) => {
  const page = await migrate(openPage, null, 'none');
  await expect(page.getByText('Create PIN code')).toBeVisible();
  // Neither way out is offered, since without biometrics the PIN code would be the sole guard of
  // the key.
  await expect(page.getByRole('button', { name: /Back|Later/ })).toHaveCount(0);
  await choosePasscode(page, '1234');
  await expectWordsBy(page, byPasscode(page));
});

test('without biometrics a PIN code that is there is all it takes', async ({ openPage }) => {
  const page = await migrate(openPage, '1234', 'none');
  await enterPasscode(page, '1234');
  await expectWordsBy(page, byPasscode(page));
});

test('a key that an early release left unguarded opens by the new PIN code alone, and biometrics count as off', async ({
  openPage,
  page,
}) => {
  const { applicationKey } = await fillDevice(openPage, { passcode: null });
  await page.evaluate((applicationKey) => {
    const store = (key: string, value: string) => localStorage.setItem(`quillon/default/${key}`, value);
    store('ton-storage-kind', 'local-authentication');
    // The entry's name ends in the reference that fillDevice has stored, so this must run after
    // it.
    store(`ton-storage-key-${localStorage.getItem('quillon/default/ton-storage-ref')}`, applicationKey);
    localStorage.removeItem('quillon/default/biometrics-state');
  }, applicationKey);
  await openPage('app');
  await choosePasscode(page, '1234');
  await answerDevice(page, 'Confirm');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.evaluate(() => testHook.open('Security'));
  await expect(page.getByText('Change PIN code')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Enable biometrics' })).toBeVisible();
  // Both checks use one label: a button offers to set biometrics up, while a switch would mean
  // they already count as set up.
  await expect(page.getByRole('switch', { name: 'Enable biometrics' })).toHaveCount(0);
});
