/*
 * Uses the app as the owner of hardware accounts that lie beside a software wallet. Nearly every
 * test begins with openLedgerHome and then checks that balances, hidden tokens, addresses,
 * payments and connected pages belong to the account on screen and not to the wallet underneath.
 * The names on the screen stack tell the two kinds apart, with LedgerApp for the hardware account
 * and Home for the software wallet. A connection to the device does not come with the start, so
 * tests that need it go through connectAgain first.
 */
import type { Page } from '@playwright/test';
import { generateAppLink } from '@/core/links/generateAppLink';
import { mimicOf } from '@/testing/mimicOf';
import { toNano } from '@/ton/coins';
import { sampleNotes } from '../localnet/browser/catalogue';
import { hardwareAccounts } from '../localnet/hardware/models';
import { people, sampleWallets } from '../localnet/people';
import { accountOf, received } from '../src/testing/onChain';
import { stored } from './support/device';
import { swipe } from './support/drag';
import { connectAgain, ledgerWindow, openLedgerHome, pressOnLedger } from './support/hardware';
import { findRow, openHistory, textsInSight } from './support/history';
import { addressForms, search } from './support/leftovers';
import { expect, test } from './support/localnet';
import { answerIn, openBrowserScreen, pressOnSite, siteFrame } from './support/pages';
import { button, eventually, press, stack } from './support/screen';
import { field } from './support/send';
import { close, visibleText } from './support/settings';
import { approve, openLink } from './support/webApp';

const mine = hardwareAccounts.first.wallet.address;
const software = sampleWallets.v5R1.wallet.address;
const alice = people.alice.wallet.address;

test.describe.configure({ timeout: 120_000 });

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
/**
 * A section's name can also occur in other buttons, so the first match is taken.
 */
const unfold = (page: Page, section: string) => button(page, section).first().click();
const expectWorth = (page: Page, dollars: string) => expect(visibleText(page, `${dollars} $`).first()).toBeVisible();
const expectStack = (page: Page, ...names: string[]) => expect.poll(() => stack(page)).toEqual(names);

async function switchWallet(page: Page, from: string, to: string) {
  // Pressing the current wallet's name opens the list, so from has to be the one on screen. The
  // wait at the end keeps later steps from acting on the old wallet.
  await press(page, from);
  await page.getByRole('radio', { name: to }).click();
  await expect(button(page, to)).toBeVisible();
}

test('each account has its own money and hidden tokens, also after a reload, until it is logged out', async ({
  openPage,
}) => {
  const page = await openLedgerHome(openPage);
  await expect(page.getByRole('tab')).toHaveText(['Home', 'History', 'Settings']);
  await expectWorth(page, '142.50');
  await unfold(page, 'Tokens');
  await swipe(page, /^Coffee Club/, 'Hide Coffee Club');
  await page.reload();
  await expectWorth(page, '142.50');
  // The hidden token must still be hidden after the reload, so the choice is stored and not just
  // held by the screen.
  await expect(button(page, /^Hidden tokens/)).toBeVisible();

  // The software wallet holds that token too.
  await switchWallet(page, 'Ledger 1', 'Wallet 1');
  await unfold(page, 'Tokens');
  await expect(button(page, /^Coffee Club.*250/)).toBeVisible();
  // Hiding the token on Ledger 1 must not touch the software wallet, which shows its own 250.
  await expect(button(page, /^Hidden tokens/)).toHaveCount(0);
  await switchWallet(page, 'Wallet 1', 'Ledger 2');
  await expectWorth(page, '7.50');
  await switchWallet(page, 'Ledger 2', 'Ledger 1');
  await button(page, /^Hidden tokens/).click();
  // The 40 is this account's amount of the token, so the row cannot be mistaken for the software
  // wallet's.
  await swipe(page, /^Coffee Club.*40/, 'Show Coffee Club');
  await expect(button(page, /^Hidden tokens/)).toHaveCount(0);

  await openTab(page, 'Settings');
  // The hardware account's settings have no security entry, although the software wallet on the
  // same phone has a PIN code.
  await expect(button(page, 'Security')).toHaveCount(0);
  await press(page, 'Log Out');
  await page.locator('dialog').getByRole('button', { name: 'Log Out' }).click();
  await expectStack(page, 'Home');
  await press(page, 'Wallet 1');
  // A list of patterns demands exactly as many rows, in this order, so Ledger 1 is gone while
  // Ledger 2 stays.
  await expect(page.getByRole('radio')).toHaveText([/Ledger 2.*QDTWhrwle/, /Wallet 1/]);
  // Two seconds pass on the page's clock before the search, so that writes made with a delay are
  // found too.
  await page.clock.runFor(2000);
  const left = await search(page, { account: addressForms(mine) });
  // Each hit is cut at its first colon and space, which leaves where it was found. The list allows
  // a single place that still names the account after the log-out: the record of hidden tokens.
  expect(left.map((hit) => hit.split(': ')[0])).toEqual([
    'account in quillon/sharedPersistence/ledgerHiddenJettonsKey',
  ]);
});

