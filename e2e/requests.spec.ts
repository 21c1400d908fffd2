/*
 * Plays a sample web app against the wallet, with transaction and signature requests going one way
 * and answers the other, and checks both ends: the rows the wallet lists and the lines the web app
 * shows. Before each test the device is filled with two wallets and the web app's page is put into
 * a shared variable, which the answer helper reads. A test first connects the two, then lets the
 * web app ask and the wallet confirm or refuse. Payments are counted on the local chain, and the
 * localnet's control brings in the faults.
 */
import type { Page } from '@playwright/test';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import type { Localnet } from '../localnet/start';
import { received, transactionsOf } from '../src/testing/onChain';
import { fillDevice, setVisibility } from './support/device';
import { expect, test } from './support/localnet';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment, expectHome } from './support/send';
import { close } from './support/settings';
import { answers, approve, connect, linkOf, openLink, openWebApp } from './support/webApp';

const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;
const FOUND = 'sendTransaction: Found on the chain';

test.describe.configure({ timeout: 240_000 });

let webApp: Page;
test.beforeEach(async ({ openPage }) => {
  // The phrase is the same, but the version gives the second wallet an address of its own. The
  // tests know the two as "Wallet 1" and "Wallet 2".
  const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];
  await fillDevice(openPage, { wallets });
  const page = await openPage('app');
  await expect(button(page, 'Receive')).toBeVisible();
  webApp = await openWebApp(page);
});

const transferRow = (page: Page) => button(page, 'Transaction requested Sample app 127.0.0.1:4403');
const rows = (page: Page) => page.getByRole('button', { name: /^(Transaction requested|Signature request)/ });
/**
 * Gives the amounts that reached Alice under this comment, so the length of the list counts
 * payments and a request paid twice would show.
 */
const orders = (localnet: Localnet) => received(localnet, alice, 'Sample order');
/**
 * Given an array, the matcher compares the whole list in order. Answers pile up during a test, so
 * each call repeats the earlier lines, and an answer given twice fails it.
 */
const expectAnswers = (lines: string[]) => expect(answers(webApp)).toHaveText(lines, { timeout: 30_000 });
/** The sample app has one of them. */
const expectStreams = (localnet: Localnet, count: number) =>
  expect.poll(() => localnet.control.bridgeStreams()).toHaveLength(count);

async function select(page: Page, wallet: string) {
  await page.evaluate(() => testHook.open('AccountSelector'));
  await page.getByRole('radio', { name: wallet }).click();
  await expectHome(page);
}

test('an app has its transfers sent and its data signed, one request at a time', async ({ page, localnet }) => {
  await connect(page, webApp);
  await press(webApp, 'Send');
  await transferRow(page).click();
  await confirmPayment(page);
  await expectAnswers([FOUND]);
  await expectHome(page);
  await expect(rows(page)).toHaveCount(0);
  await expect.poll(() => orders(localnet)).toEqual([toNano('1.5')]);

  await press(webApp, 'Send three');
  await transferRow(page).click();
  await confirmPayment(page);
  await expectAnswers([FOUND, FOUND]);
  await expectHome(page);
  // A transaction that no internal message started becomes false here, which leaves the values to
  // be searched whole: 0.3 coins must travel in the same message as 500,000,000 units of currency
  // 100.
  const carried = () =>
    transactionsOf(localnet, boris).map(({ inMessage }) => inMessage?.info.type === 'internal' && inMessage.info.value);
  await expect.poll(carried).toContainEqual({ coins: toNano('0.3'), extracurrency: { 100: 500_000_000n } });

  await press(webApp, 'Sign text');
  // Ticked before the approval, because the answer to this signature is what sets off the transfer
  // whose row is awaited below.
  await webApp.getByLabel('Send upon the next answer').check();
  await button(page, 'Signature request Sample app 127.0.0.1:4403').click();
  await approve(page, 'Sign');
  await expectHome(page);
  await expect(transferRow(page)).toBeVisible();
  // The transfer is still unanswered at this point, so the cell is refused at once with "Request
  // already pending" and never gets a row.
  await press(webApp, 'Sign cell');
  const earlier = [FOUND, FOUND, 'signData: Signature accepted', 'signData: error 0 Request already pending'];
  await expectAnswers(earlier);

  await transferRow(page).click();
  await expect(button(page, 'Confirm')).toBeVisible();
  await close(page);
  await expectAnswers([...earlier, 'sendTransaction: error 300 Wallet declined request']);
  await expect(rows(page)).toHaveCount(0);

  // One stream is the sample app's and the other the wallet's. Disconnecting has to end both.
  await expectStreams(localnet, 2);
  await press(webApp, 'Disconnect');
  await expect(answers(webApp).filter({ hasText: 'disconnect: done' })).toHaveCount(1);
  await expectStreams(localnet, 0);
});

