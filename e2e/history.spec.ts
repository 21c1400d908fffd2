/*
 * Drives the app in a browser against a local network and checks the list of transactions: which
 * rows it holds, in what order, and how a row changes while its transfer is under way. A test sets
 * what the network should do through `control` (payments, faults, the pace of blocks), acts on the
 * screen, and then waits until the top rows match its patterns. The rows the network starts with
 * are shared ground, so counts, amounts and comments in the expectations depend on them. Where one
 * transfer is followed from state to state, the chain is halted first, the watch is set next, and
 * then the chain goes on.
 */
import type { Page } from '@playwright/test';
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { people, sampleWallets } from '../localnet/people';
import type { Localnet } from '../localnet/start';
import { dollarMaster } from '../localnet/ton/genesis';
import { dollarWallet } from '../src/testing/onChain';
import { setVisibility } from './support/device';
import {
  expectTop,
  findRow,
  historyList,
  openDollars,
  openHistory,
  readAll,
  rowsInSight,
  scrollBy,
  textsInSight,
} from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { phrase } from './support/phrase';
import { button, eventually, press } from './support/screen';
import { composePayment, confirmPayment, expectHome, field, pay } from './support/send';
import { letItSave } from './support/wallets';

const me = sampleWallets.v5R1.wallet.address.toString();
const alice = people.alice.wallet.address.toString();
const boris = people.boris.wallet.address.toString();

// Holds for each test here, since many of them wait for blocks or for the app's own retries.
test.describe.configure({ timeout: 120_000 });

const goHome = (page: Page) => page.getByRole('tab', { name: 'Home' }).click();

/**
 * The amount goes out as a string of the smallest units: '7' becomes 7000000000. `more` is spread
 * last, so a caller can replace `to`, as the test of a new wallet does.
 */
const alicePays = ({ control }: Localnet, comment?: string, more: object = {}) =>
  control.payment({ from: 'alice', to: me, amount: `${toNano('7')}`, comment, ...more });

/**
 * The top row before a test adds anything. Given as the last pattern to `expectTop`, it shows that
 * the rows named before it are all that was added above.
 */
const newest = /Now we are even/;

/** From now on, notes each change of the rows that match: how many there are, by their titles. */
async function watchRows(page: Page, pattern: RegExp): Promise<() => Promise<string[]>> {
  // A handle keeps the array itself in the page, where the observer goes on filling it. A plain
  // `evaluate` would bring back a copy with the first state alone. The observer belongs to the
  // list element found now, so the watch ends with a reload.
  const seen = await historyList(page).evaluateHandle((list, pattern) => {
    const states: string[] = [];
    const note = () => {
      const texts = [...list.querySelectorAll('[data-testid="transfer"]')].map((row) => row.textContent);
      // Cuts each matching text from its signed amount on, so "Sending-1.7 REZA" gives "Sending".
      // Two matching rows at once would give "Sending + Sent", and none gives an empty string, so
      // a doubled row and a gap both leave a trace.
      const state = texts
        .filter((text) => pattern.test(text))
        .map((text) => text.replace(/[-+]\d.*/, ''))
        .join(' + ');
      // Other changes in the list call this too, and equal states in a row count once. The first
      // state is noted even if it is empty, as nothing precedes it.
      if (state !== states.at(-1)) states.push(state);
    };
    // `characterData` is needed for a text that changes within its node, without any element being
    // added. The observer tells of later changes alone, hence the call to `note` for the state at
    // the start.
    new MutationObserver(note).observe(list, { subtree: true, childList: true, characterData: true });
    note();
    return states;
  }, pattern);
  // Reads the array anew at each call, so the result can be polled while states are still being
  // added.
  return () => seen.jsonValue();
}

