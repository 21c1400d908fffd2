/*
 * Drives the card accounts of the app in a browser page, against a local network whose card user
 * is set up before each test. The tests act through the support helpers and check both the app's
 * own screens and the site pages that it opens. Calls on localnet.control change the service
 * between steps: they stop it, add or close accounts, or hold blocks back. Wallet mode and card
 * mode share one toggle, so the number of switchMode calls so far decides which home a step runs
 * on.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { hardwareAccounts } from '../localnet/hardware/models';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { dollarMaster } from '../localnet/ton/genesis';
import { expectCardPage, getStarted, openEnrolledHome, switchMode } from './support/card';
import { changeAppState, enterPasscode } from './support/device';
import { drag, swipe } from './support/drag';
import { openLedgerHome } from './support/hardware';
import { historyList, openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { pressOnSite, site } from './support/pages';
import { phrase } from './support/phrase';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment, edit, expectHome, field, fillPayment, recipientField } from './support/send';
import { letItSave } from './support/wallets';

/**
 * Control calls name the wallet by this string, so accounts added inside a test join the same user
 * that the hook below creates.
 */
const address = sampleWallets.v5R1.wallet.address.toString();

// Set at the top level, so the longer limit holds for every test here; several of them pay, reload
// and poll more than once.
test.describe.configure({ timeout: 150_000 });
// Runs before a test opens its page, so the app's first read already finds the sample accounts.
test.beforeEach(({ localnet }) => localnet.control.cardUser({ address, sample: true }));

/**
 * The filter drops text that is in the DOM but not visible, so counts speak of what a user can
 * see. Playwright ignores exact for a regular expression, which is why patterns bring their own ^
 * and $ where the whole text has to match.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text, { exact: true }).filter({ visible: true });
const entry = (page: Page, hasText: RegExp) => historyList(page).getByTestId('transfer').filter({ hasText });
/**
 * testHook is a global of the page and doesn't exist in the test process, hence evaluate.
 */
const back = (page: Page) => page.evaluate(() => testHook.back());

/** From home in wallet mode: an account under the recipient field. */
async function sendTo(page: Page, name: RegExp) {
  await press(page, 'Send');
  // Searching inside the group keeps the pattern from matching a button of the same account
  // elsewhere on the page.
  await page.getByRole('group', { name: 'Spendings' }).getByRole('button', { name }).click();
  await press(page, 'Save');
}

/**
 * Needs a filled form whose Continue is enabled. Waiting for Confirm makes sure that the
 * confirmation is up before confirmPayment acts on it, and expectHome lets callers go on from a
 * settled screen.
 */
async function payAndReturn(page: Page) {
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  await confirmPayment(page);
  await expectHome(page);
}

test('home has no amount while the service is down, and digits only behind the lock', async ({
  localnet,
  openPage,
}) => {
  // Set before the page opens, so the first read fails too. The huge count outlasts all retries of
  // the app, and the outage ends when the count is set to 0 further down.
  await localnet.control.fault({ path: '/v2/public/accounts', times: 1e6, status: 503 });
  const page = await openHome(openPage);
  // Matches digits and spaces with optional cents before the dollar sign: "220.00 $" counts,
  // "****" doesn't.
  const amounts = shown(page, /^[\d\s]+(\.\d\d)? \$$/);
  // The price of the coin, the wallet's worth and the worth of its savings.
  await expect(amounts).toHaveCount(3);
  await switchMode(page);
  await expect(button(page, 'Payments')).toBeDisabled();
  // "0.00 $" would match the pattern as well, so a count of zero also rules out that an outage is
  // shown as an empty balance.
  await expect(amounts).toHaveCount(0);

  await localnet.control.fault({ path: '/v2/public/accounts', times: 0 });
  // The page isn't reloaded, so the total has to come from a later read by the app itself. The
  // limit of 500 ms keeps each try short and leaves the waiting to eventually.
  await eventually(page, () => expect(shown(page, '220.00 $')).toBeVisible({ timeout: 500 }), 10_000);
  // The service answers again, but nobody has signed in: the total is known while the card's
  // digits stay masked and prepaid cards are absent. Both appear after the enrolment below.
  await expect(button(page, 'Card 1')).toHaveText('****');
  await expect(shown(page, 'Prepaid cards')).toHaveCount(0);

  await press(page, 'Main account');
  await expect(shown(page, 'Check your backup')).toBeVisible();
  await page.getByRole('checkbox').click();
  await press(page, 'Enable');
  await enterPasscode(page, '1234');
  await getStarted(page);
  await expectCardPage(page, 'Main account');
  await pressOnSite(page, 'Close');
  await expect(button(page, 'Card 1')).toHaveText('4821');
  // 40 dollars and 35.50 euros.
  await expect(button(page, 'Prepaid cards').last()).toContainText(/7\d\.\d\d \$/);
  await press(page, 'Card 2');
  await expect(site(page).getByText(/^Path: \/card\/card-2/)).toBeVisible();
});

