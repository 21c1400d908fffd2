/*
 * Drives the settings screens of the app in a browser and checks what the owner sees, which
 * screens are stacked and what was stored. Tests find controls by role and spoken name, so a
 * change of wording breaks them. Time passes by hand through the page clock, while `testHook`
 * reaches into the running app for the back key, reboots and support sign-in. A reload or reboot
 * in the middle of a test separates what was kept from what was merely on display.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import {
  answerDevice,
  changeAppState,
  choosePasscode,
  emptyTable,
  enterPasscode,
  fillDevice,
  leaveFor,
  stored,
} from './support/device';
import { expect, test } from './support/localnet';
import { button, press, stack } from './support/screen';
import { close, openSettings, visibleText } from './support/settings';

const v4 = { phrase: samplePhrase, version: WalletVersions.v4R2 };
/**
 * Playwright ignores `exact` when the name is a regular expression, so /^EUR/ matches any option
 * that starts so, while a plain string must be the whole name.
 */
const choice = (page: Page, name: string | RegExp) => page.getByRole('radio', { name, exact: true });
const tab = (page: Page, name: string) => page.getByRole('tablist').getByText(name).click();

test.beforeEach(async ({ localnet }) => {
  // Set before each test, so that a fiat amount on screen does not depend on what an earlier test
  // left as the price.
  await localnet.control.price({ usd: 2 });
});

test('the currency belongs to the wallet, and reaches its other phone', async ({ openPage, openOther }) => {
  const page = await openSettings(openPage);
  await press(page, 'Primary currency USD');
  await choice(page, /^EUR/).click();
  await expect(page.getByText('Currency changed: EUR')).toBeVisible();
  await close(page);
  await tab(page, 'Home');
  await expect(visibleText(page, '€').first()).toBeVisible();

  // Nothing was chosen on this second phone, so EUR in its row must have come from outside its own
  // settings.
  await expect(button(await openSettings(openOther), 'Primary currency EUR')).toBeVisible();
});

test('theme, search engine and address format hold, and a language starts the app anew', async ({ openPage }) => {
  const page = await openSettings(openPage);
  for (const [row, name] of [
    ['Theme System', 'Dark'],
    ['Search engine', 'Google'],
  ] as const) {
    // The row's name includes its present value, so 'Theme System' also checks the starting theme.
    await press(page, row);
    await choice(page, name).click();
    await close(page);
  }
  await press(page, 'Address format EQ');
  await press(page, 'Use new address');
  await press(page, 'Language English');
  // English is already the language here; choosing it again must still restart the app.
  await choice(page, 'English').click();
  // The stack would read Home with the settings tab open too, so the Cards switch is what shows
  // that the app came back to its first tab.
  await expect(page.getByRole('switch', { name: 'Cards' })).toBeVisible();
  expect(await stack(page)).toEqual(['Home']);

  // A reload drops all that lived in memory, so the values checked below were read back from
  // storage.
  await page.reload();
  await tab(page, 'Settings');
  await expect(button(page, 'Address format UQ')).toBeVisible();
  // White text shows that the dark theme is in effect, and not merely named in the row.
  await expect(button(page, 'Theme Dark').getByText('Theme')).toHaveCSS('color', 'rgb(255, 255, 255)');
  await press(page, 'Search engine');
  await expect(choice(page, 'Google')).toBeChecked();
});

test('rows lead to their pages outside, and six quick presses to the developer tools', async ({ openPage }) => {
  const page = await openSettings(openPage);
  // The wait begins before the press, because a page that opens sooner than the wait would be
  // missed.
  const outside = page.context().waitForEvent('page');
  await press(page, 'Rate app');
  await expect(await outside).toHaveURL(/\/store\/android\?showAllReviews=true$/);
  await expect(await outside).toHaveTitle('Quillon for Android');

  const pressVersion = (times: number) =>
    button(page, /^Quillon Version/).evaluate((footer: HTMLElement, times) => {
      for (let count = 0; count < times; count++) footer.click();
    }, times);
  await pressVersion(5);
  // The pause ends the first series: five presses, a second, and five more make ten, yet must not
  // count as six in a row.
  await page.clock.runFor(1000);
  await pressVersion(5);
  // Gives a late navigation time to show itself, and keeps these five apart from the six that
  // follow.
  await page.clock.runFor(1000);
  expect(await stack(page)).toEqual(['Home']);
  await pressVersion(6);
  await expect.poll(() => stack(page)).toEqual(['Home', 'DeveloperTools']);
});