test('all that the wallet did is listed, also without contract information', async ({ localnet, openPage }) => {
  // Set before the app opens, so that its first request already fails. The high count keeps the
  // fault in force throughout the test.
  await localnet.control.fault({ path: '/contract/info', status: 503, times: 1e6 });
  const page = await openHome(openPage);
  await openHistory(page);
  const rows = await readAll(page);
  const those = (pattern: RegExp) => rows.filter((row) => pattern.test(row));
  // 80 rows in all, 28 of them with SOL and 9 with USDC or a question mark for the symbol.
  // Compared as one array, a failure shows the three counts together.
  expect([rows.length, those(/\d SOL/).length, those(/\d (USDC|\?)/).length]).toEqual([43 + 28 + 9, 28, 9]);
  expect(rows[0]).toMatch(newest);
  expect(rows.at(-1)).toMatch(/^Received\+120 REZAOKX.*Withdrawal 20418$/);
  expect(those(/-3 REZA.*Your share|-5 REZA.*8412073/)).toHaveLength(3);
  for (const one of [/^Bounced/, /\+1\s500 USDT/, /\+15 TALER/, / • SCAM/])
    expect(those(one), `${one}`).toHaveLength(1);
  // Each of the three rows ends with its worth in dollars, which means that no comment follows on
  // a row marked as spam.
  expect(those(/SPAM/)).toEqual(Array(3).fill(expect.stringMatching(/\$$/)));
});

test('a payment shows at the top; a scrolled list stays still, also below another screen', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  await openHistory(page);
  await expectTop(page, newest);
  // Back at the top after a move, the list has to follow new rows again, as one that was never
  // scrolled does.
  await scrollBy(page, 100);
  await scrollBy(page, -100);
  await alicePays(localnet, 'First');
  await expectTop(page, /\+7 REZA.*First/, newest);
  // A position of exactly 10 after a move by 10 proves that the list stood at 0 with the new
  // payment in view.
  await scrollBy(page, 10);
  expect(await historyList(page).evaluate((list) => list.scrollTop)).toBe(10);

  await scrollBy(page, 600);
  const before = await rowsInSight(page);
  // Leaves out `offset`, which grows when a row is added above. What has to stay is the text and
  // its height on the screen.
  const places = (rows: typeof before) => rows.map(({ text, y }) => ({ text, y }));
  await alicePays(localnet, 'Second');
  // Waits until the new row has been added above. Without this the next check could pass before
  // the payment has reached the list.
  await expect.poll(async () => (await rowsInSight(page))[0]!.offset).toBeGreaterThan(before[0]!.offset);
  await expect.poll(async () => places(await rowsInSight(page))).toEqual(places(before));

  // The list has still to measure rows above those in sight, and hears of the move's end only below the other screen.
  await historyList(page).evaluate(async (list) => {
    // One step down and one back leave the position as it was. Each is awaited, because two
    // changes in one go would cancel out and fire no scroll event. The other screen opens in the
    // same call, right after the second event.
    for (const distance of [1, -1]) {
      const moved = new Promise((done) => list.addEventListener('scroll', done, { once: true }));
      list.scrollTop += distance;
      await moved;
    }
    testHook.open('Contacts');
  });
  // Makes sure that the list has gone, so that the comparison after the way back is not made with
  // the list as it stood before.
  await expect(historyList(page)).toHaveCount(0);
  await page.evaluate(() => testHook.back());
  await expect.poll(async () => places(await rowsInSight(page))).toEqual(places(before));
  // The history has more than 80 rows, yet the document holds fewer than 30 of them: rows far from
  // sight are not kept there.
  expect(await page.getByTestId('transfer').count()).toBeLessThan(30);
});