test('a request waits for its wallet, and a link selects that and is paid once', async ({ page, localnet }) => {
  // Counts the transactions of Wallet 2 that a message from outside started, which is how a
  // wallet's own transfers begin. Incoming payments are left out.
  const transfers = () =>
    transactionsOf(localnet, sampleWallets.v4R2.wallet.address).filter(
      ({ inMessage }) => inMessage?.info.type === 'external-in',
    ).length;
  await connect(page, webApp, 'Wallet 2');
  await expect(button(page, 'Wallet 2')).toBeVisible();
  await press(webApp, 'Sign binary');
  await expect(rows(page)).toHaveCount(1);
  await select(page, 'Wallet 1');
  // With Wallet 1 selected only the sample app's stream is left, and the request for Wallet 2 is
  // hidden but kept: its row is back after the switch.
  await expectStreams(localnet, 1);
  await expect(rows(page)).toHaveCount(0);
  await select(page, 'Wallet 2');
  await rows(page).click();
  await press(page, 'Cancel');
  const cancelled = 'signData: error 300 Canceled by the user';
  await expectAnswers([cancelled]);
  // Wallet 1 is selected on purpose, so that it takes the link to bring Wallet 2 back.
  await select(page, 'Wallet 1');

  const before = transfers();
  await webApp.getByLabel('Over the bridge').check();
  const link = await linkOf(webApp, 'Request link');
  // The same link is opened twice with another transfer in between. Once the notice is closed, the
  // confirmation left to pay is the web app's, as the FOUND answer shows.
  await openLink(page, link);
  await openLink(page, `ton://transfer/${boris}`);
  await openLink(page, link);
  await expect(page.getByText('An earlier transfer is not confirmed yet')).toBeVisible();
  await close(page);
  await confirmPayment(page);
  await expectAnswers([cancelled, FOUND]);
  await expectHome(page);
  await expect(button(page, 'Wallet 2')).toBeVisible();

  await openLink(page, link);
  await expect(page.getByText('Request already completed')).toBeVisible();
  await expect(rows(page)).toHaveCount(0);
  // After the third opening the count has still grown by one only, and no screen was left on top
  // of Home.
  expect([transfers() - before, await stack(page)]).toEqual([1, ['Home']]);
  await expectAnswers([cancelled, FOUND]);
});

test('requests and answers outlast faults and a reload, and none is offered once it is paid', async ({
  page,
  localnet,
}) => {
  const { control } = localnet;
  await connect(page, webApp);
  await expectStreams(localnet, 2);
  await control.dropStreams();
  await press(webApp, 'Send');
  await eventually(page, () => expect(rows(page)).toHaveCount(1, { timeout: 500 }));
  await page.reload();
  await expectStreams(localnet, 2);
  await expect(rows(page)).toHaveCount(1);

  await control.lose({ path: '/send' });
  await transferRow(page).click();
  await confirmPayment(page);
  await expectAnswers([FOUND]);
  await expectHome(page);
  await expect.poll(() => orders(localnet)).toHaveLength(1);

  await press(webApp, 'Send');
  await transferRow(page).click();
  await control.fault({ path: '/tonconnect/message', status: 503, times: 1000 });
  // The wait starts before the confirmation, or a quick request could be missed. Once it ends the
  // wallet has tried to answer, and the reload hits it with that answer undelivered.
  const answering = page.waitForRequest(/tonconnect\/message/);
  await confirmPayment(page);
  await answering;
  await page.reload();
  await expect(button(page, 'Receive')).toBeVisible();
  await expectAnswers([FOUND]);
  // Zero times lifts the fault. The second answer then comes without any press, so it was kept
  // through the reload.
  await control.fault({ path: '/tonconnect/message', times: 0 });
  await expectAnswers([FOUND, FOUND]);

  await press(webApp, 'Send');
  await transferRow(page).click();
  // Puts off the payment's arrival, so that the reload falls between posting and finding it, and
  // the restarted wallet has to complete the answer.
  await control.postpone({ blocks: 20 });
  const posting = page.waitForResponse(/\/send$/);
  await confirmPayment(page);
  await posting;
  await page.reload();
  await expect(button(page, 'Receive')).toBeVisible();
  await expectAnswers([FOUND, FOUND, FOUND]);
  // The next request is listed, so all before it have been read.
  await press(webApp, 'Sign text');
  await expect(rows(page)).toHaveText([/Signature request/]);
  expect(orders(localnet)).toHaveLength(3);
});

test('an app hears that a payment has failed after a restart', async ({ page, localnet }) => {
  await connect(page, webApp);
  await press(webApp, 'Send');
  await transferRow(page).click();
  await localnet.control.fault({ path: '/send', status: 200, body: { status: 1 }, times: 1e6 });
  const posting = page.waitForResponse(/\/send$/);
  await confirmPayment(page);
  await posting;
  await page.reload();
  await expect(button(page, 'Receive')).toBeVisible();
  // The posting was answered by the fault, so nothing is there to be found. Only when time has
  // moved on is the payment given up and the app told.
  localnet.world.advance(400);
  await expectAnswers(['sendTransaction: error 300 Wallet declined request']);
});

test('a request is listed once a late device key is there, and on return to a stream that has died', async ({
  page,
  localnet,
}) => {
  await connect(page, webApp);
  // An init script runs ahead of the page's own scripts on each load, so it takes hold with the
  // reload below. Decryption then waits for a "release" event, and later calls pass straight
  // through.
  await page.addInitScript(() => {
    // Bound to its object, since the browser's method throws when called without it.
    const decrypt = crypto.subtle.decrypt.bind(crypto.subtle);
    const released = new Promise((resolve) => addEventListener('release', resolve));
    crypto.subtle.decrypt = (...given) => released.then(() => decrypt(...given));
  });
  await page.reload();
  await eventually(page, () => expect(button(page, 'Receive')).toBeVisible({ timeout: 500 }));
  await expectStreams(localnet, 1);
  await press(webApp, 'Send');

  await localnet.control.hold({ path: '/tonconnect/events' });
  await localnet.control.requests();
  await page.evaluate(() => dispatchEvent(new Event('release')));
  await expect.poll(() => localnet.control.requests()).toHaveProperty(['/tonconnect/events']);
  // The stream opened after the release is held and brings nothing. Going out of sight and back
  // has to replace it, and the new one delivers the request.
  await setVisibility(page, 'hidden');
  await setVisibility(page, 'visible');
  await expect(rows(page)).toHaveCount(1);
});
