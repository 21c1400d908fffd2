/*
 * Drives payments from a Ledger account through the app's pages and checks them against the
 * simulated chain. A payment starts in the send form, with compose, or in testHook, with ask,
 * whose caller gets the outcome in testHook.answers. On the signing screen a device has to be
 * connected first; then Verify puts the question on the device and pressOnLedger answers it. The
 * link outlives the payment, so a later one in the same test can go straight to Verify. Balances,
 * received comments and the device log are read from the localnet.
 */
import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { toNano } from '@/ton/coins';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { loadMessage } from '@/ton/tlb/message';
import { hardwareAccounts } from '../localnet/hardware/models';
import { people } from '../localnet/people';
import type { Localnet } from '../localnet/start';
import { accountOf, dollarsOf, dollarWallet, received, transactionsOf } from '../src/testing/onChain';
import { connectAgain, ledgerWindow, openLedgerHome, pressOnLedger } from './support/hardware';
import { expect, test } from './support/localnet';
import { button, eventually, press, stack } from './support/screen';
import { fillPayment, type Payment } from './support/send';

const me = hardwareAccounts.first.wallet.address;
const alice = people.alice.wallet.address;

test.describe.configure({ timeout: 120_000 });
test.beforeEach(async ({ openPage }) => {
  await openLedgerHome(openPage);
});

const verify = (page: Page) => press(page, 'Verify on Ledger');
const answers = (page: Page) => page.evaluate(() => testHook.answers);
const expectHome = (page: Page) => eventually(page, async () => expect(await stack(page)).toEqual(['LedgerApp']));
/**
 * The comparison is exact, so even a fee would fail it. It holds while the account still has its
 * starting 25, hence before the first payment of a test.
 */
const expectNothingSent = (localnet: Localnet) => expect(accountOf(localnet, me).balance).toBe(toNano('25'));

async function compose(page: Page, payment: Payment): Promise<void> {
  await press(page, 'Send');
  await fillPayment(page, { to: `${alice}`, ...payment });
  await press(page, 'Continue');
}

/** As a page would, which waits for the outcome. */
const ask = (page: Page, text: string, target = alice.toRawString()) =>
  page.evaluate((message) => testHook.confirmOnLedger(message), { target, amount: toNano('1'), text });

async function answerOnLedger(page: Page, answer: 'Approve' | 'Reject'): Promise<void> {
  await verify(page);
  await pressOnLedger(page, answer);
}

async function dismiss(page: Page, text: string, name = 'OK'): Promise<void> {
  await page.getByRole('dialog').filter({ hasText: text }).getByRole('button', { name }).click();
}

test('coins, tokens and the whole balance leave as the device showed them', async ({ localnet, page }) => {
  await compose(page, { amount: '1', comment: 'rent' });
  await connectAgain(page);
  await verify(page);
  for (const line of ['1 TON', `${alice}`, 'rent']) await expect(ledgerWindow(page)).toContainText(line);
  await pressOnLedger(page, 'Approve');
  await expectHome(page);
  await expect.poll(() => received(localnet, alice, 'rent')).toEqual([toNano('1')]);
  await page.getByRole('tab', { name: 'History' }).click();
  await expect(page.getByText('rent').filter({ visible: true }).first()).toBeVisible();
  await page.getByRole('tab', { name: 'Home' }).click();

  // The tokens alice already has are subtracted. At six decimals, the 5 typed in the form is
  // 5_000_000 smallest units.
  const before = dollarsOf(localnet, alice);
  await compose(page, { asset: /USD/, amount: '5', comment: 'привет' });
  await verify(page);
  await expect(ledgerWindow(page)).toContainText('Transfer jetton');
  await pressOnLedger(page, 'Approve');
  await expectHome(page);
  await expect.poll(() => dollarsOf(localnet, alice) - before).toBe(5_000_000n);

  // Max leaves exactly zero, so the fees come out of the amount sent.
  await compose(page, { amount: 'Max' });
  await answerOnLedger(page, 'Approve');
  await expectHome(page);
  await expect.poll(() => accountOf(localnet, me).balance).toBe(0n);
});