test('a transfer has one row from "Sending" into the history, and its recipient is recent', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  await openHistory(page);
  // The transfer has to bring the list back to its top.
  await findRow(page, 'Pizza');
  await goHome(page);
  await composePayment(page, { to: boris, amount: '1.7', comment: 'Flowers' });
  // Halts the chain before the payment is confirmed, so that the transfer stays at "Sending" until
  // `pace` is called again without a value. Otherwise it could land before home and the list have
  // been looked at.
  await localnet.control.pace({ ms: 0 });
  await confirmPayment(page);
  await expectHome(page);
  await expect(page.getByRole('heading', { name: 'Pending transactions' })).toBeVisible();
  await expect(button(page, /^Sending/)).toContainText('-1.7 REZA');
  await openHistory(page);
  await expectTop(page, /^Sending.*-1\.7 REZA/, newest);

  // Has to start before the chain goes on, or "Sending" might be missed. The exact list of states
  // below rules out a moment with two rows, as well as one with none.
  const states = await watchRows(page, /-1\.7\s/);
  await localnet.control.pace();
  await expectTop(page, /^Sent.*-1\.7 REZA.*Flowers/, newest);
  expect(await states()).toEqual(['Sending', 'Sent']);

  await goHome(page);
  await expect(page.getByText('Pending transactions')).toHaveCount(0);
  await press(page, 'Send');
  await press(page, 'Address book');
  await expect(page.getByText('Recent')).toBeVisible();
  for (const name of [`^Unknown.*${boris.slice(-4)}`, '^OKX'])
    await expect(button(page, new RegExp(name))).toBeVisible();
});

test('dollars sent without gas leave one row in each list, and none for the relay', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  await composePayment(page, { to: alice, asset: /^USDT 1/, amount: '11', comment: 'No gas' });
  // The switch has to be on before the confirmation, as this test is about the transfer whose gas
  // is paid in dollars.
  await expect(page.getByRole('switch', { name: 'Pay gas fee in USDT' })).toBeChecked();
  await localnet.control.pace({ ms: 0 });
  await confirmPayment(page);
  await expectHome(page);
  await openHistory(page);
  await expectTop(page, /^Sending.*-11 USDT/, newest);
  // The one row passes through three titles in turn. The poll below calls the reader until the
  // last of them has come, with more time than usual.
  const states = await watchRows(page, /-11\sUSDT/);
  await localnet.control.pace();
  await expect.poll(states, { timeout: 40_000 }).toEqual(['Sending', 'Sent', 'Token transfer']);
  expect((await textsInSight(page)).filter((row) => row.includes('USDT'))).toHaveLength(1);

  await goHome(page);
  await openDollars(page);
  await expectTop(page, /^Sent.*-11 USDT.*No gas/, /Thank you!/);

  await goHome(page);
  await press(page, 'Send');
  await press(page, 'Address book');
  // An array of texts fixes both number and order: Alice first, then OKX, and no third button for
  // the relay.
  const recent = page.getByRole('group', { name: 'Recent' }).getByRole('button');
  await expect(recent).toHaveText([new RegExp(alice.slice(-4)), /^OKX/]);
});

test('a link that names tokens and takes none leaves a row of what left', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  const notice = beginCell().storeUint(0x7362d09c, 32).storeUint(0, 64).storeCoins(1_000_000_000n);
  // The body names 1,000,000,000 units and Alice as if tokens had come from her, while the link
  // itself sends an amount of 1 to the wallet's own dollar wallet.
  const body = notice.storeAddress(people.alice.wallet.address).storeBit(0).endCell().toBase64();
  const purse = dollarWallet(localnet, sampleWallets.v5R1.wallet.address);
  // Base64 may contain "+", "/" and "=", and a bare "+" in a query is read as a space, so the body
  // has to be encoded.
  const link = `ton://transfer/${purse}?amount=1&bin=${encodeURIComponent(body)}`;
  await page.evaluate((link) => testHook.openLink(link), link);
  await confirmPayment(page);
  await expectHome(page);
  await openHistory(page);
  // The amount of 1 is the smallest unit, 1 / 10^9 = 0.000000001 REZA. The row goes by this and by
  // the address the coins went to, not by the tokens in the body.
  await expectTop(page, new RegExp(`^Sent-0\\.000000001 REZA.*${`${purse}`.slice(-4)}`), newest);
});

test('a transfer that never lands is "Sending" until it has expired', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  // Both numbers are far beyond what a test can reach, so the transfer never gets into a block
  // here.
  await localnet.control.postpone({ blocks: 1e6, times: 1e6 });
  await pay(page, { to: boris, amount: '1.7' });
  await openHistory(page);
  await alicePays(localnet, 'Meanwhile');
  await expectTop(page, /^Sending/, newest);
  // Moves the page's clock on. The payment from Alice is listed by then, but below the older
  // transfer: a pending row keeps its place at the top.
  await page.clock.fastForward(60_000);
  await expectTop(page, /^Sending/, /Meanwhile/, newest);
  // This is the time of the local network, not of the page. Past it the transfer can no longer
  // land, and its row turns from "Sending" into "Timed out".
  await localnet.control.clock({ advance: 600 });
  await expectTop(page, /^Timed out.*-1\.7 REZA/, /Meanwhile/);
});

