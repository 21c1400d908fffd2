/*
 * Drives the wallet's swap feature end to end: quotes, orders at an exchange, their deposits and
 * payouts, and the exchange pages shown inside the app. The tests act on the app through its
 * screens and `testHook`, steer the simulated exchange, relay and chains through
 * `localnet.control`, and then read balances from the simulated chains rather than trust what the
 * app displays. The short helpers at the top carry a test from consent to quote, order screen and
 * deposit, and each expects the screen that the one before it leaves open. Much of the rest is
 * about money going out once: faults, delays and reloads are placed between two steps, and the
 * deposit address must still hold exactly the amount of the order.
 */
import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { fromNano, toNano } from '@/ton/coins';
import { internal } from '@/ton/tlb/message';
import { WalletVersions } from '@/ton/wallets/versions';
import { hardwareAccounts } from '../localnet/hardware/models';
import { appOrigin } from '../localnet/hosts';
import { people, sampleWallets, sendFrom } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { solanaChain } from '../localnet/solana/SolanaChain';
import { solanaPeople } from '../localnet/solana/seed';
import { mints, readTokenAccount, tokenAccountOf } from '../localnet/solana/tokens';
import type { Localnet } from '../localnet/start';
import { placeOrder } from '../src/testing/exchange';
import { accountOf, dollarsOf } from '../src/testing/onChain';
import { setVisibility } from './support/device';
import { connectAgain, openLedgerHome, pressOnLedger } from './support/hardware';
import { findRow, openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { followLink, pressOnSite, site } from './support/pages';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment, expectHome, field } from './support/send';

/**
 * Most orders below pay out to this wallet. `placeOrder` and `held` take it as text, hence the
 * `${me}` in many places.
 */
const me = sampleWallets.v5R1.wallet.address;
/**
 * The order matters: `testHook.selectWallet` goes by index, so 0 is the wallet that `me` belongs
 * to and 1 is the v4R2 one.
 */
const twoWallets = { wallets: [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }] };

test.describe.configure({ timeout: 180_000 });
test.beforeEach(async ({ localnet }) => {
  // The expected payouts depend on this price. They fit the value in dollars less 1 %, less
  // another 0.1: 25 TON are 50 dollars, then 49.5, then 49.4; 30 TON give 59.3 and 200 TON give
  // 395.9. With another price here those figures change in nearly every test.
  await localnet.control.price({ usd: 2 });
});

/**
 * Screens under the top one keep their texts in the document, so without the filter a covered
 * screen could satisfy an expectation. `exact` counts for strings; a regular expression matches as
 * it is written.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text, { exact: true }).filter({ visible: true });
const line = (page: Page, name: string) => page.getByRole('group', { name, exact: true });
/**
 * One for each order in the list on the home screen. With several orders a click needs `first`,
 * `nth` or `last`, because Playwright refuses to click a locator that matches more than one
 * element.
 */
const row = (page: Page) => button(page, /^Deposit /);
const tick = (page: Page, name: RegExp) => page.getByRole('checkbox', { name }).click();
/**
 * From the bottom screen to the top one. It polls, since a press returns before the next screen
 * has come up.
 */
const expectStack = (page: Page, ...names: string[]) => expect.poll(() => stack(page)).toEqual(names);
/**
 * Orders come in the order in which they were made, so the last is the newest. There has to be one
 * already.
 */
const newestOrder = async ({ control }: Localnet) => (await control.exchangeOrders()).at(-1)!;
/**
 * In millionths of a dollar. An owner without a token account counts as holding 0, so a deposit
 * address can be read before anything has reached it.
 */
const usdcOf = ({ world }: Localnet, owner: string) =>
  readTokenAccount(solanaChain(world).machine, tokenAccountOf(owner, mints.usdc))?.amount ?? 0n;
/** An open order stays as it is, and only a press asks for its details. */
const hideNews = ({ control }: Localnet) =>
  control.fault({ path: '/changelly/transactions', status: 503, times: Infinity });
/**
 * The address names the wallet that the link is meant for. It is given apart from the order's id,
 * so the two can disagree, which the test with the hardware wallet makes use of.
 */
const openLink = (page: Page, id: string, address: Address) =>
  page.evaluate(
    (link) => testHook.openLink(link),
    `https://quillon.test/changelly/transaction/${id}?address=${address}`,
  );

/**
 * Works only where consent is really asked for: if the screen doesn't come up, the first
 * expectation fails. Calling it therefore also proves that an earlier consent wasn't remembered.
 */
async function consent(page: Page, { forGood = false } = {}) {
  await expect(button(page, 'Continue')).toBeDisabled();
  if (forGood) await tick(page, /show it again/);
  await tick(page, /I have read/);
  await press(page, 'Continue');
}

/** From the list of assets to the amount's estimate. */
async function quote(page: Page, get: RegExp, give: RegExp, amount: string) {
  // `last` takes the match furthest down the document, so that a row of the same name in a screen
  // underneath doesn't make the click ambiguous. The asset to get is chosen first, then the one to
  // give.
  await button(page, get).last().click();
  await expect(shown(page, 'Choose crypto')).toBeVisible();
  await button(page, give).last().click();
  await field(page, 'Give').fill(amount);
}

