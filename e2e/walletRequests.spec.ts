/*
 * Plays requests between wallets against a local network, with the app in a real page. `control`
 * sends, expires or disturbs requests, the page shows them as cards, and `answer` replies to one
 * with the PIN. `statuses` then asks the service itself, so a test can tell what the page shows
 * from what was really recorded. `expectStreams` checks for which addresses the service holds a
 * stream open.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { type Person, people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import type { Localnet } from '../localnet/start';
import { switchMode } from './support/card';
import { enterPasscode, setVisibility } from './support/device';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { button, press } from './support/screen';

/**
 * The non-bounceable form, in which the service is given addresses here. Cards are named by the
 * default form instead, which is why `cardOf` doesn't use this.
 */
const own = ({ wallet }: Person) => wallet.address.toString({ bounceable: false });
const [w5, v4] = [own(sampleWallets.v5R1), own(sampleWallets.v4R2)];
const v4Wallet = { phrase: samplePhrase, version: WalletVersions.v4R2 };

const cards = (page: Page) => page.getByText('Wants to send you funds, confirm that this is your address');
const cardOf = (page: Page, { wallet }: Person) => page.getByRole('group', { name: wallet.address.toString() });

/**
 * Declining takes the PIN just as confirming does. It returns once the PIN is entered, so callers
 * wait for the outcome themselves.
 */
async function answer(page: Page, person: Person, name: 'Confirm' | 'Cancel') {
  await cardOf(page, person).getByRole('button', { name }).click();
  await enterPasscode(page, '1234');
}

/**
 * Lists the requests to `w5` alone, in the order in which they were made, including those that the
 * page hides.
 */
async function statuses({ urls }: Localnet): Promise<string[]> {
  const records = await (await fetch(`${urls.service}/wallet-request/${w5}/mainnet/list`)).json();
  return (records as { status: string }[]).map(({ status }) => status);
}

/**
 * Polls because streams open and close some time after the page changes. The whole list has to
 * match, so a stream left open for another wallet fails too.
 */
const expectStreams = ({ control }: Localnet, addresses: string[]) =>
  expect.poll(() => control.walletRequestStreams()).toEqual(addresses);

test('a request is confirmed or declined with the PIN, and leaves when it runs out', async ({ localnet, openPage }) => {
  const { control } = localnet;
  const page = await openHome(openPage);
  await control.walletRequest({ from: 'alice', to: w5, message: 'For the tickets: https://tickets.test' });
  await control.walletRequest({ from: 'boris', to: w5 });
  const { requestId } = await control.walletRequest({ from: 'exchange', to: w5 });
  // The service's list of spam has this one.
  await control.walletRequest({ from: 'spammer', to: w5 });
  // Four were sent; the spammer's is held back from the page, though the service still lists it as
  // pending below.
  await expect(cards(page)).toHaveCount(3);
  await expect(cardOf(page, people.alice)).toContainText(people.alice.wallet.address.toString().slice(-6));
  // The message holds a web address, which must stay plain text.
  await expect(cardOf(page, people.alice).getByRole('link')).toHaveCount(0);

  // Closing the PIN pad gives no answer, so this request is still the first `pending` below.
  await cardOf(page, people.alice).getByRole('button', { name: 'Confirm' }).click();
  await press(page, 'Close');
  await answer(page, people.boris, 'Cancel');
  await expect(cards(page)).toHaveCount(2);
  expect(await statuses(localnet)).toEqual(['pending', 'declined', 'pending', 'pending']);

  await answer(page, people.alice, 'Confirm');
  await expect(cards(page)).toHaveCount(1);
  // The request runs out while the PIN pad is open: its card goes at once, and the PIN entered
  // afterwards brings the notice instead of a confirmation.
  await cardOf(page, people.exchange).getByRole('button', { name: 'Confirm' }).click();
  await control.walletRequestExpire({ requestId });
  await expect(cards(page)).toHaveCount(0);
  await enterPasscode(page, '1234');
  await expect(page.getByText('Request expired')).toBeVisible();
  expect(await statuses(localnet)).toEqual(['confirmed', 'declined', 'expired', 'pending']);
});