test('a long press marks a sender as spam for good, and repeats a payment', async ({ openPage }) => {
  const page = await openHome(openPage);
  // Keeps the mouse down until the menu is there, instead of for a fixed time, since letting go
  // too soon would be a tap on the row.
  const longPress = async (text: string) => {
    await (await findRow(page, text)).hover();
    await page.mouse.down();
    await expect(button(page, 'Share transaction')).toBeVisible();
    await page.mouse.up();
  };
  await openHistory(page);
  await longPress('Pizza');
  await press(page, 'Mark address as spam');
  await press(page, 'Yes');
  // Looked up by its amount, because a row marked as spam ends with its worth and shows no comment
  // to search for.
  await expect(await findRow(page, /\+4\.2\s/)).toHaveText(/SPAM.*\$$/);

  // After a restart the mark must still be there. The top row is now matched by its amount, as the
  // text that `newest` looks for is no longer shown on it.
  await page.reload();
  await openHistory(page);
  await expectTop(page, /SPAM.*\+35\.\d+ REZA/);
  await longPress('Lunch');
  // `longPress` has already waited for the menu, so a count of zero means that the entry is
  // missing and not just late.
  await expect(button(page, 'Mark address as spam')).toHaveCount(0);
  await press(page, 'Repeat transaction');
  await expect(field(page, 'Amount')).toHaveValue('8');
  await expect(field(page, 'Message (optional)')).toHaveValue('Lunch');
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  await expect(page.getByRole('group', { name: 'To' })).toContainText(boris.slice(-8));
});

test("a token's screen lists its transfers, also one that brings no word to the owner", async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  await openDollars(page);
  await expectTop(page, /^Sent.*-50 USDT.*Thank you!/, /-200 USDT.*Summer house/, /^Received.*\+1\s500 USDT/);
  // 3000000 units appear as 3 USDT, since the dollar has six decimals.
  await localnet.control.fund({ address: me, amount: '3000000', jetton: dollarMaster.mainnet.toString() });
  await expectTop(page, /^Received\+3 USDT/, /Thank you!/);
});

test('while the service is down there is a skeleton or the saved rows; late hints mend the rows', async ({
  localnet: { control },
  openPage,
}) => {
  // A count of 0 lifts a fault that was set earlier on the same path.
  const down = (path: string, isDown: boolean) => control.fault({ path, status: 503, times: isDown ? 1e6 : 0 });
  await down('/transactions', true);
  await down('/hints/full', true);
  const page = await openHome(openPage);
  await openHistory(page);
  // Lets the app's first attempts fail. An unread list must then say that the connection is at
  // fault, and not claim that the wallet has no transactions.
  await page.clock.runFor(10_000);
  await expect(page.getByTestId('history skeleton')).toContainText('Check your internet connection');
  await expect(page.getByText('You have no transactions')).toHaveCount(0);

  await down('/transactions', false);
  await expectTop(page, newest);
  const tokens = await findRow(page, 'Welcome to the club');
  await expect(tokens).toContainText('REZA');
  await down('/hints/full', false);
  // The app asks for hints again by its own timers, so each try leaps five seconds. The short
  // inner timeout brings the next leap soon after a miss.
  await expect(async () => {
    await page.clock.fastForward(5000);
    await expect(tokens).toContainText('+250 BEAN', { timeout: 500 });
  }).toPass();

  // The rows have to be stored before the service goes down and the page reloads, as after that
  // they can come from storage alone.
  await letItSave(page);
  await down('/transactions', true);
  await page.reload();
  await openHistory(page);
  await expectTop(page, newest);
  await scrollBy(page, 1e9);
  await eventually(page, () => expect(historyList(page)).toContainText('Check your internet connection'));
});