/**
 * The names have to be given in the order of the page. A list in `toHaveText` must match the found
 * buttons one to one, so this also proves which of the four are missing: `expectButtons(page,
 * 'Contact support')` says that "Send" is gone.
 */
async function expectButtons(page: Page, ...names: string[]) {
  await expect(shown(page, 'You get')).toBeVisible();
  await expect(button(page, /^(Send|Continue|Close order|Contact support)$/)).toHaveText(names);
}

/**
 * From an order's screen, with the default PIN code. It returns once the code is entered and
 * doesn't wait for the outcome, so callers look at the stack, an alert or the chain next.
 */
async function payDeposit(page: Page) {
  await press(page, 'Send');
  await press(page, 'Continue');
  await confirmPayment(page);
}

test('an order is made, paid and followed to its payout, and consent is asked until it is given for good', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const before = dollarsOf(localnet, me);
  // The first round gives consent for this once, so the second is asked again and ticks the box
  // that ends the asking. After that "Swap" has to lead straight to the assets, or `quote` finds
  // no row to press.
  for (const forGood of [false, true]) {
    await press(page, 'Swap');
    await press(page, 'Changelly');
    await consent(page, { forGood });
    await page.evaluate(() => testHook.open('Home'));
  }
  await page.evaluate(() => testHook.open('Swap'));
  await quote(page, /^USD[T₮] /, /^TON TON/, '10');
  await expect(shown(page, 'Minimum amount: 15.6')).toBeVisible();
  await expect(button(page, 'Continue')).toBeDisabled();

  // The estimate for 20 comes after the one for 200.
  await localnet.control.fault({ path: '/changelly/estimate', delay: 4000 });
  // The wait has to begin before the typing, or the request could pass unnoticed. The closing
  // quote in the pattern keeps "200" from matching.
  const late = page.waitForRequest((request) => request.postData()?.includes('"amount":"20"') === true);
  await field(page, 'Give').fill('20');
  // 200 is typed only when the question about 20 is on its way, so that both are open at the same
  // time.
  const lateRequest = await late;
  await field(page, 'Give').fill('200');
  await expect(field(page, 'Get')).toHaveValue('395.9');
  // Once the late answer is in, the page's clock gets a moment to act on it. Without these two
  // steps the last expectation could pass before the outdated estimate had any chance to overwrite
  // 395.9.
  await (await lateRequest.response())?.finished();
  await page.clock.runFor(100);
  await expect(field(page, 'Get')).toHaveValue('395.9');

  await field(page, 'Give').fill('25');
  await expect(field(page, 'Get')).toHaveValue('49.4');
  // The rate is the plain price, 2, while the amount above it has the fees taken off: 49.4 rather
  // than 50.
  await expect(line(page, 'Ex. rate')).toContainText('1 TON (TON) = 2 USDT (TON)');

  // The price falls while the phone is away, and the first question after it is lost.
  await setVisibility(page, 'hidden');
  await localnet.control.price({ usd: 1.5 });
  // The page and the simulated world have separate clocks. Both move by two hours, 7200 seconds,
  // so that they still agree afterwards.
  await page.clock.fastForward('02:00:00');
  await localnet.control.clock({ advance: 7200 });
  await localnet.control.fault({ path: '/changelly/estimate', status: 503 });
  await setVisibility(page, 'visible');
  // As long as the new estimate is missing, the old one must not be accepted. Then 25 TON at 1.5
  // are 37.5 dollars, less 1 % 37.125, less 0.1 37.025, shown as 37.02.
  await expect(button(page, 'Continue')).toBeDisabled();
  await expect(field(page, 'Get')).toHaveValue('37.02');
  await localnet.control.price({ usd: 2 });
  // Nothing is typed here: an open quote has to renew itself within these 31 seconds to follow the
  // price back up.
  await page.clock.fastForward(31_000);
  await expect(field(page, 'Get')).toHaveValue('49.4');

  // The first press ends in an error and the second goes through. Together they must leave a
  // single order, so repeating the request may not create another.
  await localnet.control.lose({ path: '/changelly/transaction/create', status: 502 });
  await press(page, 'Continue');
  await expect(shown(page, 'Check your internet connection')).toBeVisible();
  await press(page, 'Continue');
  await expectStack(page, 'Home', 'ChangellyOrder');
  expect(await localnet.control.exchangeOrders()).toHaveLength(1);
  await expect(shown(page, 'Send TON to deposit your account')).toBeVisible();
  await expect(line(page, 'Ex. rate')).toContainText('1 TON (TON) = 2 USDT (TON)');

  // Keeps the exchange from taking notice of the deposit, so that the state between payment and
  // payout lasts long enough to be looked at.
  await localnet.control.exchangePause();
  await payDeposit(page);
  await expectHome(page);
  // The exchange hasn't seen the money yet.
  await expect(row(page)).toContainText('+49.4 USDTOn the way');
  const { payinAddress } = await newestOrder(localnet);
  // Exactly 25: the network's fees are paid on top and not out of the deposit.
  await expect.poll(() => accountOf(localnet, Address.parse(payinAddress)).balance).toBe(toNano('25'));
  await localnet.control.exchangePause({ stop: true });
  // The inner timeout is short so that a failed look ends soon and the check can be repeated.
  await eventually(page, () => expect(row(page)).toContainText('Payment successful', { timeout: 200 }));
  // USDT has six decimals, so this is 49.4, the amount that was promised.
  expect(dollarsOf(localnet, me) - before).toBe(49_400_000n);

  // What comes to the exchange's address later is lost.
  await openHistory(page);
  await (await findRow(page, /-25\sREZA/)).click();
  await expect(page.getByRole('heading', { name: 'Sent', exact: true })).toBeVisible();
  await expect(button(page, 'Send again')).toHaveCount(0);
  await page.evaluate(() => testHook.back());
  await page.getByRole('tablist').getByText('Settings').click();
  await press(page, 'Contacts');
  // Waits until the list has something in it. An empty screen would satisfy the count of 0 below
  // without proving anything.
  await expect(button(page, /Add$/).first()).toBeVisible();
  // The same address reads differently as bounceable and as non-bounceable, down to its last
  // characters. Either ending would give the deposit address away.
  const ends = [true, false].map((bounceable) => Address.parse(payinAddress).toString({ bounceable }).slice(-4));
  await expect(button(page, /Add$/).filter({ hasText: new RegExp(ends.join('|')) })).toHaveCount(0);
});

