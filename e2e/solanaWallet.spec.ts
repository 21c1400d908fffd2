/*
 * Plays a Solana wallet through the app against a local network, from home's sums to history,
 * sending and spam marks. A test sets prices, holds answers or sends money through `control`,
 * mostly before it opens home, and then reads what the page shows. The wallet starts with 2 SOL,
 * 125 USDC, some USDY and other assets, and the expected sums are worked out from these. Amounts
 * handed to `control` are in the smallest unit: 9 decimals for SOL, 6 for USDC and USDY.
 */
import type { Page } from '@playwright/test';
import { solanaMimicOf } from '@/testing/mimicOf';
import { treasury } from '../localnet/solana/payers';
import { airdroppedMint, solanaPeople } from '../localnet/solana/seed';
import { mints } from '../localnet/solana/tokens';
import { findRow, historyList, openHistory, readAll, textsInSight } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { button, eventually, press } from './support/screen';
import { confirmPayment, edit, expectHome, field } from './support/send';
import { visibleText } from './support/settings';

const me = solanaPeople.me.address;
const alice = solanaPeople.alice.address;

test.describe.configure({ timeout: 120_000 });

async function openAsset(page: Page, name: RegExp) {
  await button(page, 'Savings').first().click();
  await button(page, name).click();
}

/**
 * One look gives up after 300 ms, so that `eventually` can look again instead of spending its
 * whole time on the first try.
 */
const shows = (page: Page, text: string) =>
  eventually(page, () => expect(visibleText(page, text).first()).toBeVisible({ timeout: 300 }), 2000);

test('the sums wait for Solana, and follow it also after its socket was cut', async ({
  localnet: { control },
  openPage,
}) => {
  await control.price({ usd: 2 });
  // The hold has to stand before home opens, or the first balances would already be in.
  await control.hold({ path: '/solana-rpc', times: 1e6 });
  const page = await openHome(openPage);
  await button(page, 'Savings').first().click();
  await expect(button(page, /^USD Coin/)).toContainText('125 USDC');
  await expect(button(page, /^US Dollar Yield/)).toContainText('129.60 $');
  await expect(button(page, /^Gold/)).toContainText('0.02 XAUt0');
  await expect(button(page, /^REZA /)).toContainText('500.00 $');
  await expect(button(page, /^Solana/).getByTestId('unread amount')).toBeVisible();
  // A sum that leaves something out must not appear, even for a moment. Without the 300.00 $ of
  // SOL, for instance, 2 471.00 $ would read 2 171.00 $, which the second branch catches.
  await expect(page.getByText(/^(1 8|2 1)\d\d\.\d\d \$/)).toHaveCount(0);

  // Zero times on the same path ends the hold. The two payments that follow can then be reckoned:
  // 1000000000 units are 1 SOL, or 150.00 $, and 10000000 units of USDC are 10.00 $.
  await control.fault({ path: '/solana-rpc', times: 0 });
  await shows(page, '2 471.00 $');
  await control.fundSolana({ address: me, amount: '1000000000' });
  await shows(page, '2 621.00 $');

  // Nobody hears of this one.
  expect(await control.solanaDisconnect()).toEqual({ count: 1 });
  // This payment comes after the cut, so the old socket can't announce it. The count of 1 at the
  // second cut shows that the app has connected again by itself.
  await control.fundSolana({ address: me, amount: '10000000', mint: mints.usdc });
  await shows(page, '2 631.00 $');
  expect(await control.solanaDisconnect()).toEqual({ count: 1 });
});

/**
 * The mark has no text or role of its own to ask for, so it is found by the fill of its path.
 */
const mark = 'path[fill="#3D7BF0"]';

