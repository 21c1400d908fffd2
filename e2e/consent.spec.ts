/*
 * Runs the app against a local network and compares what it shows before a payment with what the
 * chain holds after it. A test prepares accounts, opens the app, and brings an order to the
 * confirmation by the form, a link, a scan or testHook. It then refuses, goes back or pays, and
 * where money matters it reads balances straight from localnet, not from the app. Coins are
 * counted in units of nine decimals and USDT in units of six. Screens and balances carry over
 * between the steps of a test, so their order matters.
 */
import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { WalletVersions } from '@/ton/wallets/versions';
import { localSettings } from '../localnet/appSettings';
import { hardwareAccounts } from '../localnet/hardware/models';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { dollarMaster } from '../localnet/ton/genesis';
import { registerName } from '../localnet/ton/names';
import { accountOf, dollarsOf, dollarWallet } from '../src/testing/onChain';
import { enterPasscode, fillDevice } from './support/device';
import { connectAgain, openLedgerHome } from './support/hardware';
import { expectTop, historyList, openDollars, openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment, expectHome, fillPayment, readOn } from './support/send';
import { openLink, scan } from './support/webApp';

// What the confirmation says, and what the ledger has then.
const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;
const dollars = `jetton=${dollarMaster.mainnet}`;

// The limit is in milliseconds, so a test here has 150 seconds. Tests that loop over many
// confirmations spend them all from that one limit.
test.describe.configure({ timeout: 150_000 });

/**
 * The testnet mark is a flag within the text form of an address. The account behind it is still
 * Alice's, so a payment that ignored the mark would reach her and show in the payer's balance.
 */
const forTestnet = alice.toString({ testOnly: true });
const question = 'This address is for testnet';

/**
 * Stops before "Continue", so that a typed payment and a link leave the caller at the same point.
 * With no asset given, the form keeps REZA.
 */
async function type(page: Page, asset?: RegExp): Promise<void> {
  await press(page, 'Send');
  await fillPayment(page, { to: forTestnet, asset, amount: '5' });
}

/**
 * 5000000000 units of nine decimals are 5 REZA, and 5000000 units of six decimals are 5 USDT, the
 * same 5 that the form gets.
 */
const coinsLink = `ton://transfer/${forTestnet}?amount=5000000000`;
const dollarsLink = `ton://transfer/${forTestnet}?${dollars}&amount=5000000`;
/**
 * A road is a step title and a function that leads to the screen with "Continue". The hardware
 * test walks these four; the test before it adds two scanned ones.
 */
const roads: [string, (page: Page) => Promise<void>][] = [
  ['typed, in REZA', (page) => type(page)],
  ['typed, in USDT', (page) => type(page, /^USD\S* \d/)],
  ['by link, in REZA', (page) => openLink(page, coinsLink)],
  ['by link, in USDT', (page) => openLink(page, dollarsLink)],
];