test('no number of orders that strangers make for the wallet hides the one that was made here', async ({
  localnet,
  openPage,
}) => {
  await localnet.control.exchangePause();
  const page = await openHome(openPage);
  await page.evaluate(() => testHook.open('Swap'));
  await consent(page);
  await quote(page, /^USD[T₮] /, /^TON TON/, '30');
  await press(page, 'Continue');
  await expectButtons(page, 'Send', 'Close order');
  await page.evaluate(() => testHook.open('Home'));
  // These four orders are newer than the one made in the app. The list shows four of the five, and
  // the app's own, recognised by its 59.3, has to stay first although it is the oldest.
  for (let count = 0; count < 4; count++) await placeOrder(localnet, { wallet: `${me}` });
  await eventually(page, () => expect(button(page, 'Show more (1)')).toBeVisible({ timeout: 200 }));
  await expect(row(page)).toContainText(['59.3 USDT', '49.4 USDT', '49.4 USDT', '49.4 USDT']);

  // Also once it is paid, and after a restart.
  await row(page).first().click();
  await payDeposit(page);
  await expectHome(page);
  // A reload drops what the page holds in memory, so the order's precedence has to come from what
  // the device has stored.
  await page.reload();
  await expect(row(page)).toHaveCount(4);
  await expect(row(page).first()).toContainText('On the way');
});

test('deposits in USDT, USDC and SOL are exact, and each payout reaches its address', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const solana = solanaChain(localnet.world);
  // Readers of balances, by the exchange's name for the currency. Each answers in the currency's
  // smallest unit.
  const held = {
    ton: (owner: string) => accountOf(localnet, Address.parse(owner)).balance,
    usdton: (owner: string) => dollarsOf(localnet, Address.parse(owner)),
    sol: (owner: string) => solana.balance(owner),
    usdcsol: (owner: string) => usdcOf(localnet, owner),
  };
  const onSolana = solanaPeople.me.address;
  // What to get, what to give and how much; then who reads the deposit and what it must be; then
  // who reads the payout and what it should be. 40 dollars less the fees are 39.5, which is 19.75
  // TON at 2. `toNano` also serves for SOL, since both coins have nine decimals.
  const swaps = [
    [/^Solana /, /^USDT TON/, '40', held.usdton, 40_000_000n, () => held.sol(onSolana), 263_333_334n],
    [/^REZA /, /^USDC SOL/, '40', held.usdcsol, 40_000_000n, () => held.ton(`${me}`), toNano('19.75')],
    [/^USD Coin /, /^SOL SOL/, '0.5', held.sol, toNano('0.5'), () => held.usdcsol(onSolana), 74_150_000n],
  ] as const;

  for (const [get, give, amount, deposited, deposit, own, payout] of swaps) {
    await page.evaluate(() => testHook.open('Swap'));
    await consent(page);
    await quote(page, get, give, amount);
    await press(page, 'Continue');
    await expectStack(page, 'Home', 'ChangellyOrder');
    // Read anew in each round, because the rounds spend from and pay into the same wallets.
    const before = own();
    await payDeposit(page);
    await expectHome(page);
    await expect.poll(async () => (await newestOrder(localnet)).status, { timeout: 60_000 }).toBe('finished');
    expect(deposited((await newestOrder(localnet)).payinAddress)).toBe(deposit);
    // A wallet on TON pays a little for what it receives.
    expect(Number(own() - before) / Number(payout)).toBeCloseTo(1, 4);
  }
});

