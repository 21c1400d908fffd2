/*
 * Takes payment orders through the confirmation screen and compares three accounts of the outcome:
 * what the screen says, what the caller is told and what the simulated chain holds. An order goes
 * in through `open`, or is composed by hand or by link, and is confirmed with the passcode.
 * `control` loses answers, returns faults or stops the blocks in between, so that a transfer can
 * be caught while it is pending. What callers hear gathers in `testHook.answers` in order, so the
 * tests compare the whole list and a surplus answer fails as well as a missing one.
 */
import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { commentBody, readComment } from '@/ton/comment';
import { readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { WalletContractV2R1 } from '@/ton/wallets/classic';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import type { Localnet } from '../localnet/start';
import { dollarMaster } from '../localnet/ton/genesis';
import { jettonTransfer, jettonWalletInit } from '../localnet/ton/jettons';
import { accountOf, dollarsOf, dollarWallet, received, transactionsOf } from '../src/testing/onChain';
import type { OrderToConfirm } from './pages/app';
import { enterPasscode, fillDevice, leaveFor } from './support/device';
import { expect, test } from './support/localnet';
import { button, eventually, press, stack } from './support/screen';
import { composePayment, confirmPayment } from './support/send';

const me = sampleWallets.v5R1.wallet.address;
const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;

test.describe.configure({ timeout: 120_000 });
test.beforeEach(async ({ openPage }) => {
  // The device is filled before the app is opened, and the wallet's name is awaited, so a test
  // starts with the app loaded and its wallet known.
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  await expect((await openPage('app')).getByText('Wallet 1')).toBeVisible();
});

/**
 * The amount is in whole coins and becomes nanocoins: '1.5' gives 1_500_000_000n. The comment
 * travels as the message body, by which `received` later finds the payment on the chain.
 */
const payment = (to: Address, amount: string, comment: string) => ({
  target: to.toString(),
  amount: toNano(amount),
  payload: commentBody(comment).toBase64(),
});

/**
 * The message goes to the sender's own token wallet; the real recipient and the token amount are
 * inside the body. The amount is in millionths, so 5_000_000n is shown as 5 USDT, and the 0.1 coin
 * is attached to pay for the transfer.
 */
function dollars(localnet: Localnet, to: Address, amount: bigint) {
  const wallet = dollarWallet(localnet, me);
  const { body } = jettonTransfer({ wallet, from: me, to, amount, comment: 'Tokens' });
  return { target: wallet.toString(), amount: toNano('0.1'), payload: body.toBase64() };
}

async function open(page: Page, order: OrderToConfirm) {
  await page.evaluate((order) => testHook.confirm(order), order);
  // The button has one of two labels depending on the order. Waiting for either makes sure the
  // screen is up before a test goes on.
  await expect(button(page, /^(Confirm|Continue)$/)).toBeVisible();
}

/**
 * Looks once and does not wait, unlike the expectations on locators, so it is meant to be called
 * again and again by `eventually`. The same holds for `shows`, which returns the check instead of
 * running it.
 */
const isHome = async (page: Page) => expect(await stack(page)).toEqual(['Home']);
const answers = (page: Page) => page.evaluate(() => testHook.answers);
const shows = (page: Page, text: string) => async () => expect(await page.getByText(text).isVisible()).toBe(true);
const alerts = (page: Page) => page.getByRole('dialog');

test('a lost answer of the node or the relay leads to one payment and no alert', async ({ localnet, page }) => {
  await localnet.control.lose({ path: '/send' });
  await open(page, { messages: [payment(alice, '1.5', 'Lost')], withCallback: true });
  await confirmPayment(page);
  await eventually(page, () => isHome(page));
  // A list with one entry: had the app answered the silence with a second payment, there would be
  // two.
  await expect.poll(() => received(localnet, alice, 'Lost')).toEqual([toNano('1.5')]);

  // The second post is made before any block shows the first, and is answered with "cooldown".
  const before = dollarsOf(localnet, alice);
  // A pace of zero stops the blocks until `pace()` is called without a value. The blocks resume
  // after the refusal has come in, or the first post could be settled before the second is made.
  await localnet.control.pace({ ms: 0 });
  await localnet.control.lose({ path: '/gasless/mainnet/send' });
  await open(page, { messages: [dollars(localnet, alice, 10_000_000n)], useGasless: true, withCallback: true });
  const refusal = page.waitForResponse(/gasless\/mainnet\/send/);
  await confirmPayment(page);
  await refusal;
  await localnet.control.pace();
  await eventually(page, () => isHome(page));
  // Compared as a difference, since the recipient may hold tokens already. Paying twice would give
  // 20_000_000n.
  await expect.poll(() => dollarsOf(localnet, alice) - before).toBe(10_000_000n);
  expect(await answers(page)).toEqual([true, true]);
  await expect(alerts(page)).toHaveCount(0);
});

test('a name that has changed hands while the phone was away is paid no more', async ({ localnet, page }) => {
  await composePayment(page, { to: 'alice.ton', amount: '1' });
  await expect(button(page, 'Confirm')).toBeVisible();
  // The name was resolved when the payment was composed. It now points to somebody else, so what
  // the screen holds is out of date by the time the user returns.
  await localnet.control.name({ name: 'alice', address: `${boris}` });
  await leaveFor(page, 6);
  await expect(alerts(page)).toContainText('Invalid domain');
});

test('while the node is down nothing more is signed, also after a restart', async ({ localnet, page }) => {
  const order = { messages: [payment(alice, '2', 'Down')] };
  // So many refusals do not run out within the test; the fault lasts until it is set again with
  // `times: 0`.
  await localnet.control.fault({ path: '/send', status: 503, times: 1e6 });
  await open(page, order);
  await confirmPayment(page);
  // The note beside "Confirm" comes first.
  await eventually(page, shows(page, 'Not confirmed yet'), 3000);
  await expect(alerts(page)).toHaveCount(0);
  await eventually(page, () => expect(alerts(page)).toContainText('Not confirmed yet', { timeout: 300 }), 3000);
  await press(page, 'OK');
  await eventually(page, () => isHome(page));

  // After a reload the app can know of the pending transfer only from what it stored before, and
  // it must still refuse to sign the same order again.
  await page.reload();
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await open(page, order);
  await confirmPayment(page);
  await expect(page.getByText('An earlier transfer is not confirmed yet')).toBeVisible();
  await press(page, 'OK');
  await press(page, 'Back');

  await localnet.control.fault({ path: '/send', times: 0 });
  await expect(page.getByText('Your transfer went through')).toBeVisible({ timeout: 60_000 });
  // One entry, although the order was confirmed twice: the stored transfer went out once the node
  // was back, and the second confirmation had signed nothing.
  await expect.poll(() => received(localnet, alice, 'Down')).toEqual([toNano('2')]);
});

test('a failure takes the place of "Not confirmed yet", and the caller hears no', async ({ localnet, page }) => {
  await localnet.control.fault({ path: '/send', status: 503, times: 1e6 });
  await open(page, { messages: [payment(alice, '2', 'Late')], withCallback: true });
  await confirmPayment(page);
  await eventually(page, () => expect(alerts(page)).toContainText('Not confirmed yet', { timeout: 300 }), 3000);
  // The node still refuses while the network's time jumps ahead, which turns the open outcome into
  // a failure. The old alert must be replaced, not covered, hence the count of zero below.
  localnet.world.advance(400);
  await eventually(page, shows(page, 'Failed to send transaction'));
  await expect(page.getByText('Not confirmed yet')).toHaveCount(0);
  await press(page, 'OK');
  await eventually(page, () => isHome(page));
  expect(await answers(page)).toEqual([false]);
});

test('a full device posts nothing, and a batch that leaves in part says so', async ({ localnet, page }) => {
  // There is no such workchain.
  const unpayable = payment(new Address(5, boris.hash), '1', 'Part');
  await open(page, { messages: [payment(alice, '1', 'Part'), unpayable], withCallback: true });
  // A handle keeps the original function inside the page. A function cannot be passed out by value
  // and back, and it is needed to make the storage work again.
  const setItem = await page.evaluateHandle(() => Storage.prototype.setItem);
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('The quota has been exceeded', 'QuotaExceededError');
    };
  });
  await confirmPayment(page);
  await expect(page.getByText('Failed to send transaction')).toBeVisible();
  await press(page, 'OK');
  // A transfer that could not be noted on the device must not leave it, as nothing would remember
  // it after a restart.
  expect(await localnet.control.requests()).not.toHaveProperty('/send');

  // `void` keeps the prototype from being returned, which `evaluate` would otherwise try to
  // serialise.
  await page.evaluate((setItem) => void Object.assign(Storage.prototype, { setItem }), setItem);
  await confirmPayment(page);
  await eventually(page, shows(page, 'Only 1 of 2 transfers were sent'));
  // One answer after two confirmations: the failure left the screen open and so told the caller
  // nothing, and a batch that left in part counts as a yes.
  expect(await answers(page)).toEqual([true]);
  await press(page, 'OK');
  await eventually(page, () => isHome(page));
  await expect.poll(() => received(localnet, alice, 'Part')).toEqual([toNano('1')]);
});

