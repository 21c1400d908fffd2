/*
 * Runs the card pages of the app in a browser against a local network. The tests act on three
 * sides: the app's own screens, the site shown inside them (`site`, `siteFrame`), and
 * `localnet.control`, which creates card users and makes the service fail. A server state is set
 * before the step that meets it, and the result is read from page titles, the screen stack or text
 * that the site prints about itself. Time is the page's own clock, so long waits are run through
 * with `page.clock`.
 */
import type { Page } from '@playwright/test';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { hardwareAccounts } from '../localnet/hardware/models';
import { appOrigin } from '../localnet/hosts';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { accountOf } from '../src/testing/onChain';
import { chip, pane, searchBox, showTab } from './support/browserTab';
import { expectCardPage, getStarted, openEnrolledHome, switchMode, turnLockOn } from './support/card';
import { enterPasscode } from './support/device';
import { connectAgain, ledgerWindow, openLedgerHome, pressOnLedger } from './support/hardware';
import { openHome } from './support/home';
import { search } from './support/leftovers';
import { expect, test } from './support/localnet';
import { pressOnSite, site, siteFrame } from './support/pages';
import { appStarted, button, eventually, press, stack } from './support/screen';
import { confirmPayment } from './support/send';
import { letItSave } from './support/wallets';

const me = `${sampleWallets.v5R1.wallet.address}`;
const other = `${sampleWallets.v4R2.wallet.address}`;
/**
 * One phrase gives two wallets, and their order counts: index 0 has the address `me`, index 1 is
 * the v4R2 wallet with the address `other`. `selectWallet(1)` and `slice(1)` below rely on this.
 */
const bothWallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];

test.describe.configure({ timeout: 120_000 });

/**
 * The link goes in as an argument because the function runs inside the page, where `path` from
 * this scope doesn't exist.
 */
const openLink = (page: Page, path: string) =>
  page.evaluate((link) => testHook.openLink(link), `https://quillon.test/nuvela/${path}`);
const expectOnSite = (page: Page, text: string) => expect(site(page).getByText(text, { exact: true })).toBeVisible();
/**
 * Hidden bars are included, so a count of 0 means that the bar is gone and not just covered by
 * another screen.
 */
const enrolling = (page: Page) => page.getByRole('progressbar', { name: 'Loading...', includeHidden: true });
/**
 * Compares the whole stack in order, so a screen left underneath fails the test as well. It polls
 * because the stack may change a moment after the press.
 */
const expectStack = (page: Page, ...names: string[]) => expect.poll(() => stack(page)).toEqual(names);

/**
 * Ends with "Cancel", which leaves the landing in place, so callers can press "Get started" again.
 * Without a `reason` just the general message is checked, as when the holder has closed a prompt.
 */
async function dismissFailure(page: Page, reason?: string): Promise<void> {
  await expect(page.getByText('Failed to authorize')).toBeVisible();
  if (reason) await expect(page.getByText(reason)).toBeVisible();
  await press(page, 'Cancel');
}

test('a holder of accounts turns the lock on, signs in, and tops one up from its page', async ({
  localnet,
  openPage,
}) => {
  await localnet.control.cardUser({ address: me, sample: true });
  const page = await openHome(openPage);
  await switchMode(page);
  // The account is picked before there is a lock or a sign-in. The choice has to outlive both and
  // a failed attempt: the page that opens at last is titled "Spending account 2".
  await page.getByText('Spending account 2').click();
  await turnLockOn(page);

  // The loss is used up by the first attempt, so the second one passes with no change in between.
  await localnet.control.lose({ path: '/v2/user/wallet/connect' });
  await getStarted(page);
  await dismissFailure(page, 'During token fetching');
  await getStarted(page);
  await expectCardPage(page, 'Spending account 2');
  await expectOnSite(page, 'Connected');
  await expectOnSite(page, 'Lists: 4 accounts, 3 prepaid cards');
  // The landing must have left the stack, or going back from the card page would lead to it.
  await expectStack(page, 'Home', 'Nuvela');

  await pressOnSite(page, 'Top up');
  await expect(page.getByText('Top up amount')).toBeVisible();
  await confirmPayment(page);
  // The inner timeout is short so that one failed look ends soon and `eventually` can try again.
  await eventually(page, () => expect(site(page).getByText('Sent', { exact: true })).toBeVisible({ timeout: 500 }));
  await pressOnSite(page, 'Close');
  await expect(page.getByText('Prepaid cards').first()).toBeVisible();
  // The pattern is tied to the start of the name, so an amount such as 19.000 doesn't pass for
  // 9.000.
  await eventually(page, () => expect(button(page, /^9\.000/)).toBeVisible({ timeout: 500 }), 5000);
});