test('a paid order is never offered again: after a restart in mid-payment, another wallet, or a relay that is down', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  await control.exchangePause();
  const { payinAddress } = await placeOrder(localnet, { wallet: `${me}` });
  const page = await openHome(openPage, twoWallets);
  await row(page).click();
  await expectButtons(page, 'Send', 'Close order');
  // The relay refuses every attempt until the fault is lifted, so the deposit is signed but can't
  // reach the chain.
  await control.fault({ path: '/send', status: 503, times: Infinity });
  await control.requests();
  await payDeposit(page);
  // The restart has to come after the first attempt to send. Reloading sooner would test an order
  // that nobody has paid.
  await expect.poll(async () => (await control.requests())['/send']).toBeDefined();

  await page.reload();
  await row(page).click();
  // Nothing has arrived, yet "Send" is gone: the signed deposit may still go through, and a second
  // one would pay twice. The device has to remember that across the reload.
  await expectButtons(page, 'Contact support');
  await press(page, 'Close');

  // It goes through while neither its wallet nor its order is in sight.
  await page.evaluate(() => testHook.selectWallet(1));
  await expect(row(page)).toHaveCount(0);
  // `times: 0` lifts the fault. The waiting deposit must then go out by itself, although another
  // wallet is selected.
  await control.fault({ path: '/send', times: 0 });
  await eventually(page, () => expect(accountOf(localnet, Address.parse(payinAddress)).balance).toBe(toNano('25')));
  await eventually(page, () => expect(shown(page, /went through/)).toBeVisible({ timeout: 200 }));
  await page.reload();
  await expect(shown(page, 'Wallet 2')).toBeVisible();
  await page.evaluate(() => testHook.selectWallet(0));
  await expect(row(page)).toContainText('On the way');
  await expect(row(page).getByRole('timer')).toHaveCount(0);

  await control.fault({ path: '/changelly/', status: 503, times: Infinity });
  // Listens before the clock jumps, since the jump is what makes the page ask. Awaiting the
  // failure ensures that the app has met the outage before its order is opened.
  const failed = page.waitForResponse((response) => response.status() === 503);
  await page.clock.fastForward(6000);
  await failed;
  await row(page).click();
  await expectButtons(page, 'Contact support');
  await expect(shown(page, 'Deposit is on the way')).toBeVisible();
  await expect(page.getByRole('timer').filter({ visible: true })).toHaveCount(0);
});

test('an order is paid in full or not at all, once however slow the node is, and never after it was closed elsewhere', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  await control.exchangePause();
  // The whole balance, so an order for it leaves nothing for the network's fee and can't be paid
  // in full.
  const all = fromNano(accountOf(localnet, me).balance);
  const closed = await placeOrder(localnet, { wallet: `${me}`, amount: '30' });
  const { payinAddress } = await placeOrder(localnet, { wallet: `${me}` });
  await placeOrder(localnet, { wallet: `${me}`, amount: all });
  const page = await openHome(openPage);
  const back = () => page.evaluate(() => testHook.back());

  // The list has the newest order first: this one wants the whole balance, `nth(1)` wants 25 and
  // `last` is the one that gets closed. The calls of `placeOrder` above therefore can't be swapped
  // freely.
  await row(page).first().click();
  await press(page, 'Send');
  // The amount belongs to the order and is fixed. Sending somewhat less, as "Max" might, would
  // leave the order unpaid.
  await expect(field(page, 'Amount')).toHaveValue(all);
  await expect(field(page, 'Amount')).not.toBeEditable();
  await press(page, 'Continue');
  await press(page, 'Confirm');
  await expect(shown(page, /^Insufficient REZA/)).toBeVisible();
  await press(page, 'OK');
  await page.evaluate(() => testHook.open('Home'));

  // The relay answers late and the chain is held up as well, so the user can go back to the order
  // before anything confirms the deposit.
  await control.fault({ path: '/send', delay: 5000 });
  await control.postpone({ blocks: 20 });
  await row(page).nth(1).click();
  await payDeposit(page);
  await expect.poll(async () => (await control.requests())['/send']).toBeDefined();
  await back();
  await back();
  // No server has answered yet, and still nothing asks for a second deposit.
  await expect(shown(page, 'Deposit is on the way')).toBeVisible();
  await expectButtons(page, 'Contact support');
  const notice = page.getByRole('dialog', { name: 'Your transfer went through' });
  await notice.getByRole('button').click();
  await expect(notice).toHaveCount(0);
  // Gives a second deposit, had one been sent, time to arrive. The balance must still be 25 and
  // not 50.
  await control.blocks({ count: 5 });
  expect(accountOf(localnet, Address.parse(payinAddress)).balance).toBe(toNano('25'));

  await page.reload();
  await row(page).last().click();
  await control.fault({ path: '/changelly/transaction/details', status: 503, body: { error: 'Not now' } });
  await press(page, 'Send');
  await expect(shown(page, 'Not now')).toBeVisible();
  await press(page, 'Send');
  await press(page, 'Continue');
  // The confirmation has to be open before the answers change. Otherwise "Send" would already be
  // refused, and the check made at the moment of payment would go untested.
  await expect(button(page, 'Confirm')).toBeVisible();
  const unknown = { ok: false, error: 'Order not found', message: '' };
  await control.fault({ path: '/changelly/transaction/details', status: 200, body: unknown, times: 1e6 });
  await confirmPayment(page);
  await expect(shown(page, 'This one was not sent')).toBeVisible();
  await press(page, 'OK');
  // A silent exchange takes nothing back.
  await control.fault({ path: '/changelly/transaction/details', times: 0 });
  // No answer counts like a bad one: as long as the exchange doesn't confirm that the order is
  // open, the money stays.
  await control.fault({ path: '/changelly/transaction/details', status: 503, times: 1e6 });
  await confirmPayment(page);
  await expect(shown(page, 'This one was not sent')).toBeVisible();
  await press(page, 'OK');
  await back();
  await back();
  await control.fault({ path: '/changelly/transaction/details', times: 0 });
  await press(page, 'Send');
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  // The order is closed while its confirmation is already on the screen, so what the app learned
  // on opening it is out of date.
  await control.exchangeOrder({ id: closed.id, status: 'resolved' });
  await control.fault({ path: '/changelly/transaction/details', status: 503 });
  await confirmPayment(page);
  await expect(shown(page, 'This one was not sent')).toBeVisible();
  await press(page, 'OK');
  await back();
  await back();
  await expect(shown(page, 'Deposit failed')).toBeVisible();
  await expectButtons(page, 'Contact support');
});