test('each obstacle is named, and the caller hears only the end', async ({ localnet, page }) => {
  const { control } = localnet;
  // The Cyrillic text needs blind signing, which is still off here; the plain 'rent' of the other
  // tests does not.
  await ask(page, 'привет');
  await connectAgain(page);
  await verify(page);
  await dismiss(page, 'Please, allow blind sign in TON Ledger app');

  await control.device({ blindSigning: true });
  await answerOnLedger(page, 'Reject');
  await dismiss(page, 'Rejected on Ledger', 'Back');
  await control.device({ locked: true });
  await verify(page);
  await dismiss(page, 'Unlock your Ledger');
  await control.device({ locked: false, version: '2.4.0' });
  // The same press as before now ends in a different reason, because the device reports another
  // version: the request to update replaces the plain rejection.
  await answerOnLedger(page, 'Reject');
  await dismiss(page, 'Please update the TON app');

  // An approval that comes after the signature's time.
  await verify(page);
  await expect(ledgerWindow(page)).toBeVisible();
  // The page's clock jumps 301 seconds while the prompt stays open. The device still takes the
  // approval, so it is the app that has to turn the late signature down.
  await page.clock.fastForward(301_000);
  await pressOnLedger(page, 'Approve');
  await dismiss(page, 'Transaction expired, please try again', 'Back');
  // After five failed tries the caller has still heard nothing, since the payment stays on the
  // screen and can be tried again.
  expect(await answers(page)).toEqual([]);
  expectNothingSent(localnet);

  await answerOnLedger(page, 'Approve');
  await expectHome(page);
  expect(await answers(page)).toEqual([true]);
  await expect.poll(() => received(localnet, alice, 'привет')).toEqual([toNano('1')]);
  const [signed, ...others] = await page.evaluate(() => testHook.signed);
  expect(others).toEqual([]);
  // The body handed out as signed must be the one that reached the account. That others is empty
  // shows that the failed tries handed out no signed message.
  const { body } = loadMessage(Cell.fromBase64(signed!).beginParse());
  expect(body.equals(transactionsOf(localnet, me)[0]!.inMessage!.body)).toBe(true);
});

test("another device than the account's leads to the right one, and back to the payment", async ({
  localnet,
  page,
}) => {
  const { control } = localnet;
  await control.device({ id: 'flex', inRange: true });
  const connect = async (device: string) => {
    await press(page, 'Connect Ledger');
    await press(page, 'Connect Ledger via Bluetooth');
    await press(page, device);
    await expect.poll(() => stack(page)).toEqual(['LedgerApp', 'LedgerSignTransfer']);
  };
  await ask(page, 'rent');
  await connect('Flex 77B0');
  // A lost link returns to the same device.
  await control.deviceDrop({});
  await expect.poll(async () => (await control.device({ id: 'flex' })).links).toHaveLength(1);

  await verify(page);
  await expect(page.getByText("This Ledger doesn't hold Ledger 1. Connect the one that does")).toBeVisible();
  // The app lets go of the wrong device, yet keeps the payment, to which the next connect returns.
  await expect.poll(async () => (await control.device({ id: 'flex' })).links).toEqual([]);
  expectNothingSent(localnet);
  await connect('Nano X 5A1C');
  await answerOnLedger(page, 'Approve');
  await expectHome(page);
  await expect.poll(() => received(localnet, alice, 'rent')).toEqual([toNano('1')]);
  expect(await answers(page)).toEqual([true]);
});

test('a device that goes out of reach has refused nothing, and the payment waits for it', async ({
  localnet,
  page,
}) => {
  // Needs a connected device and an open payment. The device is unplugged while its prompt stands
  // and plugged in again once the app has noticed. The payment stays open, and the test then
  // connects again or cancels.
  const loseDevice = async () => {
    await verify(page);
    await expect(ledgerWindow(page)).toBeVisible();
    await localnet.control.device({ plugged: false });
    await expect(page.getByText('Ledger is not connected')).toBeVisible();
    await localnet.control.device({ plugged: true });
  };
  await ask(page, 'rent');
  await connectAgain(page);
  await loseDevice();
  await connectAgain(page);
  await answerOnLedger(page, 'Approve');
  await expectHome(page);
  await expect.poll(() => received(localnet, alice, 'rent')).toEqual([toNano('1')]);

  await ask(page, 'rest');
  await loseDevice();
  await dismiss(page, 'Ledger is not connected', 'Cancel');
  await expectHome(page);
  expect(await answers(page)).toEqual([true, false]);
  expect(received(localnet, alice, 'rest')).toEqual([]);
});

