/*
 * Opens ton, solana and web links in the app and checks which screens end up on the stack, what
 * the send form holds and what the chain received. A link arrives in the address that starts the
 * app, through testHook.openLink, or from a notification. Wallets have to be stored before the app
 * page loads, so openHome fills the device first and then waits for the Send button. Faults and
 * held requests stand in for broken or slow servers, and the page clock is moved on to get past
 * delays.
 */
import type { Page } from '@playwright/test';
import type { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { WalletVersions } from '@/ton/wallets/versions';
import { appOrigin } from '../localnet/hosts';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { airdroppedMint, solanaPeople } from '../localnet/solana/seed';
import type { Localnet } from '../localnet/start';
import { dollarMaster } from '../localnet/ton/genesis';
import { accountOf, dollarsOf, received } from '../src/testing/onChain';
import { choosePasscode, enterPasscode, fillDevice, setVisibility, stored } from './support/device';
import { expect, test } from './support/localnet';
import { button, eventually, loader, press, stack } from './support/screen';
import { confirmPayment, expectHome, field, fillPayment } from './support/send';
import { close } from './support/settings';

const me = sampleWallets.v5R1.wallet.address;
const second = sampleWallets.v4R2.wallet.address;
const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;
/**
 * The same phrase gives two wallets, which differ in version and so in address: me is at index 0
 * and second at index 1, the numbers that selected returns.
 */
const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];

const web = 'https://quillon.test';
const toAlice = `ton://transfer/${alice}`;
/**
 * Amounts in links count the smallest unit: 2000000000 at nine decimals fills the form with 2.
 */
const lunch = `${toAlice}?amount=2000000000&text=Lunch`;
/**
 * Base64 can hold plus signs, and a bare plus would be read as a space in a query.
 */
const bin = `bin=${encodeURIComponent(commentBody('In the body').toBase64())}`;
const dollars = `jetton=${dollarMaster.mainnet}`;
const slow = { timeout: 30_000 };

test.describe.configure({ timeout: 150_000 });

type OpenPage = (name: string) => Promise<Page>;
/**
 * The whole link is encoded, since its own & would otherwise split it into parameters of the app
 * page.
 */
const startWith = (openPage: OpenPage, link: string) => openPage(`app?link=${encodeURIComponent(link)}`);

async function openHome(openPage: OpenPage, lock = false): Promise<Page> {
  await fillDevice(openPage, { wallets, lock });
  const page = await openPage('app');
  if (lock) await enterPasscode(page, '1234');
  await expect(button(page, 'Send')).toBeVisible(slow);
  return page;
}

const openLink = (page: Page, link: string) => page.evaluate((link) => testHook.openLink(link), link);
/**
 * The whole stack is compared, so one screen too many fails as surely as a missing one.
 */
const expectAboveHome = (page: Page, ...routes: string[]) =>
  expect.poll(() => stack(page), slow).toEqual(['Home', ...routes]);
const selected = async (page: Page): Promise<number> => JSON.parse((await stored(page, 'app_state'))!).selected;

function lastTransactionLink(localnet: Localnet, address: Address): string {
  const { lt, hash } = accountOf(localnet, address).last!;
  return `ton://tx/${address}/${lt}_${encodeURIComponent(toBase64(hash))}`;
}

test('the link that starts the app fills the send screen, and does not come again', async ({ localnet, openPage }) => {
  await fillDevice(openPage, { wallets });
  const page = await startWith(openPage, lunch);
  await expect(field(page, 'Amount')).toHaveValue('2', slow);
  await expect(field(page, 'Message (optional)')).toHaveValue('Lunch');
  await press(page, 'Continue');
  await confirmPayment(page);
  await expect.poll(() => received(localnet, alice, 'Lunch'), slow).toEqual([toNano('2')]);

  // Reloading must not bring the form back, or the same payment could be made twice.
  await page.reload();
  await expect(button(page, 'Send')).toBeVisible(slow);
  await expectHome(page);
});