test('the stream is open for the wallet in sight alone, and nothing is missed', async ({ localnet, openPage }) => {
  const { control } = localnet;
  // One phrase gives both wallets; the versions differ, and so do the addresses. The first is in
  // sight at the start.
  const page = await openHome(openPage, { wallets: [{ phrase: samplePhrase }, v4Wallet] });
  await expectStreams(localnet, [w5]);

  await setVisibility(page, 'hidden');
  await expectStreams(localnet, []);
  // Sent while no stream is open, so the page has to fetch it when it is visible again.
  await control.walletRequest({ from: 'alice', to: w5 });
  await setVisibility(page, 'visible');
  await expect(cards(page)).toHaveCount(1);

  await switchMode(page);
  await expectStreams(localnet, []);
  await control.walletRequest({ from: 'boris', to: w5 });
  // This one is for the other wallet, so it stays out of sight until that wallet is selected.
  await control.walletRequest({ from: 'exchange', to: v4 });
  await switchMode(page);
  await expect(cardOf(page, people.boris)).toBeVisible();

  // The next request follows right after the drop, and its card has to appear beside the two that
  // were there.
  await control.walletRequestDrop();
  await control.walletRequest({ from: 'changelly', to: w5 });
  await expect(cards(page)).toHaveCount(3);
  await expect(cardOf(page, people.exchange)).toHaveCount(0);

  await page.evaluate(() => testHook.selectWallet(1));
  await expect(cardOf(page, people.exchange)).toBeVisible();
  await expect(cards(page)).toHaveCount(1);
  await expectStreams(localnet, [v4]);
});

test('an answer that fails leaves the card, and one whose reply is lost counts once', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  const path = '/wallet-request/respond';
  const page = await openHome(openPage);
  await control.walletRequest({ from: 'alice', to: w5 });
  await control.walletRequest({ from: 'boris', to: w5 });

  // Aborted inside the browser, so this attempt doesn't reach the service and isn't among the
  // three counted at the end.
  await page.route(`**${path}`, (route) => route.abort(), { times: 1 });
  await answer(page, people.alice, 'Confirm');
  await expect(page.getByText('Check your internet connection')).toBeVisible();
  await control.fault({ path, status: 503 });
  await answer(page, people.alice, 'Confirm');
  await expect(page.getByText('Something unexpected happened')).toBeVisible();
  // Neither failure may take a card away, as the request is still unanswered and the user has to
  // be able to try again.
  await expect(cards(page)).toHaveCount(2);
  await answer(page, people.alice, 'Confirm');
  await expect(cards(page)).toHaveCount(1);

  await control.lose({ path, status: 502 });
  await answer(page, people.boris, 'Confirm');
  await expect(cards(page)).toHaveCount(0);
  // The second request counts as confirmed although its reply was lost, and its card has gone as
  // well.
  expect(await statuses(localnet)).toEqual(['confirmed', 'confirmed']);
  expect((await control.requests())[path]).toBe(3);
});

test('one phone asks, and hears what the other answers', async ({ localnet, openPage, openOther }) => {
  const asking = await openHome(openPage, { wallets: [v4Wallet] });
  const asked = await openHome(openOther);
  // `w5` goes in as an argument because the function runs in the page, where this file's constants
  // don't exist.
  await asking.evaluate((confirmant) => testHook.offerToAsk(confirmant), w5);
  await press(asking, 'Ask: not-requested');
  await enterPasscode(asking, '1234');
  await expect(button(asking, 'Ask: pending')).toBeVisible();
  // The wallet that asks gets no card for its own request.
  await expect(cards(asking)).toHaveCount(0);

  // The card on the other phone bears the address of the asking wallet.
  await answer(asked, sampleWallets.v4R2, 'Confirm');
  await expect(button(asking, 'Ask: confirmed')).toBeVisible();
  expect(await statuses(localnet)).toEqual(['confirmed']);
});