/** Presses the button that pays, answers the one question with "No", and goes home. */
async function refuse(page: Page, name: string): Promise<void> {
  // A locator is looked up anew at each use, so this one serves both passes of the loop.
  const asked = page.getByRole('dialog').filter({ hasText: question });
  // "No" leads back to the button, and not on to the keys.
  for (let time = 0; time < 2; time++) {
    // The second pass shows that a refusal is not kept as an answer: the same button asks again.
    // Waiting until no dialog is left, and not just this one, would also catch a second question
    // behind the first.
    await press(page, name);
    await asked.getByRole('button', { name: 'No', exact: true }).click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
  // The stack is read again after each step back, until one screen is left. The next road needs
  // "Send" on the home screen.
  while ((await stack(page)).length > 1) await page.evaluate(() => testHook.back());
}

test('a testnet address is asked about once on every road, and "No" pays nothing', async ({ localnet, openPage }) => {
  const me = sampleWallets.v5R1.wallet.address;
  const page = await openHome(openPage);
  const scanned: typeof roads = [
    ['scanned, in REZA', (page) => scan(page, coinsLink)],
    ['scanned, in USDT', (page) => scan(page, dollarsLink)],
  ];
  for (const [road, open] of [...roads, ...scanned]) {
    await test.step(road, async () => {
      await open(page);
      await press(page, 'Continue');
      await refuse(page, 'Confirm');
    });
  }
  // 250 REZA and 1,250 USDT are the untouched holdings. A payment of 5 would lower one of them,
  // and its network fee the coins too.
  expect([accountOf(localnet, me).balance, dollarsOf(localnet, me)]).toEqual([toNano('250'), 1_250_000_000n]);
});

test('so it is on a hardware wallet', async ({ localnet, openPage }) => {
  const me = hardwareAccounts.first.wallet.address;
  // A function, because the balances are needed twice: once before the app opens and once after
  // the last road.
  const held = () => [accountOf(localnet, me).balance, dollarsOf(localnet, me)];
  const before = held();
  const page = await openLedgerHome(openPage);
  for (const [index, [road, open]] of roads.entries()) {
    await test.step(road, async () => {
      await open(page);
      await press(page, 'Continue');
      // The device is connected on the first road only, and the later roads rely on that
      // connection.
      if (index === 0) await connectAgain(page);
      await refuse(page, 'Verify on Ledger');
    });
  }
  expect(held()).toEqual(before);
});

// The device holds two wallets of one phrase, the second of them v4R2. That one is therefore in
// use, and its 12.5 REZA must be neither listed nor moved, while v1R1 and v3R2 are not on the
// device and get emptied.
test('a migration lists and moves only what lies on wallets out of use', async ({ localnet, openPage }) => {
  const { v1R1, v3R2, v4R2 } = sampleWallets;
  const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];
  await fillDevice(openPage, { wallets });
  const page = await openPage('app');
  // Neither the service nor the chain's node answers. The second alone is enough.
  const paths = ['/balances/old', '/block/'];
  // A thousand failures outlast the app's retries, so the error stays until the fault is lifted
  // below.
  for (const path of paths) await localnet.control.fault({ path, status: 503, times: 1000 });
  await page.evaluate(() => testHook.open('Migration'));
  await eventually(page, () => expect(page.getByText('Check your internet connection').last()).toBeVisible());
  // Zero times lifts the fault for the node alone. The other path still answers 503, so the list
  // that follows is made without it.
  await localnet.control.fault({ path: '/block/', times: 0 });
  await eventually(page, () => expect(page.getByText('3 REZA', { exact: true })).toBeVisible());
  // Checked after the 3 REZA are in sight. Before the list is there, a hidden text would prove
  // nothing.
  await expect(page.getByText('12.5 REZA', { exact: true })).toBeHidden();
  await expect(page.getByText('Tokens stay at the old addresses')).toBeVisible();
  await press(page, 'Start');
  await enterPasscode(page, '1234');
  await expectHome(page);
  const left = [v1R1, v3R2, v4R2].map(({ wallet }) => accountOf(localnet, wallet.address).balance);
  // The old wallets end at exactly zero, so nothing is left behind for fees, and v4R2 keeps its
  // full sum.
  expect(left).toEqual([0n, 0n, toNano('12.5')]);
});

/**
 * The address goes as text, since an object of class Address would lose its methods on the way
 * into the page.
 */
const coins = (to: Address, amount: string) => ({ target: `${to}`, amount: toNano(amount) });