test('tokens that an earlier transfer is taking are not signed away again', async ({ localnet, page }) => {
  const order = { messages: [dollars(localnet, alice, 1_000_000_000n)] };
  await open(page, order);
  // With the blocks stopped, the first transfer of 1000 USDT is still pending when the same order
  // is opened again, so the balance on the chain does not show yet that the tokens are going.
  await localnet.control.pace({ ms: 0 });
  await confirmPayment(page);
  await expect.poll(() => stack(page)).toEqual(['Home']);
  await open(page, order);
  await confirmPayment(page);
  await localnet.control.blocks();
  await eventually(page, shows(page, 'Not enough tokens'));
});

test('whoever backs out of a transfer that is posted already hears so, and pays it only once', async ({ page }) => {
  const answer = Promise.withResolvers<void>();
  // The request is held until `answer` is resolved. The browser has issued it, which is enough for
  // `posted`, but the node has not seen it when the user presses "Back".
  await page.route('**/send', (route) => answer.promise.then(() => route.continue()));
  await composePayment(page, { to: alice.toString(), amount: '1' });
  const posted = page.waitForRequest(/\/send$/);
  await confirmPayment(page);
  await posted;
  await press(page, 'Back');
  await press(page, 'Continue');
  await confirmPayment(page);
  await expect(page.getByText('An earlier transfer is not confirmed yet')).toBeVisible();
  await press(page, 'OK');
  answer.resolve();
  await eventually(page, shows(page, 'Your transfer went through'));
});