test('a wallet gets a name, a picture and a colour, all with "Save"', async ({ openPage }) => {
  const page = await openSettings(openPage);
  const saved = () => page.evaluate(() => localStorage.getItem('quillon/sharedPersistence/walletsSettings'));
  await press(page, 'Edit: Wallet 1');
  await press(page, 'Change avatar');
  await expect(button(page, 'Save')).toBeDisabled();
  // Names count from one and stored values from zero: picture 3 is kept as avatar 2, and
  // background color 5 as color 4.
  await choice(page, 'Picture 3').click();
  await choice(page, 'Background color 5').click();
  await press(page, 'Save');
  await expect.poll(() => stack(page)).toEqual(['Home', 'WalletSettings']);
  // The first "Save" merely hands the picture back to the wallet's form; storage stays empty until
  // the form itself is saved.
  expect(await saved()).toBeNull();

  // The back key only ends the typing.
  const name = page.getByRole('textbox', { name: 'Wallet name' });
  // The spaces around the name must be gone in what is stored below.
  await name.fill('  Savings ');
  await expect(button(page, 'Change avatar')).toBeDisabled();
  await page.evaluate(() => testHook.back());
  await expect(name).not.toBeFocused();

  // On a phone the field keeps the focus while the button is pressed.
  await name.focus();
  await expect(button(page, 'Change avatar')).toBeDisabled();
  // A real click would first take the focus from the field and so end the typing. The bare event
  // leaves the focus alone, and the press must still save.
  await button(page, 'Save').dispatchEvent('click');
  await expect.poll(() => stack(page)).toEqual(['Home']);
  // Settings are filed under the wallet's address, and name, avatar and color arrive together in
  // one entry.
  expect(JSON.parse((await saved())!)).toEqual({
    [sampleWallets.v5R1.wallet.address.toString()]: { name: 'Savings', avatar: 2, color: 4 },
  });
  await press(page, 'Savings');
  await expect.poll(() => stack(page)).toEqual(['Home', 'AccountSelector']);
});

test('no protection changes before its owner has confirmed it', async ({ openPage }) => {
  const page = await openSettings(openPage, { biometrics: true });
  const biometrics = page.getByRole('switch', { name: 'Enable biometrics' });
  const lock = page.getByRole('switch', { name: 'Authenticate when logging into the app' });
  await press(page, 'Security');

  await biometrics.click();
  await expect(page.getByRole('dialog', { name: 'Device confirmation' })).toBeVisible();
  // Read while the dialog is still open: switching off has to wait for the answer.
  expect(await stored(page, 'biometrics-state')).toBe('in-use');
  await answerDevice(page, 'Confirm');
  await expect.poll(() => stored(page, 'biometrics-state')).toBe('dont-use');

  // With biometrics now off, both switches ask for the PIN code, and closing that question must
  // leave each as it was.
  for (const control of [biometrics, lock]) {
    await control.click();
    await expect(page.getByText('Enter your PIN code')).toBeVisible();
    await close(page);
    await expect(control).not.toBeChecked();
  }
  expect(await stored(page, 'biometrics-state')).toBe('dont-use');

  await press(page, 'Change PIN code');
  await expect(page.getByText('Enter current PIN code')).toBeVisible();
  await page.clock.runFor(600);
  await enterPasscode(page, '1234');
  await choosePasscode(page, '5678');
  await expect.poll(() => stack(page), { timeout: 20_000 }).toEqual(['Home', 'Security']);
  // The lock accepts 5678, which shows that the new code has replaced 1234.
  await lock.click();
  await enterPasscode(page, '5678');
  await expect(lock).toBeChecked();

  // The finger is taken off the phone while the app is away.
  await page.evaluate(() => localStorage.setItem('device', '{"enrolled":"passcode"}'));
  await leaveFor(page, 11);
  // The question lies on top of Security, so answering it leads back to the same screen, where the
  // lock must still be on.
  await expect.poll(() => stack(page)).toEqual(['Home', 'Security', 'AppAuth']);
  await page.clock.runFor(600);
  await enterPasscode(page, '5678');
  await expect(lock).toBeChecked();
  // Without an enrolled finger the switch is gone altogether, not just off.
  await expect(biometrics).toHaveCount(0);
});