test('a batch says of each message what it sends and to whom, also of the last of 255', async ({
  localnet,
  openPage,
}) => {
  const me = sampleWallets.v5R1.wallet.address;
  const page = await openHome(openPage);
  // The body names 7,000,000 units, which is 7 USDT, and the own wallet as the one to get the
  // answer. The bit added below says that no further cell follows.
  const burn = beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(7_000_000n).storeAddress(me);
  // A burn goes to the contract that holds the user's tokens, with 0.05 REZA for its work. The row
  // must still speak of the 7 USDT, not of those coins.
  const burning = {
    ...coins(dollarWallet(localnet, me), '0.05'),
    payload: burn.storeBit(0).endCell().toBase64(),
  };
  const card = (text: string) => page.getByRole('button', { name: text, exact: true });
  // Repeats the app's short form: the first ten characters, three dots and the last four. If the
  // app changes that form, the row titles below no longer match.
  const shortened = (address: Address) => `${`${address}`.slice(0, 10)}...${`${address}`.slice(-4)}`;

  // The amounts run from 0.00100 to 0.00353, so no two rows look alike. With the payment to Boris
  // the batch has 255 messages.
  const many = Array.from({ length: 254 }, (_, index) => coins(alice, `0.00${100 + index}`));
  await page.evaluate((messages) => testHook.confirm({ messages }), [...many, coins(boris, '3')]);
  await expect(page.getByText('255 transactions')).toBeVisible();
  // One turn of the wheel may not reach the end of a long list. The short limit of 100 ms lets a
  // failed look give way to the next turn quickly.
  await expect(async () => {
    await page.mouse.move(200, 400);
    await page.mouse.wheel(0, 5000);
    await expect(card(`-3 REZA ${shortened(boris)}`)).toBeInViewport({ timeout: 100 });
  }).toPass();
  await press(page, 'Back');

  const few = [coins(alice, '1'), coins(alice, '2'), coins(boris, '3'), coins(boris, '4'), burning];
  await page.evaluate((messages) => testHook.confirm({ messages }), few);
  await expect(page.getByText('-7 USDT').first()).toBeVisible();
  await page.mouse.move(200, 400);
  await page.mouse.wheel(0, 5000);
  const titles = [`-1 REZA ${shortened(alice)}`, `-2 REZA ${shortened(alice)}`];
  titles.push(`-3 REZA ${shortened(boris)}`, `-4 REZA ${shortened(boris)}`, '-7 USDT Burn');
  for (const title of titles) await expect(card(title)).toBeVisible();
  // Taken before the payment, because Boris already has coins of his own and only the difference
  // counts.
  const before = accountOf(localnet, boris).balance;
  await confirmPayment(page);
  await expectHome(page);
  // 1,250 less the burnt 7 is 1,243 USDT. Polling here gives the network time before the balance
  // of Boris is read, which happens just once.
  await expect.poll(() => dollarsOf(localnet, me)).toBe(1_243_000_000n);
  // 3 and 4 make 7 REZA; the margin of 0.01 leaves room for fees on the way.
  expect(accountOf(localnet, boris).balance - before).toBeGreaterThan(toNano('6.99'));
});

/**
 * This is the URL-safe kind of base64, as its underscore shows, so it can stand in a link
 * unescaped.
 */
const answer = 'te6ccgEBAQEAMwAAYnNi0JwAAAAAAAAAADTEtAgA5efZM7H_LFCTLVTc7HpyrMSlScbyVH3nf880EcFoPtI';