test('an account is topped up only with its own asset and its comment', async ({ localnet, openPage }) => {
  await localnet.control.cardAccount({ address, ticker: 'REZA', name: 'Elsewhere', standsOn: 'testnet' });
  const page = await openEnrolledHome(openPage);

  await press(page, 'Send');
  const offered = page.getByRole('group', { name: 'Spendings' }).getByRole('button');
  // An array here demands exactly these buttons in this order, so the testnet account "Elsewhere"
  // would make it fail.
  await expect(offered).toHaveText([/Main account/, /Spending account 2/, /Travel/]);
  await back(page);

  const comment = field(page, 'Message (optional)');
  await sendTo(page, /Spending account 2/);
  await expect(comment).toHaveValue('Top Up');
  // The comment was filled in for the account. It has to go when the recipient becomes somebody
  // else, or a plain transfer would carry it.
  await button(page, /^Recipient/).click();
  await recipientField(page).fill(people.alice.wallet.address.toString());
  await press(page, 'Save');
  await expect(comment).toHaveValue('');
  await back(page);

  await sendTo(page, /Spending account 2/);
  await press(page, 'REZA');
  // Picks an asset that the account doesn't take; the form then names the right one and offers to
  // switch to it.
  await page.getByRole('radio', { name: /^USDT/ }).click();
  await expect(page.getByText(/^Recipient supports only REZA transfers/)).toBeVisible();
  await press(page, 'Switch to REZA');
  await expect(shown(page, /^Balance: [\d.]+ REZA$/)).toBeVisible();
  await edit(page, 'Amount', '2');
  await expect(comment).toHaveValue('Top Up');
  // The comment can be edited but not dropped: Continue is disabled without it, and the payment
  // goes through once the text is back.
  await edit(page, 'Message (optional)', '');
  await expect(button(page, 'Continue')).toBeDisabled();
  await edit(page, 'Message (optional)', 'Top Up');
  await payAndReturn(page);
  await switchMode(page);
  await expect(shown(page, '10.000 TON')).toBeVisible();
  // Balances of accounts are read in card mode, and sendTo starts from wallet mode, so each check
  // is wrapped in two switches.
  await switchMode(page);

  await sendTo(page, /Main account/);
  // The amount is typed while the asset is still the wrong one, which shows that Continue is held
  // back by the asset and not by an empty amount.
  await edit(page, 'Amount', '5');
  await expect(button(page, 'Continue')).toBeDisabled();
  await press(page, 'Switch to USDT');
  await payAndReturn(page);

  await switchMode(page);
  await expect(shown(page, '125.00 USDT')).toBeVisible();
  await switchMode(page);
  await button(page, 'Savings').first().click();
  await button(page, /^USDT/).first().click();
  await expect(entry(page, /Account top up/)).toBeVisible();
});

