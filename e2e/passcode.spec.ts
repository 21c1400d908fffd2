/*
 * Drives the app in a browser through setting, changing and using the PIN code, biometrics and the
 * app lock. Most tests first fill the device with a prepared state, then open the app, jump to a
 * screen through `testHook` and act as a user would. `enter` types on the pad, and `answerDevice`
 * answers the device's own prompt. A table of flows shares one test, which checks what is said
 * when storage is full.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { samplePhrase } from '../localnet/sample';
import { answerDevice, choosePasscode, fillDevice } from './support/device';
import { press, stack } from './support/screen';
import { expect, test } from './support/test';

declare global {
  // Put on the page by `exposeFunction` in the last test; declared here so that code run inside
  // the page can name it.
  var answer: (isSecured: boolean) => void;
}

/** Pads that are on their way out still show their keys. */
async function enter(page: Page, code: string): Promise<void> {
  for (const digit of code) {
    const key = page.getByRole('button', { name: digit, exact: true });
    // Waits until a single key with this digit is left. Playwright refuses to click when a locator
    // matches two elements.
    await expect(key).toHaveCount(1);
    await key.click();
  }
}

test('sets a first PIN code, and only that one opens the app afterwards', async ({ openPage }) => {
  await fillDevice(openPage, { passcode: null, biometrics: true, lock: true });
  const page = await openPage('app');
  await answerDevice(page, 'Confirm');
  await expect(page.getByRole('heading', { name: 'Create PIN code' })).toBeVisible();

  await press(page, 'Use 6-digit PIN code');
  // Nobody waits for the second pad to have come in.
  await page.keyboard.type('123456123457', { delay: 50 });
  // The twelve digits fill two pads in one go: 123456 as the new code, then 123457 as a wrong
  // repeat. The confirming step stays open, so entering 123456 once more is enough.
  await expect(page.getByText('Incorrect PIN code')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Confirm new PIN code' })).toBeVisible();
  await enter(page, '123456');
  await answerDevice(page, 'Confirm');
  await expect(page.getByText('Wallet 1')).toBeVisible();

  // After the reload the device prompt is cancelled, which leads to the pad. The mistyped 123457
  // is tried first, to show that it was not the one stored.
  await page.reload();
  await answerDevice(page, 'Cancel');
  await press(page, 'OK');
  await enter(page, '123457');
  await expect(page.getByText('Incorrect PIN code')).toBeVisible();
  await enter(page, '123456');
  await expect(page.getByText('Wallet 1')).toBeVisible();
});

test('changes the PIN code', async ({ openPage }) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  // Opens the screen directly instead of walking through the settings. It is used twice, before
  // and after the change.
  const open = () => page.evaluate(() => testHook.open('PasscodeChange'));
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await open();
  await expect(page.getByText('Enter current PIN code')).toBeVisible();
  await enter(page, '4321');
  await expect(page.getByText('Incorrect PIN code')).toBeVisible();
  await enter(page, '1234');

  await press(page, 'Use 6-digit PIN code');
  await enter(page, '112233');
  await expect(page.getByText('Confirm new PIN code')).toBeVisible();
  await enter(page, '112233');
  await expect(page.getByText('PIN code successfully set')).toBeVisible();
  // Moves the page's clock on by 2.5 seconds instead of waiting for them, after which the message
  // is gone and the stack is back at Home.
  await page.clock.runFor(2500);
  await expect(page.getByText('PIN code successfully set')).toHaveCount(0);
  expect(await stack(page)).toEqual(['Home']);

  // Getting past the first step with 112233 proves that the change was stored, since that step
  // asks for the current code.
  await open();
  await enter(page, '112233');
  await expect(page.getByText('Create PIN code')).toBeVisible();
});

/** From now on. */
const fillStore = (page: Page) =>
  page.evaluate(() => {
    // Replacing the method on the prototype makes both `localStorage` and `sessionStorage` fail on
    // writing, while reading still works. It lasts until the document is reloaded, so no flow may
    // reload after it.
    Storage.prototype.setItem = () => {
      throw new DOMException('The quota has been exceeded', 'QuotaExceededError');
    };
  });

/**
 * Each flow ends with the step whose write has to fail. The store is filled as late as possible,
 * because the preparation before it may need to write too.
 */
