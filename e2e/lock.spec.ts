/*
 * Drives the PIN lock through starts, absences and returns, on a device that is filled before the
 * app opens. Absences are simulated, and the page's clock is moved by hand, so that minutes pass
 * at once. The tests read the navigation stack beside the visible text, because a screen can be
 * covered by the pad and still be there. The last group also measures screenshots, to show that
 * the cover leaves nothing legible.
 */
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { answerDevice, enterPasscode, enterWrongPasscode, fillDevice, leaveFor, setVisibility } from './support/device';
import { stack } from './support/screen';
import { expect, test } from './support/test';

const pad = (page: Page) => page.getByText('To continue logging in to the app');

/** From the darkest to the lightest point of a screenshot's upper part, in 255ths. */
async function contrastAtTop(screenshot: Buffer): Promise<number> {
  // The crop goes into a buffer first, since sharp takes its statistics from the input image and
  // not from the result of pending operations. Without that step the whole screenshot would be
  // measured.
  const top = await sharp(screenshot).extract({ left: 0, top: 0, width: 390, height: 300 }).greyscale().toBuffer();
  // After greyscale the first channel holds the brightness. A blurred area from 40 to 50 gives 10,
  // which passes the limit of 16 below.
  const { min, max } = (await sharp(top).stats()).channels[0]!;
  return max - min;
}

test('a locked app asks for the PIN when it starts', async ({ openPage }, info) => {
  await fillDevice(openPage, { lock: true });
  const page = await openPage('app');
  await expect(pad(page)).toBeVisible();
  await expect(page.getByText('Enter your PIN code')).toBeVisible();
  await page.screenshot({ path: info.outputPath('pad.png') });

  for (let attempt = 1; attempt <= 5; attempt++) {
    // Checked before each wrong attempt, so the link must still be missing after four of them. It
    // may appear only after the fifth.
    await expect(page.getByText('Forgot PIN code?')).toHaveCount(0);
    await enterWrongPasscode(page);
  }
  await expect(page.getByText('Forgot PIN code?')).toBeVisible();
  expect(await stack(page)).toEqual(['AppStartAuth']);

  await enterPasscode(page, '1234');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  expect(await stack(page)).toEqual(['Home']);
});

test('it asks again after ten minutes away, and nothing gets past it', async ({ openPage }) => {
  await fillDevice(openPage, { lock: true });
  const page = await openPage('app');
  await enterPasscode(page, '1234');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.evaluate(() => testHook.open('PGPExport'));
  const field = page.getByRole('textbox');
  await field.fill('half a key');

  await leaveFor(page, 9);
  await page.clock.runFor(1000);
  await expect(pad(page)).toHaveCount(0);
  // Neither absence reaches ten minutes by itself, but 9 + 2 = 11 does. The short return in
  // between must not start the count anew.
  await leaveFor(page, 2);
  await expect(pad(page)).toBeVisible();

  // Three ways round the pad: a key, a navigation from outside, and another long absence. The
  // stack must keep the open screen and hold one AppAuth, not two.
  await page.keyboard.press('Escape');
  await page.evaluate(() => testHook.openInTab('StakingPools'));
  await leaveFor(page, 11);
  await page.clock.runFor(1000);
  expect(await stack(page)).toEqual(['Home', 'PGPExport', 'AppAuth']);
  await expect(pad(page)).toBeVisible();
  await enterPasscode(page, '1234');
  await expect(pad(page)).toHaveCount(0);
  await expect(field).toHaveValue('half a key');

  await leaveFor(page, 11);
  // Navigation that is asked for behind the pad is kept, not dropped: the stack stays as it was
  // until the PIN code is right, and then becomes Home and Theme.
  await page.evaluate(() => {
    testHook.replaceAll('Home');
    testHook.open('Theme');
  });
  expect(await stack(page)).toEqual(['Home', 'PGPExport', 'AppAuth']);
  await enterPasscode(page, '1234');
  await expect.poll(() => stack(page)).toEqual(['Home', 'Theme']);
});

test('secret words are covered while the app is away, with the lock off too', async ({ openPage }) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  const blur = page.getByTestId('blur');
  for (const [route, text] of [
    ['WalletCreate', 'OK, I saved it'],
    ['WalletImport', 'Continue'],
  ] as const) {
    // The route is handed over as an argument, because the function runs in the page and can't see
    // the test's variables.
    await page.evaluate((route) => testHook.open(route), route);
    await expect(page.getByText(text)).toBeVisible();
    await setVisibility(page, 'hidden');
    await expect(blur).toBeVisible();
    await setVisibility(page, 'visible');
    await expect(blur).toHaveCount(0);
    await page.evaluate(() => testHook.back());
    await expect.poll(() => stack(page)).toEqual(['Home']);
  }
  await setVisibility(page, 'hidden');
  // An absent cover would pass the next check at once, so the page first gets half a second in
  // which one could appear.
  await page.clock.runFor(500);
  await expect(blur).toHaveCount(0);
});

for (const colorScheme of ['light', 'dark'] as const) {
  test.describe(colorScheme, () => {
    test.use({ colorScheme });

    test('biometrics open the lock, and the app is blurred while it is away', async ({ openPage }, info) => {
      await fillDevice(openPage, { lock: true, biometrics: true });
      const page = await openPage('app');
      await expect(pad(page)).toBeVisible();
      await page.clock.runFor(1000);
      await page.screenshot({ path: info.outputPath('device.png') });
      await answerDevice(page, 'Cancel');
      await expect(page.getByText('Authentication was canceled, please try again')).toBeVisible();
      await page.getByRole('button', { name: 'OK' }).click();
      await page.clock.runFor(1000);
      await page.screenshot({ path: info.outputPath('pad.png') });
      await page.getByRole('button', { name: 'Use biometrics' }).click();
      await answerDevice(page, 'Confirm');
      await expect(page.getByText('Wallet 1')).toBeVisible();

      await page.clock.runFor(1000);
      await setVisibility(page, 'hidden');
      const blur = page.getByTestId('blur');
      await expect(blur).toBeVisible();
      // With the CSS scale one pixel of the picture is one CSS pixel, so the crop of 390 by 300
      // covers the same part of the screen whatever the device's pixel ratio.
      const hidden = await page.screenshot({ path: info.outputPath('blur.png'), scale: 'css' });
      await setVisibility(page, 'visible');
      await expect(blur).toHaveCount(0);
      const shown = await page.screenshot({ scale: 'css' });
      // Above the app's mark, where the name and the sum stand, nothing is left to read.
      expect(await contrastAtTop(hidden)).toBeLessThan(16);
      // The counterpart of the check above: the same area has strong contrast when uncovered, so
      // the low value really comes from the blur.
      expect(await contrastAtTop(shown)).toBeGreaterThan(128);
    });
  });
}
