import { expect, type Page } from '@playwright/test';
import { hardwareAccounts } from '../../localnet/hardware/models';
import { samplePhrase } from '../../localnet/sample';
import { type Device, fillDevice } from './device';
import { button, press } from './screen';

/** The display of the test device, while it asks its owner. */
export const ledgerWindow = (page: Page) => page.getByRole('dialog', { name: 'Ledger', exact: true });

export const pressOnLedger = (page: Page, name: 'Approve' | 'Reject'): Promise<void> =>
  ledgerWindow(page).getByRole('button', { name }).click();

const records = [hardwareAccounts.first, hardwareAccounts.second].map(({ wallet, keys }, acc) => ({
  acc,
  address: wallet.address.toString({ bounceable: false }),
  publicKey: { type: 'Buffer', data: [...keys.publicKey] },
}));

/** Puts the test device's first two accounts on the phone, for its next start. */
export const rememberLedger = (page: Page, selected?: string): Promise<void> =>
  page.evaluate(
    ([wallets, selected]) => {
      localStorage.setItem('quillon/default/ledgerWalletsKey', wallets!);
      if (selected) localStorage.setItem('quillon/default/app_ledger_selected', selected);
    },
    [JSON.stringify(records), selected],
  );

/**
 * The page "app" on a phone that has "Wallet 1" (250 REZA), "Ledger 1" (25 REZA) and "Ledger 2" (3 REZA), with no device
 * connected. It starts on "Ledger 1", unless another address is stored as the selected one.
 */
export async function openLedgerHome(
  openPage: (name: string) => Promise<Page>,
  selected = records[0]!.address,
  device: Device = {},
) {
  const page = await openPage('device');
  await fillDevice(async () => page, { wallets: [{ phrase: samplePhrase }], ...device });
  await rememberLedger(page, selected);
  await openPage('app');
  await expect(button(page, 'Send')).toBeVisible();
  return page;
}

/** From the alert "Ledger is not connected" back to the screen that needs the device. */
export async function connectAgain(page: Page): Promise<void> {
  await expect(page.getByText('Ledger is not connected')).toBeVisible();
  await press(page, 'Connect Ledger');
  await press(page, 'Connect Ledger via USB');
  await expect(button(page, 'Connect Ledger via USB')).toHaveCount(0);
}