test('two payments between blocks both arrive, and a double tap pays once', async ({ localnet, page }) => {
  await open(page, { messages: [payment(alice, '1', 'Twice')] });
  await localnet.control.pace({ ms: 0 });
  // A trial click waits until the button can be clicked, without clicking it. The two calls below
  // skip such checks, and both run in one go in the page, leaving no pause between the taps.
  await button(page, 'Confirm').click({ trial: true });
  await button(page, 'Confirm').evaluate((element: HTMLElement) => [element.click(), element.click()]);
  await enterPasscode(page, '1234');
  await expect.poll(() => stack(page)).toEqual(['Home']);

  await open(page, { messages: [payment(alice, '2', 'Twice')], withCallback: true });
  await confirmPayment(page);
  await expect(button(page, 'Confirm')).toHaveAttribute('aria-busy', 'true');
  await localnet.control.pace();
  await eventually(page, () => isHome(page));
  // The newest comes first. A single entry of 1 shows that the double tap paid once, and the entry
  // of 2 that the second order waited for the first instead of replacing it.
  await expect.poll(() => received(localnet, alice, 'Twice')).toEqual([toNano('2'), toNano('1')]);
});

test('a batch shows where all goes, and its caller hears the outcome after the screen has gone', async ({
  localnet,
  page,
}) => {
  const messages = [payment(alice, '1', 'First'), payment(boris, '2', 'Second'), dollars(localnet, boris, 5_000_000n)];
  await open(page, { messages, withCallback: true });
  // The sum of what the three messages carry: 1 + 2 + 0.1, the last being the coins attached to
  // the token transfer.
  await expect(page.getByText('-3.1 REZA')).toBeVisible();
  await expect(page.getByText('-5 USDT').first()).toBeVisible();
  await button(page, /^-5 USDT/).click();
  // The message itself is addressed to the sender's token wallet, so the recipient shown here has
  // to be read from its body.
  await expect(page.getByRole('group', { name: 'To', exact: true })).toContainText(boris.toString().slice(0, 10));

  await localnet.control.pace({ ms: 0 });
  const posted = page.waitForRequest(/\/send$/);
  await confirmPayment(page);
  await posted;
  await press(page, 'Back');
  await expect(button(page, 'Confirm')).toHaveCount(0);
  // The screen is gone, but no block has settled the transfer, so the caller must not have heard
  // anything yet.
  expect(await answers(page)).toEqual([]);

  await localnet.control.pace();
  await eventually(page, async () => expect(await answers(page)).toEqual([true]));
  // The whole batch is one transaction with three messages in the order they were given. The third
  // has no plain comment, so the token amount is read from it instead.
  const { outMessages } = transactionsOf(localnet, me).find((one) => one.outMessages.length === 3)!;
  expect(outMessages.map(({ body }) => readComment(body) ?? readJettonTransfer(body)?.amount)).toEqual([
    'First',
    'Second',
    5_000_000n,
  ]);
});