test("nor does it in a wide window's frame", async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets });
  await page.setViewportSize({ width: 1200, height: 900 });
  await startWith(openPage, lunch);
  const phone = page.frameLocator('iframe');
  await expect(phone.getByRole('textbox', { name: 'Amount' })).toHaveValue('2', slow);
  const frames = [page.mainFrame(), ...page.mainFrame().childFrames()];
  // In a wide window the app runs in a child frame. Both addresses must have lost their query,
  // since a reload of either could open the link again.
  expect(frames.map((frame) => new URL(frame.url()).search)).toEqual(['', '']);
});

test('a link with a body goes straight to the confirmation', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  // Here amount=5 means five smallest units, which the 5n below confirms. The link brings a ready
  // body, so no form comes before the confirmation.
  await openLink(page, `ton://transfer/alice.ton?amount=5&${bin}`);
  await expectAboveHome(page, 'Transfer');
  await confirmPayment(page);
  await expect.poll(() => received(localnet, alice, 'In the body'), slow).toEqual([5n]);
});

test('a link for 1.5 USDT to a name pays exactly that', async ({ localnet, openPage }) => {
  await fillDevice(openPage, { wallets });
  const before = dollarsOf(localnet, alice);
  const page = await startWith(openPage, `${web}/transfer/alice.ton?amount=1500000&${dollars}`);
  await expect(field(page, 'Amount')).toHaveValue('1.5', slow);
  await press(page, 'Continue');
  await confirmPayment(page);
  await expect.poll(() => dollarsOf(localnet, alice) - before, slow).toBe(1_500_000n);
});

test('a request that cannot be met says why', async ({ openPage }) => {
  const page = await openHome(openPage);
  // In order: a time long past, a text together with a ready body, an address that is no token,
  // and a name that does not resolve. None of them may leave a screen above home.
  for (const [link, reason] of [
    [`${lunch}&exp=1`, 'Request expired'],
    [`${lunch}&${bin}`, 'Invalid request'],
    [`${lunch}&jetton=${alice}`, 'Wrong token'],
    ['ton://transfer/nobody.ton', 'Invalid domain'],
  ] as const) {
    await openLink(page, link);
    await expect(page.getByText(reason)).toBeVisible(slow);
    await expectHome(page);
  }
});

test('a link whose server is down says so, and one that asks for nothing real, too', async ({ localnet, openPage }) => {
  const unread = 'Check your internet connection';
  const invalid = 'Invalid request';
  const page = await openHome(openPage);
  const order = `${web}/changelly/transaction/Order1?address=${me}`;
  const bill = `solana:${appOrigin('service')}/solana-shop/order`;
  // The regular expression swaps the transaction's number for 1, so /123_ becomes /1_. The link
  // stays well formed, but names a transaction the chain doesn't have.
  const transaction = lastTransactionLink(localnet, me).replace(/\/\d+_/, '/1_');
  const details = '/changelly/transaction/details';
  // A row holds the link, the path to break, the status it answers with and the reason to show. An
  // empty path breaks nothing, so the link itself is at fault. A maintenance page with status 200
  // makes the bill invalid, but leaves the order unread. The slice cuts the last character off the
  // address, which makes it unreadable.
  for (const [link, path, status, reason] of [
    [bill, '/solana-shop/order', 503, unread],
    [bill, '/solana-shop/order', 409, invalid],
    [bill, '/solana-shop/order', 200, invalid],
    [order, details, 503, unread],
    [order, details, 200, unread],
    [order, '', 0, invalid],
    [transaction, '/transactions', 503, unread],
    [transaction, '', 0, invalid],
    // The chain tells that this is no token.
    [`${toAlice}?jetton=${alice}`, '/jettons/wallet', 503, 'Wrong token'],
    [`solana:${solanaPeople.me.address}?amount=1&spl-token=${airdroppedMint}`, '/solana-rpc', 503, unread],
    [`${toAlice.slice(0, -1)}?amount=1`, '', 0, invalid],
    [`${web}/changelly/transaction/Order1`, '', 0, invalid],
  ] as const) {
    // A thousand failures leave room for retries; with only a few, a later try could succeed and
    // no reason would show.
    if (path) await localnet.control.fault({ path, status, body: '<h1>Maintenance</h1>', times: 1000 });
    await openLink(page, link);
    await test.step(`${link} ${status}`, async () => {
      await eventually(page, () => expect(page.getByText(reason)).toHaveCount(1));
      await expectHome(page);
      // The next row may expect the same words, and a message left over from this one would
      // satisfy it.
      await eventually(page, () => expect(page.getByText(reason)).toHaveCount(0));
      await expect(loader(page)).toHaveCount(0);
    });
    // Zero times lifts the fault, so that the next row meets a working server.
    if (path) await localnet.control.fault({ path, times: 0 });
  }
});