test('an order asks for what the exchange wants now, and is in sight however late that lists it', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  await control.exchangePause();
  const page = await openHome(openPage, twoWallets);
  const copies = button(page, /^(Amount|Address)/);
  await page.evaluate(() => testHook.open('Swap'));
  await consent(page);
  await quote(page, /^USD[T₮] /, /^TON TON/, '25');
  await expect(field(page, 'Get')).toHaveValue('49.4');
  // The exchange leaves the new order out of its first three lists. The home screen has to show it
  // all the same.
  await control.fault({ path: '/changelly/transactions', status: 200, body: { ok: true, data: [] }, times: 3 });
  await press(page, 'Continue');
  await expectButtons(page, 'Send', 'Close order');
  await page.evaluate(() => testHook.open('Home'));
  await eventually(page, () => expect(row(page)).toContainText('Waiting for transfer', { timeout: 200 }));

  const old = await newestOrder(localnet);
  const target = people.boris.wallet.address;
  const payinAddress = target.toString({ bounceable: false });
  const before = accountOf(localnet, target).balance;
  // Without this the open page could hear of the new address by itself, and the test wouldn't show
  // that the press on "Send" asks for it.
  await hideNews(localnet);
  await row(page).click();
  await expectButtons(page, 'Send', 'Close order');
  await control.exchangeOrder({ id: old.id, payinAddress });
  await press(page, 'Send');
  // The press doesn't go on to the payment when the address has changed: it shows the new one and
  // stays on the order. It takes a second press, in `payDeposit`, to pay.
  await expect(copies.last()).toContainText(payinAddress.slice(-6));
  await expectStack(page, 'Home', 'ChangellyOrder');
  await payDeposit(page);
  await expectHome(page);
  // Its contract pays a little for what it receives.
  await expect.poll(() => accountOf(localnet, target).balance).toBeGreaterThan(before + toNano('24.99'));
  // The address that the order had at first must have received nothing.
  expect(accountOf(localnet, Address.parse(old.payinAddress)).balance).toBe(0n);
  await control.fault({ path: '/changelly/transactions', times: 0 });

  const inDollars = { fromCurrency: 'usdton', toCurrency: 'ton', amount: '40' };
  const { id } = await placeOrder(localnet, { wallet: `${sampleWallets.v4R2.wallet.address}`, ...inDollars });
  await page.evaluate(() => testHook.selectWallet(1));
  // The first wallet has an order, too.
  await expect(row(page)).toContainText('19.75 TON');
  await hideNews(localnet);
  await row(page).click();
  await press(page, 'Send');
  // The refusal leaves the amount and the address in place, so the order can still be paid from
  // elsewhere. Once it is closed they have to disappear, or somebody could pay for nothing.
  await expect(shown(page, 'Not enough USDT')).toBeVisible();
  await expect(copies).toHaveCount(2);
  await control.exchangeOrder({ id, status: 'resolved' });
  await press(page, 'Send');
  await expectButtons(page, 'Contact support');
  await expect(copies).toHaveCount(0);
});