test('a body that cannot be read is never shown as a plain payment', async ({ page }) => {
  const plain = payment(alice, '0.05', 'Plain');
  await open(page, { messages: [plain] });
  await expect(page.getByText('Smart contract operation')).toHaveCount(0);
  await press(page, 'Back');

  // A text comment begins with 32 zero bits. Any other number at the start is an operation for the
  // receiving contract, so this must not pass for the plain payment above, though target and
  // amount are the same.
  const call = { ...plain, payload: beginCell().storeUint(0x12345678, 32).endCell().toBase64() };
  await open(page, { messages: [call], text: 'Refund from Quillon' });
  await expect(page.getByText('Smart contract operation')).toBeVisible();
  await expect(page.getByRole('group', { name: 'Message' })).toHaveText(/It is not sent.*Refund from Quillon/);
});

test('after a refusal Confirm works again, and closing answers no', async ({ localnet, page }) => {
  const order = { messages: [payment(alice, '1', 'Again')], withCallback: true };
  await open(page, order);
  await press(page, 'Back');
  await expect.poll(() => answers(page)).toEqual([false]);

  // The fault runs out after four requests, which leaves a working node for the second "Confirm".
  await localnet.control.fault({ path: '/send', status: 400, times: 4 });
  await open(page, { ...order, source: { type: 'tonconnect', returnStrategy: encodeURIComponent('tg://back?a=b') } });
  // The replacement writes the address into the window's name, where the test can read it, and
  // returns the window, so the caller sees an opening that succeeded.
  await page.evaluate(() => Object.assign(window, { open: (url: string) => Object.assign(window, { name: url }) }));
  await confirmPayment(page);
  await eventually(page, shows(page, 'Failed to send transaction'));
  await press(page, 'OK');
  // Still the answer of the first order alone: a failure with the screen open is not final, since
  // the user can confirm again.
  expect(await answers(page)).toEqual([false]);

  await confirmPayment(page);
  await eventually(page, () => isHome(page));
  expect(await answers(page)).toEqual([false, true]);
  expect(await page.evaluate(() => window.name)).toBe('tg://back?a=b');
  await expect.poll(() => received(localnet, alice, 'Again')).toEqual([toNano('1')]);
});

test('the first transfer of a mintless jetton is signed with its claim and its state', async ({ localnet, page }) => {
  const { address: jetton } = await localnet.control.jetton({ name: 'Early Bird', symbol: 'BIRD', usd: 1 });
  await localnet.control.blocks();
  await localnet.control.fund({ address: me.toString(), jetton, amount: '4000000000', unclaimed: true });
  await eventually(page, async () => expect(await page.getByText('Early Bird').count()).toBeGreaterThan(0), 20_000);

  await composePayment(page, { to: alice.toString(), asset: /BIRD/, amount: '3' });
  await expect(page.getByText('-3 BIRD')).toBeVisible();
  await confirmPayment(page);
  const sent = () => transactionsOf(localnet, me).flatMap(({ outMessages }) => outMessages.filter(({ init }) => init));
  await expect.poll(() => sent().length).toBe(1);
  const { info, init, body } = sent()[0]!;
  expect(info).toMatchObject({ bounce: true });
  // The state has to match what the local network computes for this owner and jetton, as a
  // contract's address follows from its initial state.
  expect(init?.data?.toBase64()).toBe(jettonWalletInit(Address.parse(jetton), me).data.toBase64());
  const { amount, customPayload } = readJettonTransfer(body)!;
  // Past the 32-bit operation number come the owner and the full claim. The claim is for all 4
  // BIRD although 3 are sent: the amounts have nine decimals.
  const claim = customPayload!.beginParse().skip(32);
  expect([amount, claim.loadAddress(), claim.loadCoins()]).toEqual([3_000_000_000n, me, 4_000_000_000n]);
});

