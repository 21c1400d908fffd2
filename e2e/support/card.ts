import { expect, type Page } from '@playwright/test';
import { samplePhrase } from '../../localnet/sample';
import { type Device, enterPasscode, fillDevice } from './device';
import { pressOnSite, site } from './pages';
import { press } from './screen';

/**
 * Signs the selected wallet in at the card service, with real proofs and without a screen. A user whom no control
 * (`cardUser`) has met before is new there, and still has to give a phone number.
 */
export async function enrol(page: Page): Promise<void> {
  expect(await page.evaluate(() => testHook.enrol('1234'))).toEqual({ type: 'success' });
}

/** Home of the page "app" in wallet mode, with the first wallet enrolled. Without further word the app lock is on. */
export async function openEnrolledHome(openPage: (name: string) => Promise<Page>, device: Device = {}): Promise<Page> {
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }], lock: true, ...device });
  const page = await openPage('app');
  if (device.lock !== false) await enterPasscode(page, '1234');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await enrol(page);
  return page;
}

/** From one of home's modes to the other. */
export const switchMode = (page: Page): Promise<void> => page.getByRole('switch', { name: 'Cards' }).click();

/** Waits until the card page in front has this title. */
export const expectCardPage = (page: Page, title: string): Promise<void> =>
  expect(site(page).getByRole('heading', { name: title, exact: true, level: 1 })).toBeVisible();

/** On the landing, as a person does it. */
export async function getStarted(page: Page): Promise<void> {
  await pressOnSite(page, 'Get started');
  await enterPasscode(page, '1234');
}

/** On the screen that stands before the card service's while the app lock is off. */
export async function turnLockOn(page: Page): Promise<void> {
  await expect(page.getByText('Check your backup')).toBeVisible();
  await page.getByRole('checkbox').click();
  await press(page, 'Enable');
  await enterPasscode(page, '1234');
}