test('a sign-in says why it takes long, and never while it asks for the PIN code', async ({ openPage, page }) => {
  // A handler that neither answers nor aborts keeps the request pending, which makes the sign-in
  // endless. It is set before the app opens.
  await page.route('**/v2/user/wallet/connect', () => {});
  await openHome(openPage);
  await openLink(page, 'transactions');
  await pressOnSite(page, 'Get started');
  await expect(button(page, '0')).toBeVisible();
  // These 15 seconds pass while the PIN pad is open and must not count as a slow connection. The
  // note is still absent once the pad has gone, and comes only after more time without a reply.
  await page.clock.runFor(15_000);
  const note = page.getByText('Check your internet connection');
  await enterPasscode(page, '1234');
  await expect(button(page, '0')).toHaveCount(0);
  await expect(note).toHaveCount(0);
  await eventually(page, () => expect(note).toBeVisible());
});

test('an invitation that ends early leaves the holder signed in, and no address of theirs on the phone', async ({
  localnet: { control },
  openPage,
}) => {
  await control.cardUser({ address: me, sample: true });
  const page = await openEnrolledHome(openPage);
  await switchMode(page);
  await openLink(page, 'invite/friend');
  await pressOnSite(page, 'Get started');
  // Two early ends follow: the holder closes the PIN prompt, and then the service answers 503.
  // Neither may undo the sign-in that the phone already had.
  await expect(page.getByText('Enter your PIN code')).toBeVisible();
  await press(page, 'Close');
  await dismissFailure(page);
  await control.fault({ path: '/v2/user/wallet/connect', status: 503 });
  await getStarted(page);
  await dismissFailure(page, 'During token fetching');
  await pressOnSite(page, 'Close');

  const prepaid = page.getByText('Prepaid cards').first();
  await expect(prepaid).toBeVisible();
  // A payment request that still reaches the phone shows that the earlier sign-in works on.
  await control.cardPayment({ address: me, amount: '12.50', currency: 'EUR', seconds: 600 });
  await expect(page.getByText('New payment request')).toBeVisible();

  // Storage has to be written before the reload, or the search below would look through less than
  // the app keeps.
  await letItSave(page);
  await page.reload();
  await enterPasscode(page, '1234');
  await expect(prepaid).toBeVisible();
  const holder = { street: ['Harbour Street'], phone: ['+15550100'], email: ['robin@example.test'] };
  // The card is the control: its one hit proves that the search does look through what is stored,
  // so no hit for street, phone and e-mail means something. The quotes in `"1190"` keep it from
  // matching inside a longer number.
  expect(await search(page, { card: ['"1190"'], ...holder })).toEqual([expect.stringMatching(/^card in /)]);
});

test('a newcomer enrols in a tab, which then shows the web app by itself', async ({ localnet, openPage }) => {
  // Only the v4R2 wallet is on the phone, and no card user is created for it, so the sign-in has
  // to go through the enrolment steps.
  const page = await openHome(openPage, { wallets: bothWallets.slice(1) });
  await switchMode(page);
  await showTab(page, 'History');
  // What the service says of itself is wrong this once, and isn't remembered.
  const moved = { name: 'Nuvela', url: 'https://moved.example', iconUrl: 'https://moved.example/i.png' };
  // The second case answers with status 200, so success alone isn't enough: the content is judged
  // too. `as const` keeps each pair a tuple, so `fault` and `reason` have their own types.
  for (const [fault, reason] of [
    [{ status: 503 }, 'Check your internet connection'],
    [{ status: 200, body: moved }, 'No app data'],
  ] as const) {
    await localnet.control.fault({ path: '/jsons/tonconnect-manifest.json', ...fault });
    await pressOnSite(page, 'Get started');
    await dismissFailure(page, reason);
  }
  await pressOnSite(page, 'Get started');
  await press(page, 'Close');
  await dismissFailure(page);

  await getStarted(page);
  // The order is that of the enrolment, as each press leads to the page with the next button.
  for (const step of ['Confirm phone', 'Verify identity', 'Confirm e-mail', 'Create account']) {
    await pressOnSite(page, step);
  }
  await expectCardPage(page, 'Main account');
  // The web app took the landing's place within the tab, so nothing was put on top of Home.
  await expectStack(page, 'Home');
  await showTab(page, 'Home');
  await expect(page.getByText('Main account').last()).toBeVisible();

  // Its connection is none of those that the browser tab lists.
  await switchMode(page);
  await showTab(page, 'Browser');
  await expect(chip(page, 'For you')).toBeVisible();
  await chip(page, 'Extensions').click();
  // Waits for the new pane to be selected. Otherwise the count of 0 below could be taken from the
  // pane before it.
  await expect(chip(page, 'Extensions')).toHaveAttribute('aria-selected', 'true');
  await expect(pane(page).getByText('Nuvela')).toHaveCount(0);
  // The search knows the service's website alone.
  await searchBox(page).fill('nuvela');
  await expect(page.getByRole('link', { name: /^Nuvela/ })).toHaveCount(1);
});

