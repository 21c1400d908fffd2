/*
 * Connects the app to a sample web app in a second page and follows both ends: what the app shows,
 * and the answers that the web app lists. A request goes over as a link, a scanned code or a click
 * inside the built-in browser, and is approved or turned down in the app. `openBoth` prepares both
 * pages for each test. The list of answers grows as a test goes on and is compared as a whole,
 * which is why several tests collect the expected lines in `said`.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { appOrigin } from '../localnet/hosts';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { enterPasscode, fillDevice } from './support/device';
import { expect, test } from './support/localnet';
import { openBrowserScreen, site, siteFrame } from './support/pages';
import { button, press, stack } from './support/screen';
import { expectHome } from './support/send';
import { close, visibleText } from './support/settings';
import { answers, approve, askToConnect, connect, linkOf, openLink, openWebApp, scan } from './support/webApp';

test.describe.configure({ timeout: 180_000 });

/**
 * Both wallets come from one phrase and differ in contract version, so they have different
 * addresses. That lets a test tell from the address which one was connected.
 */
async function openBoth(openPage: (name: string) => Promise<Page>) {
  await fillDevice(openPage, {
    wallets: [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }],
  });
  const page = await openPage('app');
  await expect(button(page, 'Receive')).toBeVisible();
  return { page, webApp: await openWebApp(page) };
}

/**
 * The total since the page was loaded. A test that expects no further return to the previous app
 * therefore checks that the number has stayed the same.
 */
const timesMinimised = (page: Page) =>
  page.evaluate(() => testHook.outsideCalls.filter(({ service }) => service === 'minimizer').length);

test('an app connects to the chosen wallet, and the user returns to where they came from', async ({ openPage }) => {
  const { page, webApp } = await openBoth(openPage);
  await askToConnect(page, webApp);
  await expect(page.getByText('127.0.0.1:4403 requests to connect')).toBeVisible();
  await expect(page.getByRole('radio')).toHaveText([/Wallet 1/, /Wallet 2/]);
  await page.getByRole('radio', { name: 'Wallet 2' }).click();
  await approve(page, 'Connect');
  await expect(webApp.locator('#proof')).toHaveText('Proof accepted');
  await expect(webApp.locator('#address')).toHaveText(sampleWallets.v4R2.wallet.address.toRawString());
  await expect(webApp.locator('#limit')).toHaveText('Up to 4 messages');
  await press(page, 'Back');
  await expectHome(page);
  expect(await timesMinimised(page)).toBe(1);

  await webApp.locator('#ret').fill('http://127.0.0.1:4400/channel');
  // The wait starts before the connection is approved, as the new tab could open before a later
  // listener is there.
  const opening = page.context().waitForEvent('page');
  await connect(page, webApp);
  const tab = await opening;
  await expect(tab).toHaveURL('http://127.0.0.1:4400/channel');
  await tab.close();

  // A code was shown by another device: there is nowhere to return to.
  await webApp.locator('#ret').fill('back');
  await page.context().grantPermissions(['camera']);
  await scan(page, await linkOf(webApp, 'Connect'));
  await approve(page, 'Connect');
  await press(page, 'Back');
  await expectHome(page);
  await expect(webApp.locator('#proof')).toHaveText('Proof accepted');
  // Unchanged since the first connection: a return to an address opened a tab instead, and a
  // scanned code led to no return.
  expect(await timesMinimised(page)).toBe(1);
  await expect(answers(webApp)).toHaveCount(0);
});