test('a payment that went through stays in the history while the service is down, also after a restart', async ({
  localnet: { control },
  openPage,
}) => {
  const page = await openHome(openPage);
  await openHistory(page);
  await expectTop(page, newest);
  await letItSave(page);
  await goHome(page);
  // Set after the history has been read and saved, and before the payment, so the service never
  // lists this transfer until the fault is lifted.
  await control.fault({ path: '/transactions/v', status: 503, times: 1e6 });
  await pay(page, { to: boris, amount: '1.7', comment: 'Flowers' });
  await expect(page.getByText('Pending transactions')).toBeVisible();
  await eventually(page, () => expect(page.getByText('Pending transactions')).toHaveCount(0));
  await openHistory(page);
  await expectTop(page, /^Sent-1\.7 REZA/, newest);

  await page.reload();
  await expectHome(page);
  await expect(page.getByText('Pending transactions')).toHaveCount(0);
  await openHistory(page);
  await expectTop(page, /^Sent-1\.7 REZA/, newest);
  const states = await watchRows(page, /-1\.7\s/);
  await control.fault({ path: '/transactions/v', times: 0 });
  // The pending record doesn't say the comment.
  await expectTop(page, /^Sent.*-1\.7 REZA.*Flowers/, newest);
  // When the row from the service takes over, with its comment, the title stays "Sent" throughout:
  // no gap and no second row in between.
  expect(await states()).toEqual(['Sent']);
});

test('an empty answer about a wallet that has transactions takes no row away', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  await openHistory(page);
  await expectTop(page, newest);
  // A well-formed answer with status 200 and no rows, unlike a failure, could be taken for the
  // truth. The rows already known have to outlast it.
  await localnet.control.fault({ path: '/transactions', status: 200, body: { data: [] } });
  await alicePays(localnet, 'After all');
  await expectTop(page, /After all/, newest);
});

test('a new wallet has no transactions until it is paid, and its first transfer has one row', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage, { wallets: [{ phrase }] });
  await openHistory(page);
  await expect(page.getByText('You have no transactions')).toBeVisible();
  await expect(button(page, 'Receive')).toBeVisible();
  // The address follows from the phrase and isn't among the sample wallets, so it is read from the
  // state that the app has stored.
  const to = await page.evaluate(
    () => JSON.parse(localStorage.getItem('quillon/default/app_state')!).addresses[0].address,
  );
  await alicePays(localnet, 'Welcome', { to });
  await expectTop(page, /Welcome/);
  await expect(page.getByText('You have no transactions')).toHaveCount(0);

  await goHome(page);
  await composePayment(page, { to: boris, amount: '1.7', comment: 'First' });
  await localnet.control.pace({ ms: 0 });
  await confirmPayment(page);
  await expectHome(page);
  await openHistory(page);
  await expectTop(page, /^Sending/);
  const states = await watchRows(page, /-1\.7\s/);
  await localnet.control.pace();
  await expectTop(page, /^Sent.*First/, /Welcome/);
  expect(await states()).toEqual(['Sending', 'Sent']);
});

test('times are those of the place where the phone is', async ({ openPage }) => {
  const page = await openHome(openPage);
  await openHistory(page);
  // Without rows `before[0]` would be undefined, and the last check would pass with the first text
  // that appears.
  await expect.poll(() => textsInSight(page)).not.toEqual([]);
  const before = await textsInSight(page);
  await setVisibility(page, 'hidden');
  // The browser's own zone is set for good.
  await page.evaluate(() => {
    // The offset counts minutes and is negative to the east, so -540 is nine hours ahead of UTC.
    // `getHours` has to agree with it: 20 o'clock UTC gives (20 + 9) % 24 = 5.
    Date.prototype.getTimezoneOffset = () => -540;
    Date.prototype.getHours = function () {
      return (this.getUTCHours() + 9) % 24;
    };
  });
  // The return into view is what makes the app look at the zone again, which is why the change was
  // made while it was hidden.
  await setVisibility(page, 'visible');
  await expect.poll(async () => (await textsInSight(page))[0]).not.toBe(before[0]);
});