test('leaving the set-up of the lock after a sign-in uncovers the landing', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  await openLink(page, 'transactions');
  await expectCardPage(page, 'A card for your wallet');
  // The holder is created after the landing has shown, so the sign-in finds an existing user and
  // no enrolment steps come up.
  await localnet.control.cardUser({ address: me, sample: true });
  await getStarted(page);
  // The lock's set-up lies on top of the landing, not in its place. "Back" can therefore uncover
  // it, and no loading bar may be left there.
  await expectStack(page, 'Home', 'NuvelaLanding', 'MandatoryAuthSetup');
  await press(page, 'Back');
  await expect(enrolling(page)).toHaveCount(0);

  await pressOnSite(page, 'Get started');
  await turnLockOn(page);
  await expectCardPage(page, 'Your payments');
  // Once the lock is on, both the set-up and the landing are off the stack.
  await expectStack(page, 'Home', 'Nuvela');
});

test('the token reaches the card origin alone, and no address or store', async ({ localnet, openPage, page }) => {
  const addresses: string[] = [];
  // Listens before the app opens, so the first requests are recorded too. The checks below filter
  // this one growing list.
  page.on('request', (request) => addresses.push(request.url()));
  await localnet.control.cardUser({ address: me, sample: true });
  await openEnrolledHome(openPage);
  await openLink(page, 'transactions');
  await expectCardPage(page, 'Your payments');
  const token = await siteFrame(page).evaluate<string>('initialState.user.token');
  // Guards the searches below: an empty token would be found in every address, since
  // `includes('')` is true.
  expect(token.length).toBeGreaterThan(20);

  // Polls don't load the page anew.
  const documents = addresses.filter((address) => address.includes('/transactions?'));
  await page.clock.runFor(60_000);
  expect(addresses.filter((address) => address.includes('/transactions?'))).toEqual(documents);

  // Moves the same frame to another site that the app allows, then collects those of three globals
  // that exist there. The list must be empty. `window.quillon` itself has to be present, or
  // reading `tonconnect` from it would throw.
  const visitAllowedSite = async () => {
    await siteFrame(page).evaluate((address) => location.assign(address), appOrigin('allowedPage'));
    await expect(site(page).getByRole('heading', { name: 'Allowed site' })).toBeVisible();
    const found = "[window.initialState, window.quillon.tonconnect, window['dapp-client']].filter(Boolean)";
    expect(await siteFrame(page).evaluate(found)).toEqual([]);
  };
  await visitAllowedSite();
  // Checked after the move to the other site, so the address used for that move is covered as
  // well.
  expect(addresses.filter((address) => address.includes(token))).toEqual([]);
  expect(await search(page, { token: [token] })).toEqual([]);

  // Reached from the landing, it can't start an enrolment either.
  await page.evaluate(() => testHook.back());
  await openLink(page, 'invite/friend');
  await expectCardPage(page, 'A card for your wallet');
  await visitAllowedSite();
  // Taken after the landing has loaded. An enrolment would fetch the manifest again and make the
  // later list longer.
  const manifests = addresses.filter((address) => address.includes('manifest.json'));
  // Tries to start an enrolment both by the address and by a message, then shows a toast. The
  // toast comes last: once it is visible, the app has heard this page, so the checks for absence
  // don't run too early.
  await siteFrame(page).evaluate(`
    history.pushState(null, '', '?openEnrollment=true');
    ReactNativeWebView.postMessage(JSON.stringify({ data: { name: 'openEnrollment', args: {} } }));
    window.toaster.show({ message: 'Heard', type: 'default' });`);
  await expect(page.getByText('Heard')).toBeVisible();
  await expect(enrolling(page)).toHaveCount(0);
  await expect(page.getByText('Enter your PIN')).toHaveCount(0);
  expect(addresses.filter((address) => address.includes('manifest.json'))).toEqual(manifests);
});