test('two phones with the same phrase pay an order once, on either chain', async ({
  localnet,
  openPage,
  openOther,
}) => {
  await localnet.control.exchangePause();
  const solana = solanaChain(localnet.world);
  // Two separate browser contexts, so neither phone can learn of the other's payment from shared
  // storage.
  const pages = [await openHome(openPage), await openHome(openOther)];
  const orders = [
    ['ton', 'ton', '25', (owner: string) => accountOf(localnet, Address.parse(owner)).balance, toNano('25')],
    ['sol', 'solana', '0.5', (owner: string) => solana.balance(owner), toNano('0.5')],
    ['usdcsol', 'solana', '40', (owner: string) => usdcOf(localnet, owner), 40_000_000n],
  ] as const;

  for (const [fromCurrency, network, amount, held, deposit] of orders) {
    const { id, payinAddress } = await placeOrder(localnet, { wallet: `${me}`, fromCurrency, network, amount });
    // Both phones reach "Confirm" before either pays. The second then acts on a screen that was
    // right when it opened and no longer is.
    for (const page of pages) {
      await openLink(page, id, me);
      await expectButtons(page, 'Send', 'Close order');
      await press(page, 'Send');
      await press(page, 'Continue');
      await expect(button(page, 'Confirm')).toBeVisible();
    }
    const [first, second] = pages as [Page, Page];
    await confirmPayment(first);
    await expect.poll(() => held(payinAddress)).toBe(deposit);
    // Whoever closes the screen before it has heard the outcome is told by an alert.
    await expect(button(first, 'Confirm')).toHaveCount(0);
    // The second phone has to find the first one's deposit and report it as done. The unchanged
    // balance further down proves that it sent nothing of its own.
    await confirmPayment(second);
    await expect(shown(second, 'Your transfer went through')).toBeVisible();
    await press(second, 'OK');
    // One step back from the confirmation and one from the send screen, to the order below them.
    for (let screen = 0; screen < 2; screen++) await second.evaluate(() => testHook.back());
    await expectButtons(second, 'Contact support');
    expect(held(payinAddress)).toBe(deposit);
    for (const page of pages) await page.evaluate(() => testHook.open('Home'));
  }
});

test('an order whose deposit the nodes took and forgot can still be paid', async ({ localnet, openPage }) => {
  const { control } = localnet;
  await control.exchangePause();
  const wanted = { wallet: `${me}`, fromCurrency: 'sol', network: 'solana', amount: '0.5' };
  const { id, payinAddress } = await placeOrder(localnet, wanted);
  // Both nodes have to be covered, or the transaction could reach the chain through the other one.
  // They claim to have taken it, and it goes no further.
  const paths = ['provider', 'public'].map((node) => `/solana-rpc/${node}/mainnet/sendTransaction`);
  for (const path of paths) await control.fault({ path, status: 200, body: { result: 'taken' }, times: Infinity });
  const page = await openHome(openPage);
  await openLink(page, id, me);
  await expectButtons(page, 'Send', 'Close order');
  await payDeposit(page);
  await eventually(page, () => expect(shown(page, 'Not confirmed yet')).toBeVisible({ timeout: 300 }));
  await press(page, 'OK');
  await openLink(page, id, me);
  // The outcome is open, so the order can't be paid again yet.
  await expectButtons(page, 'Contact support');

  // A Solana transaction is valid for 150 blocks after the blockhash that it names. Beyond that
  // the first one can't land any more, and offering "Send" again carries no risk of paying twice.
  await control.solanaSlots({ count: 150 });
  await eventually(page, () => expect(shown(page, /^0\.5 SOL to/)).toBeVisible({ timeout: 300 }));
  await press(page, 'OK');
  for (const path of paths) await control.fault({ path, times: 0 });
  await expectButtons(page, 'Send', 'Close order');
  await payDeposit(page);
  await expectHome(page);
  // 0.5 and not 1: of the two attempts just the second has arrived.
  expect(solanaChain(localnet.world).balance(payinAddress)).toBe(toNano('0.5'));
});

test('an order is closed once the relay agrees, and one that runs out loses "Send"', async ({ localnet, openPage }) => {
  await placeOrder(localnet, { wallet: `${me}`, amount: '30' });
  await placeOrder(localnet, { wallet: `${me}` });
  const page = await openHome(openPage);
  await row(page).first().click();
  // The user thinks better of it while the relay is asked.
  const path = '/changelly/transaction/details';
  const details = async () => (await localnet.control.requests())[path] ?? 0;
  const before = await details();
  await localnet.control.fault({ path, delay: 1000 });
  await press(page, 'Close order');
  await press(page, 'Yes, I agree to close the order');
  // Escape may come only after the request is out. Pressed sooner, it would cancel a question that
  // had not been put to the relay.
  await expect.poll(details).toBe(before + 1);
  await page.keyboard.press('Escape');
  const question = button(page, 'Yes, I agree to close the order');
  await expect(question).toHaveCount(0);
  // Opens the question again, and presses only while it isn't there, so that a repeat doesn't
  // click at what the dialog covers.
  await expect(async () => {
    if (!(await question.isVisible())) await button(page, 'Close order').click({ timeout: 300 });
    await expect(question).toBeVisible({ timeout: 300 });
  }).toPass();
  // The answer arrived after the user had backed out, so it must not close the order.
  expect((await localnet.control.exchangeOrders()).map(({ status }) => status)).toEqual(['waiting', 'waiting']);
  await localnet.control.fault({ path: '/changelly/transaction/resolve', status: 500, body: { error: 'Not now' } });
  await press(page, 'Yes, I agree to close the order');
  await expect(shown(page, 'Not now')).toBeVisible();
  await press(page, 'Yes, I agree to close the order');
  await expectHome(page);
  await expect(row(page).first()).toContainText('Payment failed');

  await row(page).last().click();
  await expectButtons(page, 'Send', 'Close order');
  await hideNews(localnet);
  // 61 minutes on both clocks. With the lists failing, the order has to run out by the page's own
  // time.
  localnet.world.advance(3660);
  await page.clock.fastForward('01:01:00');
  await expectButtons(page, 'Close order', 'Contact support');
  await expect(shown(page, /^Send TON/)).toHaveCount(0);
  await expect(page.getByRole('timer').filter({ visible: true })).toHaveText('00:00');
});