test('a body lends a stranger no name of a service, and no order that of an answer', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  // Takes the payment as a function, so that the old balance is read before it starts. For "200"
  // it waits until Alice has gained more than 199.9 REZA.
  const expectGot = async (amount: string, pay: () => Promise<void>) => {
    const before = accountOf(localnet, alice).balance;
    await pay();
    const gotten = async () => accountOf(localnet, alice).balance - before;
    await expect.poll(gotten).toBeGreaterThan(toNano(amount) - toNano('0.1'));
  };
  // The receiver is Alice, a plain person, so the confirmation must call this body an operation
  // and not a top up, whatever the body holds.
  const topUp = { ...coins(alice, '200'), payload: 'te6cckEBAQEAFAAAI1naIBkAAAAAAAAAAFLpDt0ACOmLekQ=' };
  await page.evaluate((messages) => testHook.confirm({ messages }), [topUp]);
  await expect(page.getByText('-200 REZA')).toBeVisible();
  await expect(page.getByText('Smart contract operation')).toBeVisible();
  await expect(page.getByText(/top up/i)).toHaveCount(0);
  await expectGot('200', () => confirmPayment(page));
  await expectHome(page);

  await openLink(page, `ton://transfer/${alice}?amount=10000000000&bin=${answer}`);
  await expect(page.getByText('-10 REZA')).toBeVisible();
  // The general wording is awaited first. Only once the screen is drawn does the absence of the
  // other text mean anything.
  await expect(page.getByText('Smart contract operation')).toBeVisible();
  await expect(page.getByText('Purpose of transaction')).toHaveCount(0);
  await expectGot('10', () => confirmPayment(page));
  await expectHome(page);
  await openHistory(page);
  // The newest comes first. Both rows say plain "Sent", so the history too takes no other name
  // from the bodies.
  await expectTop(page, /^Sent-10 REZA/, /^Sent-200 REZA/);
});

test("a call to one's own name or card account warns of what it may do, also as the last of many", async ({
  localnet,
  openPage,
}) => {
  const me = sampleWallets.v5R1.wallet.address;
  const name = registerName(localnet.world.ton.mainnet, 'robin', me);
  const card = Address.parse((await localnet.control.cardAccount({ address: `${me}`, ticker: 'USDT' })).address);
  await localnet.control.blocks({ count: 1 });
  // Both calls carry this same body, so the difference between the two warnings can come only from
  // the receiver.
  const payload = beginCell().storeUint(0x487a8e81, 32).storeUint(0, 64).endCell().toBase64();
  const calls = [
    { call: { ...coins(name, '0.1'), payload }, text: 'This may sell your NFT or redirect its payments' },
    { call: { ...coins(card, '0.1'), payload }, text: 'This may pay out your card account' },
  ];
  const page = await openHome(openPage);
  // Twenty payments ahead of the call would push its row down the list, so a warning given only
  // there could be missed.
  const many = Array.from({ length: 20 }, () => coins(alice, '0.01'));
  const app = { title: 'A shop with a long name', domain: 'shop.example', url: 'https://shop.example' };
  // Two sizes, two calls and two lengths of batch make eight confirmations. The page's own size is
  // read as the list is built, before the small one is set.
  for (const viewport of [page.viewportSize()!, { width: 320, height: 568 }]) {
    await page.setViewportSize(viewport);
    for (const { call, text } of calls) {
      const warning = page.getByText(text);
      for (const messages of [[call], [...many, call]]) {
        await page.evaluate((order) => testHook.confirm(order), { messages, app });
        // A batch has it at its top, and again at the message's own row.
        await expect(warning.first()).toBeInViewport({ ratio: 1 });
        // The old warning has to be gone before the next order opens, or the next check could pass
        // on it.
        await press(page, 'Back');
        await expect(warning).toHaveCount(0);
      }
    }
  }
  // The same call to the card account, now asked for by the card's own service, must bring no
  // warning. The host comes from the settings, so it follows them if they change.
  const cardService = { title: 'Cards', domain: new URL(localSettings.NUVELA_URL).host, url: localSettings.NUVELA_URL };
  await page.evaluate((order) => testHook.confirm(order), { messages: [calls[1]!.call], app: cardService });
  await expect(page.getByText('Smart contract operation')).toBeVisible();
  await expect(page.getByText(calls[1]!.text)).toHaveCount(0);
  await press(page, 'Back');

  // Above the receiver's address the name would pass for the receiver's.
  const given = beginCell().storeUint(0x5fcc3d14, 32).storeUint(0, 64).storeAddress(boris).storeAddress(me);
  // The six zero bits stand for no custom payload, a forwarded amount of zero, which takes four
  // bits, and no forward payload.
  const gift = { ...coins(name, '0.05'), payload: given.storeUint(0, 6).endCell().toBase64() };
  await page.evaluate((messages) => testHook.confirm({ messages }), [gift, coins(alice, '1')]);
  // Gives the vertical middle of a text in pixels. The box is null for a text that is not visible,
  // so callers wait for it first.
  const middleOf = async (text: string) => {
    const { y, height } = (await page.getByText(text, { exact: true }).last().boundingBox())!;
    return y + height / 2;
  };
  await expect(page.getByText('robin.ton')).toBeVisible();
  // Less than 5 pixels between the middles means that the name stands on the line of "-1 NFT", not
  // on the receiver's.
  expect(Math.abs((await middleOf('robin.ton')) - (await middleOf('-1 NFT')))).toBeLessThan(5);
});