test("a wallet that is chosen while the site is down doesn't meet the last one's data", async ({
  localnet,
  openPage,
}) => {
  await localnet.control.cardUser({ address: me, sample: true });
  const page = await openEnrolledHome(openPage, { wallets: bothWallets, lock: false });
  await switchMode(page);
  await showTab(page, 'Settings');
  await expectCardPage(page, 'Card settings');
  await showTab(page, 'History');
  // Confirms that the site keeps data of the first wallet in its own storage. Without this,
  // "Stored: nothing" at the end would prove little.
  await expectOnSite(page, `Stored: ${sampleWallets.v5R1.wallet.address.toRawString()}`);

  // After each start the hidden page finds no site.
  await localnet.control.cardSite({ down: true });
  await page.reload();
  await appStarted(page);
  await page.evaluate(() => testHook.selectWallet(1));
  // The second reload wipes the app's memory of the switch. That the site's data belongs to
  // another wallet must still come out after a restart.
  await page.reload();
  await switchMode(page);
  // Waits until the hidden page has been tried while the site is down. Bringing the site back
  // sooner would let that attempt succeed.
  await expect.poll(() => page.frames().map((frame) => frame.url())).toContain(`${appOrigin('card')}/`);

  await localnet.control.cardSite({});
  await showTab(page, 'History');
  await expectCardPage(page, 'A card for your wallet');
  await expectOnSite(page, 'Stored: nothing');
});

test("the hidden page can't bring back what it has read of the last wallet", async ({ localnet, openPage }) => {
  await localnet.control.cardUser({ address: me, sample: true });
  const page = await openEnrolledHome(openPage, { wallets: bothWallets, lock: false });
  await switchMode(page);
  await showTab(page, 'History');
  await expectCardPage(page, 'Your payments');
  // The hidden page sits at the bare root of the card origin, so the exact comparison passes over
  // pages with a path or query.
  const hidden = page.frames().find((frame) => frame.url() === `${appOrigin('card')}/`)!;
  // Frames of one origin share `localStorage`. This timer keeps writing the first wallet's entry
  // back for as long as the hidden page lives, so the test passes only if that page is gone before
  // the new one reads.
  await hidden.evaluate(
    "const kept = localStorage.getItem('wallet'); setInterval(() => localStorage.setItem('wallet', kept));",
  );

  await showTab(page, 'Home');
  await page.evaluate(() => testHook.selectWallet(1));
  await switchMode(page);
  await showTab(page, 'History');
  await expectCardPage(page, 'A card for your wallet');
  await expectOnSite(page, 'Stored: nothing');
});

test('links open the web app at once after a start, switch wallets, and carry an invitation', async ({
  localnet,
  openPage,
}) => {
  await localnet.control.cardUser({ address: me, sample: true });
  const page = await openEnrolledHome(openPage, { wallets: bothWallets });
  await letItSave(page);
  // Replies about the account's state are held back without limit, so the page has to open without
  // waiting for them. `times: 0` below lifts this.
  await localnet.control.hold({ path: '/account/state', times: Infinity });
  await page.reload();
  await appStarted(page);
  // The link arrives while the app is locked and is followed after the passcode. The page comes
  // from the `path` parameter, not from the `x`.
  await openLink(page, 'x?path=accounts&closeApp=true');
  await enterPasscode(page, '1234');
  await expectCardPage(page, 'Your accounts');
  await expectStack(page, 'Home', 'Nuvela');
  await localnet.control.hold({ path: '/account/state', times: 0 });

  // The address belongs to the second wallet, so the link switches to it. That wallet hasn't
  // signed in, hence the landing.
  await openLink(page, `transactions?addresses=${other}`);
  await expectStack(page, 'Home', 'NuvelaLanding');
  await pressOnSite(page, 'Close');
  await expect(page.getByText('Wallet 2')).toBeVisible();

  // Reading the log empties it, so the sign-in checked below is the only one left in it.
  await localnet.control.cardLog({});
  await openLink(page, 'invite/friend');
  await getStarted(page);
  await expectCardPage(page, 'Your phone number');
  // The array must match in length, so exactly one sign-in took place, while further fields of it
  // are ignored.
  expect((await localnet.control.cardLog({})).signIns).toMatchObject([
    { ok: true, address: other, inviteId: 'friend' },
  ]);
  await pressOnSite(page, 'Close');

  await openLink(page, 'i/dogs');
  await expect(page.getByText('Start with your DOGS card')).toBeVisible();
  await press(page, 'Continue');
  await expectStack(page, 'Home');
  // The greeting is shown once: the same link now goes straight to the landing.
  await openLink(page, 'i/dogs');
  await expectStack(page, 'Home', 'NuvelaLanding');
});