test("a stranger's token that calls itself USD Coin has no mark at home, on its screen, or where one is picked", async ({
  localnet,
  openPage,
}) => {
  const path = '/solana/tokens/mainnet';
  const asked = { method: 'POST', body: JSON.stringify({ address: me }) };
  // Asked before the fault is set, because afterwards the same path answers with the forged list.
  // The first entry is taken to be the real USDC.
  const [usdc, ...others] = await (await fetch(localnet.urls.service + path, asked)).json();
  // The list also lies about its decimals: it has 4.
  const body = [usdc, { ...usdc, address: airdroppedMint, amount: '50000000' }, ...others];
  await localnet.control.fault({ path, times: 1e6, status: 200, body });
  const page = await openHome(openPage);
  await button(page, 'Savings').first().click();
  // The balance tells the two rows apart, since their names are the same. 50000000 units with the
  // mint's own 4 decimals are 5 000; with the 6 of the copied entry the row would say 50.
  for (const [balance, marks] of [
    ['125 USDC', 1],
    ['5 000 USDC', 0],
  ] as const) {
    const row = page.getByRole('button', { name: /^USD Coin/ }).filter({ hasText: balance });
    // A count of zero would also hold if there were no such row. The click that follows settles
    // this, as it needs the row.
    await expect(row.locator(mark)).toHaveCount(marks);
    await row.click();
    const header = page.getByRole('heading', { name: 'USDC' }).filter({ visible: true }).locator('..');
    await expect(header.locator(mark)).toHaveCount(marks);
    await page.evaluate(() => testHook.back());
  }

  await press(page, 'Send');
  await field(page, 'Wallet address or domain').fill(alice);
  await press(page, 'Save');
  await press(page, 'SOL');
  const choice = (balance: string) => page.getByRole('radio', { name: /^USD Coin/ }).filter({ hasText: balance });
  await expect(choice('125 USDC').locator(mark)).toHaveCount(1);
  // Visible first, for the same reason: the zero below means something only once the choice is
  // there.
  await expect(choice('5 000 USDC')).toBeVisible();
  await expect(choice('5 000 USDC').locator(mark)).toHaveCount(0);

  // The warning goes along up to the row of the payment.
  await choice('5 000 USDC').click();
  await expect(button(page, /^USDC/)).toContainText('SCAM');
  await edit(page, 'Amount', '1');
  await press(page, 'Continue');
  const confirmed = page.getByText(/^1\sUSDC/).filter({ visible: true });
  await expect(confirmed.locator('..')).toContainText('SCAM');
  await confirmPayment(page);
  await expectHome(page);
  await expect(page.getByTestId('transfer').filter({ hasText: /-1\sUSDC/ })).toContainText('SCAM');
});

test('SOL has its history to the first day; a row leads to the explorer, and is sent again', async ({ openPage }) => {
  const page = await openHome(openPage);
  await openAsset(page, /^Solana/);
  // 2 SOL at 150.00$ make the 300.00 $.
  for (const text of [/^2\sSOL$/, '300.00 $', '150.00$']) await expect(visibleText(page, text)).toBeVisible();
  const rows = await readAll(page);
  // `readAll` gives the newest first, so the last row is the wallet's first receipt. The failed
  // payment keeps its row, but has no sign before the amount, as nothing was moved.
  expect(rows).toHaveLength(28);
  expect(rows.at(-1)).toMatch(/^Received\+3 SOL/);
  expect(rows.filter((row) => row.includes('40 SOL'))).toEqual([expect.stringMatching(/^Failed40 SOL/)]);

  await (await findRow(page, /-0\.28\sSOL/)).click();
  await expect(button(page, /^To/)).toContainText(alice);
  await button(page, /^Transaction /).click();
  // The wait starts before the press and is awaited after it. Started later, it could miss a tab
  // that opens at once.
  const opened = page.context().waitForEvent('page');
  await press(page, 'View in explorer');
  const explorer = await opened;
  await expect(explorer.getByText('Success')).toBeVisible();
  expect(explorer.url()).toMatch(/\/tx\/\w{80,}\?cluster=mainnet$/);
  await explorer.close();

  // The form takes over the amount without its minus, and the address of the payment whose details
  // are open.
  await press(page, 'Send again');
  await expect(field(page, 'Amount')).toHaveValue('0.28');
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  await expect(visibleText(page, alice)).toBeVisible();
});

test("a token's history has nothing that went between strangers, and an airdrop has no name", async ({ openPage }) => {
  const page = await openHome(openPage);
  await openAsset(page, /^USD Coin/);
  await expect(visibleText(page, '125.00 $')).toBeVisible();
  // The array must match in full and in order, so a transfer between strangers among the newest
  // three would push one of these out. The airdrop shows a question mark where its name would be.
  await expect
    .poll(async () => (await textsInSight(page)).slice(0, 3))
    .toEqual(
      [/^Received\+0\.01 USDC/, /^Received\+7 777 \?/, /^Sent-8\.51 USDC/].map((row) => expect.stringMatching(row)),
    );

  await (await findRow(page, /-8\.51/)).click();
  await press(page, 'Send again');
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  for (const text of ['8.51 USDC', alice]) await expect(visibleText(page, text)).toBeVisible();
});

