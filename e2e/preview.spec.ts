/*
 * Opens transactions from the wallet's history or home screen and checks what their preview says:
 * heading, amounts, parties, message, fee and whether sending again is offered. Payments are made
 * in the app against a local chain, and several results are checked there as well as on the
 * screen. `control.pace({ ms: 0 })` holds the chain still so that a pending payment can be looked
 * at, and `control.pace()` lets it run on; the order of these calls around a confirmation decides
 * which state a test sees.
 */
import type { Page } from '@playwright/test';
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { createWithdrawStakeCell } from '@/ton/contracts/nominatorPool';
import { people, sampleWallets } from '../localnet/people';
import { poolAddress } from '../localnet/staking/books';
import { dollarMaster } from '../localnet/ton/genesis';
import { dollarsOf, dollarWallet, received } from '../src/testing/onChain';
import { expectTop, findRow, openDollars, openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { button, openSection, press } from './support/screen';
import { confirmPayment, expectHome, field, pay } from './support/send';

const me = sampleWallets.v5R1.wallet.address;
const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;

test.describe.configure({ timeout: 180_000 });
test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

/**
 * The same text may also stand in a hidden part of the page, so hidden matches are filtered out.
 * `exact` has no effect on a regular expression, which has to bring its own anchors.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text, { exact: true }).filter({ visible: true });
const group = (page: Page, name: string) => page.getByRole('group', { name, exact: true });
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
const clipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

test('a payment shows its details, copies its recipient and leads to the explorer; a batch unfolds', async ({
  openPage,
}) => {
  const page = await openHome(openPage);
  await openHistory(page);
  await (await findRow(page, 'Cinema')).click();
  await expect(heading(page, 'Sent')).toBeVisible();
  await expect(shown(page, /^-3\.30* REZA$/)).toBeVisible();
  await expect(shown(page, /^-\d+\.\d\d\s\$$/)).toBeVisible();
  await expect(group(page, 'Message')).toContainText('Cinema');
  await expect(button(page, /^From/)).toContainText('Wallet 1');
  await expect(group(page, 'Network fee')).toContainText(/0\.00\d+ REZA 0\.\d{3}\s\$/);
  await expect(button(page, 'Send again')).toBeVisible();

  const recipient = alice.toString();
  // The address is drawn with non-breaking hyphens (U+2011), while the clipboard must hold it with
  // the plain ones that an address needs.
  await expect(button(page, /^To /)).toHaveText(`To${recipient.replaceAll('-', '\u2011')}`);
  await button(page, /^To /).click();
  await expect(page.getByText('Wallet address copied')).toBeVisible();
  expect(await clipboard(page)).toBe(recipient);

  await button(page, /^Transaction /).click();
  await press(page, 'Copy');
  await expect(page.getByText('Copied to clipboard')).toBeVisible();
  // The link holds the owner, digits, an underscore and the hash. The hash is base64 escaped for a
  // URL, and the explorer shows the same bytes in hex, hence the two conversions below.
  const [, owner, hash] = /\/share\/tx\/(.+)\/\d+_(.+)$/.exec(await clipboard(page))!;
  expect(owner).toBe(me.toString());
  await button(page, /^Transaction /).click();
  // Waiting starts before the press, or the new tab could open unnoticed.
  const opened = page.context().waitForEvent('page');
  await press(page, 'View in Tonviewer');
  const explorer = await opened;
  await expect(explorer.getByText('-3.3 REZA')).toBeVisible();
  await expect(explorer.getByText(Buffer.from(decodeURIComponent(hash!), 'base64').toString('hex'))).toBeVisible();
  await explorer.close();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await press(page, 'Close');
  await (await findRow(page, 'Your share')).click();
  for (const position of [1, 2, 3]) await press(page, `Message #${position}`);
  await expect(group(page, 'Amount')).toContainText(['3 REZA', '3 REZA', '5 REZA']);
  await expect(group(page, 'To')).toContainText([recipient.slice(0, 10), boris.toString().slice(0, 10), 'OKX']);
  await expect(group(page, 'Message')).toContainText(['Your share', 'Your share', '8412073']);
  await expect(button(page, 'Send again')).toHaveCount(0);

  await press(page, 'Close');
  await (await findRow(page, 'SCAM')).click();
  await expect(heading(page, 'Received')).toBeVisible();
  await expect(shown(page, 'SCAM')).toBeInViewport({ ratio: 1 });
  await expect(button(page, 'Send again')).toHaveCount(0);

  await press(page, 'Close');
  await (await findRow(page, 'SPAM')).click();
  // The fee shows that the preview is open. Without this wait the missing message would also pass
  // on a page that hasn't drawn it yet.
  await expect(group(page, 'Network fee')).toBeVisible();
  await expect(group(page, 'Message')).toHaveCount(0);
});

test('a transfer of dollars is sent again', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  const before = dollarsOf(localnet, alice);
  await openDollars(page);
  await (await findRow(page, 'Summer house')).click();
  await expect(shown(page, '200 USDT')).toBeVisible();
  await press(page, 'Send again');
  await expect(field(page, 'Amount')).toHaveValue('200');
  await expect(field(page, 'Message (optional)')).toHaveValue('Summer house');
  await press(page, 'Continue');
  await confirmPayment(page);
  // Dollars have six decimals here, so 200 are 200_000_000 units. They arrive some blocks after
  // the confirmation, hence the poll.
  await expect.poll(() => dollarsOf(localnet, alice), { timeout: 30_000 }).toBe(before + 200_000_000n);
});

test('dollars that came back have failed, in every list', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  const before = dollarsOf(localnet, me);
  const [to, jetton] = [alice, dollarMaster.mainnet];
  // 300000000 is 300 USDT, while the fee counts in nanotons: 20000000 is 0.02 REZA.
  const link = `ton://transfer/${to}?jetton=${jetton}&amount=300000000&fee-amount=20000000`;
  await page.evaluate((link) => testHook.openLink(link), link);
  await press(page, 'Continue');
  await page.getByRole('switch', { name: 'Pay gas fee in USDT' }).click();
  await expect(group(page, 'Gas fee')).toContainText('0.02 REZA');
  // With the chain held still the payment stays pending long enough to be opened from the home
  // screen. The same open preview then has to turn to Failed once blocks come again.
  await localnet.control.pace({ ms: 0 });
  await confirmPayment(page);
  await expectHome(page);
  await button(page, /^Sending/).click();
  await expect(shown(page, '300 USDT')).toBeVisible();
  await localnet.control.pace();
  await expect(heading(page, 'Failed')).toBeVisible({ timeout: 30_000 });
  await press(page, 'Close');

  await openHistory(page);
  await expectTop(page, /^Bounced/, /^Token transfer.*Failed/);
  await (await findRow(page, /^Token transfer.*Failed/)).click();
  await expect(heading(page, 'Failed')).toBeVisible();
  // A failed transfer mustn't read as money spent, and the balance on the chain confirms that the
  // 300 came back.
  await expect(shown(page, /^-300/)).toHaveCount(0);
  expect(dollarsOf(localnet, me)).toBe(before);
  await press(page, 'Close');
  await page.getByRole('tab', { name: 'Home' }).click();
  await openDollars(page);
  await expectTop(page, /^Failed/);
});

test('dollars sent by relay are a payment like any other, which names its fee and is sent again', async ({
  openPage,
}) => {
  const page = await openHome(openPage);
  await pay(page, { to: alice.toString(), asset: /^USDT 1/, amount: '10', comment: 'Lunch, twice' });
  await openHistory(page);
  await expectTop(page, /^Token transfer.*-10 USDT.*Lunch, twice/);
  await (await findRow(page, 'Lunch, twice')).click();
  await expect(heading(page, 'Sent')).toBeVisible();
  await expect(button(page, /^To /)).toContainText(alice.toString().slice(-10));
  await expect(group(page, 'Message')).toContainText('Lunch, twice');
  await expect(group(page, 'Network fee')).toHaveText(/0\.05 USDT$/);
  await expect(shown(page, /^-.* REZA$/)).toHaveCount(0);
  await press(page, 'Send again');
  await expect(field(page, 'Amount')).toHaveValue('10');
  await expect(field(page, 'Message (optional)')).toHaveValue('Lunch, twice');
});

test('a burn and a payout of a pool read as what they are, and each receiver of a batch or of tokens is named', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const pool = poolAddress('mainnet', 'nominators1');
  await localnet.control.stake({ address: `${me}`, pool: 'nominators1', amount: `${toNano('25')}` });
  // Ends the cycle so that the 25 staked can be paid out when a withdrawal with an amount of 0
  // asks for everything.
  await localnet.control.endCycle({});
  // The body of a jetton burn: operation, query number, amount, the address for what is left of
  // the coins, and a zero bit for no custom payload. 7_000_000 units are the 7 USDT looked for in
  // the history.
  const burn = beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(7_000_000n).storeAddress(me);
  const payload = burn.storeBit(0).endCell().toBase64();
  const ownDollars = `${dollarWallet(localnet, me)}`;
  // Alice gets the token, but `responseDestination` is boris, who gets what is left of the 30 REZA
  // attached. One message thus pays two receivers, and the history must name alice for the USDT
  // and boris for the REZA.
  const shared = jettonTransferBody({
    queryId: 0n,
    amount: 1_000_000n,
    destination: alice,
    responseDestination: boris,
    customPayload: null,
    forwardTonAmount: 1n,
    forwardPayload: null,
  }).toBase64();
  const orders = [
    [{ target: ownDollars, amount: toNano('0.05'), payload }],
    [{ target: `${pool}`, amount: toNano('0.35'), payload: createWithdrawStakeCell(0n).toBase64() }],
    [
      { target: `${alice}`, amount: toNano('1.234') },
      { target: `${boris}`, amount: toNano('25.00125') },
    ],
    [{ target: ownDollars, amount: toNano('30'), payload: shared }],
  ];
  for (const messages of orders) {
    await page.evaluate((messages) => testHook.confirm({ messages }), messages);
    await confirmPayment(page);
    await expectHome(page);
  }

  await openHistory(page);
  const end = (address: typeof me) => address.toString().slice(-4);
  // Newest first: the token transfer with its 30 REZA was sent last and stands on top, followed by
  // the batch in its own order. 25.00125 is cut to three decimals.
  await expectTop(
    page,
    new RegExp(`^Token transfer-1 USDT.*${end(alice)}`),
    new RegExp(`^Sent-30 REZA.*${end(boris)}`),
    /^Sent.*-1\.234 REZA/,
    /^Sent.*-25\.001 REZA/,
  );
  await (await findRow(page, /^Burn.*-7\sUSDT/)).click();
  await expect(shown(page, 'Burn')).toBeVisible();
  await expect(shown(page, /^-7\.?0* USDT$/)).toBeVisible();
  await expect(button(page, 'Send again')).toHaveCount(0);
  await press(page, 'Close');
  await (await findRow(page, /^Withdraw completed.*\+25\.\d+\sREZA/)).click();
  await expect(heading(page, 'Received')).toBeVisible();
  await press(page, 'Close');
  for (const [amount, receiver] of [
    ['1.234', alice],
    ['30', boris],
  ] as const) {
    await (await findRow(page, `-${amount} REZA`)).click();
    await expect(shown(page, `${amount} REZA`).locator('../..')).toContainText(end(receiver));
    await press(page, 'Close');
  }
});

test('a pending transfer is followed to its end, and sent again only once it has timed out', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  const page = await openHome(openPage);
  // Holds messages back for more blocks than the test can see, so the payment can't arrive before
  // its time is up.
  await control.postpone({ blocks: 1e6, times: 1e6 });
  await pay(page, { to: boris.toString(), amount: '1.7', comment: 'Flowers' });
  await button(page, /^Sending/).click();
  await expect(heading(page, 'Sending')).toBeVisible();
  await expect(shown(page, '1.7 REZA')).toBeVisible();
  // A minute on the page's clock alone mustn't offer a second sending, since the first payment
  // could still go through.
  await page.clock.fastForward(61_000);
  await expect(button(page, 'Send again')).toHaveCount(0);

  await control.clock({ advance: 600 });
  // The chain's clock has moved 600 seconds, and the page finds out on its own timers. Stepping
  // its clock a second per try lets them run until the heading changes.
  await expect(async () => {
    await page.clock.fastForward(1000);
    await expect(heading(page, 'Timed out')).toBeVisible({ timeout: 500 });
  }).toPass();
  await expect(page.getByText('Failed to send transaction')).toBeVisible();
  await expect(page.getByText('Not confirmed yet')).toHaveCount(0);
  await press(page, 'OK');
  await expect(page.locator('dialog')).toHaveCount(0);
  // By now the record has left its list.
  await page.clock.fastForward(20_000);
  // Lifts the delay, or the new payment would be stuck like the first.
  await control.postpone({ blocks: 1, times: 0 });
  await press(page, 'Send again');
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  await control.pace({ ms: 0 });
  await confirmPayment(page);
  await expectHome(page);

  await button(page, /^Sending/).click();
  await expect(heading(page, 'Sending')).toBeVisible();
  await control.pace();
  await expect(heading(page, 'Sent')).toBeVisible({ timeout: 30_000 });
  await page.clock.fastForward(20_000);
  await expect(heading(page, 'Sent')).toBeVisible();
  await expect(button(page, 'Send again')).toHaveCount(0);
  // One entry exactly: the payment that timed out must not have arrived beside its repetition.
  await expect.poll(() => received(localnet, boris, 'Flowers')).toEqual([toNano('1.7')]);
});

test('limits of a token card have six decimals, and a long amount is drawn smaller', async ({ openPage }) => {
  const page = await openPage('gallery');
  await openSection(page, 'Previews');
  await expect(group(page, 'Per transaction')).toContainText(['0.001 REZA', '1 USDT']);
  await expect(group(page, 'Daily')).toHaveCount(1);
  const long = page.getByText(/^-123/);
  // Text wider than its box makes `scrollWidth` exceed `clientWidth`, so 0 means that the amount
  // fits. The poll leaves time for the size to be adjusted.
  await expect.poll(() => long.evaluate((line) => line.scrollWidth - line.clientWidth)).toBeLessThanOrEqual(0);
});
