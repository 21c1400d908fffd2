/*
 * Follows payments whose outcome is uncertain: refused but landed, held, late, lost or expired.
 * Each test first sets how the send path and the chain behave, then pays through the app, and
 * reads the alerts in the order in which they come. Blocks and the world's time are driven
 * separately, so that a payment can expire before the chain gets to it. In the end the chain's
 * records tell whether money moved, once or not at all.
 */
import type { Page } from '@playwright/test';
import type { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { createJetton, jettonTransfer, mint, walletOf } from '../localnet/ton/jettons';
import { dollarWallet, received } from '../src/testing/onChain';
import { enterPasscode, fillDevice, leaveFor } from './support/device';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { button, eventually, press } from './support/screen';
import { composePayment, confirmPayment, expectHome, field, pay } from './support/send';
import { connect, openWebApp } from './support/webApp';

const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;

test.describe.configure({ timeout: 150_000 });

/**
 * The exact name keeps one alert from being taken for another whose title merely contains the same
 * words.
 */
const notice = (page: Page, title: string) => page.getByRole('dialog', { name: title, exact: true });

/**
 * Waits for an alert, checks its text and closes it. Each try takes at most 300 ms, so that the
 * outer wait can soon try again. The alert must be gone before this returns, or the next call
 * could meet the one that is still closing.
 */
async function read(page: Page, title: string, text = ''): Promise<void> {
  await eventually(page, () => expect(notice(page, title)).toContainText(text, { timeout: 300 }));
  await notice(page, title).getByRole('button', { name: 'OK' }).click();
  await expect(notice(page, title)).toHaveCount(0);
}

/**
 * Writes a payment as the alerts do, with the first four and last four characters of the address,
 * such as "1.5 REZA to EQAb...wxyz".
 */
const naming = (amount: string, to: Address) =>
  `${amount} REZA to ${to.toString().slice(0, 4)}...${to.toString().slice(-4)}`;

test('what was refused and lands is told after all, and whoever confirms it again pays nothing', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  const page = await openHome(openPage);
  await control.lose({ path: '/send', status: 400, times: 4 });
  // Puts the landing off, so that the refusal is told and the payment confirmed a second time
  // while the first transfer is still on its way.
  await control.postpone({ blocks: 100 });
  await composePayment(page, { to: `${alice}`, amount: '1.5', comment: 'Rent' });
  await confirmPayment(page);
  await read(page, 'Failed to send transaction', naming('1.5', alice));

  // The second attempt is answered with a ready-made reply. The first transfer is the one that
  // lands, and the app has to tell the two apart: one alert for each.
  await control.fault({ path: '/send', status: 200, body: { status: 1 }, times: 1e6 });
  await confirmPayment(page);
  await control.pace({ ms: 30 });
  await read(page, 'This one was not sent', 'An earlier transfer went through meanwhile');
  await read(page, 'Your transfer went through', naming('1.5', alice));
  await expectHome(page);
  // A single entry in the list shows that confirming twice paid once.
  expect(received(localnet, alice, 'Rent')).toEqual([toNano('1.5')]);
});

test('whoever closes the confirmation while no server answers sees at once that the payment is out', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  const page = await openHome(openPage);
  await composePayment(page, { to: `${alice}`, amount: '1.5', comment: 'Fare' });
  await control.requests();
  await control.hold({ path: '/send', times: 1e6 });
  await confirmPayment(page);
  // Waits until the request is really out and held. Closing the confirmation earlier would test a
  // payment that had never left.
  await expect.poll(async () => Object.keys(await control.requests())).toContain('/send');
  // The pad has a button of that name, too.
  await expect(button(page, '0')).toHaveCount(0);
  await press(page, 'Close');
  await expectHome(page);
  // Half a minute later it would be told anyway.
  await expect(page.getByText('Sending', { exact: true })).toBeVisible({ timeout: 15_000 });

  // Ends the holding, after which the transfer can go through and be told.
  await control.hold({ path: '/send', times: 0 });
  await read(page, 'Your transfer went through', naming('1.5', alice));
  expect(received(localnet, alice, 'Fare')).toEqual([toNano('1.5')]);
});

test('a first payment that comes too late never lands, and the next one does', async ({ localnet, openPage }) => {
  const { control } = localnet;
  const page = await openHome(openPage, { wallets: [{ phrase: samplePhrase, version: WalletVersions.v4R2 }] });
  // Blocks are stopped while the world's time moves on by 400 seconds. When they resume, the
  // payment has expired, and the chain must not take it any more.
  await control.pace({ ms: 0 });
  await control.postpone({ blocks: 10 });
  await pay(page, { to: `${alice}`, amount: '1', comment: 'First' });
  await read(page, 'Not confirmed yet');
  localnet.world.advance(400);
  await control.pace({ ms: 100 });
  await read(page, 'Failed to send transaction', naming('1', alice));

  await pay(page, { to: `${boris}`, amount: '2', comment: 'Next' });
  // Reads both recipients together. The late payment must still be missing when the next one has
  // arrived, so the expected pair is an empty list and one of 2 REZA.
  const arrived = () => [received(localnet, alice, 'First'), received(localnet, boris, 'Next')];
  await expect.poll(arrived).toEqual([[], [toNano('2')]]);
});