test('wherever the own address is shown, it ends as on the device', async ({ openPage }) => {
  const page = await openLedgerHome(openPage);
  // The last characters of an address hold a checksum that also covers the bounceable flag, so
  // both forms of one address end differently. Taking the end from the non-bounceable form catches
  // a screen that shows the other one.
  const end = mine.toString({ bounceable: false }).slice(-4);
  const expectAddress = () => expect(visibleText(page, new RegExp(`${end}$`)).first()).toBeVisible();
  await expectAddress();
  await press(page, 'Ledger 1');
  await expect(page.getByRole('radio', { name: 'Ledger 1' })).toContainText(end);
  await page.evaluate(() => testHook.replaceAll('LedgerApp'));
  await page.evaluate(() => testHook.open('LedgerWalletSettings'));
  // UQ begins a non-bounceable address, which agrees with the form the ending was taken from.
  await expect(button(page, new RegExp(`^Wallet address UQ.*${end}$`))).toBeVisible();
  await page.evaluate(() => testHook.replaceAll('LedgerApp'));
  // The address travels to the page as a string, since an object of its class would not keep its
  // methods on the way. The amount is written inside the function and needs no passing.
  await page.evaluate((target) => testHook.confirmOnLedger({ target, amount: 1n }), `${alice}`);
  await connectAgain(page);
  await expect(page.getByRole('group', { name: 'From' })).toContainText(end);
});

test('a stored selection that is not listed leads home', async ({ openPage }) => {
  // Alice's address is valid but belongs to none of the hardware accounts, so the stored selection
  // points at nothing in the list.
  const page = await openLedgerHome(openPage, `${alice}`);
  await expectStack(page, 'Home');
  // The selection is removed and not merely passed over, so the next start will not meet it again.
  expect(await stored(page, 'app_ledger_selected')).toBeNull();
  await openHistory(page);
  await findRow(page, 'Taxi');
});

test('on testnet the accounts are not listed, and the device gives others', async ({ openPage }) => {
  const page = await openLedgerHome(openPage);
  await page.evaluate(() => testHook.open('DeveloperTools'));
  await press(page, 'Network Mainnet');
  await press(page, 'Switch');
  await expectStack(page, 'Home');
  await press(page, '[test] Wallet 1');
  // One pattern allows just one row, so the mainnet accounts must be missing from the list and not
  // only lie further down.
  await expect(page.getByRole('radio')).toHaveText([/Wallet 1/]);

  await press(page, 'Add wallet');
  await press(page, 'Connect Ledger');
  await press(page, 'Connect Ledger via USB');
  await visibleText(page, 'QAgp_').click();
  // 0Q begins a non-bounceable address marked for testnet, so the device has been asked for an
  // account of that network.
  await expect(ledgerWindow(page)).toContainText('0QAgp_cK');
  await pressOnLedger(page, 'Approve');
  await expectStack(page, 'LedgerApp');
  await expect(button(page, '[test] Ledger 1')).toBeVisible();
  await unfold(page, 'Savings');
  await expect(button(page, /^REZA /)).toHaveText(/7\sREZA0\.00 \$$/);
  // The two mainnet accounts are still stored beside the new testnet one, which makes three.
  // Changing the network hides them but removes nothing.
  expect(JSON.parse((await stored(page, 'ledgerWalletsKey'))!)).toHaveLength(3);
});