test("the relay's commission is told, also where a link attaches no coins, and more than a dollar is pointed out", async ({
  localnet,
  page,
}) => {
  // The amount is 5 USDT in millionths, and the link asks for no coins to be attached.
  const link = `ton://transfer/${alice}?jetton=${dollarMaster.mainnet}&amount=5000000&fee-amount=0`;
  const unusual = page.getByText('Gas is higher than usual');
  const read = async (fee: string) => {
    await page.evaluate((link) => testHook.openLink(link), link);
    await press(page, 'Continue');
    await expect(page.getByRole('group', { name: 'Gas fee' })).toContainText(fee);
  };
  await read('0.05 USDT');
  await expect(unusual).toHaveCount(0);
  // In the same millionths this is 400 USDT. The reload that follows makes the app start afresh,
  // so that it does not go by the commission it read before.
  await localnet.control.relay({ commission: '400000000' });
  await page.reload();
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await read('400 USDT');
  await expect(unusual).toBeVisible();
});

test('old wallets are emptied, also when an answer is lost, and dust is not burnt', async ({ localnet, page }) => {
  const { v1R1, v3R2, v4R2 } = sampleWallets;
  const balanceOf = (address: Address) => accountOf(localnet, address).balance;
  // The same key under another contract version gives another address. It gets 0.002 of a coin,
  // too little to be worth moving, and must keep exactly that.
  const dusty = WalletContractV2R1.create({ workchain: 0, publicKey: v1R1.keys.publicKey }).address;
  await localnet.control.fund({ address: dusty.toString(), amount: '2000000' });
  await expect.poll(() => balanceOf(dusty)).toBe(2_000_000n);
  await localnet.control.lose({ path: '/send' });

  await page.evaluate(() => testHook.open('Migration'));
  for (const amount of ['3 REZA', '12.5 REZA']) await expect(page.getByText(amount, { exact: true })).toBeVisible();
  await press(page, 'Start');
  await enterPasscode(page, '1234');
  await eventually(page, () => isHome(page));
  await expect(alerts(page)).toHaveCount(0);
  expect([v1R1, v3R2, v4R2].map(({ wallet }) => balanceOf(wallet.address))).toEqual([0n, 0n, 0n]);
  expect(balanceOf(dusty)).toBe(2_000_000n);
  // A lower bound and not a sum, because the fees of the transfers are taken out of what arrives.
  await expect.poll(() => balanceOf(me)).toBeGreaterThan(toNano('266.4'));
});

test('no tap that was meant for something else confirms a payment', async ({ page }) => {
  // Asks the page which element lies on top at the centre of the button. A child of the button
  // counts as the button; a screen or toast above it does not.
  const takesTaps = () =>
    button(page, 'Confirm').evaluate((element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    });
  await open(page, { messages: [payment(alice, '200', 'Beneath')] });
  await expect.poll(takesTaps).toBe(true);
  await open(page, { messages: [payment(boris, '1', 'On top')] });
  await expect(page.getByText('On top')).toBeVisible();

  // The clock can only be paused at a later moment, so one five seconds ahead is chosen. From
  // there time moves by `runFor` alone, and the state 400 ms after the upper screen has gone can
  // be checked without a race.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 5000));
  await page.evaluate(() => testHook.back());
  await expect(page.getByText('On top')).toBeHidden();
  await page.clock.runFor(400);
  expect(await takesTaps()).toBe(false);
  await page.clock.resume();
  await expect.poll(takesTaps).toBe(true);

  // Nor does a tap on a toast that lies over the button.
  await button(page, /^To\b/).click();
  await expect(page.getByText('Wallet address copied')).toBeVisible();
  expect(await takesTaps()).toBe(false);
  await expect.poll(takesTaps).toBe(true);
});