const roadsToFullStore: Record<string, (openPage: (name: string) => Promise<Page>) => Promise<unknown>> = {
  async 'the first of a device'(openPage) {
    await fillDevice(openPage, { passcode: null, biometrics: true });
    const page = await openPage('app');
    await fillStore(page);
    await choosePasscode(page, '1234');
    await answerDevice(page, 'Confirm');
  },
  async 'a new one'(openPage) {
    await fillDevice(openPage);
    const page = await openPage('app');
    await expect(page.getByText('Wallet 1')).toBeVisible();
    await page.evaluate(() => testHook.open('PasscodeChange'));
    // The current code is entered while the store still works, so the failure can only come from
    // saving the new one.
    await enter(page, '1234');
    await fillStore(page);
    await choosePasscode(page, '5678');
  },
  async 'that of a new wallet'(openPage) {
    // No device is filled here: the flow creates its first wallet itself.
    const page = await openPage('app');
    await page.evaluate(() => testHook.open('WalletCreate'));
    await press(page, 'OK, I saved it');
    await fillStore(page);
    await choosePasscode(page, '1234');
  },
  async 'the app lock'(openPage) {
    await fillDevice(openPage);
    const page = await openPage('app');
    await page.evaluate(() => testHook.open('Security'));
    await page.getByRole('switch', { name: 'Authenticate when logging into the app' }).click();
    // Comes between the switch and the pad, so the code is asked for normally and the write after
    // it fails.
    await fillStore(page);
    await enter(page, '1234');
  },
  async 'the W5 wallet'(openPage) {
    // Starts from a V4R2 wallet, so that there is something to switch to W5.
    await fillDevice(openPage, { wallets: [{ phrase: samplePhrase, version: WalletVersions.v4R2 }] });
    const page = await openPage('app');
    await page.evaluate(() => testHook.open('W5Update'));
    await fillStore(page);
    await press(page, 'Switch to W5');
  },
};

for (const [name, go] of Object.entries(roadsToFullStore)) {
  test(`a full device says what it can't keep: ${name}`, async ({ openPage, page }) => {
    // The flow keeps its page to itself, so the checks below use the `page` fixture, which has to
    // be the one that `openPage` drives. They also make sure that a failed write isn't reported as
    // a wrong code.
    await go(openPage);
    await expect(page.getByText('Secure storage error')).toBeVisible();
    await expect(page.getByText('Incorrect PIN code')).toHaveCount(0);
  });
}

test('a first PIN code can be mended on the way, and put off', async ({ openPage }) => {
  await fillDevice(openPage, { passcode: null, biometrics: true });
  const page = await openPage('app');
  await enter(page, '1234');
  await expect(page.getByText('Confirm new PIN code')).toBeVisible();
  // Only the first step can be put off.
  await page.keyboard.press('Escape');
  // Escape has led from the confirming step back to the first, where this button is offered.
  await press(page, 'Later');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  // A second start goes straight to the wallet, so putting it off outlasts a reload.
  await page.reload();
  await expect(page.getByText('Wallet 1')).toBeVisible();
});

test('lets biometrics open the wallets beside the PIN code', async ({ openPage }) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.evaluate(() => testHook.open('BiometricsSetup'));
  await press(page, 'Enable biometrics');
  // The back key closes the pad before the screen.
  await expect(page.getByText('Enter your PIN code')).toBeVisible();
  await page.keyboard.press('Escape');
  // The button can be pressed again because Escape closed the pad and left the screen beneath it
  // open.
  await press(page, 'Enable biometrics');
  await enter(page, '1234');
  await answerDevice(page, 'Confirm');
  await expect.poll(() => stack(page)).toEqual(['Home']);

  // With biometrics enabled, the device prompt takes the place of the pad: no code is entered from
  // here on. The empty callback fills the screen's parameter, as its answer doesn't matter here.
  await page.evaluate(() => testHook.open('MandatoryAuthSetup', { callback() {} }));
  await page.getByRole('checkbox').click();
  await press(page, 'Enable');
  await answerDevice(page, 'Confirm');
  await expect.poll(() => stack(page)).toEqual(['Home']);
});

test('whoever asks for the app lock hears once how it went', async ({ openPage }) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  // Lives in the test process, not in the page, and so collects the answers of all openings in
  // order.
  const answers: boolean[] = [];
  await page.exposeFunction('answer', (isSecured: boolean) => answers.push(isSecured));
  // A function can't be passed into `evaluate` as an argument, so the callback is looked up inside
  // the page.
  const open = () => page.evaluate(() => testHook.open('MandatoryAuthSetup', { callback: globalThis.answer }));

  // The screen's own button, a step back in navigation, and a reset of the whole stack, which
  // removes the screen without going back.
  const ways = [
    () => press(page, 'Back'),
    () => page.evaluate(() => testHook.back()),
    () => page.evaluate(() => testHook.replaceAll('Home')),
  ];
  for (const leave of ways) {
    await open();
    await expect(page.getByText('Check your backup')).toBeVisible();
    await leave();
    // Waits for the screen to go before the next opening, so that the next check can't be met by
    // the old one.
    await expect(page.getByText('Check your backup')).toHaveCount(0);
  }
  // Comparing the whole list also catches an answer given twice: three exits must give exactly
  // three times false.
  await expect.poll(() => answers).toEqual([false, false, false]);

  await open();
  await page.getByRole('checkbox').click();
  await press(page, 'Enable');
  // Closing the pad only cancels the attempt. The screen stays open and no answer is sent yet, so
  // the list below gains one true and no further false.
  await press(page, 'Close');
  await expect(page.getByText('Canceled')).toBeVisible();
  await press(page, 'Enable');
  await enter(page, '1234');
  await expect.poll(() => answers).toEqual([false, false, false, true]);
  expect(await stack(page)).toEqual(['Home']);
});