test('the address to receive at is verified on the device, and on no other', async ({ localnet, openPage }) => {
  const page = await openLedgerHome(openPage);
  await press(page, 'Receive');
  await expect(button(page, /^SOL/)).toHaveCount(0);
  await button(page, /^REZA /).click();
  // The first press cannot reach a device yet and leads to the connection instead. Once that
  // stands, the address has to be verified by a press of its own.
  await press(page, 'Verify');
  await connectAgain(page);

  // Locked after the connection was made, so this tests the request and not the connecting.
  await localnet.control.device({ locked: true });
  await press(page, 'Verify');
  await expect(page.getByText('Unlock your Ledger')).toBeVisible();
  await press(page, 'OK');
  await localnet.control.device({ locked: false });
  await press(page, 'Verify');
  await expect(ledgerWindow(page)).toContainText(mine.toString({ bounceable: false }));
  // A rejection must count neither as a valid address nor as the end of it: the next press asks
  // the device again.
  await pressOnLedger(page, 'Reject');
  await press(page, 'Verify');
  await pressOnLedger(page, 'Approve');
  await expect(page.getByText('This address is valid')).toBeVisible();

  await localnet.control.device({ id: 'flex', plugged: true });
  // Without an id the change goes to the default device, so here the first Ledger is pulled out
  // after the other one was plugged in.
  await localnet.control.device({ plugged: false });
  // Waits until the app has linked itself to the other device, because an earlier press could
  // still meet the state between the two.
  await expect.poll(async () => (await localnet.control.device({ id: 'flex' })).links).toEqual(['usb']);
  await press(page, 'Verify');
  // The device answers, but its keys do not give this account's address, so the app has to say so
  // instead of showing an address that belongs to another account.
  await expect(page.getByText("This Ledger doesn't hold Ledger 1")).toBeVisible();
  await localnet.control.device({ plugged: true });
  await localnet.control.device({ id: 'flex', plugged: false });
  await press(page, 'Connect Ledger');
  await press(page, 'Connect Ledger via USB');
  await press(page, 'Verify');
  // With the right device connected again, the full address is compared, not just its end.
  await expect(ledgerWindow(page)).toContainText(mine.toString({ bounceable: false }));
});

test("a web page is told of the hardware account, and can't ask the software wallet below it", async ({ openPage }) => {
  const page = await openLedgerHome(openPage);
  await openBrowserScreen(page, { engine: 'ton-connect' });
  await pressOnSite(page, 'Connect');
  // The page gets an answer to its request and is not left waiting, while the reason is shown to
  // the user outside the page.
  await expect(answerIn(page, 'TON Connect')).toContainText('Method is not supported');
  const reason = page.getByText("Ledger can't connect to this app");
  await expect(reason).toBeVisible();
  const { searchParams } = new URL(siteFrame(page).url());
  // The page's own URL carries the account's address. The software wallet's address there would
  // mean the page was told of the wrong one.
  expect(decodeURIComponent(searchParams.get('address')!)).toBe(`${mine}`);

  // It is installed for the software wallet, and would run for that.
  await openLink(page, generateAppLink(sampleNotes.url, sampleNotes.name, false));
  // The notice from the first attempt may still be on screen, so the last match is the one that
  // belongs to this link.
  await expect(reason.last()).toBeVisible();
  await approve(page, 'Connect');
  await expectStack(page, 'LedgerApp', 'DAppWebView');
});