test('a failure that came behind the lock is told after the next start, and once', async ({ localnet, openPage }) => {
  const { control } = localnet;
  await fillDevice(openPage, { lock: true, wallets: [{ phrase: samplePhrase }] });
  const page = await openPage('app');
  const unlock = async () => {
    await enterPasscode(page, '1234');
    await expect(page.getByText('Wallet 1')).toBeVisible();
  };
  await unlock();
  await control.fault({ path: '/send', status: 200, body: { status: 1 }, times: 1e6 });
  await composePayment(page, { to: `${alice}`, amount: '2', comment: 'Lost' });
  await confirmPayment(page);
  await read(page, 'Not confirmed yet');

  await leaveFor(page, 11);
  localnet.world.advance(400);
  // The failure has to be in storage before the reload, or the next start would have nothing to
  // tell. The pattern skips whatever punctuation stands between the two words, as the stored JSON
  // is quoted once more here and its quotes are escaped.
  await eventually(page, async () =>
    expect(await page.evaluate(() => JSON.stringify(localStorage))).toMatch(/stage\W+failed/),
  );
  await page.reload();
  await unlock();
  await read(page, 'Failed to send transaction', naming('2', alice));
  // The alert was closed before this second restart. A full minute without a dialog then shows
  // that it isn't told again.
  await page.reload();
  await unlock();
  await page.clock.runFor(60_000);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(received(localnet, alice, 'Lost')).toEqual([]);
});

test('a payment that came to nothing can be sent again once its alert is closed, also after a restart', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  const page = await openHome(openPage);
  await control.fault({ path: '/send', status: 503, times: 1e6 });
  await composePayment(page, { to: `${alice}`, amount: '3', comment: 'Lunch' });
  await confirmPayment(page);
  await read(page, 'Not confirmed yet');
  localnet.world.advance(400);
  const failure = notice(page, 'Failed to send transaction');
  await eventually(page, () => expect(failure).toContainText(naming('3', alice), { timeout: 300 }));
  // The first round leaves the alert open for a minute, and the second does so after a restart. It
  // must neither close by itself nor be lost.
  for (const isRestarted of [false, true]) {
    if (isRestarted) await page.reload();
    await expect(failure).toBeVisible();
    await page.clock.runFor(60_000);
  }
  await press(page, 'OK');
  // The failed payment stays in the list as timed out. Opened from there, it can be sent again
  // with its amount and message filled in.
  await page.getByText('Timed out').click();
  await page.clock.runFor(60_000);
  await press(page, 'Send again');
  await expect(field(page, 'Amount')).toHaveValue('3');
  await expect(field(page, 'Message (optional)')).toHaveValue('Lunch');
});

test('a batch that came to nothing is named by the tokens that are still there', async ({ localnet, openPage }) => {
  const { control, world } = localnet;
  const from = sampleWallets.v5R1.wallet.address;
  const chain = world.ton.mainnet;
  // This token has the same symbol and decimals as the dollars but is another one, so nothing that
  // goes by the symbol alone can tell them apart.
  const twin = createJetton(chain, { name: 'Twin', symbol: 'USDT', decimals: '6' });
  await control.blocks({ count: 1 });
  mint(chain, twin, from, 5_000_000n);
  await control.blocks({ count: 6 });
  const page = await openHome(openPage);
  const webApp = await openWebApp(page);
  await connect(page, webApp);
  // Builds one transfer of the batch, from the wallet of the real dollars unless another is given.
  // Each message carries 0.1 REZA, which makes 0.3 for the three.
  const dollars = (to: Address, amount: bigint, wallet = dollarWallet(localnet, from)) => {
    const { body } = jettonTransfer({ wallet, from, to, amount });
    return { address: `${wallet}`, amount: `${toNano('0.1')}`, payload: body.toBase64() };
  };
  const messages = [
    dollars(alice, 500_000_000n),
    dollars(boris, 200_000_000n),
    dollars(boris, 5_000_000n, walletOf(chain, twin, from)!),
  ];
  // The request is valid for 300 seconds, so the later jump of 400 puts it past its end.
  const params = [JSON.stringify({ messages, valid_until: world.now() + 300 })];
  await webApp.locator('#raw').fill(JSON.stringify({ method: 'sendTransaction', params }));
  await press(webApp, 'Send raw');
  await button(page, /^Transaction requested Sample app/).click();
  await control.fault({ path: '/send', status: 503, times: 1e6 });
  await confirmPayment(page);
  // Amounts are added up by token and not by symbol: 500 + 200 = 700 of the real dollars, with the
  // 5 of the twin apart.
  await read(page, 'Not confirmed yet', 'Batch: 700 USDT + 5 USDT');
  await expectHome(page);
  const row = page.getByTestId('transfer').filter({ hasText: 'Batch' });
  await expect(row).toHaveText(/-700\sUSDT/);
  world.advance(400);
  await read(page, 'Failed to send transaction', 'Batch: 700 USDT + 5 USDT');
  // After the failure the row still names both tokens, and now marks the twin as scam.
  await expect(row).toHaveText(/^Timed out-700\sUSDTBatch.*-5\sUSDT\s•\sSCAM$/);
  await row.click();
  await expect(page.getByText('700 USDT', { exact: true })).toBeVisible();
  // The 3 × 0.1 REZA attached to the messages must not be presented as the amount of the batch.
  await expect(page.getByText('0.3 REZA')).toHaveCount(0);
});

test('where no socket gets through, a refusal bars no payment', async ({ localnet, page, openPage }) => {
  // The pattern matches every address, so each socket closes at once. It is set before the app
  // opens, as the app could otherwise get a connection first.
  await page.routeWebSocket(/./, (socket) => socket.close());
  await openHome(openPage);
  await localnet.control.fault({ path: '/send', status: 400, times: 4 });
  await composePayment(page, { to: `${alice}`, amount: '3', comment: 'Lunch' });
  await confirmPayment(page);
  await read(page, 'Failed to send transaction');
  // The refusals are used up by the first attempt. The same confirmation must then work again, and
  // the chain shows one payment of 3 REZA.
  await confirmPayment(page);
  await expectHome(page);
  await expect.poll(() => received(localnet, alice, 'Lunch')).toEqual([toNano('3')]);
});