test('nobody gets anything who was not in sight before "Confirm"', async ({ localnet, openPage }) => {
  const me = sampleWallets.v5R1.wallet.address;
  // Sends 1 USDT to Boris and lets the token contracts return unspent coins to rest. With 200 REZA
  // attached and Alice as rest, she would get far more than the receiver whom the transfer names.
  const tokens = (amount: string, rest: Address) => ({
    ...coins(dollarWallet(localnet, me), amount),
    payload: jettonTransferBody({
      queryId: 0n,
      amount: 1_000_000n,
      destination: boris,
      responseDestination: rest,
      customPayload: null,
      forwardTonAmount: 1n,
      forwardPayload: null,
    }).toBase64(),
  });
  const page = await openHome(openPage);
  await page.setViewportSize({ width: 320, height: 568 });
  const confirm = button(page, 'Confirm');

  await page.evaluate((message) => testHook.confirm({ messages: [message] }), tokens('200', alice));
  await expect(button(page, 'Continue')).toBeVisible();
  // "Confirm" must be missing while there is still something to read, and "Continue" stands in its
  // place on this small screen.
  await expect(confirm).toHaveCount(0);
  await press(page, 'Continue');
  await expect(confirm).toBeVisible();
  await expect(page.getByText('-200 REZA')).toBeInViewport({ ratio: 1 });
  await press(page, 'Back');

  // The amounts are texts, not a rising row: index 8 gives 0.9 and index 9 gives 0.10, equal to
  // the first.
  const many = Array.from({ length: 20 }, (_, index) => coins(alice, `0.${index + 1}`));
  const app = { title: 'Shop', domain: 'shop.example', url: 'https://shop.example' };
  await page.evaluate((order) => testHook.confirm(order), { messages: [...many, tokens('0.1', me)], app });
  await expect(button(page, 'Continue')).toBeVisible();
  const last = button(page, /^-1 USDT/);
  await expect(confirm).toHaveCount(0);
  // The token transfer is the last of 21 messages, so its row is in full view only after reading
  // to the end.
  await readOn(page, 'Confirm');
  await expect(last).toBeInViewport({ ratio: 1 });
  // Opening the row shows who the receiver is, and must not take "Confirm" away again.
  await last.click();
  await expect(page.getByRole('group', { name: 'To', exact: true })).toBeVisible();
  await expect(confirm).toBeVisible();
});

test('so it is with its call on a hardware wallet', async ({ localnet, openPage }) => {
  // The name has to belong to the hardware wallet, for the warning speaks of the user's own.
  const name = registerName(localnet.world.ton.mainnet, 'robin', hardwareAccounts.first.wallet.address);
  await localnet.control.blocks({ count: 3 });
  const page = await openLedgerHome(openPage);
  await page.setViewportSize({ width: 320, height: 568 });
  const app = {
    title: 'A shop whose name takes two lines',
    domain: 'pay.shop-with-a-long-name.example',
    url: 'https://x.example',
  };
  const payload = beginCell().storeUint(0x487a8e81, 32).storeUint(0, 64).endCell().toBase64();
  await page.evaluate((message) => testHook.confirmOnLedger(message), { ...coins(name, '0.1'), payload, app });
  await connectAgain(page);
  const warning = page.getByText('This may sell your NFT or redirect its payments');
  // Also holds while the warning is partly in view. As long as it cannot be read in full, the
  // button that pays is absent.
  await expect(warning).not.toBeInViewport({ ratio: 1 });
  await expect(button(page, 'Verify on Ledger')).toHaveCount(0);
  await press(page, 'Continue');
  await expect(button(page, 'Verify on Ledger')).toBeVisible();
  await expect(warning).toBeInViewport({ ratio: 1 });
});