test("an app hears why it isn't connected, and connects after a fault", async ({ openPage, localnet }) => {
  const { page, webApp } = await openBoth(openPage);
  const said = ['connect: error 300 Canceled by the user'];
  await askToConnect(page, webApp);
  // The button is enabled once the request can be approved, so what is cancelled here is a valid
  // request and not one that is still loading.
  await expect(button(page, 'Connect')).toBeEnabled();
  await press(page, 'Cancel');
  await expect(answers(webApp)).toHaveText(said);
  await expectHome(page);
  expect(await timesMinimised(page)).toBe(1);

  await webApp.locator('#manifest').selectOption('missing');
  await askToConnect(page, webApp);
  await expect(page.getByText('App manifest error')).toBeVisible();
  await expect(button(page, 'Connect')).toBeDisabled();
  await close(page);
  await expectHome(page);
  // The app is told the reason even though the user could do no more than close the screen.
  said.push('connect: error 2 App manifest not found');
  await expect(answers(webApp)).toHaveText(said);
  expect(await timesMinimised(page)).toBe(1);

  await webApp.locator('#manifest').selectOption('good');
  // The item added to the request, what the user reads, and what the app hears, which differs from
  // it in the second case.
  const unfit = [
    [{ name: 'ton_new' }, 'Invalid request', 'Invalid request'],
    [{ name: 'ton_addr', network: '-3' }, 'Wrong network', 'Invalid network'],
  ] as const;
  for (const [item, shown, answer] of unfit) {
    const link = new URL(await linkOf(webApp, 'Connect'));
    const request = JSON.parse(link.searchParams.get('r')!);
    // The request is JSON in the query. Its own items stay and one is appended, so the refusal can
    // be due to nothing but the added item.
    link.searchParams.set('r', JSON.stringify({ ...request, items: [...request.items, item] }));
    await openLink(page, link.href);
    await expect(page.getByRole('alert')).toHaveText(shown);
    await close(page);
    await expectHome(page);
    said.push(`connect: error 1 ${answer}`);
    await expect(answers(webApp)).toHaveText(said);
  }

  await localnet.control.fault({ path: '/tonconnect/message', status: 503 });
  await askToConnect(page, webApp);
  await approve(page, 'Connect');
  await expect(page.getByText('Connection error')).toBeVisible();
  // The failed attempt has left the screen open with the same request, and approving it again must
  // be enough.
  await approve(page, 'Connect');
  await expect(webApp.locator('#proof')).toHaveText('Proof accepted');
  await page.keyboard.press('Escape');
  await expectHome(page);
  expect(await timesMinimised(page)).toBe(2);

  const streams = () => localnet.control.bridgeStreams();
  await expect.poll(streams).toHaveLength(2);
  await press(webApp, 'Disconnect');
  await expect(answers(webApp)).toHaveText([...said, 'disconnect: done']);
  // The web app has disconnected, and no stream may go on listening. Streams end on their own
  // time, hence the poll.
  await expect.poll(streams).toHaveLength(0);
});

test('neither a link nor a code connects the card service, whoever has the manifest', async ({ openPage }) => {
  const { page, webApp } = await openBoth(openPage);
  // Takes the way of opening as a parameter, so that a link and a scanned code go through the same
  // checks.
  const refuse = async (link: string, open: typeof openLink) => {
    await open(page, link);
    await expect(page.getByRole('alert')).toContainText('App manifest error');
    await expect(button(page, 'Connect')).toBeDisabled();
    await close(page);
    await expectHome(page);
  };
  const refusal = 'connect: error 3 App manifest content error';
  const own = new URL(await linkOf(webApp, 'Connect'));
  const request = JSON.parse(own.searchParams.get('r')!);
  const manifestUrl = `${appOrigin('card')}/jsons/tonconnect-manifest.json`;
  // Everything but the manifest's address is the sample app's own request. The refusal still
  // reaches the sample app, because the answer goes to whoever made the request.
  own.searchParams.set('r', JSON.stringify({ ...request, manifestUrl }));
  await refuse(own.href, openLink);
  await expect(answers(webApp)).toHaveText([refusal]);

  await page.context().grantPermissions(['camera']);
  await webApp.locator('#manifest').selectOption('in the name of the card service');
  await refuse(await linkOf(webApp, 'Connect'), scan);
  await expect(answers(webApp)).toHaveText([refusal, refusal]);
});

test("a page's link connects the page's own site, and signs in at no other", async ({ openPage }) => {
  const { page, webApp } = await openBoth(openPage);
  const follow = async (host: 'foreignPage' | 'webApp') => {
    await openBrowserScreen(page, { url: appOrigin(host), engine: 'ton-connect' });
    await expect(site(page).getByRole('heading', { level: 1 })).toBeVisible();
    const link = await linkOf(webApp, 'Connect');
    // The link is clicked inside the site's frame, so the request comes from that site. The
    // element need not be attached to the document for `click` to follow it.
    await siteFrame(page).evaluate((link) => Object.assign(document.createElement('a'), { href: link }).click(), link);
  };
  await follow('foreignPage');
  await expect(page.getByRole('alert')).toContainText('App manifest error');
  await expect(answers(webApp)).toHaveText('connect: error 3 App manifest content error');
  await close(page);
  // The same kind of link as before, now followed on the web app's own site, gets as far as the
  // question to the user. Only the site it was clicked on has changed.
  await follow('webApp');
  await expect(page.getByText('127.0.0.1:4403 requests to connect')).toBeVisible();
});