test('going back throws a signature away, and a lost answer pays once', async ({ localnet, page }) => {
  await ask(page, 'Left');
  await connectAgain(page);
  await verify(page);
  await expect(ledgerWindow(page)).toContainText('Left');
  await page.evaluate(() => testHook.back());
  await expect.poll(() => answers(page)).toEqual([false]);

  // The next transfer waits for the question that still stands.
  await localnet.control.lose({ path: '/send' });
  // The result is dropped: the call matters for the log, in which the end of the test expects a
  // single command of one kind.
  await localnet.control.deviceLog({});
  await ask(page, 'Lost');
  await verify(page);
  // This first approval answers the old question about Left, whose signature is thrown away. The
  // window then shows Lost, and the second approval signs that.
  await pressOnLedger(page, 'Approve');
  await expect(ledgerWindow(page)).toContainText('Lost');
  await pressOnLedger(page, 'Approve');
  await expectHome(page);
  // The answer to /send was lost, so the app could not learn from it that the coins went out. A
  // single entry here shows that whatever it did next paid no second time.
  await expect.poll(() => received(localnet, alice, 'Lost')).toEqual([toNano('1')]);
  expect(received(localnet, alice, 'Left')).toEqual([]);
  expect(await answers(page)).toEqual([false, true]);
  expect((await localnet.control.deviceLog({})).filter(({ command }) => command.startsWith('e0060000'))).toHaveLength(
    1,
  );
  await page.getByRole('tab', { name: 'History' }).click();
  await expect(page.getByText('Lost').filter({ visible: true })).toHaveCount(1);
});

test('who has signed on the device, and waits for the chain, reads that', async ({ localnet, page }) => {
  await ask(page, 'Slow');
  await connectAgain(page);
  const word = page.getByText('Not confirmed yet').filter({ visible: true });
  await verify(page);
  await expect(ledgerWindow(page)).toContainText('Slow');
  // Eleven seconds pass with the question still unanswered, and the notice must not appear: it
  // belongs to the wait after signing.
  await page.clock.runFor(11_000);
  await expect(word).toHaveCount(0);
  await localnet.control.fault({ path: '/send', status: 503, times: 1e6 });
  await pressOnLedger(page, 'Approve');
  await eventually(page, () => expect(word).toBeVisible({ timeout: 300 }));
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('an empty target and a restricted one are asked about; an unreadable one and missing tokens are refused', async ({
  localnet,
  page,
}) => {
  await ask(page, 'rent', `${new Address(0, new Uint8Array(32).fill(7))}`);
  await connectAgain(page);
  await verify(page);
  await dismiss(page, 'This wallet has no history', 'No');
  await expectHome(page);

  await ask(page, 'rent', `${people.restricted.wallet.address}`);
  await verify(page);
  await dismiss(page, "This address can't receive coins", 'No');
  // Unlike the first No, this one stays on the signing screen, so the test leaves with Back.
  await expect(button(page, 'Verify on Ledger')).toBeVisible();
  await press(page, 'Back');

  await ask(page, 'rent', 'nobody');
  await dismiss(page, 'Invalid address', 'Back');
  await expectHome(page);
  expect(await answers(page)).toEqual([false, false, false]);

  // The jetton wallet would send it back, after it had counted as sent.
  const payload = jettonTransferBody({
    queryId: 0n,
    amount: dollarsOf(localnet, me) + 1n,
    destination: alice,
    responseDestination: me,
    customPayload: null,
    forwardTonAmount: 1n,
    forwardPayload: null,
  }).toBase64();
  // The coins go to the account's own token wallet, and the payload asks it for one unit more than
  // it holds. The ask helper sends a text and no payload, so the hook is called directly.
  const tokens = { target: `${dollarWallet(localnet, me)}`, amount: toNano('0.1'), payload };
  await page.evaluate((message) => testHook.confirmOnLedger(message), tokens);
  await verify(page);
  await dismiss(page, 'Not enough tokens');
});