test("only the card accounts of this app's wallets have the card's badge and names", async ({
  localnet: { control },
  openPage,
}) => {
  const { v5R1, v4R2 } = sampleWallets;
  const open = async (owner: Address, ticker: string) =>
    (await control.cardAccount({ address: `${owner}`, ticker })).address;
  // The fourth row tells ownership from wording: the account is the user's own, yet the comment
  // keeps it from being called a top up. Rows with a comment are paid in REZA, the others in USDT.
  const accounts = [
    { to: await open(v5R1.wallet.address, 'USDT'), isOwn: true },
    { to: await open(v4R2.wallet.address, 'USDT'), isOwn: true },
    { to: await open(alice, 'USDT'), isOwn: false },
    { to: await open(v4R2.wallet.address, 'REZA'), isOwn: true, comment: 'Top Up' },
    { to: await open(alice, 'REZA'), isOwn: false, comment: 'Top Up' },
  ];
  const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];
  const page = await openHome(openPage, { wallets });
  // The other wallet's list is read once that is in sight.
  const read = page.waitForResponse((response) => !!response.request().postData()?.includes(`${v4R2.wallet.address}`));
  // The wait was set up before this switch, since a response that came sooner would be missed.
  // Without the visit, the app would not know the second wallet's card account.
  await page.evaluate(() => testHook.selectWallet(1));
  await read;
  await page.evaluate(() => testHook.selectWallet(0));

  const badge = 'img[src*="nuvela"]';
  for (const { to, isOwn, comment } of accounts) {
    await press(page, 'Send');
    await fillPayment(page, { to, asset: comment ? undefined : /^USDT 1/, amount: '1', comment });
    await expect(page.getByRole('button', { name: /^Recipient/ }).locator(badge)).toHaveCount(isOwn ? 1 : 0);
    await press(page, 'Continue');
    // The two dots step from the heading to its parent, so that the badge and amount beside it are
    // searched too.
    const head = page.getByRole('heading', { name: 'Send', level: 1 }).last().locator('..');
    await expect(head).toContainText(/-1 (USDT|REZA)/);
    await expect(head.locator(badge)).toHaveCount(isOwn ? 1 : 0);
    await expect(page.getByText('Account top up')).toHaveCount(isOwn && !comment ? 1 : 0);
    // The relay serves a wallet once every few minutes.
    if (!comment) await page.getByRole('switch', { name: 'Pay gas fee in USDT' }).click();
    // Holds for both kinds: with USDT the switch goes once it is clicked, and with REZA there is
    // none.
    await expect(page.getByRole('switch')).toHaveCount(0);
    await confirmPayment(page);
    await expectHome(page);
  }
  await openHistory(page);
  await expectTop(page, /^Sent-1 REZA/, /^Sent-1 REZA/);
  // Three of the five receivers are own accounts, two paid in USDT and one in REZA. The list of
  // dollars below has just the first two.
  await expect(historyList(page).locator(badge)).toHaveCount(3);
  await page.getByRole('tab', { name: 'Home' }).click();
  await openDollars(page);
  await expectTop(page, /^Sent-1 USDT/, /^Account top up-1 USDT/, /^Account top up-1 USDT/);
  await expect(historyList(page).locator(badge)).toHaveCount(2);
});
