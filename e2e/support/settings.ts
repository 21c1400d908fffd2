import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { samplePhrase } from '../../localnet/sample';
import { type Device, fillDevice } from './device';
import { button } from './screen';

/** The tab "Settings" of the page "app". Without further word the device has both wallets of the sample phrase, W5 first. */
export async function openSettings(openPage: (name: string) => Promise<Page>, device: Device = {}): Promise<Page> {
  const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];
  await fillDevice(openPage, { wallets, ...device });
  const page = await openPage('app');
  await page.getByRole('tablist').getByText('Settings').click();
  return page;
}

/** Presses the cross of what lies on top. */
export const close = (page: Page): Promise<void> => button(page, 'Close').last().click();

/** Screens below the one on top keep their texts. */
export const visibleText = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true });