test('the screen that lies above home shows the loader and the reason', async ({ openPage, page }) => {
  const lookup = Promise.withResolvers<void>();
  // Token lookups hang until the promise is resolved, which gives the test time to see the loader;
  // later ones then pass straight through.
  await page.route('**/jettons/wallet/**', (route) => lookup.promise.then(() => route.continue()));
  await openHome(openPage);
  await openLink(page, lunch);
  await expect(field(page, 'Amount')).toHaveValue('2', slow);
  await openLink(page, `${toAlice}?jetton=${alice}`);
  await expect(loader(page)).toBeVisible();
  lookup.resolve();
  await expect(page.getByText('Wrong token')).toBeVisible(slow);
  await expect(field(page, 'Amount')).toHaveValue('2');
});

test('links wait behind the lock, and then the last one opens once', async ({ openPage }) => {
  const page = await openHome(openPage, true);
  const pad = page.getByText('To continue logging in to the app');
  // The app stays hidden for eleven minutes, long enough for the lock to be up on return, and one
  // link arrives in that time.
  await setVisibility(page, 'hidden');
  await page.clock.fastForward('11:00');
  await openLink(page, `${web}/deposit?addresses=${second}`);
  await setVisibility(page, 'visible');
  await expect(pad).toBeVisible();
  await openLink(page, `${web}/inapp?url=http://127.0.0.1:4400/channel`);
  await openLink(page, lunch);
  await expectAboveHome(page, 'AppAuth');
  await enterPasscode(page, '1234');
  await expectAboveHome(page, 'SimpleTransfer');
  // The two older links would have left a trace: the deposit link selects wallet 1, and the in-app
  // link opens a second tab. Index 0 and a single page show that neither ran.
  expect([await selected(page), page.context().pages().length]).toEqual([0, 1]);
  await close(page);

  await expectHome(page);
  // An app that has stayed in front all the time asks for the PIN when a link comes.
  await page.clock.fastForward('11:00');
  await openLink(page, `${web}/security`);
  await expect(pad).toBeVisible();
  await enterPasscode(page, '1234');
  await expectAboveHome(page, 'Security');
});