test('one on Solana takes no SOL, and "Send again" tops up the same one', async ({ localnet, openPage }) => {
  // The hook has already made the sample user; this call is made for the addresses it returns. The
  // third one belongs to Travel, the account on Solana.
  const { accounts } = await localnet.control.cardUser({ address });
  const travel = accounts[2]!.address;
  const page = await openEnrolledHome(openPage);
  // The link names no token, which in a Solana payment link means SOL itself. The account takes
  // USDC, so its address is refused for 0.5 SOL.
  await page.evaluate((link) => testHook.openLink(link), `solana:${travel}?amount=0.5`);
  await expect(shown(page, 'Invalid address')).toBeVisible();
  await back(page);

  await sendTo(page, /Travel/);
  await edit(page, 'Amount', '1');
  await expect(button(page, 'Continue')).toBeDisabled();
  await press(page, 'Switch to USDC');
  await expect(field(page, 'Message (optional)')).toHaveValue('Top Up');
  await payAndReturn(page);

  await localnet.control.solanaSlots({ count: 40 });
  await openHistory(page);
  const again = button(page, 'Send again');
  // Until the history has the entry, a pending record stands there, whose page doesn't offer it.
  await eventually(page, async () => {
    // A failed try may have left the page of the pending record open, so the next one first
    // returns to the list.
    if ((await stack(page)).length > 1) await back(page);
    // \s also matches a non-breaking space between the amount and the ticker.
    await entry(page, /-1\sUSDC/).click();
    await expect(again).toBeVisible({ timeout: 1000 });
  });
  await expect(button(page, /^To/)).toContainText(travel);
  // Nothing is typed after this. payAndReturn presses Continue at once, so asset, amount and
  // comment all have to come from the entry.
  await again.click();
  await payAndReturn(page);
  await page.getByRole('tab', { name: 'Home' }).click();
  await switchMode(page);
  await expect(shown(page, '32.00 USDC')).toBeVisible();

  await localnet.control.cardClose({ address });
  await switchMode(page);
  await press(page, 'Send');
  // The address is entered by hand, so the refusal doesn't depend on the account being missing
  // from the offered list.
  await fillPayment(page, { to: travel, amount: '1' });
  await expect(shown(page, "This address can't receive coins")).toBeVisible();
  await expect(button(page, 'Continue')).toBeDisabled();
});

test("another wallet of the app tops an account up by the account's rules, and nobody a closed one", async ({
  localnet,
  openPage,
}) => {
  const holder = `${sampleWallets.v4R2.wallet.address}`;
  const { address: purse } = await localnet.control.cardAccount({ address: holder, ticker: 'REZA' });
  // Both wallets come from one phrase. Index 0 is the holder of the account and index 1 is the
  // other wallet; the selected values below refer to these positions.
  const wallets = [{ phrase: samplePhrase, version: WalletVersions.v4R2 }, { phrase: samplePhrase }];
  const page = await openHome(openPage, { wallets });
  // Leaves the comment out on purpose, so Continue has to be disabled in each of the three calls,
  // whatever message the caller then looks for.
  const enter = async (asset?: RegExp) => {
    await press(page, 'Send');
    await fillPayment(page, { to: purse!, asset, amount: '1' });
    await expect(button(page, 'Continue')).toBeDisabled();
  };
  await enter();
  await expect(shown(page, 'Change memo/tag to "Top Up"')).toBeVisible();
  await letItSave(page);

  await changeAppState(page, { selected: 1 });
  await page.reload();
  await enter(/^USDT/);
  await expect(shown(page, /^Recipient supports only REZA transfers/)).toBeVisible();
  // Asset and comment are both wrong here, and both messages have to show together.
  await expect(shown(page, 'Change memo/tag to "Top Up"')).toBeVisible();

  await localnet.control.cardClose({ address: holder });
  await changeAppState(page, { selected: 0 });
  await page.reload();
  await expect(shown(page, 'Wallet 1')).toBeVisible();
  // Fires a minute's worth of the page's timers without waiting that long, so that what the app
  // remembers of the account can age before the address is entered again.
  await page.clock.runFor(60_000);
  await enter();
  await expect(shown(page, "This address can't receive coins")).toBeVisible();
});