test('the open page of an order follows a deposit that was paid elsewhere', async ({ localnet, openPage }) => {
  const { control } = localnet;
  await control.pace({ ms: 0 });
  // The wallet can't pay in bitcoin, so such an order has no "Send" and its deposit has to come
  // from elsewhere.
  const bitcoin = { fromCurrency: 'btc', network: 'bitcoin', amount: '0.01' };
  const { id } = await placeOrder(localnet, { wallet: `${me}`, ...bitcoin });
  const page = await openHome(openPage);
  await row(page).click();
  await expect(shown(page, 'Send BTC to deposit your account')).toBeVisible();
  // Leaves the question open on purpose. When the deposit is noticed it has to vanish, since
  // agreeing to it would close a paid order.
  await press(page, 'Close order');
  await control.exchangeDeposit({ id });
  await eventually(page, () => expect(shown(page, 'Deposit is on the way')).toBeVisible({ timeout: 300 }));
  await expect(button(page, 'Yes, I agree to close the order')).toHaveCount(0);
  await expectButtons(page, 'Contact support');
  await expect(button(page, /^(Amount|Address)/)).toHaveCount(0);

  // By the time of the return the exchange lists it no more.
  await control.exchangePause();
  // The order is finished but in no list, so the open page has to ask for this one order to learn
  // of it.
  await control.exchangeOrder({ id, status: 'finished' });
  await control.fault({ path: '/changelly/transactions', status: 200, body: { ok: true, data: [] }, times: Infinity });
  await eventually(page, () => expect(shown(page, 'Deposit successful')).toBeVisible({ timeout: 300 }));
});

test('an order that has been paid is not closed, though its screen was opened before', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  await control.exchangePause();
  // The two are made one after the other, and the statuses at the end of the test are compared in
  // that order.
  const [elsewhere, here] = [
    await placeOrder(localnet, { wallet: `${me}`, fromCurrency: 'btc', network: 'bitcoin', amount: '0.01' }),
    await placeOrder(localnet, { wallet: `${me}` }),
  ];
  await hideNews(localnet);
  const page = await openHome(openPage);
  // Agrees to close, and expects to be refused: the screen changes to that of a paid order instead
  // of going home.
  const close = async () => {
    await press(page, 'Close order');
    await press(page, 'Yes, I agree to close the order');
    await expectButtons(page, 'Contact support');
  };
  await openLink(page, elsewhere.id, me);
  await expectButtons(page, 'Close order', 'Contact support');
  await control.exchangeOrder({ id: elsewhere.id, status: 'confirming' });
  await close();
  await expect(shown(page, 'Deposit is on the way')).toBeVisible();

  // From another phone, and the exchange hasn't seen it.
  await openLink(page, here.id, me);
  await expectButtons(page, 'Send', 'Close order');
  // Sent straight on the chain, past the app and the exchange. It doesn't bounce, because a fresh
  // deposit address has no contract yet and the money would come back.
  const deposit = internal({ to: Address.parse(here.payinAddress), value: toNano('25'), bounce: false });
  sendFrom(localnet.world.ton.mainnet, sampleWallets.v5R1, localnet.world.now(), deposit);
  await expect.poll(() => accountOf(localnet, Address.parse(here.payinAddress)).balance).toBe(toNano('25'));
  await close();
  // The exchange still has the second order as waiting and would let it be closed. The app has to
  // see the deposit on the chain and hold back.
  expect((await control.exchangeOrders()).map(({ status }) => status)).toEqual(['confirming', 'waiting']);
});

