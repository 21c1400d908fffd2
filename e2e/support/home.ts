import { expect, type Page } from '@playwright/test';
import { samplePhrase } from '../../localnet/sample';
import { type Device, fillDevice } from './device';

/** Home of the page "app". Without further word the device has the sample wallet. */
export async function openHome(openPage: (name: string) => Promise<Page>, device: Device = {}): Promise<Page> {
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }], ...device });
  const page = await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  return page;
}