test("what an account's page asks for shows in the confirmation, while it waits and in the history", async ({
  localnet,
  openPage,
}) => {
  const page = await openEnrolledHome(openPage);
  // Each row holds the button on the site, the heading and value that the app has to show, and the
  // title in the history. expectBlock looks for the same pair in all three places.
  for (const [order, block, value, title] of [
    ['Top up', 'Top up amount', '1 REZA', /Top up of 1 REZA/],
    ['Change limits', 'Limits', '200 REZA', /limits/i],
  ] as const) {
    const expectBlock = async () => {
      // Several matches can be visible at once, and toBeVisible fails on more than one, so last()
      // settles on a single element.
      await expect(shown(page, block).last()).toBeVisible();
      await expect(shown(page, value).last()).toBeVisible();
    };
    await switchMode(page);
    await press(page, 'Spending account 2');
    await expect(site(page).getByText('Connected')).toBeVisible();
    await pressOnSite(page, order);
    await expectBlock();
    // Holds the blocks back so that the payment stays pending while its page is checked; pace()
    // without arguments lets them come again.
    await localnet.control.pace({ ms: 0 });
    // The wait is set up before the payment is confirmed, as a quick answer could otherwise pass
    // unnoticed.
    const posted = page.waitForResponse(/\/send$/);
    await confirmPayment(page);
    await posted;
    // The confirmation would wait for the block.
    await press(page, 'Back');
    await pressOnSite(page, 'Close');
    await page.getByRole('button', { name: /Sending/ }).click();
    await expectBlock();
    await back(page);

    await localnet.control.pace();
    // Whoever went back early may take the payment for cancelled.
    await expect(page.getByRole('dialog', { name: 'Your transfer went through' })).toBeVisible();
    await press(page, 'OK');
    await switchMode(page);
    await openHistory(page);
    await entry(page, title).click();
    await expectBlock();
    await back(page);
    // Leaves the page where the loop began, on home in wallet mode, because the next round starts
    // by toggling the mode.
    await page.getByRole('tab', { name: 'Home' }).click();
  }
});

test('"Payments" and "Deposit" open their pages, and an old contract takes no deposit', async ({
  localnet,
  openPage,
}) => {
  await localnet.control.cardAccount({ address, ticker: 'REZA', name: 'Old', contract: 'ton.card.v5' });
  await localnet.control.cardAccount({ address, ticker: 'REZA', name: 'Elsewhere', standsOn: 'testnet' });
  const page = await openEnrolledHome(openPage);
  await switchMode(page);
  await press(page, 'Payments');
  await expectCardPage(page, 'Transfer');
  await back(page);

  await press(page, 'Deposit');
  // An account with an old contract stays in the list but can't be chosen, while one on the other
  // network isn't listed at all.
  await expect(button(page, 'Old').last()).toBeDisabled();
  await expect(button(page, 'Elsewhere')).toHaveCount(0);
  await button(page, 'Travel').last().click();
  await expectCardPage(page, 'Travel');
  await expect(site(page).getByRole('region', { name: 'Deposit' })).toBeVisible();
  // The list of accounts must not stay beneath the site's page, so that one step back leads home.
  expect(await stack(page)).toEqual(['Home', 'Nuvela']);
  await back(page);

  await press(page, 'Deposit');
  await press(page, 'Direct deposit is not supported');
  await press(page, 'Create a new account');
  await expect(site(page).getByRole('button', { name: 'Create account' })).toBeVisible();
  expect(await stack(page)).toEqual(['Home', 'Nuvela']);
});

