/*
 * Checks what the card service sends to a signed-in phone: payment requests that wait for an
 * answer, the token's life on the device, and a card's way into the phone wallet. `control` plays
 * the service, the banner is what the holder sees, and the service's log tells which answers
 * arrived. That log is emptied by reading, so each check covers what happened since the one
 * before. Where time matters, the page's clock and the local network's clock have to be moved
 * together.
 */
import type { Page } from '@playwright/test';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import type { Localnet } from '../localnet/start';
import { expectCardPage, getStarted, openEnrolledHome, switchMode, turnLockOn } from './support/card';
import { enterPasscode, fillDevice, setVisibility } from './support/device';
import { everythingStored, search } from './support/leftovers';
import { expect, test } from './support/localnet';
import { pressOnSite, site } from './support/pages';
import { button, eventually, press, stack } from './support/screen';
import { visibleText } from './support/settings';

const address = `${sampleWallets.v5R1.wallet.address}`;
const bakery = { address, amount: '12.50', currency: 'EUR', merchant: 'Corner Bakery' };

test.describe.configure({ timeout: 120_000 });

const banner = (page: Page) => page.getByText('New payment request');
/**
 * Searches within the tab list alone, since the same word may stand elsewhere on the screen.
 */
const tab = (page: Page, name: string) => page.getByRole('tablist').getByText(name).click();
/**
 * Each call takes the answers out of the log. After the first payment is confirmed and read, for
 * example, the next call returns the second one alone.
 */
const answersAt = async ({ control }: Localnet) => (await control.cardLog()).answers;
/**
 * Waits for exactly one open socket, so that a payment sent next can be pushed to the phone.
 */
const hasSocket = ({ control }: Localnet) => expect.poll(async () => (await control.cardLog()).sockets).toHaveLength(1);

test('held payments are accepted, declined and run out, each answered once', async ({ localnet, openPage }) => {
  const { control } = localnet;
  await control.cardUser({ address, sample: true });
  const page = await openEnrolledHome(openPage);
  await hasSocket(localnet);

  // Another payment comes under the finger that was to accept this one.
  await control.cardPayment({ ...bakery, amount: '1.00', seconds: 600 });
  // A trial click waits until the button could be clicked but doesn't press it.
  await button(page, 'Accept').click({ trial: true });
  // Stops time at a moment ahead, since the clock can't be paused in the past. The next payment
  // then arrives with the clock held, and the forced click lands right after the change. It must
  // not accept the payment that has just slipped in.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 10_000);
  const first = await control.cardPayment({ ...bakery, seconds: 600 });
  await eventually(page, () => expect(page.getByText('12.50 EUR Corner Bakery')).toBeAttached({ timeout: 200 }), 1);
  await button(page, 'Accept').click({ force: true });
  await page.clock.resume();
  await expect(page.getByRole('timer')).toHaveText(/^\d\d:\d\d$/);
  await button(page, 'Accept').click({ trial: true });

  // On a short display this toast lies over the button, and whoever taps it means no payment.
  const size = page.viewportSize()!;
  // Time is held again so that the toast doesn't run out while it is measured and moved.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000);
  await button(page, /^Wallet address: EQ/)
    .first()
    .click();
  const toast = page.getByText('Wallet address copied');
  const tops = await Promise.all([toast, button(page, 'Accept')].map(async (one) => (await one.boundingBox())!.y));
  // Shrinks the display by the distance between the two tops. With a height of 800, a toast at 700
  // and the button at 500, the new height is 600; the toast keeps to the bottom edge and rises by
  // 200, onto the button.
  await page.setViewportSize({ ...size, height: size.height - tops[0]! + tops[1]! });
  await page.clock.runFor(300);
  await expect(toast).toBeVisible();
  // A forced click goes to that point whatever lies on top, here the toast. The empty list below
  // shows that neither this click nor the one before answered a payment.
  await button(page, 'Accept').click({ force: true });
  await page.clock.resume();
  await page.setViewportSize(size);
  await expect(toast).toHaveCount(0);
  expect(await answersAt(localnet)).toEqual([]);

  // A refused answer shows a message that goes away by itself, while the banner stays so that the
  // holder can try again.
  await control.fault({ path: '/v2/user/otp/requests/confirm', status: 503 });
  await press(page, 'Accept');
  const failure = page.getByText('Something unexpected happened');
  await expect(failure).toBeVisible();
  await expect(failure).toHaveCount(0);
  await expect(banner(page)).toBeVisible();

  // A lost request is different: no failure is shown, the banner goes, and the log holds one
  // confirmation, not two.
  await control.lose({ path: '/v2/user/otp/requests/confirm' });
  await press(page, 'Accept');
  await expect(banner(page)).toHaveCount(0);
  await expect(failure).toHaveCount(0);
  expect(await answersAt(localnet)).toEqual([{ id: first.id, status: 'CONFIRMED' }]);

  await switchMode(page);
  const second = await control.cardPayment({ ...bakery, seconds: 600 });
  await press(page, 'Decline');
  await expect(banner(page)).toHaveCount(0);
  expect(await answersAt(localnet)).toEqual([{ id: second.id, status: 'REJECTED' }]);

  // An ordinary payment is shown first in each round, so the banner's going proves that the second
  // one has arrived. Neither a request of another type nor one without a time limit may be shown.
  for (const hidden of [{ type: 'otp_code' }, { seconds: null }] as const) {
    await control.cardPayment({ ...bakery, seconds: 600 });
    await expect(banner(page)).toBeVisible();
    await control.cardPayment({ ...bakery, ...hidden });
    await expect(banner(page)).toHaveCount(0);
    await expect(page.getByText('482913')).toHaveCount(0);
  }

  await control.cardPayment({ ...bakery, seconds: 200 });
  await expect(banner(page)).toBeVisible();
  // The network counts in seconds and the page in milliseconds, so both move by the same 200
  // seconds. A payment that runs out sends no answer, and the empty log covers the rounds above
  // too.
  localnet.world.advance(200);
  await page.clock.fastForward(200_000);
  await expect(banner(page)).toHaveCount(0);
  expect(await answersAt(localnet)).toEqual([]);
});

