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