test('rows are hidden and brought back, and the main account is chosen', async ({ localnet, openPage }) => {
  const { accounts } = await localnet.control.cardUser({ address });
  await localnet.control.cardAccount({ address, ticker: 'REZA', name: 'Elsewhere', standsOn: 'testnet' });
  const page = await openEnrolledHome(openPage);
  await switchMode(page);

  // A drag on the cards moves them, and not the row.
  const [card, name] = [button(page, 'Card 1'), button(page, 'Main account')];
  await expect(card).toHaveText('4821');
  // Each try measures the card anew, since an earlier one may have moved it, and drags 120 px to
  // the left. A card left of 16 has moved, while the row's name must still start at exactly 16.
  await expect(async () => {
    const { x, y } = (await card.boundingBox())!;
    await drag(page, [x + 150, y + 20], [x + 30, y + 20]);
    expect((await card.boundingBox())!.x).toBeLessThan(16);
  }).toPass();
  expect((await name.boundingBox())!.x).toBe(16);

  await swipe(page, /^Main account$/, 'Hide Main account');
  await button(page, 'Prepaid cards').last().click();
  await swipe(page, /^\d+ Quillon Prepaid \*1190/, 'Hide Quillon Prepaid *1190');
  // The reload shows that the hidden rows were stored and not merely kept in memory.
  await page.reload();
  await enterPasscode(page, '1234');
  await expect(button(page, /^Hidden accounts/)).toBeVisible();
  await expect(name).toHaveCount(0);
  // Hiding is a matter of display: the total still counts the hidden account and card.
  await expect(shown(page, '220.00 $')).toBeVisible();

  await button(page, /^Hidden accounts/).click();
  await button(page, /^Hidden cards/).click();
  await swipe(page, /^Main account$/, 'Show Main account');
  await swipe(page, /^\d+ Quillon Prepaid \*1190/, 'Show Quillon Prepaid *1190');
  // With nothing left to hold, both groups of hidden rows disappear.
  await expect(button(page, /^Hidden /)).toHaveCount(0);
  await expect(name).toBeVisible();

  await page.getByRole('tab', { name: 'Settings' }).click();
  await pressOnSite(page, 'Main account');
  await expect(page.getByRole('radio', { checked: true })).toHaveText('Travel');
  // Neither the trust account nor the one on the other network.
  await expect(page.getByRole('radio')).toHaveCount(3);
  await page.getByRole('radio', { name: 'Spending account 2' }).click();
  await expect(page.getByRole('radio', { checked: true })).toHaveText('Spending account 2');
  await back(page);
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(shown(page, 'Spending account 2:')).toBeVisible();
  // The second account is the one just chosen. The row shortens its address to the first and last
  // six characters, so "ABCDEFGHIJKLMNOP" would read "ABCDEF...KLMNOP".
  const coins = accounts[1]!.address;
  await press(page, `Direct deposit address: ${coins.slice(0, 6)}...${coins.slice(-6)}`);
  // Playwright turns line breaks into spaces when it matches text, so the \n needn't be an actual
  // break in the page.
  await expect(
    page.getByText('Only TON in the TON network\nAdd a memo/tag to avoid losing funds: "Top Up"'),
  ).toBeVisible();
});

test('a wallet that the service does not invite reads so, and the page for exchanges names a token that it lacks', async ({
  openPage,
}) => {
  const page = await openLedgerHome(openPage, hardwareAccounts.second.wallet.address.toString({ bounceable: false }));
  await switchMode(page);
  await expect(shown(page, "Card accounts aren't available for this wallet yet")).toBeVisible();
  await switchMode(page);
  await press(page, 'Receive');
  await button(page, /^USDT/).last().click();
  await press(page, 'Deposit from an exchange');
  // The site prints the query that it was opened with, which shows that ticker, contract and chain
  // were handed over together.
  await expect(site(page).getByText(`&ticker=USDT&tokenContract=${dollarMaster.mainnet}&chain=TON`)).toBeVisible();
});

test('whoever is signed in without an account may open one, though the service invites nobody', async ({
  openPage,
}) => {
  // This wallet has another phrase, so the user made by the hook isn't its own.
  const page = await openEnrolledHome(openPage, { wallets: [{ phrase }] });
  await switchMode(page);
  await press(page, 'Add new account');
  await expect(site(page).getByText(/^Path: \/create/)).toBeVisible();
  await back(page);
  await expect(shown(page, "Card accounts aren't available for this wallet yet")).toHaveCount(0);
});