test('where no socket gets through, a held payment still shows, also one that came while the app was away', async ({
  localnet: { control },
  openPage,
  page,
}) => {
  // The pattern matches every address, and each socket is closed at once. It has to be set before
  // the app opens, because sockets that already exist aren't caught.
  await page.routeWebSocket(/./, (socket) => socket.close());
  await control.cardUser({ address, sample: true });
  await openEnrolledHome(openPage);
  // The app has fallen back to asking for requests by HTTP before the payment is created.
  await expect.poll(async () => Object.keys(await control.requests())).toContain('/v2/user/otp/requests');
  const { id } = await control.cardPayment({ ...bakery, seconds: 300 });
  await eventually(page, () => expect(banner(page)).toBeVisible({ timeout: 200 }));
  await press(page, 'Decline');
  await expect(banner(page)).toHaveCount(0);
  expect((await control.cardLog()).answers).toEqual([{ id, status: 'REJECTED' }]);

  // With the clock held, the second payment should show because the app has come back into view,
  // not because a polling interval has passed.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 10_000);
  await setVisibility(page, 'hidden');
  await control.cardPayment({ ...bakery, amount: '7.00', seconds: 300 });
  await setVisibility(page, 'visible');
  await eventually(page, () => expect(page.getByText('7.00 EUR Corner Bakery')).toBeAttached({ timeout: 200 }), 1);
});