test('a link is paid by the hardware account, whose history then shows it', async ({ localnet, openPage }) => {
  const page = await openLedgerHome(openPage);
  // Read before the payment, so that the comparison at the end shows whether the software wallet
  // paid any of it.
  const before = accountOf(localnet, software).balance;
  const link = `ton://transfer/${alice}?amount=1000000000&text=rent`;
  await openLink(page, link);
  await expectStack(page, 'LedgerApp', 'LedgerSimpleTransfer');
  await expect(visibleText(page, 'Balance: 25')).toBeVisible();
  // Takes the number in front of REZA from the fee line, so 0.0055 becomes 5500000 in the smallest
  // unit. It is kept for comparison with the fee really paid.
  const estimated = toNano(/[\d.]+/.exec(await visibleText(page, ' REZA (').innerText())![0]);
  await press(page, 'Continue');
  await expectStack(page, 'LedgerApp', 'LedgerSignTransfer');
  // A second tap would have it paid twice.
  await openLink(page, link);
  await connectAgain(page);
  await press(page, 'Verify on Ledger');
  await expect(ledgerWindow(page)).toContainText(/1 TON.*rent/);
  // The second opening of the link must have added no screen, while the request already under way
  // goes on to the device.
  expect(await stack(page)).toEqual(['LedgerApp', 'LedgerSignTransfer']);
  // The network's pace is changed before the approval and put back to its default once the pending
  // transaction has been looked at. The arrival of the payment is awaited after that.
  await localnet.control.pace({ ms: 0 });
  await pressOnLedger(page, 'Approve');
  await button(page, /^Sending/).click();
  await expectStack(page, 'LedgerApp', 'LedgerPendingTransaction');
  await expect(button(page, /^From/)).toContainText('Ledger 1');
  await close(page);
  await localnet.control.pace();
  // The list must hold exactly one payment with this text, so a transfer sent twice would fail
  // here.
  await expect.poll(() => received(localnet, alice, 'rent')).toEqual([toNano('1')]);
  expect(accountOf(localnet, software).balance).toBe(before);
  // Storage costs a nanoton in four seconds.
  expect(Math.abs(Number(toNano('24') - accountOf(localnet, mine).balance - estimated))).toBeLessThan(200);

  await eventually(page, async () => expect(await visibleText(page, 'Pending transactions').count()).toBe(0));
  await openHistory(page);
  // The newest row comes first. Comparing the whole list also rules out a pending copy of the
  // payment beside the finished one.
  const rows = [expect.stringMatching(/Sent.*rent/), expect.stringMatching(/Received.*25/)];
  await eventually(page, async () => expect(await textsInSight(page)).toEqual(rows));
  await (await findRow(page, 'rent')).click();
  await press(page, 'Send again');
  await expectStack(page, 'LedgerApp', 'LedgerTransaction', 'LedgerSimpleTransfer');
  // The message is carried over from the old transaction and does not have to be typed again.
  await expect(field(page, 'Message (optional)')).toHaveValue('rent');
});

test('whoever pays a look-alike from the hardware account stays warned of it', async ({ localnet, openPage }) => {
  // An address made to resemble Alice's, who becomes a contact below, so the warning has a known
  // address to compare it with.
  const mimic = mimicOf(alice).toString();
  await localnet.control.fund({ address: mimic, amount: '1000000000' });
  const page = await openLedgerHome(openPage);
  await page.evaluate((address) => testHook.addContacts({ [address]: { name: 'Alice' } }), `${alice}`);
  // Goes as far as the warning and is used before and after the payment, so both times the same
  // steps must lead to it.
  const openSpam = async () => {
    await openLink(page, `ton://transfer/${mimic}?amount=1000000000`);
    await press(page, 'Continue');
    await expect(visibleText(page, 'SPAM')).toBeVisible();
  };
  await openSpam();
  await connectAgain(page);
  await press(page, 'Verify on Ledger');
  await pressOnLedger(page, 'Approve');
  await expectStack(page, 'LedgerApp');
  // Three blocks let the payment go through. From then on the address has been paid by this very
  // account, which must not make it pass as a known one.
  await localnet.control.blocks({ count: 3 });
  await openSpam();
});

test('screens that both kinds share never put the software wallet in its place', async ({ openPage }) => {
  const page = await openLedgerHome(openPage);
  await page.evaluate((address) => testHook.addContacts({ [address]: { name: 'Alice' } }), `${alice}`);
  await openTab(page, 'Settings');
  await press(page, 'Contacts');
  await button(page, /Alice/).click();
  await press(page, 'Send');
  await button(page, /^REZA /).click();
  await expect(visibleText(page, 'Balance: 25')).toBeVisible();
  // The contact's Send button is shared by both kinds of wallet. The transfer screen it ends on
  // must be the hardware one, and the balance of 25 above is that account's too.
  expect((await stack(page)).at(-1)).toBe('LedgerSimpleTransfer');

  // The callback is written inside the function, since functions cannot be passed to the page as
  // arguments. The account is given as a string for the same reason.
  await page.evaluate((account) => testHook.open('AddressBook', { account, onSelected() {} }), `${mine}`);
  // Seen from Ledger 1, the owner's other wallets of both kinds must be offered.
  for (const name of [/^Wallet 1/, /^Ledger 2/]) await expect(button(page, name)).toBeVisible();

  // As an import does.
  await page.evaluate(() => testHook.selectWallet(0));
  // The number of screens is read once at the start, and one is left at the bottom: four screens
  // take three steps back.
  for (let screens = (await stack(page)).length; screens > 1; screens--) await page.evaluate(() => testHook.back());
  // The software wallet was selected underneath in the meantime, so the way back has to end at its
  // home and not at LedgerApp.
  await expectStack(page, 'Home');
});
