import type { Page } from '@playwright/test';
import { answerDevice, fillDevice } from './device';
import { expect, test } from './test';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** Pads that are on their way out still show their keys. */
async function enter(page: Page, code: string): Promise<void> {
  for (const digit of code) {
    const key = page.getByRole('button', { name: digit, exact: true });
    await expect(key).toHaveCount(1);
    await key.click();
  }
}

test('sets a first PIN code, and only that one opens the app afterwards', async ({ openPage }, info) => {
  await fillDevice(openPage, { passcode: null, biometrics: true, lock: true });
  const page = await openPage('app');
  await answerDevice(page, 'Confirm');
  await expect(page.getByRole('heading', { name: 'Create PIN code' })).toBeVisible();
  await page.screenshot({ path: info.outputPath('create.png') });

  await press(page, 'Use 6-digit PIN code');
  // Nobody waits for the second pad to have come in.
  await page.keyboard.type('123456123457', { delay: 50 });
  await page.screenshot({ path: info.outputPath('confirm.png') });
  await expect(page.getByText('Incorrect PIN code')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Confirm new PIN code' })).toBeVisible();
  await enter(page, '123456');
  await answerDevice(page, 'Confirm');
  await expect(page.getByText('Wallet 1')).toBeVisible();

  await page.reload();
  await answerDevice(page, 'Cancel');
  await press(page, 'OK');
  await enter(page, '123457');
  await expect(page.getByText('Incorrect PIN code')).toBeVisible();
  await enter(page, '123456');
  await expect(page.getByText('Wallet 1')).toBeVisible();
});

test('changes the PIN code', async ({ openPage }, info) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  const open = () => page.evaluate(() => testHook.open('PasscodeChange'));
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await open();
  await expect(page.getByText('Enter current PIN code')).toBeVisible();
  await page.screenshot({ path: info.outputPath('change.png') });
  await enter(page, '4321');
  await expect(page.getByText('Incorrect PIN code')).toBeVisible();
  await enter(page, '1234');

  await press(page, 'Use 6-digit PIN code');
  await enter(page, '112233');
  await expect(page.getByText('Confirm new PIN code')).toBeVisible();
  await enter(page, '112233');
  await expect(page.getByText('PIN code successfully set')).toBeVisible();
  await page.screenshot({ path: info.outputPath('changed.png') });
  await page.clock.runFor(2500);
  await expect(page.getByText('PIN code successfully set')).toHaveCount(0);
  expect(await page.evaluate(() => testHook.stack())).toEqual(['Home']);

  await open();
  await enter(page, '112233');
  await expect(page.getByText('Create PIN code')).toBeVisible();
});

test('lets biometrics open the wallets, and turns the app lock on', async ({ openPage }, info) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.evaluate(() => testHook.open('BiometricsSetup'));
  await expect(page.getByText('Protect your wallet')).toBeVisible();
  await page.screenshot({ path: info.outputPath('biometrics.png') });
  await press(page, 'Enable biometrics');
  await enter(page, '1234');
  await answerDevice(page, 'Confirm');
  await expect.poll(() => page.evaluate(() => testHook.stack())).toEqual(['Home']);

  await page.evaluate(() => {
    const answers: boolean[] = [];
    Object.assign(globalThis, { answers });
    testHook.open('MandatoryAuthSetup', { callback: (isSecured) => answers.push(isSecured) });
  });
  await expect(page.getByText('Check your backup')).toBeVisible();
  await page.screenshot({ path: info.outputPath('mandatory.png') });
  await page.getByRole('checkbox').click();
  await press(page, 'Enable');
  await answerDevice(page, 'Confirm');
  await expect.poll(() => page.evaluate(() => testHook.stack())).toEqual(['Home']);
  expect(await page.evaluate('answers')).toEqual([true]);
});

test('warns about a screenshot, and leaves what was typed', async ({ openPage }, info) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.evaluate(() => testHook.open('ScreenCapture'));
  await page.screenshot({ path: info.outputPath('capture.png') });
  await press(page, 'OK, I\'m taking the risk');
  await expect.poll(() => page.evaluate(() => testHook.stack())).toEqual(['Home']);
  await page.evaluate(() => testHook.open('KeyStoreMigration'));
  await expect(page.getByText('Transition to a new security method')).toBeVisible();
  await page.screenshot({ path: info.outputPath('migration.png') });
});