test('no payment is answered until the app lock is on, nor when that takes long', async ({ localnet, openPage }) => {
  await localnet.control.cardUser({ address, sample: true });
  // The limit of 3000 seconds outlasts the 360 that pass during the set-up, so the payment is
  // still open at the end.
  const { id } = await localnet.control.cardPayment({ ...bakery, seconds: 3000 });
  const page = await openEnrolledHome(openPage, { lock: false });
  await press(page, 'Accept');
  await expect(page.getByText('Check your backup')).toBeVisible();
  await page.evaluate(() => testHook.back());
  await expect.poll(() => stack(page)).toEqual(['Home']);
  await expect(banner(page)).toBeVisible();
  expect(await answersAt(localnet)).toEqual([]);

  await press(page, 'Accept');
  await expect(page.getByText('Check your backup')).toBeVisible();
  // Six minutes go by on both clocks while the set-up is open. Finishing it must not accept by
  // itself: the banner is still there, and "Accept" has to be pressed again.
  await page.clock.fastForward(360_000);
  await localnet.control.clock({ advance: 360 });
  await turnLockOn(page);
  await expect.poll(() => stack(page)).toEqual(['Home']);
  await press(page, 'Accept');
  await expect(banner(page)).toHaveCount(0);
  expect(await answersAt(localnet)).toEqual([{ id, status: 'CONFIRMED' }]);
});

test('the settings lead to the landing and then to the accounts; the token is never stored in the clear, and goes when revoked', async ({
  localnet,
  openPage,
  page,
}) => {
  const { control } = localnet;
  const tokens = new Set<string>();
  // Picks the token out of the bodies of the app's own requests. The set keeps one copy, however
  // often the request is repeated.
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/account/state'))
      tokens.add(request.postDataJSON().token);
  });
  await control.cardUser({ address, sample: true });
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }], lock: true });
  await openPage('app');
  await enterPasscode(page, '1234');
  await tab(page, 'Settings');
  await press(page, 'Spending accounts');
  await getStarted(page);
  await expectCardPage(page, 'Your accounts');
  await pressOnSite(page, 'Close');
  await press(page, 'Spending accounts');
  await expect(page.getByText('Prepaid cards').first()).toBeVisible();

  const [token] = [...tokens] as [string];
  // The last 20 characters are searched for too, so a token that was stored cut short is also
  // found.
  const traces = { token: [token, token.slice(-20)] };
  const isStored = (text: string) => async () => expect((await everythingStored(page)).join()).toContain(text);
  // The service's error repeats the token. The app may keep the message but not the token in it.
  await control.fault({ path: '/v2/account/list', status: 200, body: { ok: false, error: `Who is ${token}?` } });
  await control.cardAccount({ address, ticker: 'USDT', name: 'Holidays' });
  // Both waits are needed: before the error and the new account have been stored, the search would
  // find nothing for the wrong reason.
  await eventually(page, isStored('Who is'));
  await eventually(page, isStored('Holidays'));
  expect(await search(page, traces)).toEqual([]);

  await control.cardRevoke({ address });
  await expect(page.getByText('Prepaid cards')).toHaveCount(0);
  // After the revocation the entry's key must be gone as well, not just the token's value.
  expect(await search(page, { key: ['nuvela-jwt'], ...traces })).toEqual([]);
  await visibleText(page, 'Spending account 2').click();
  await expectCardPage(page, 'A card for your wallet');
});

test('a card goes into the phone wallet only with "Add"', async ({ localnet, openPage }) => {
  const { accounts } = await localnet.control.cardUser({ address, sample: true });
  const page = await openEnrolledHome(openPage);
  const cardId = accounts[0]!.cards[0]!.id;
  await page.evaluate((id) => testHook.open('Nuvela', { type: 'card', id }), cardId);
  // Within this test `window` is the dialog and hides the global of that name.
  const window = page.getByRole('dialog', { name: 'Phone wallet' });
  const says = (text: string) => expect(site(page).getByText(text, { exact: true })).toBeVisible();

  await pressOnSite(page, 'Add to phone wallet');
  await expect(window).toContainText('4821');
  await window.getByRole('button', { name: 'Cancel' }).click();
  await says('Not in your phone');
  await pressOnSite(page, 'Add to phone wallet');
  await window.getByRole('button', { name: 'Add' }).click();
  await says('Added');
  // Both presses on the site reached the phone wallet, the cancelled one included; only the
  // dialog's "Add" made the difference.
  expect(await localnet.control.received({ name: 'cardProvisioning' })).toHaveLength(2);
});
