/*
 * Puts web pages into the app's DAppWebView, ConnectApp and DevDAppWebView screens and checks how
 * their requests to connect, pay and sign end. A request starts in the page's frame, becomes a
 * screen of the app, and its outcome is read in up to three places: the answer shown by the page,
 * the stack of screens and the payments that alice received on the local chain. Within a test the
 * steps build on each other, since the connection, the open screens and the payments made so far
 * carry over. Where the localnet is told to lose something or to hold its blocks, this comes
 * before the confirmation that is to meet it.
 */
import type { Page } from '@playwright/test';
import { toNano } from '@/ton/coins';
import { appOrigin } from '../localnet/hosts';
import { people } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { received } from '../src/testing/onChain';
import { fillDevice } from './support/device';
import { everythingStored } from './support/leftovers';
import { expect, test } from './support/localnet';
import { answerIn, followLink, pressOnSite, site, siteFrame } from './support/pages';
import { button, press, stack } from './support/screen';
import { confirmPayment } from './support/send';
import { visibleText } from './support/settings';
import { approve } from './support/webApp';

const alice = people.alice.wallet.address;

test.describe.configure({ timeout: 240_000 });
test.beforeEach(async ({ openPage }) => {
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  await expect(button(await openPage('app'), 'Receive')).toBeVisible();
});

/**
 * The callback runs in the browser and can't see variables of the test, so the address is handed
 * in as its argument.
 */
const browse = (page: Page, url: string) =>
  page.evaluate((url) => {
    const header = { title: { type: 'params', params: { domain: new URL(url).host } } } as const;
    testHook.open('DAppWebView', { url, engine: 'ton-connect', header, controls: { refresh: true }, safeMode: true });
  }, url);

/**
 * The whole stack is compared, so a screen left over fails this as much as a missing one: with
 * 'DAppWebView' it waits for exactly Home and DAppWebView.
 */
const expectScreens = (page: Page, ...names: string[]) =>
  expect.poll(() => stack(page), { timeout: 30_000 }).toEqual(['Home', ...names]);

/**
 * Expects the page's screen directly above Home. Approval still leaves something over the page,
 * which Back closes; the last line makes sure that the page itself stayed open.
 */
async function connect(page: Page): Promise<void> {
  await pressOnSite(page, 'Connect');
  await expect(page.getByText('Connection request')).toBeVisible();
  await approve(page, 'Connect');
  await press(page, 'Back');
  await expectScreens(page, 'DAppWebView');
}

test('a web app inside the wallet connects, sends and signs, and is known again', async ({ page }) => {
  // A locator is looked up anew at each use, so this one also serves after the page has been
  // reloaded.
  const answers = site(page).getByRole('list', { name: 'Answers' }).getByRole('listitem');
  await browse(page, appOrigin('webApp'));
  // Its address is then another than the page's.
  await site(page).locator('#manifest').selectOption('no scheme');
  await connect(page);
  await expect(site(page).locator('#proof')).toHaveText('Proof accepted');

  await pressOnSite(page, 'Send three');
  await expect(button(page, 'Continue')).toBeVisible();
  // The colours change while the confirmation is open. Waiting for the black background makes sure
  // that the app has redrawn before the payment goes on, so the request has to outlive that.
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(0, 0, 0)');
  await confirmPayment(page);
  await expectScreens(page, 'DAppWebView');
  await pressOnSite(page, 'Sign cell');
  await approve(page, 'Sign');
  await expectScreens(page, 'DAppWebView');
  await expect(answers).toHaveText(['sendTransaction: Found on the chain', 'signData: Signature accepted']);

  await button(page, 'More').last().click();
  await press(page, 'Reload');
  // An empty list shows that the document is a new one. Being connected then comes from what the
  // wallet remembers, and the stack check shows that no request was left open for it.
  await expect(answers).toHaveCount(0);
  await expect(site(page).locator('#status')).toHaveText('Connected');
  await expectScreens(page, 'DAppWebView');

  await pressOnSite(page, 'Disconnect');
  await expect(site(page).locator('#status')).toHaveText('Not connected');
  await connect(page);
  // Going back first takes DAppWebView away, so the same address opens directly above Home in
  // another screen, where the connection must be known too.
  await page.evaluate((url) => {
    testHook.back();
    testHook.open('ConnectApp', { url });
  }, appOrigin('webApp'));
  await expectScreens(page, 'ConnectApp');
  await expect(visibleText(page, 'Sample app')).toBeVisible();
  await expect(site(page).locator('#status')).toHaveText('Connected');
});