test("the partner's link greets a phone without a wallet once, and lets it go on", async ({ openPage }) => {
  // The inner link is encoded so that its colon and slashes stay within the one `link` parameter.
  const page = await openPage(`app?link=${encodeURIComponent('https://quillon.test/nuvela/i/dogs')}`);
  await expect(page.getByText('Start with your DOGS card')).toBeVisible();
  await press(page, 'Continue');
  await press(page, 'Get a new wallet');
  await expectStack(page, 'Welcome', 'LegalCreate');
});

test('a hardware account signs in and pays on its device', async ({ localnet, openPage }) => {
  const { address } = hardwareAccounts.first.wallet;
  await localnet.control.cardUser({ address: me, sample: true });
  await localnet.control.device({ blindSigning: true });
  // The hardware address gets one account of its own, next to the sample user of `me`. The page
  // must list 1 account and 0 prepaid cards, not the 4 and 3 of the sample.
  await localnet.control.cardAccount({ address: `${address}`, ticker: 'TON' });
  const page = await openLedgerHome(openPage);
  await switchMode(page);
  const row = page.getByText('Main account').last();
  // The first click on the row asks for the device to be connected again; the second gets on to
  // the lock.
  await row.click();
  await connectAgain(page);
  await row.click();
  await turnLockOn(page);

  await pressOnSite(page, 'Get started');
  await expect(page.getByText('Continue with Ledger')).toBeVisible();
  // The holder can see on the signing screen which host asks for the sign-in.
  await expect(ledgerWindow(page)).toContainText(new URL(appOrigin('card')).host);
  await pressOnLedger(page, 'Reject');
  await expect(page.getByText('Failed to authorize')).toBeVisible();
  await button(page, 'Back').last().click();
  await pressOnSite(page, 'Get started');
  await pressOnLedger(page, 'Approve');
  await expectCardPage(page, 'Main account');
  await expectOnSite(page, 'Lists: 1 accounts, 0 prepaid cards');
  await expectStack(page, 'LedgerApp', 'LedgerNuvela');

  await pressOnSite(page, 'Top up');
  await press(page, 'Verify on Ledger');
  await pressOnLedger(page, 'Approve');
  await eventually(page, () => expect(site(page).getByText('Sent', { exact: true })).toBeVisible({ timeout: 500 }));
  // Read from the local chain, not from the screen. An upper bound is enough and doesn't depend on
  // the exact fee.
  expect(accountOf(localnet, address).balance).toBeLessThan(toNano('24'));

  // Some screens go straight to the software wallet's home, whose pages find nothing of this account.
  await page.evaluate(() => testHook.replaceAll('Home'));
  await switchMode(page);
  await showTab(page, 'History');
  await expectOnSite(page, 'Stored: nothing');
});

test('a page that never reports ready offers a reload, which makes it anew', async ({ localnet, openPage }) => {
  await localnet.control.cardUser({ address: me, sample: true });
  await localnet.control.cardSite({ neverReady: true });
  const page = await openEnrolledHome(openPage);
  await openLink(page, 'transactions');
  await expectCardPage(page, 'Your payments');
  // The page's content is visible by now, yet without its ready signal 5 seconds are enough for
  // the app to offer a reload.
  await page.clock.runFor(5000);
  await expect(page.getByText('Connection problems')).toBeVisible();

  await localnet.control.cardSite({});
  await press(page, 'Reload');
  await expect(page.getByText('Connection problems')).toHaveCount(0);
  // Following a link to its details shows that the reloaded page responds, not just that the
  // message went away.
  await site(page).getByRole('link').first().click();
  await expect(site(page).getByRole('region', { name: 'Details' })).toBeVisible();
});

test('a page that fails and then never reports ready can be left by the back key', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  const landing = `${appOrigin('card')}/about?**`;
  // The first load fails outright, so "Reload" shows without any wait.
  await page.route(landing, (route) => route.abort());
  await openLink(page, 'transactions');
  await expect(button(page, 'Reload')).toBeVisible();
  // Runs past the 5 seconds that a silent page is given, so the failed load has had its time
  // before the second load starts.
  await page.clock.runFor(6000);

  // The block has to go before the reload, so that this time the page loads and merely stays
  // silent.
  await page.unroute(landing);
  await localnet.control.cardSite({ neverReady: true });
  await press(page, 'Reload');
  await expectCardPage(page, 'A card for your wallet');
  await page.clock.runFor(5000);
  await expect(button(page, 'Back')).toBeVisible();
  // Escape plays the back key. The silent page can't handle it, so the app itself has to close the
  // screen.
  await page.keyboard.press('Escape');
  await expectStack(page, 'Home');
});
