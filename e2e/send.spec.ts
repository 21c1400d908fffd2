/*
 * Sends coins, tokens and an extra currency through the wallet's screens and checks the outcome on
 * the local chain. A typical test fills the device, opens the home screen, composes a payment up
 * to its confirmation, enters the passcode and polls balances or received amounts until the
 * transfer has landed. Others stop on the way, at names, memos, lost connections and tokens whose
 * data comes late, and check what the form says and which buttons it allows. Balances are read
 * before a payment where the test needs the difference.
 */
import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { parseUnits, toNano } from '@/ton/coins';
import { readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { WalletVersions } from '@/ton/wallets/versions';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { dollarMaster } from '../localnet/ton/genesis';
import { accountOf, dollarsOf, received, transactionsOf } from '../src/testing/onChain';
import { type Device, enterPasscode, fillDevice, stored } from './support/device';
import { expect, test } from './support/localnet';
import { phrase } from './support/phrase';
import { button, eventually, press, stack } from './support/screen';
import {
  composePayment,
  confirmPayment,
  edit,
  expectHome,
  field,
  fillPayment,
  pay,
  recipientField,
} from './support/send';
import { openLink } from './support/webApp';

const me = sampleWallets.v5R1.wallet.address;
const second = sampleWallets.v4R2.wallet.address;
const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;

const w5 = { phrase: samplePhrase };
const v4 = { phrase: samplePhrase, version: WalletVersions.v4R2 };
/** The real one: its imitation is listed too. */
const USDT = /^USDT (?!SCAM)/;
/**
 * The extra currency's id, under which an account's currencies are keyed.
 */
const TALER = 100;

test.describe.configure({ timeout: 150_000 });

/**
 * Unless told otherwise, the device holds the v5R1 wallet first and the v4R2 one second. The first
 * is the one selected at the start, so it is the payer.
 */
async function openHome(openPage: (name: string) => Promise<Page>, wallets: Device['wallets'] = [w5, v4]) {
  await fillDevice(openPage, { wallets });
  const page = await openPage('app');
  await expect(button(page, 'Send')).toBeVisible();
  return page;
}

/**
 * Screens lower in the stack can hold the same text out of sight, and without the filter a locator
 * could match more than one element.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true });

test('a payment to a name arrives once, and costs the fee that was shown', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  const before = accountOf(localnet, me).balance;
  // Takes the first number out of the fee line and turns it into nanotons: "0.0023 REZA" gives
  // 2,300,000n.
  const readFee = async () => toNano(/[\d.]+/.exec(await shown(page, /^0\.00\d+ REZA/).innerText())![0]);

  await press(page, 'Send');
  // As it comes out of a chat.
  await fillPayment(page, { to: 'Alice.TON\n', amount: '1.5', comment: 'Lunch' });
  const estimated = await readFee();
  // Both clicks run within one call in the page, with no time for a render between them. The stack
  // checked below must still hold a single confirmation.
  await button(page, 'Continue').evaluate((element: HTMLElement) => [element.click(), element.click()]);
  await expect(shown(page, '(alice.ton)')).toBeVisible();
  expect(await stack(page)).toEqual(['Home', 'SimpleTransfer', 'Transfer']);
  const confirmed = await readFee();
  await confirmPayment(page);
  await expectHome(page);

  await expect.poll(() => received(localnet, alice, 'Lunch')).toEqual([toNano('1.5')]);
  // Whatever left the wallet beyond the 1.5 is the real fee: a drop of 1.503 makes it 3,000,000
  // nanotons. The tolerance of 200 below covers about 800 seconds of storage.
  const paid = before - accountOf(localnet, me).balance - toNano('1.5');
  // Storage costs a nanoton in four seconds.
  for (const fee of [estimated, confirmed]) expect(Math.abs(Number(paid - fee))).toBeLessThan(200);
});

test('"Max" deploys and empties a wallet that was never used', async ({ localnet, openPage }) => {
  const page = await openHome(openPage, [v4]);
  await pay(page, { to: 'alice.ton', amount: 'Max', comment: 'All' });
  // Until the payment arrives the list is empty, and the zero keeps the comparison valid while
  // polling.
  await expect.poll(() => received(localnet, alice, 'All')[0] ?? 0n).toBeGreaterThan(toNano('12.48'));
  // "Active" shows that the transfer also deployed the wallet, and a balance of exactly zero that
  // nothing was kept back.
  expect(accountOf(localnet, second)).toMatchObject({ type: 'active', balance: 0n });
});

test('"Max" leaves an extra currency where it is, and what comes after "Confirm"', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  await composePayment(page, { to: 'alice.ton', amount: 'Max', comment: 'All' });
  await expect(shown(page, /^-250 REZA/)).toBeVisible();
  await press(page, 'Confirm');
  await expect(button(page, '0')).toBeVisible();
  // The thousand comes in after "Confirm" but before the passcode. The amount shown was 250, so
  // the new coins must stay behind, and the last check finds more than 999.99 of them.
  await localnet.control.fund({ address: `${me}`, amount: `${toNano('1000')}` });
  await localnet.control.blocks();
  await enterPasscode(page, '1234');
  await expectHome(page);
  await expect.poll(() => received(localnet, alice, 'All')[0] ?? 0n).toBeGreaterThan(toNano('249.99'));
  const left = accountOf(localnet, me);
  expect(left.currencies).toEqual({ [TALER]: 1_500_000_000n });
  expect(left.balance).toBeGreaterThan(toNano('999.99'));
});

test('a picked wallet gets dollars with the fee in either asset, and an extra currency', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const compose = async (asset: string | RegExp) => {
    await press(page, 'Send');
    await press(page, 'Address book');
    await page
      .getByRole('group', { name: 'My wallets' })
      .getByRole('button', { name: /^Wallet 2/ })
      .click();
    await expect(recipientField(page)).toHaveValue('Wallet 2');
    await fillPayment(page, { asset, amount: '10' });
    await press(page, 'Continue');
    await expect(page.getByText(/ \(Wallet 2\)$/)).toBeVisible();
  };
  const confirm = async () => {
    await confirmPayment(page);
    await expectHome(page);
  };
  const gasless = page.getByRole('switch', { name: 'Pay gas fee in USDT' });
  // Payer first, receiver second, in units of a millionth of a dollar.
  const dollars = () => [me, second].map((owner) => dollarsOf(localnet, owner));

  await compose(USDT);
  await expect(gasless).toBeChecked();
  await confirm();
  // Ten dollars went over, and the odd 50,000 units missing from the payer's balance are the fee
  // of 0.05 paid in dollars.
  await expect.poll(dollars).toEqual([1_239_950_000n, 10_000_000n]);

  await compose(USDT);
  await gasless.click();
  await expect(shown(page, 'Network fee')).toBeVisible();
  await confirm();
  // This time the payer's balance falls by exactly 10,000,000, because the fee was taken in REZA.
  await expect.poll(dollars).toEqual([1_229_950_000n, 20_000_000n]);

  await compose('TALER');
  await confirm();
  // Ten typed arrives as 1,000,000,000 units, so this currency is counted with eight decimals.
  await expect.poll(() => accountOf(localnet, second).currencies).toEqual({ [TALER]: 1_000_000_000n });
});

test('a wallet without REZA sends all its dollars, and has to wait with the next', async ({
  localnet,
  openPage,
  page,
}) => {
  await fillDevice(openPage, { wallets: [{ phrase }] });
  // This wallet comes from another phrase than the sample ones, so its address is read from what
  // the device has stored, which requires fillDevice to have run.
  const address: string = JSON.parse((await stored(page, 'app_state'))!).addresses[0].address;
  const fund = async () => {
    await localnet.control.fund({ address, amount: '20000000', jetton: dollarMaster.mainnet.toString() });
    await localnet.control.blocks();
  };
  const dollarsShow = () => expect(button(page, /account 20 USDT/)).toBeVisible({ timeout: 30_000 });
  const before = dollarsOf(localnet, boris);

  // Before the start: no block names the owner of a token that comes without a notification.
  await fund();
  await openPage('app');
  await button(page, 'Savings').first().click();
  await dollarsShow();
  // The fee comes on top of a bill: whoever can't pay both decides to pay less.
  await openLink(page, `ton://transfer/${boris}?jetton=${dollarMaster.mainnet}&amount=20000000`);
  // The link asks for 20 dollars, which is the whole balance, and the fee can't be paid on top.
  // "Max" then lowers the amount to 19.95.
  await press(page, 'Continue');
  await page.getByRole('dialog', { name: 'Not enough funds' }).getByRole('button', { name: 'Back' }).click();
  await press(page, 'Max');
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  // Reads the amount off the confirmation, with \s to accept any kind of space before the symbol.
  // With six decimals "19.95" becomes 19,950,000n.
  const amount = parseUnits(/[\d.]+/.exec(await shown(page, /^-[\d.]+\sUSDT/).innerText())![0], 6);
  await confirmPayment(page);
  await expectHome(page);
  await expect.poll(() => dollarsOf(localnet, boris) - before).toBe(amount);
  expect([amount, dollarsOf(localnet, Address.parse(address))]).toEqual([19_950_000n, 0n]);

  await fund();
  await dollarsShow();
  await composePayment(page, { to: 'boris.ton', asset: USDT, amount: '5' });
  await confirmPayment(page);
  // The second payment gets past the passcode but is held back with this notice, and the check
  // below finds that Boris has received no more than the first one.
  await expect(shown(page, 'Wait a few minutes before the next transaction')).toBeVisible({ timeout: 30_000 });
  expect(dollarsOf(localnet, boris) - before).toBe(amount);
});

test('an exchange needs a memo, and a restricted address is warned of', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  // Keeps the mark of the account's latest transaction. Finding it unchanged at the end proves
  // that neither attempt sent anything.
  const { last } = accountOf(localnet, me);
  await press(page, 'Send');
  await fillPayment(page, { to: people.exchange.wallet.address.toString(), amount: '1' });
  await expect(shown(page, 'Add a memo/tag to avoid losing funds')).toBeVisible();
  await expect(button(page, 'Continue')).toBeDisabled();
  await edit(page, 'Check your memo/tag before sending', '8412073');
  await press(page, 'Continue');
  await expect(shown(page, 'Message: 8412073')).toBeInViewport();
  // Back to the form, where the recipient alone is exchanged. The payment is refused only after
  // "Confirm" is pressed.
  await page.evaluate(() => testHook.back());

  await button(page, /^Recipient/).click();
  await recipientField(page).fill(people.restricted.wallet.address.toString());
  await press(page, 'Save');
  await press(page, 'Continue');
  await press(page, 'Confirm');
  await expect(shown(page, "This address can't receive coins")).toBeVisible();
  expect(accountOf(localnet, me).last).toEqual(last);
});

test('a name that leads nowhere is no recipient, nor is the one before it', async ({ openPage }) => {
  const page = await openHome(openPage);
  await press(page, 'Send');
  for (const [name, alert] of [
    ['nobody.ton', 'Invalid domain'],
    ['abc.ton', /^Minimum 4 characters/],
  ] as const) {
    // Each round begins with a name that resolves, so that "Save" is enabled first. The bad name
    // then has to take that recipient away again, not just fail to add one.
    await recipientField(page).fill('alice.ton');
    await expect(button(page, 'Save')).toBeEnabled();
    await recipientField(page).fill(name);
    await expect(shown(page, alert)).toBeVisible();
    await press(page, 'OK');
    await expect(shown(page, alert)).toHaveCount(0);
    await expect(button(page, 'Save')).toBeDisabled();
  }
});

test('a text that is no recipient says so, and one that finds a recipient does not', async ({ localnet, openPage }) => {
  await localnet.control.cardAccount({ address: `${me}`, ticker: 'REZA', name: 'Holidays' });
  const page = await openHome(openPage);
  await press(page, 'Send');
  const refusal = shown(page, 'Invalid address');
  // The second text is a real address short of its last character, so it looks right but can't be
  // read as one.
  for (const text of ['hello world', alice.toString().slice(0, -1)]) {
    await recipientField(page).fill(text);
    await expect(refusal).toBeVisible();
    await recipientField(page).fill('holi');
    await expect(button(page, /^Holidays/)).toBeVisible();
    // Gives a refusal still pending from the earlier text time to appear, since checking at once
    // would pass too soon.
    await page.clock.runFor(1500);
    await expect(refusal).toHaveCount(0);
  }
  await recipientField(page).fill('alice.ton');
  await expect(button(page, 'Save')).toBeEnabled();
  await page.clock.runFor(1500);
  await expect(refusal).toHaveCount(0);
});

test('without a connection a name can be cleared, and a confirmation says what it waits for', async ({
  openPage,
  context,
}) => {
  const page = await openHome(openPage);
  const word = shown(page, 'Check your internet connection');
  // With that, the balance has been read.
  await expect(page.getByRole('group', { name: /^Balance: \d/ })).toBeVisible();
  await press(page, 'Send');
  await context.setOffline(true);
  await recipientField(page).fill('boris.ton');
  await eventually(page, () => expect(word).toBeVisible({ timeout: 100 }));
  await press(page, 'Delete');
  // A plain address needs no lookup, so the form can be continued offline. What waits for the
  // connection now is the confirmation.
  await recipientField(page).fill(alice.toString());
  await fillPayment(page, { amount: '1' });
  await press(page, 'Continue');
  await eventually(page, () => expect(word).toBeVisible({ timeout: 100 }));

  await context.setOffline(false);
  // Nothing is pressed after the connection returns: the confirmation has to recover by itself.
  await eventually(page, () => expect(button(page, 'Confirm')).toBeVisible({ timeout: 100 }));
  await expect(word).toHaveCount(0);

  await context.setOffline(true);
  await confirmPayment(page);
  await eventually(page, () => expect(word).toBeVisible({ timeout: 100 }));
  await context.setOffline(false);
  // The payment was confirmed while offline, and an empty stack above Home shows that it went on
  // once the connection was back.
  await eventually(page, async () => expect(await stack(page)).toEqual(['Home']));
});

test('a name that no server looks up says so, until one does', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  await press(page, 'Send');
  // Requests to this path are left hanging, while the browser itself stays online. The form must
  // therefore notice the silence, and setting the times to zero lets it recover with the name
  // still in place.
  await localnet.control.hold({ path: '/block/latest', times: 1e6 });
  await recipientField(page).fill('boris.ton');
  await eventually(page, () => expect(shown(page, 'Check your internet connection')).toBeVisible({ timeout: 100 }));
  await localnet.control.hold({ path: '/block/latest', times: 0 });
  await eventually(page, () => expect(button(page, 'Save')).toBeEnabled({ timeout: 100 }));
  await expect(shown(page, 'Check your internet connection')).toHaveCount(0);
});

test('a token of a link waits for its record, and its caller hears only the end', async ({ localnet, openPage }) => {
  // Held before the app opens, or the token's record could already be there when the form asks for
  // it.
  await localnet.control.hold({ path: '/hints/full', times: 1e6 });
  const page = await openHome(openPage);
  const link = { target: alice.toString(), master: dollarMaster.mainnet.toString() };
  // The function runs in the page and can't see the test's variables, so the two addresses are
  // handed over as an argument.
  await page.evaluate(({ target, master }) => {
    // As the decimals aren't known yet, the amount is given with nine extra digits. Once the
    // record says six decimals, the 1,500,000 units show as 1.5 in the field.
    testHook.open('SimpleTransfer', {
      target,
      amount: 1_500_000n * 10n ** 9n,
      unknownDecimals: true,
      // Looked up by its text.
      asset: { type: 'jetton', master: master as never },
      callback: (ok: boolean) => testHook.answers.push(ok),
    });
  }, link);
  await expect(shown(page, 'Balance: ...')).toBeVisible();
  await expect(button(page, 'Continue')).toBeDisabled();

  await localnet.control.hold({ path: '/hints/full', times: 0 });
  await expect(field(page, 'Amount')).toHaveValue('1.5', { timeout: 30_000 });
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  await page.evaluate(() => testHook.back());
  await edit(page, 'Amount', '2');
  // Leaving the confirmation for the form is not an end, so the caller has heard nothing yet.
  // After the payment it must have heard exactly one "true".
  expect(await page.evaluate(() => testHook.answers)).toEqual([]);

  const before = dollarsOf(localnet, alice);
  await press(page, 'Continue');
  await confirmPayment(page);
  await expectHome(page);
  await expect.poll(() => dollarsOf(localnet, alice) - before).toBe(2_000_000n);
  expect(await page.evaluate(() => testHook.answers)).toEqual([true]);
});

test('the first transfer of a mintless token waits for its claim, and carries it with its state', async ({
  localnet,
  openPage,
}) => {
  const { address: jetton } = await localnet.control.jetton({ name: 'Airdrop', symbol: 'DROP', usd: 1 });
  // Counted with nine decimals, this is 7 DROP, which the wallet owns but has not claimed.
  await localnet.control.fund({ address: me.toString(), amount: '7000000000', jetton, unclaimed: true });
  const claim = `/mintless/jettons/${jetton}/transfer/`;
  // The claim's data fails for as long as the fault stands. The form may not continue without it,
  // even after 20 seconds of page time.
  await localnet.control.fault({ path: claim, status: 503, times: Infinity });
  const page = await openHome(openPage);
  await press(page, 'Send');
  await fillPayment(page, { to: 'alice.ton', asset: 'Airdrop', amount: '3' });
  await page.clock.runFor(20_000);
  await expect(shown(page, 'Check your internet connection')).toBeVisible();
  await expect(button(page, 'Continue')).toBeDisabled();
  await localnet.control.fault({ path: claim, times: 0 });
  await eventually(page, () => expect(button(page, 'Continue')).toBeEnabled({ timeout: 100 }));
  await press(page, 'Continue');
  await confirmPayment(page);
  await expectHome(page);

  // Looks through the messages the wallet sent for the token transfer of 3. It must bring along
  // both the code for the token wallet's state and the payload of the claim.
  const sent = () =>
    transactionsOf(localnet, me)
      .flatMap(({ outMessages }) => [...outMessages.values()])
      .find(({ body }) => readJettonTransfer(body)?.amount === toNano('3'));
  await expect.poll(() => !!sent()).toBe(true);
  expect([!!sent()?.init?.code, !!readJettonTransfer(sent()!.body)?.customPayload]).toEqual([true, true]);
});

test('the asset picker opens a payment to a contact, and hands a token to the receive screen', async ({ openPage }) => {
  const page = await openHome(openPage);
  await page.evaluate((target) => testHook.open('ContactAssets', { target, viewType: 'transfer' }), alice.toString());
  await button(page, /^Coffee Club/).click();
  await expect(recipientField(page)).toHaveValue(alice.toString());
  await press(page, 'Save');
  await expect(shown(page, 'Balance: 250 BEAN')).toBeVisible();

  // Deliberately not awaited here: the promise resolves only when the picker calls back, and that
  // takes the press further down.
  const chosen = page.evaluate(
    () =>
      new Promise((assetCallback) =>
        testHook.open('ReceiveAssetsJettons', { assetCallback, viewType: 'receive', hideSelection: true }),
      ),
  );
  await expect(button(page, 'Staked REZA')).toBeVisible();
  await expect(button(page, /^(REZA|USDT)$/)).toHaveCount(0);
  await press(page, 'Coffee Club');
  expect(await chosen).toMatchObject({ content: { name: 'Coffee Club' } });
});

test('a wallet switch changes neither who pays a confirmation nor whose balance "Max" means', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const before = accountOf(localnet, me).balance;
  await press(page, 'Send');
  await fillPayment(page, { to: me.toString(), amount: 'Max' });
  await press(page, 'Continue');
  await expect(button(page, 'Continue anyway')).toBeVisible();
  // The wallet is switched while the warning is open. Going on then closes the dialog without
  // opening a confirmation, as the warning and its "Max" were about the other wallet.
  await page.evaluate(() => testHook.selectWallet(1));
  await press(page, 'Continue anyway');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await stack(page)).toEqual(['Home', 'SimpleTransfer']);

  await edit(page, 'Amount', '1');
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  // Switched back with the confirmation open, which must go on naming Wallet 2 as the payer.
  await page.evaluate(() => testHook.selectWallet(0));
  await expect(page.getByRole('group', { name: 'From' })).toContainText('Wallet 2');
  await confirmPayment(page);
  await expectHome(page);
  // Only a payment from the other wallet can raise this balance by almost 1. Had the wallet paid
  // itself, it would have lost the fee instead.
  await expect.poll(() => accountOf(localnet, me).balance).toBeGreaterThan(before + toNano('0.99'));
});