test('a link that comes before there is a wallet opens after the import', async ({ openPage, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const page = await startWith(openPage, lunch);
  await press(page, 'I already have one');
  await press(page, 'Enter recovery words');
  await page.getByRole('checkbox').click();
  await press(page, 'Continue');
  await page.evaluate((text) => navigator.clipboard.writeText(text), samplePhrase);
  // The words are pasted into the first field alone, so the import goes on only if the paste fills
  // the others too.
  await field(page, '1').click();
  await page.keyboard.press('Control+V');
  await press(page, 'Continue');
  await page.getByRole('checkbox', { name: /W5/ }).click(slow);
  await press(page, 'Continue');
  await choosePasscode(page, '1234');
  await press(page, 'Later');
  await press(page, 'Setup later');
  await expect(field(page, 'Message (optional)')).toHaveValue('Lunch', slow);
});

test("the welcome screen finds the partner's invitation", async ({ openPage }) => {
  const page = await startWith(openPage, `${web}/nuvela/i/dogs`);
  // The poll can begin before the page has set up its hook, hence the optional call.
  await expect.poll(() => page.evaluate(() => globalThis.testHook?.stack()), slow).toEqual(['Welcome', 'DogsInvite']);
});

test('a transaction opens its preview, and a link for the other wallet switches first', async ({
  localnet,
  openPage,
}) => {
  // Makes the second wallet's latest transaction one of 7000000000 units, which its preview shows
  // below as 7.
  await localnet.control.fund({ address: second.toString(), amount: '7000000000' });
  const page = await openHome(openPage);
  await openLink(page, lastTransactionLink(localnet, me));
  await expectAboveHome(page, 'Transaction');

  await openLink(page, lastTransactionLink(localnet, second));
  await expect.poll(() => selected(page), slow).toBe(1);
  await expect(page.getByText(/^7\sREZA$/)).toBeVisible(slow);
  await expectAboveHome(page, 'Transaction');

  // The first address is none of the app's wallets, so the second one decides, and the selection
  // goes from 1 back to 0.
  await openLink(page, `${web}/deposit?addresses=${alice},${me}`);
  await expectAboveHome(page, 'ReceiveAssets');
  expect(await selected(page)).toBe(0);
});

test('a notification opens its link, and a page opens in a tab that cannot reach the app', async ({ openPage }) => {
  const page = await openHome(openPage);
  // Listening starts before the notification; a tab that opened sooner would be missed.
  const opening = page.context().waitForEvent('page');
  await page.evaluate((url) => testHook.openNotification({ url }), `${web}/inapp?url=http://127.0.0.1:4400/channel`);
  const tab = await opening;
  await expect(tab).toHaveURL('http://127.0.0.1:4400/channel');
  expect(await tab.evaluate(() => window.opener)).toBeNull();
});

test('a link that is tapped again shows its own payment, and is paid once', async ({ localnet, openPage }) => {
  const toBoris = `ton://transfer/${boris}?amount=50000000000`;
  const page = await openHome(openPage);
  const amount = field(page, 'Amount').last();
  for (const [link, expected] of [
    [lunch, '2'],
    [toBoris, '50'],
    [lunch, '2'],
  ] as const) {
    await openLink(page, link);
    await expect(amount).toHaveValue(expected);
  }
  // The fourth tap still leaves two forms, one per payment: a link seen before brings its own form
  // up rather than adding another.
  await openLink(page, lunch);
  await expectAboveHome(page, 'SimpleTransfer', 'SimpleTransfer');
  await press(page, 'Continue');
  await expectAboveHome(page, 'SimpleTransfer', 'SimpleTransfer', 'Transfer');
  await openLink(page, lunch);
  // The form for boris moves above the confirmation for alice. The next tap on lunch is turned
  // down, since that payment is under way, and the stack stays form, confirmation, form. Closing
  // the top one uncovers the confirmation, which still pays 2.
  await openLink(page, toBoris);
  await expect(amount).toHaveValue('50');
  await openLink(page, lunch);
  await expect(page.getByText('An earlier transfer is not confirmed yet')).toBeVisible();
  await expectAboveHome(page, 'SimpleTransfer', 'Transfer', 'SimpleTransfer');
  await close(page);
  await confirmPayment(page);
  await expectHome(page);
  await expect.poll(() => received(localnet, alice, 'Lunch'), slow).toEqual([toNano('2')]);
});

test('a link that takes long to read shows that at each tap, and opens whatever has come before it', async ({
  openPage,
  page,
}) => {
  const lookup = Promise.withResolvers<void>();
  await page.route('**/jettons/wallet/**', (route) => lookup.promise.then(() => route.continue()));
  await openHome(openPage);
  const inDollars = `${toAlice}?amount=1500000&${dollars}`;
  const amount = field(page, 'Amount').last();
  await openLink(page, inDollars);
  await page.clock.fastForward(2500);
  // Close hides the loader without ending the lookup: the next tap on the link shows it again, and
  // once the lookup is resolved, one form opens for both taps.
  await button(page, 'Close').click({ position: { x: 20, y: 20 } });
  await expect(loader(page)).toHaveCount(0);
  await openLink(page, inDollars);
  await expect(loader(page)).toBeVisible();

  await openLink(page, lunch);
  await expect(amount).toHaveValue('2');
  lookup.resolve();
  // The slow link lands above lunch, although lunch was tapped after it. Closing it uncovers the
  // form with 2, and a further tap opens it anew.
  await expect(amount).toHaveValue('1.5', slow);
  await expectAboveHome(page, 'SimpleTransfer', 'SimpleTransfer');
  await close(page);
  await expect(amount).toHaveValue('2');
  await openLink(page, inDollars);
  await expect(amount).toHaveValue('1.5');
});

test('a transfer that is half typed stays as it is below the transfer of a link', async ({ openPage }) => {
  const page = await openHome(openPage);
  await press(page, 'Send');
  await fillPayment(page, { to: 'boris.ton', amount: '7', comment: 'Rent' });
  await openLink(page, lunch);
  await expectAboveHome(page, 'SimpleTransfer', 'SimpleTransfer');
  await expect(field(page, 'Amount')).toHaveValue('2');
  await close(page);
  await expectAboveHome(page, 'SimpleTransfer');
  await expect(field(page, 'Amount')).toHaveValue('7');
  await expect(field(page, 'Message (optional)')).toHaveValue('Rent');
});

test('a transaction link gives up on a server that is down, for good', async ({ localnet, openPage }) => {
  await localnet.control.fault({ path: '/transactions', status: 500, times: 10_000 });
  const page = await openHome(openPage);
  await openLink(page, lastTransactionLink(localnet, second));
  await expect(loader(page)).toBeVisible();
  // Each attempt moves the page's clock three seconds on, so the app gets through its waiting in
  // little real time.
  await expect(async () => {
    await page.clock.fastForward(3000);
    expect(await loader(page).count()).toBe(0);
  }).toPass({ intervals: [200] });

  await localnet.control.fault({ path: '/transactions', times: 0 });
  // The result is dropped; the list read after the ten seconds must show that nothing asked for
  // the transaction again, now that the server would answer.
  await localnet.control.requests();
  await page.clock.runFor(10_000);
  await expectHome(page);
  // The key is given as an array so that it is taken whole and not parsed as a path.
  expect(await localnet.control.requests()).not.toHaveProperty([`/transactions/${second}`]);
  expect(await selected(page)).toBe(0);
});

test('a jetton that is found after the user has switched wallets opens no send screen', async ({ openPage, page }) => {
  const lookup = Promise.withResolvers<void>();
  await page.route('**/jettons/wallet/**', (route) => lookup.promise.then(() => route.continue()));
  await openHome(openPage);
  await openLink(page, `${toAlice}?amount=1&${dollars}`);
  await page.clock.fastForward(2500);
  await button(page, 'Close').click({ position: { x: 20, y: 20 } });
  await page.getByText('Wallet 1').click();
  await page.getByRole('radio', { name: 'Wallet 2' }).click();
  lookup.resolve();

  // A link of the wallet in use takes the same way, and comes second.
  await openLink(page, `${toAlice}?jetton=${alice}`);
  // Nothing happening is hard to wait for, so the second link serves as a marker: once its reason
  // shows, the first lookup has had its turn, and a stack with nothing above home means that it
  // was dropped.
  await expect(page.getByText('Wrong token')).toBeVisible(slow);
  await expectHome(page);
});