test('biometrics are in use only once the device guards the key again', async ({ openPage }) => {
  const page = await openSettings(openPage, { biometrics: true });
  const biometrics = page.getByRole('switch', { name: 'Enable biometrics' });
  await press(page, 'Security');
  await biometrics.click();
  await answerDevice(page, 'Confirm');
  await expect.poll(() => stored(page, 'biometrics-state')).toBe('dont-use');
  await emptyTable(page, 'device', 'vault');

  // The refusal comes first: it leaves the state at 'dont-use', so the second round starts from
  // the same place. In both rounds the PIN code is asked before the device.
  for (const [answer, state] of [
    ['Cancel', 'dont-use'],
    ['Confirm', 'in-use'],
  ] as const) {
    await biometrics.click();
    await enterPasscode(page, '1234');
    await answerDevice(page, answer);
    await expect(biometrics).toBeChecked({ checked: state === 'in-use' });
    expect(await stored(page, 'biometrics-state')).toBe(state);
  }
  const lock = page.getByRole('switch', { name: 'Authenticate when logging into the app' });
  await lock.click();
  // Now that biometrics are in use, the device confirms the lock in place of the PIN code.
  await answerDevice(page, 'Confirm');
  await expect(lock).toBeChecked();
});

test('"Support" signs in again where that has failed, and opens the help centre where it fails again', async ({
  openPage,
}) => {
  const page = await openSettings(openPage);
  const panel = page.getByRole('dialog', { name: 'Support' });
  const expectPanel = async (...texts: string[]) => {
    // A list demands the same number of paragraphs in the same order. Closing the panel afterwards
    // frees the page for the next press.
    await expect(panel.getByRole('paragraph')).toHaveText(texts);
    await panel.getByRole('button', { name: 'Close' }).click();
  };
  await press(page, 'Support');
  await expectPanel('Messages', 'Signed in as a visitor');

  await page.evaluate(() => {
    // Set before the reboot, so that the sign-in at the new start already fails.
    testHook.support.setLoginOutcome('fails');
    testHook.reboot();
  });
  await expect(page.getByRole('switch', { name: 'Cards' })).toBeVisible();
  // Waits until a single tab bar is left, since `tab` could not choose between two.
  await expect(page.getByRole('tablist')).toHaveCount(1);
  await tab(page, 'Settings');
  await press(page, 'Support');
  await expectPanel('Help centre', 'Nobody is signed in');
  await page.evaluate(() => testHook.support.setLoginOutcome('waits'));
  await press(page, 'Support');
  // The sign-in gives no answer, so the clock must run before the help centre opens in its place.
  await page.clock.runFor(5000);
  await expectPanel('Help centre', 'Nobody is signed in');
  await press(page, 'Support');
  // The outcome changes after the press, so the sign-in already under way succeeds and the
  // messages open.
  await page.evaluate(() => testHook.support.setLoginOutcome('works'));
  await expectPanel('Messages', 'Signed in as a visitor');

  await tab(page, 'Home');
  await expect(page.getByTestId('unread')).toHaveCount(0);
  await page.evaluate(() => testHook.support.setUnread(2));
  await page.getByTestId('unread').click();
  await expectPanel('Help centre', 'Signed in as a visitor');
  const calls = await page.evaluate(() => testHook.outsideCalls);
  // Each report tells the state at the moment of the press: true before the reboot, then false
  // three times, the last even though that sign-in went on to succeed. Other calls become empty
  // lists and drop out.
  expect(calls.flatMap(({ args }) => (args.includes('button_press') ? [args.at(-1)] : []))).toEqual([
    { button: 'support', isLoggedIn: true },
    ...Array(3).fill({ button: 'support', isLoggedIn: false }),
    { button: 'help_center', isLoggedIn: true },
  ]);
});

test('"Switch to W5" adds the wallet of the same key once, and selects it', async ({ openPage }) => {
  await fillDevice(openPage, { wallets: [v4] });
  const page = await openPage('app');
  // The first round adds the wallet; the second starts with both and must find the existing one
  // instead of adding a third.
  for (let round = 0; round < 2; round++) {
    await expect(button(page, 'Wallet 1')).toBeVisible();
    await page.evaluate(() => testHook.open('W5Update'));
    await press(page, 'Switch to W5');
    await expect(button(page, 'Wallet 2')).toBeVisible();
    await expect(page.getByText('2 471.00 $').first()).toBeVisible();

    const { addresses } = JSON.parse((await stored(page, 'app_state'))!);
    const address = sampleWallets.v5R1.wallet.address.toString();
    // The first entry is compared with itself, so this checks that there are exactly two, and that
    // the second differs from it just in address and version.
    expect(addresses).toEqual([addresses[0], { ...addresses[0], address, version: 'v5R1' }]);
    // Selects the old wallet again, so that the next round has to select the new one itself.
    await changeAppState(page, { selected: 0 });
    await page.reload();
  }
});