test('money from an address that reads like a friend’s is spam in every list', async ({
  localnet: { control, urls },
  page: phone,
  openPage,
}) => {
  // Nobody here has the keys of such an address.
  const mimic = solanaMimicOf(alice);
  // The lists come from the real service, with the treasury's address swapped for the lookalike.
  // Both paths need it: one serves Solana's own list, the other the joint history. The routes
  // stand before home asks for the first time.
  for (const path of ['/solana/transactions/mainnet', '/transactions/v3']) {
    await phone.route(`**${path}`, async (route) => {
      const response = await route.fetch({ url: urls.service + path });
      await route.fulfill({ response, body: (await response.text()).replaceAll(treasury.address, mimic) });
    });
  }
  await control.fundSolana({ address: me, amount: '10000000' });
  // 20000 units are 0.02 of either token, and the 10000000 above are 0.01 SOL. The rows are found
  // by these amounts.
  for (const mint of [mints.usdc, mints.usdy]) await control.fundSolana({ address: me, amount: '20000', mint });

  const page = await openHome(openPage);
  const row = (amount: RegExp) => historyList(page).getByTestId('transfer').filter({ hasText: amount });
  await openHistory(page);
  // A row's text runs together without spaces, so the mark stands right behind the title.
  for (const amount of [/\+0\.01\sSOL/, /\+0\.02\sUSDC/]) await expect(row(amount)).toHaveText(/^ReceivedSPAM/);
  await row(/\+0\.02\sUSDC/).click();
  await expect(page.getByText('SPAM').filter({ visible: true })).toHaveCount(1);
  await expect(visibleText(page, mimic)).toBeVisible();
  await press(page, 'Close');

  await page.evaluate((owner) => testHook.open('SolanaWallet', { owner }), me);
  await expect(row(/\+0\.01\sSOL/)).toHaveText(/^ReceivedSPAM/);
  // An older receipt stays unmarked, which shows that the list doesn't call everything spam.
  await expect(row(/\+0\.22\sSOL/)).toHaveText(/^Received\+/);
  // The friend never got any of these.
  await page.evaluate((params) => testHook.open('SolanaTokenWallet', params), { owner: me, mint: mints.usdy });
  await expect(row(/\+0\.02\sUSDY/)).toHaveText(/^ReceivedSPAM/);
  // The app asks every minute, perhaps just now.
  await phone.unrouteAll({ behavior: 'ignoreErrors' });
});

test('pages without a row hide nothing that lies behind them', async ({ localnet: { control }, openPage }) => {
  // Sends 70 payments of differing amounts, 1 to 70 units and later 100 to 169, so that no two are
  // alike.
  const flood = async (from: number) => {
    for (let amount = from; amount < from + 70; amount++) {
      await control.fundSolana({ address: me, amount: `${amount}`, mint: mints.usdy });
    }
  };
  await flood(1);
  // The 7 SOL lie between the two floods. To reach them, SOL's list has to go past 70 newer
  // payments that give it no row, and past 70 more to find the 0.98 SOL.
  await control.fundSolana({ address: me, amount: '7000000000' });
  await flood(100);
  const page = await openHome(openPage);
  const firstRows = async () => (await textsInSight(page)).slice(0, 2).join();
  await openAsset(page, /^Solana/);
  await expect.poll(firstRows).toMatch(/^Received\+7 SOL.*,Received\+0\.98 SOL/);
  await openHistory(page);
  // The joint history starts with the 7 SOL as well, although 70 payments of USDY are newer.
  await expect.poll(firstRows).toMatch(/^Received\+7 SOL.*REZA/);
});

test("USDY's value waits for its price and then grows", async ({ localnet: { control }, openPage }) => {
  // 999 880 USDY are added to the 120 that the wallet has, which makes a round million. At 1.08 $
  // that is the 1 080 000 expected below.
  await control.fundSolana({ address: me, amount: '999880000000', mint: mints.usdy });
  await control.hold({ path: '/v2/price', times: 1e6 });
  const page = await openHome(openPage);
  await openAsset(page, /^US Dollar Yield/);
  await button(page, /More about USDY/).click();
  await expect(page.getByText('Treasury bills and bank deposits')).toBeVisible();
  const value = page.getByRole('img', { name: /^[\d .]+$/ });
  // The page's clock moves when told to. Three seconds give the screen time to show a value too
  // early, if it were to.
  await page.clock.runFor(3000);
  await expect(value).toHaveCount(0);

  await control.fault({ path: '/v2/price', times: 0 });
  await eventually(page, () => expect(value).toHaveAccessibleName(/^1 080 000\.0/, { timeout: 300 }));
  const dollars = async () => Number((await value.getAttribute('aria-label'))!.replaceAll(' ', ''));
  // Each column holds the digits from 0 on and is shifted to the one it shows, so its transform
  // tells where it has rolled to.
  const columns = () => value.getByText(/^0\s1/).evaluateAll((all) => all.map(({ style }) => style.transform));
  const [before, rolledTo] = [await dollars(), await columns()];
  await eventually(page, async () => expect(await dollars()).toBeGreaterThan(before));
  // The label alone could grow while the digits stand still. Cutting to the earlier number of
  // columns keeps one that is merely added from passing for movement.
  await eventually(page, async () => expect((await columns()).slice(0, rolledTo.length)).not.toEqual(rolledTo));
});
