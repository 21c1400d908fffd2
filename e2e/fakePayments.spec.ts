import type { Page } from '@playwright/test';
import { mimicOf } from '@/testing/mimicOf';
import { people, sampleWallets } from '../localnet/people';
import { dollarMaster } from '../localnet/ton/genesis';
import { findRow, historyList, openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { button, eventually, press } from './support/screen';

const me = sampleWallets.v5R1.wallet.address.toString();
/** The app knows it as "OKX". */
const exchange = people.exchange.wallet.address.toString();

test.describe.configure({ timeout: 180_000 });

const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true });

test('worthless tokens pass neither for thousands of dollars nor for a payment of an exchange', async ({
  localnet: { control },
  openPage,
}) => {
  const pay = (jetton: string, comment: string) =>
    control.fund({ address: me, jetton, amount: '5000000', comment, sender: exchange });
  const masters: string[] = [];
  for (const symbol of ['000 USDT', 'OOO USDT', 'USDT']) {
    const { address } = await control.jetton({ name: `Fake ${symbol}`, symbol, decimals: 6, usd: 1 });
    masters.push(address);
    await pay(address, `As ${symbol}`);
  }
  await pay(dollarMaster.mainnet.toString(), 'Withdrawal 88121');
  await control.blocks();

  const page = await openHome(openPage);
  await openHistory(page);
  await eventually(page, () => expect(shown(page, 'SCAM')).toHaveCount(3, { timeout: 500 }));
  await expect(await findRow(page, 'Withdrawal 88121')).toHaveText(/\+5\sUSDTOKX/);
  for (const comment of ['As 000 USDT', 'As OOO USDT', 'As USDT']) {
    const row = await findRow(page, comment);
    await expect(row).toHaveText(/\+5\sUSDT\s•\sSCAMEQ/);
    await row.click();
    await expect(shown(page, /^5\sUSDT/)).toBeVisible();
    await expect(shown(page, 'OKX')).toHaveCount(0);
    await press(page, 'Close');
  }

  await page.getByRole('tab', { name: 'Home' }).click();
  await button(page, 'Tokens').first().click();
  // Without a worth: whoever mints them can also make their price.
  await expect(button(page, /^Fake 000 USDT/)).toHaveText(/SCAM5.00\sUSDT$/);
  await page.evaluate((params) => testHook.open('JettonWallet', params), { owner: me, master: masters[0]! });
  await expect(historyList(page)).toHaveText(/\+5\sUSDT\s•\sSCAMEQ/);
  await expect(shown(page, 'OKX')).toHaveCount(0);
  await expect(page.getByRole('heading', { name: 'USDT' }).locator('..')).toHaveText(/SCAM$/);
  await expect(shown(page, /\d\s\$$/)).toHaveCount(0);
});

test('real dollars from an address that reads like a friend’s are spam in both histories', async ({
  localnet: { control },
  openPage,
}) => {
  const mimic = mimicOf(people.boris.wallet.address).toString();
  const jetton = dollarMaster.mainnet.toString();
  await control.fund({ address: me, jetton, amount: '10000', comment: 'Lunch', sender: mimic });
  await control.blocks();

  const page = await openHome(openPage);
  await openHistory(page);
  // The newest one, at the top.
  const row = historyList(page)
    .getByTestId('transfer')
    .filter({ hasText: /\+0.01\sUSDT/ });
  await expect(row).toHaveText(/^Token receivedSPAM/);
  await row.click();
  await expect(shown(page, 'SPAM')).toHaveCount(1);
  await expect(shown(page, mimic.replaceAll('-', '\u2011'))).toBeVisible();
  await press(page, 'Close');
  await page.evaluate((params) => testHook.open('JettonWallet', params), { owner: me, master: jetton });
  await expect(row).toHaveText(/^ReceivedSPAM/);
});