test("a domain's letters stay as they are, since a large i reads like a small L", async ({ openPage }) => {
  const { page, webApp } = await openBoth(openPage);
  const json = { name: 'Ledger', url: 'https://iedger.com', iconUrl: '' };
  // The header is needed because the app fetches the manifest from another origin, and the browser
  // would withhold the reply without it.
  await page.route(/manifest/, (route) => route.fulfill({ json, headers: { 'access-control-allow-origin': '*' } }));
  await openLink(page, await linkOf(webApp, 'Connect'));
  // A regular expression because it respects case, while a plain string given to `getByText` does
  // not and would accept "Iedger.com" too.
  await expect(page.getByText(/^iedger\.com requests to connect/)).toBeVisible();
});

test("an app's server accepts signed text, bytes and a cell", async ({ openPage }) => {
  const { page, webApp } = await openBoth(openPage);
  await webApp.locator('#manifest').selectOption('no scheme');
  await connect(page, webApp);
  const ask = async (name: string, shown: string) => {
    await press(webApp, name);
    // The name is pressed to open the request, and after that its content has to be on the screen,
    // along with the domain and the wallet.
    await visibleText(page, 'Sample app').first().click();
    await expect(visibleText(page, shown)).toBeVisible();
    // An app chooses its own name: the signature holds for a domain and a wallet.
    await expect(page.getByText('127.0.0.1:4403', { exact: true }).last()).toBeVisible();
    await expect(page.getByRole('group', { name: 'From' })).toContainText('Wallet 1');
  };

  const said: string[] = [];
  // What the user gets to read for each kind: the text itself, the bytes as base64, and the cell
  // by its schema.
  const requests = { 'Sign text': 'Согласен ✓', 'Sign binary': 'AAECA/7/', 'Sign cell': 'comment#00000000' };
  for (const [name, shown] of Object.entries(requests)) {
    await ask(name, shown);
    await approve(page, 'Sign');
    said.push('signData: Signature accepted');
    await expect(answers(webApp)).toHaveText(said);
    await expectHome(page);
  }

  await ask('Sign text', 'Согласен ✓');
  await press(page, 'Cancel');
  await expect(answers(webApp)).toHaveText([...said, 'signData: error 300 Canceled by the user']);
  await expectHome(page);

  // Twenty line breaks push the second sentence out of sight, so the beginning alone looks
  // harmless.
  const text = `Sign in to Sample app.${'\n'.repeat(20)}I sell my name for 1 REZA.`;
  // The parameters are a list of strings, each JSON in itself, so the request is stringified
  // twice.
  const params = [JSON.stringify({ type: 'text', text })];
  await webApp.locator('#raw').fill(JSON.stringify({ method: 'signData', params }));
  await ask('Send raw', 'Sign in to Sample app.');
  // Signing is not offered until "Continue" has brought the end of the text fully into view.
  await expect(button(page, 'Sign')).toHaveCount(0);
  await press(page, 'Continue');
  await expect(button(page, 'Sign')).toBeVisible();
  await expect(page.getByText('I sell my name for 1 REZA.')).toBeInViewport({ ratio: 1 });
  await press(page, 'Cancel');
  await expectHome(page);
});

test('a request to connect gives way to the next one of its site, and home has the payment after it', async ({
  openPage,
}) => {
  const { page, webApp } = await openBoth(openPage);
  await askToConnect(page, webApp);
  const link = await linkOf(webApp, 'Connect');
  // The second time it comes from the browser's history, over the PIN pad.
  for (let times = 0; times < 2; times++) {
    await openLink(page, link);
    // One request on the stack after the second opening as well: it took the place of the first,
    // along with the PIN pad that lay over it. The passcode is therefore entered once.
    await expect.poll(() => stack(page)).toEqual(['Home', 'TonConnectAuthenticate']);
    await press(page, 'Connect');
    await expect(page.getByText('Enter your PIN code')).toBeVisible();
  }
  await enterPasscode(page, '1234');
  await press(page, 'Back');
  await expectHome(page);
  await expect(webApp.locator('#proof')).toHaveText('Proof accepted');

  // Whoever takes the link up again changes nothing for the site, which knows the wallet by its first answer.
  await openLink(page, link);
  await approve(page, 'Connect');
  await press(page, 'Back');
  await openLink(page, link);
  await press(page, 'Cancel');
  await expectHome(page);
  await press(webApp, 'Send');
  await expect(button(page, 'Transaction requested Sample app 127.0.0.1:4403')).toBeVisible();
  // Neither the second approval nor the cancellation of the reopened link has reached the site as
  // an error, and its payment request still arrived.
  await expect(answers(webApp)).toHaveCount(0);
});