test("a page's transfer is paid once, and another site has nothing of its connection", async ({ page, localnet }) => {
  const answer = answerIn(page, 'TON Connect');
  // A function, so that each round of a poll reads the chain again.
  const payments = () => received(localnet, alice, 'From the test page');
  await browse(page, appOrigin('page'));
  await connect(page);

  await pressOnSite(page, 'Send transaction');
  await expect(button(page, 'Confirm')).toBeVisible();
  await press(page, 'Back');
  await expect(answer).toContainText('{"code":300,"message":"User rejected"}');

  await pressOnSite(page, 'Send transaction');
  // Set between the request and its confirmation, so that the loss meets this payment. The page
  // must still get a result, and alice one payment.
  await localnet.control.lose({ path: '/send' });
  await confirmPayment(page);
  await expectScreens(page, 'DAppWebView');
  await expect(answer).toHaveText(/^\{"result":"te6[^"]+","id":"2"\}$/);
  await expect.poll(payments).toEqual([toNano('1')]);

  // Once it has disconnected, its own address is asked what it is called.
  await page.route(`${appOrigin('page')}/`, (route) =>
    route.fulfill({
      json: { name: 'Your bank', url: '', iconUrl: '' },
      headers: { 'Access-Control-Allow-Origin': '*' },
    }),
  );
  // Runs with the page's own functions. The single message is doubled, and the disconnection
  // follows in the same run, before anyone could have confirmed.
  await siteFrame(page).evaluate(`{
    const { messages: [message] } = transfer();
    request('sendTransaction', { messages: [message, message] });
    tonconnect().disconnect();
  }`);
  // Name and host are sought as one text: the name that the page gave itself must be followed by
  // the address it came from.
  await expect(page.getByText(`Your bank${new URL(appOrigin('page')).host}`)).toBeVisible();
  await press(page, 'Back');
  // The first site is connected again before the move, so what the other site is refused below
  // can't be put down to a missing connection.
  await connect(page);

  await followLink(page, 'Foreign site');
  await expect(answer).toHaveText('');
  await pressOnSite(page, 'Send transaction');
  await expect(answer).toContainText('"code":100');
  await pressOnSite(page, 'Connect as the sample app');
  await expect(answer).toContainText('{"code":3,"message":"App manifest content error"}');
  await expectScreens(page, 'DAppWebView');
});

test("a page can't have its payment made twice by asking for the same again over it", async ({ page, localnet }) => {
  const { control } = localnet;
  // The closing 0 is what evaluate returns. Were the request's own value returned and a promise,
  // evaluate would wait for an answer that comes only after the confirmation.
  const ask = () => siteFrame(page).evaluate(`{ request('sendTransaction', transfer()); 0; }`);
  await browse(page, appOrigin('page'));
  await connect(page);
  await ask();
  await expect(button(page, 'Confirm')).toBeVisible();
  // A pace of 0 stops the blocks, so the payment is sent but stays unconfirmed until the call
  // without arguments below.
  await control.pace({ ms: 0 });
  // Listening starts before the confirmation and is awaited after it, or a quick response could
  // pass unnoticed.
  const posted = page.waitForResponse(/\/send$/);
  await confirmPayment(page);
  await posted;

  await ask();
  await expectScreens(page, 'DAppWebView', 'Transfer', 'Transfer');
  // OK closes only the dialog. The second confirmation stays in front, so it can be tried again
  // once the first payment has gone through.
  const refuse = async (reason: string) => {
    await press(page, 'Confirm');
    await expect(page.getByRole('dialog', { name: reason })).toBeVisible();
    await press(page, 'OK');
  };
  await refuse('An earlier transfer is not confirmed yet');
  await control.pace();
  await expect(page.getByText(/Your transfer went through\s1 REZA to UQBy...af3U/)).toBeVisible();
  await refuse('This one was not sent');
  expect(await received(localnet, alice, 'From the test page')).toEqual([toNano('1')]);
});

test("a page that has loaded again isn't given the answer that its forerunner waited for", async ({
  page,
  localnet,
}) => {
  const { control } = localnet;
  const answer = answerIn(page, 'quillon-bridge');
  const payments = () => received(localnet, alice, 'From the test page');
  // Gives the stored text of the first entry whose place contains the name, or undefined while
  // there is none.
  const openTransfers = async () =>
    (await everythingStored(page)).find(([place]) => place.includes('openTransfers'))?.[1];
  await page.evaluate(() => testHook.open('DevDAppWebView'));

  // Without blocks the first request stays open. Both have the id 0.
  await pressOnSite(page, 'Send');
  await expect(button(page, 'Confirm')).toBeVisible();
  await control.pace({ ms: 0 });
  const posted = page.waitForResponse(/\/send$/);
  await confirmPayment(page);
  await posted;
  await press(page, 'Back');
  // The new document numbers its requests from the start again, so an answer that went by the id
  // alone would fit the wrong request.
  await pressOnSite(page, 'Reload the page');
  await expect(answer).toHaveText('');
  await pressOnSite(page, 'Send');
  await expect(button(page, 'Confirm')).toBeVisible();
  await control.pace();
  // The user may think that they cancelled it.
  await expect(page.getByRole('dialog', { name: 'Your transfer went through' })).toBeVisible({ timeout: 30_000 });
  await press(page, 'OK');
  // The first transfer has to be settled before the second is cancelled. Otherwise the rejection
  // below could be there merely because the first result had not come yet.
  await expect.poll(openTransfers).toContain('"transfers":[]');
  await press(page, 'Back');
  await expect(answer).toHaveText(/300.*Transaction rejected/);

  await control.lose({ path: '/send' });
  await pressOnSite(page, 'Send');
  await confirmPayment(page);
  await expectScreens(page, 'DevDAppWebView');
  await expect(answer).toContainText('success');
  // The first and the third request were paid, the second was cancelled: two payments of 1.
  await expect.poll(payments).toEqual([toNano('1'), toNano('1')]);
});