test('a hardware wallet pays its own order on the device, and links lead to the wallet of theirs', async ({
  localnet,
  openPage,
}) => {
  const hardware = hardwareAccounts.first.wallet.address;
  await localnet.control.exchangePause();
  const page = await openLedgerHome(openPage);
  await press(page, 'Swap');
  await consent(page, { forGood: true });
  await expect(button(page, /saving account$/)).toHaveText([/^REZA/, /^USDT/]);
  await quote(page, /^USD[T₮] /, /^SOL SOL/, '1');
  await press(page, 'Continue');
  // The order wants SOL, which this wallet doesn't send, so "Continue" stands in place of "Send"
  // and leads back to the wallet's home.
  await expectButtons(page, 'Continue', 'Close order');
  await press(page, 'Continue');
  await expectStack(page, 'LedgerApp');
  await expect(row(page)).toHaveCount(1);

  const ofSoftware = await placeOrder(localnet, { wallet: `${me}` });
  await openLink(page, ofSoftware.id, me);
  // The hardware wallet was open. The link has to bring up the home of the other wallet beneath
  // its order, or the deposit would come from the wrong one.
  await expectStack(page, 'Home', 'ChangellyOrder');
  await expect(line(page, 'Wallet')).toContainText('Wallet 1 (');
  await expectButtons(page, 'Send', 'Close order');
  // The link names our wallet, and its order pays a stranger.
  await openLink(page, (await placeOrder(localnet, { wallet: `${people.alice.wallet.address}` })).id, me);
  await expect(shown(page, 'This order pays out to somebody else')).toBeVisible();
  await expectButtons(page, 'Send', 'Close order');
  const { id, payinAddress } = await placeOrder(localnet, { wallet: `${hardware}`, amount: '20' });
  await openLink(page, id, hardware);
  await expectStack(page, 'LedgerApp', 'ChangellyOrder');

  await press(page, 'Send');
  await press(page, 'Continue');
  await connectAgain(page);
  await press(page, 'Verify on Ledger');
  // The deposit address has no history.
  await press(page, 'Yes');
  await pressOnLedger(page, 'Approve');
  await eventually(page, async () => expect(await stack(page)).toEqual(['LedgerApp', 'ChangellyOrder']));
  await expect.poll(() => accountOf(localnet, Address.parse(payinAddress)).balance).toBe(toNano('20'));
  await expectButtons(page, 'Contact support');
});

test('the swap page knows the wallet and asks it to pay, and the widget keeps the back key', async ({
  localnet,
  openPage,
  context,
}) => {
  const page = await openHome(openPage);
  await press(page, 'Swap');
  await press(page, 'DeDust.io');
  await consent(page);
  // The list must match entry by entry, so a parameter that is added, dropped or moved fails the
  // test. The last two depend on the surroundings, and either value will do.
  await expect(site(page).getByRole('listitem')).toHaveText([
    `address=${me}`,
    'utm_source=quillon',
    'utm_content=extension',
    'ref=quillon',
    'lang=en',
    'currency=USD',
    /^themeStyle=(light|dark)$/,
    /^pushNotifications=(true|false)$/,
  ]);

  const answer = site(page).getByLabel('Answer');
  await pressOnSite(page, 'Send');
  await expect(button(page, 'Confirm')).toBeVisible();
  // Going back instead of confirming must still give the page an answer, or it would wait for one
  // without end.
  await page.evaluate(() => testHook.back());
  await expect(answer).toContainText('300');
  const pool = () => accountOf(localnet, people.alice.wallet.address).balance;
  const before = pool();
  await pressOnSite(page, 'Send');
  await confirmPayment(page);
  // A lower bound and not an equality, since the receiving contract takes a little out of what
  // arrives.
  await expect.poll(pool).toBeGreaterThan(before + toNano('0.99'));
  await expect(answer).toContainText('success');

  // Has to be set up before the press, as the new tab may open at once.
  const opened = context.waitForEvent('page');
  await followLink(page, 'Foreign link');
  await (await opened).waitForURL(`${appOrigin('foreignPage')}/`);
  await followLink(page, 'Close');
  await expectStack(page, 'Home', 'SelectExchange');

  await page.evaluate(() => testHook.open('Changelly'));
  await consent(page);
  await followLink(page, 'Rates');
  await expect(site(page).getByRole('heading', { name: 'Rates' })).toBeVisible();
  // The first Escape goes back within the widget, from its rates to its start. Only the next one,
  // with nothing left to go back to, closes the screen.
  await page.keyboard.press('Escape');
  await expect(site(page).getByText('fromDefault=ton')).toBeVisible();
  await page.keyboard.press('Escape');
  await expectStack(page, 'Home', 'SelectExchange');
});

test.describe('in Germany', () => {
  test.use({ locale: 'en-DE' });

  test('coins are bought for the wallet, unless the store account is in a blocked country', async ({ openPage }) => {
    const page = await openHome(openPage);
    await press(page, 'Buy');
    await consent(page);
    await expect(site(page).getByText(/^address=/)).toHaveText(`address=${me}`);
    await press(page, 'Close');
    await expect(shown(page, 'Are you sure you want to close this form?')).toBeVisible();
    // The name also matches longer ones that contain it, so `first` keeps the click unambiguous.
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click();
    await expectHome(page);

    // Written behind the app's back, so it takes the reload for the app to read it.
    await page.evaluate(() => localStorage.setItem('device', '{"storeFront":"USA"}'));
    await page.reload();
    // "Swap" shows that the buttons have been drawn. Without this wait a page that is still
    // loading would pass as one without "Buy".
    await expect(button(page, 'Swap')).toBeVisible();
    await expect(button(page, 'Buy')).toHaveCount(0);
  });
});
