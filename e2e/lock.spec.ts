import type { Page } from '@playwright/test';
import { fillDevice } from './device';
import { expect, test } from './test';

const pad = (page: Page) => page.getByText('To continue logging in to the app');
const stack = (page: Page) => page.evaluate(() => testHook.stack());

async function enter(page: Page, code: string): Promise<void> {
  for (const digit of code) await page.getByRole('button', { name: digit, exact: true }).click();
}

/** As if the user had gone to another app. */
async function leaveFor(page: Page, minutes: number): Promise<void> {
  const setVisibility = (state: string) =>
    page.evaluate((state) => {
      Object.defineProperty(document, 'visibilityState', { configurable: true, get: () => state });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
  await setVisibility('hidden');
  await page.clock.runFor(minutes * 60_000);
  await setVisibility('visible');
}

test('a locked app asks for the PIN when it starts', async ({ openPage }, info) => {
  await fillDevice(openPage, { lock: true });
  const page = await openPage('app');
  await expect(pad(page)).toBeVisible();
  await expect(page.getByText('Enter your PIN code')).toBeVisible();
  await page.screenshot({ path: info.outputPath('pad.png') });

  for (let attempt = 1; attempt <= 5; attempt++) {
    await expect(page.getByText('Forgot PIN code?')).toHaveCount(0);
    await enter(page, '4321');
    await page.clock.runFor(700);
    await expect(page.getByText('Incorrect PIN code')).toBeVisible();
    await page.clock.runFor(1500);
  }
  await expect(page.getByText('Forgot PIN code?')).toBeVisible();
  expect(await stack(page)).toEqual(['AppStartAuth']);

  await enter(page, '1234');
  await page.clock.runFor(700);
  await expect(page.getByText('Wallet 1')).toBeVisible();
  expect(await stack(page)).toEqual(['Home']);
});

test('it asks again after ten minutes away, and nothing gets past it', async ({ openPage }, info) => {
  await fillDevice(openPage, { lock: true });
  const page = await openPage('app');
  await enter(page, '1234');
  await page.clock.runFor(700);
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.evaluate(() => testHook.open('Currency'));
  await expect.poll(() => stack(page)).toEqual(['Home', 'Currency']);

  await leaveFor(page, 9);
  await page.clock.runFor(1000);
  await expect(pad(page)).toHaveCount(0);
  await leaveFor(page, 2);
  await expect(pad(page)).toBeVisible();
  await page.clock.runFor(1000);
  await page.screenshot({ path: info.outputPath('pad.png') });

  const locked = ['Home', 'Currency', 'AppAuth'];
  await page.keyboard.press('Escape');
  await page.evaluate(() => testHook.open('Theme'));
  await leaveFor(page, 11);
  await page.clock.runFor(1000);
  expect(await stack(page)).toEqual(locked);

  await enter(page, '1234');
  await page.clock.runFor(700);
  await expect(pad(page)).toHaveCount(0);
  await expect.poll(() => stack(page)).toEqual(['Home', 'Currency', 'Theme']);
});
