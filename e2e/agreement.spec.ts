/*
 * Checks that consent goes stale: a payment, a deletion or a connection that was agreed to before
 * the phone was put away must not go through when it is picked up hours later. The usual course is
 * to bring the app to the brink of acting, hold it there with a failing or silent server, let time
 * pass with `sleepFor`, free the server again, and then look at the screen and at what the chain
 * has received. Further tests do the same for secrets, which are closed, cut or replaced after ten
 * minutes or an hour away.
 */
import type { Page } from '@playwright/test';
import { generatePGPKeyPair } from '@/security/pgp/message';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { WalletVersions } from '@/ton/wallets/versions';
import { people } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { payerNamed } from '../localnet/solana/payers';
import { solanaChain } from '../localnet/solana/SolanaChain';
import type { Localnet } from '../localnet/start';
import { accountOf, received } from '../src/testing/onChain';
import { choosePasscode, type Device, enterPasscode, fillDevice, setVisibility, stored } from './support/device';
import { connectAgain, ledgerWindow, openLedgerHome, pressOnLedger } from './support/hardware';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { phrase, phraseWallet } from './support/phrase';
import { button, eventually, press, stack } from './support/screen';
import { composePayment, confirmPayment, expectHome, field, fillPayment } from './support/send';
import { approve, askToConnect, openWebApp } from './support/webApp';
import { getNewWallet, hearOfNewWords, readWords } from './support/words';

// What the user has agreed to two hours ago isn't done any more.

const alice = people.alice.wallet.address;
const newcomer = payerNamed('newcomer').address;

test.describe.configure({ timeout: 150_000 });

/**
 * Moves both clocks by the same span, since the page and the localnet each keep their own. The
 * page counts in milliseconds and the localnet in seconds, so 120 minutes are 7,200,000 for one
 * and 7,200 for the other. `fastForward` fires a due timer at most once, as if a laptop had been
 * shut and opened again.
 */
async function pass(page: Page, localnet: Localnet, minutes: number): Promise<void> {
  await page.clock.fastForward(minutes * 60_000);
  await localnet.control.clock({ advance: minutes * 60 });
}

/** A phone that is put away stops the app in its tracks. */
async function sleepFor(page: Page, localnet: Localnet, minutes: number): Promise<void> {
  // The page has to be hidden before the clocks move and shown after they have, or the app would
  // see the time as spent in use.
  await setVisibility(page, 'hidden');
  await pass(page, localnet, minutes);
  await setVisibility(page, 'visible');
}

/**
 * Makes the given paths answer 503. The default count outlasts any retries of a test, and a call
 * with `times` 0 lifts the fault again.
 */
const setFaults = async ({ control }: Localnet, paths: readonly string[], times = 1e6) => {
  for (const path of paths) await control.fault({ path, status: 503, times });
};

const lockPad = (page: Page) => page.getByText('To continue logging in to the app');
const pads = (page: Page) => page.getByRole('heading', { name: 'Enter your PIN code' });

async function unlock(page: Page): Promise<void> {
  await expect(lockPad(page)).toBeVisible();
  // The lock has a PIN heading of its own. A second one would mean that the pad of a payment or a
  // deletion is still there beneath it.
  await expect(pads(page)).toHaveCount(1);
  await enterPasscode(page, '1234');
  await expect(lockPad(page)).toHaveCount(0);
}

/**
 * Opens the home screen, past the lock if the device has one. The PIN code has to be entered as
 * soon as 'app' is open, inside the callback, because `openHome` gets its page from there and
 * can't get home while the lock stands.
 */
async function openLocked(openPage: (name: string) => Promise<Page>, device: Device): Promise<Page> {
  if (!device.lock) return openHome(openPage, device);
  const page = await openHome(async (name) => {
    const page = await openPage(name);
    if (name === 'app') await enterPasscode(page, '1234');
    return page;
  }, device);
  return page;
}

/**
 * What the payment test needs for each coin: the recipient, the server paths whose failure holds a
 * payment back, a way to read what has arrived, and the amount in the smallest unit. Both amounts
 * are 0.5 of a coin; for SOL, with nine decimals, that is 500,000,000.
 */
const chains = {
  REZA: {
    to: `${alice}`,
    paths: ['/block', '/account', '/send'],
    paid: (localnet: Localnet) => received(localnet, alice, 'Lunch'),
    amount: toNano('0.5'),
  },
  SOL: {
    to: newcomer,
    paths: ['/solana-rpc/'],
    // Gives one entry for each transaction of the recipient, and each entry is the present
    // balance. No payment gives an empty list and one gives `[500_000_000n]`; a second would show
    // as two entries of 1,000,000,000.
    paid: (localnet: Localnet) =>
      solanaChain(localnet.world)
        .historyOf(newcomer)
        .map(() => solanaChain(localnet.world).balance(newcomer)),
    amount: 500_000_000n,
  },
};

// Two coins, each with and without the lock, make four tests.
for (const [coin, { to, paths, paid, amount }] of Object.entries(chains)) {
  for (const lock of [true, false]) {
    test(`0.5 ${coin} that were confirmed two hours ago stay, ${lock ? 'behind' : 'without'} the app lock`, async ({
      localnet,
      openPage,
    }) => {
      const page = await openLocked(openPage, { lock });
      await composePayment(page, { to, amount: '0.5', comment: 'Lunch' });

      // The pad names no payment: whoever comes back to it doesn't know what it asks for.
      await press(page, 'Confirm');
      await expect(pads(page)).toBeVisible();
      await sleepFor(page, localnet, 120);
      if (lock) await unlock(page);
      // Nothing was agreed to at this point, so the pad goes without any message about a failure.
      await expect(pads(page)).toHaveCount(0);
      await expect(page.getByRole('dialog')).toHaveCount(0);
      // What it shows is read again.
      await expect(button(page, 'Confirm')).toBeVisible();

      // The faults are set before the PIN code is entered, so the payment is confirmed but can't
      // get out while the phone is put away.
      await setFaults(localnet, paths);
      await confirmPayment(page);
      await expect(pads(page)).toHaveCount(0);
      await sleepFor(page, localnet, 120);
      // The server works again before the app is looked at. If the old payment were still being
      // tried, it could now succeed, and the empty list below would show it.
      await setFaults(localnet, paths, 0);
      if (lock) await unlock(page);
      await eventually(page, () => expect(page.getByRole('dialog')).toContainText('Failed to send', { timeout: 300 }));
      await press(page, 'OK');
      expect(paid(localnet)).toEqual([]);

      // A fresh confirmation has to work after the failure. The list must hold exactly one amount,
      // which also rules out that the old payment arrives beside the new one.
      await confirmPayment(page);
      await expectHome(page);
      await expect.poll(() => paid(localnet)).toEqual([amount]);
    });
  }
}

test('a wallet whose deletion was waiting for two hours keeps its coins, and stays', async ({ localnet, openPage }) => {
  await localnet.control.fund({ address: `${phraseWallet}`, amount: `${toNano('12.5')}` });
  await localnet.control.blocks();
  const page = await openLocked(openPage, {
    wallets: [{ phrase, version: WalletVersions.v4R2 }, { phrase: samplePhrase }],
    lock: true,
  });
  await page.evaluate(() => testHook.open('DeleteAccount'));
  const recipient = field(page, 'Recipient address');
  await recipient.fill(`${alice}`);
  // The button on the form and the one in the dialog bear the same label, so the second is looked
  // up inside the dialog.
  const start = async () => {
    await button(page, /^Delete wallet "/).click();
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /^Delete wallet "/ })
      .click();
  };
  // What has to hold after either interruption: the failure is told, the form is still open with
  // its recipient filled in, and the wallet has its whole 12.5 on the chain.
  const expectAllThere = async () => {
    await eventually(page, () => expect(page.getByRole('dialog')).toContainText('Failed to send', { timeout: 300 }));
    await press(page, 'OK');
    await expect(recipient).toHaveValue(`${alice}`);
    expect(await stack(page)).toEqual(['Home', 'DeleteAccount']);
    expect(accountOf(localnet, phraseWallet).balance).toBe(toNano('12.5'));
  };

  // Before the keys are asked for.
  const isOfRecipient = (url: URL) => url.pathname.includes(`/${alice}/`);
  // Only requests about the recipient fail. The deletion therefore gets past its earlier reads and
  // is caught before it asks for the PIN code.
  await page.route(isOfRecipient, (route) => route.fulfill({ status: 503 }));
  // All that comes before has been read by then.
  const isAsked = page.waitForRequest((request) => isOfRecipient(new URL(request.url())));
  await start();
  // The wait was set up before `start`, since a request that had gone out earlier would be missed.
  // Once it resolves, the deletion is known to be under way.
  await isAsked;
  await sleepFor(page, localnet, 120);
  // The route is freed while the app is still locked, so a deletion that went on by itself would
  // have its way open.
  await page.unroute(isOfRecipient);
  await unlock(page);
  await expectAllThere();
  await expect(pads(page)).toHaveCount(0);

  // Behind the lock, and after the PIN code.
  await start();
  await expect(pads(page)).toBeVisible();
  // The fault comes after the pad is shown and before the code is typed. This time the deletion is
  // stopped with the keys already unlocked.
  await setFaults(localnet, ['/block']);
  await enterPasscode(page, '1234');
  await expect(pads(page)).toHaveCount(0);
  await sleepFor(page, localnet, 120);
  await setFaults(localnet, ['/block'], 0);
  await unlock(page);
  await expectAllThere();
});

test('a hardware wallet is not asked for what was confirmed two hours ago', async ({ localnet, openPage }) => {
  const page = await openLedgerHome(openPage);
  await press(page, 'Send');
  await fillPayment(page, { to: `${alice}`, amount: '0.5', comment: 'Lunch' });
  await press(page, 'Continue');
  await connectAgain(page);
  // The fault holds the payment back before the device is asked, so the two hours pass between the
  // press and the request to sign.
  await setFaults(localnet, ['/block']);
  await press(page, 'Verify on Ledger');
  await sleepFor(page, localnet, 120);
  await setFaults(localnet, ['/block'], 0);
  await eventually(page, () => expect(page.getByRole('dialog')).toContainText('Failed to send', { timeout: 300 }));
  // With the server back, an outdated payment could still reach the device. No window of it may be
  // open when the failure is told.
  await expect(ledgerWindow(page)).toHaveCount(0);
  await press(page, 'OK');

  // The second press is a new agreement. It brings the request to the device, and one approval
  // leads to one payment.
  await press(page, 'Verify on Ledger');
  await pressOnLedger(page, 'Approve');
  await eventually(page, async () => expect(await stack(page)).toEqual(['LedgerApp']));
  await expect.poll(() => received(localnet, alice, 'Lunch')).toEqual([toNano('0.5')]);
});

test("the owner's PIN code adds no wallet and exports no words for whoever had the phone before", async ({
  localnet,
  openPage,
}) => {
  const page = await openLocked(openPage, { wallets: [{ phrase }] });
  // The stored state is kept as it was read, to be compared at the end: equal text means that
  // neither way of adding a wallet has changed it.
  const accounts = await stored(page, 'app_state');

  // Brings each route from its first screen to the PIN pad. The keys are route names, which the
  // loop below hands to `testHook.open`.
  const begin = {
    async WalletImport() {
      await page.getByRole('textbox', { name: '1', exact: true }).fill(samplePhrase);
      await press(page, 'Continue');
      // The two checkboxes belong to the next step. Without waiting for them, the second
      // 'Continue' could hit the button of the step before.
      await expect(page.getByRole('checkbox')).toHaveCount(2);
      await press(page, 'Continue');
    },
    WalletCreate: () => press(page, 'OK, I saved it'),
  };
  for (const [route, goOn] of Object.entries(begin)) {
    await page.evaluate((route) => testHook.open(route as 'WalletImport', { additionalWallet: true }), route);
    await goOn();
    await expect(pads(page)).toBeVisible();
    // This device has no app lock, so no `unlock` follows. The pad itself has to give up and
    // cancel what it was asked for.
    await sleepFor(page, localnet, 120);
    await expect(page.getByRole('dialog')).toContainText('Authentication was canceled');
    await press(page, 'OK');
    await expect.poll(() => stack(page)).toEqual(['Home']);
  }
  expect(await stored(page, 'app_state')).toBe(accounts);

  await page.evaluate(() => testHook.open('PGPExport'));
  // The words are to be encrypted for a fresh key, so the form is valid and the PIN code is all
  // that is missing.
  const { publicKey } = await generatePGPKeyPair();
  await page.getByRole('textbox').last().fill(publicKey);
  await press(page, '🔐 Encrypt');
  await expect(pads(page)).toBeVisible();
  await sleepFor(page, localnet, 120);
  await expect(page.getByRole('dialog')).toContainText('Failed to encrypt wallet');
  await expect(pads(page)).toHaveCount(0);
});

test('the pad of a payment goes when the app locks, though it was away for a minute only', async ({
  localnet,
  openPage,
}) => {
  const page = await openLocked(openPage, { lock: true });
  await composePayment(page, { to: `${alice}`, amount: '0.5' });
  // The page stays visible for 9.5 minutes and is then hidden for one. Together they make 10.5,
  // enough for the lock, though the minute away would not by itself make the payment outdated.
  await pass(page, localnet, 9.5);
  await press(page, 'Confirm');
  await expect(pads(page)).toBeVisible();
  await sleepFor(page, localnet, 1);
  await unlock(page);
  await expect(pads(page)).toHaveCount(0);
  await expect(button(page, 'Confirm')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a web app that was still being told of its connection two hours ago is not connected', async ({
  localnet,
  openPage,
}) => {
  const page = await openLocked(openPage, { lock: true, wallets: [{ phrase }] });
  const webApp = await openWebApp(page);
  await askToConnect(page, webApp);
  // The wait has to exist before the connection is approved, and it resolves when the request goes
  // out, not when it is answered.
  const told = page.waitForRequest('**/connect/answer');
  // A handler that neither answers nor continues leaves the request hanging, so the app is still
  // telling the web app of the connection when the phone is put away.
  await page.route('**/connect/answer', () => {});
  await approve(page, 'Connect');
  await told;
  await sleepFor(page, localnet, 120);
  await unlock(page);
  // The question is open again and can be answered anew, while the web app has received no proof
  // from the first approval.
  await expect(button(page, 'Connect')).toBeEnabled();
  await expect(webApp.locator('#proof')).toBeEmpty();

  await page.unroute('**/connect/answer');
  await approve(page, 'Connect');
  await expect(webApp.locator('#proof')).toHaveText('Proof accepted');
});

test('whoever comes back late is not sent on to the web app that was paid', async ({ localnet, openPage }) => {
  const page = await openLocked(openPage, { lock: true });
  // `window.open` is replaced by one that keeps the address in `window.name`. If the user were
  // sent back to the web app, the last check would find it there.
  await page.evaluate(() => Object.assign(window, { open: (url: string) => Object.assign(window, { name: url }) }));
  const order = { target: `${alice}`, amount: toNano('0.5'), payload: commentBody('Lunch').toBase64() };
  const source = { type: 'tonconnect', returnStrategy: encodeURIComponent('tg://back') } as const;
  await page.evaluate((order) => testHook.confirm(order), { messages: [order], withCallback: true, source });
  // The pace is changed before the payment is confirmed, so that the block with it is made by
  // `blocks` below, while the page is hidden.
  await localnet.control.pace({ ms: 0 });
  const posted = page.waitForRequest(/\/send$/);
  await confirmPayment(page);
  await posted;

  // `sleepFor` won't do here, because the payment has to land in the midst of the absence. The
  // steps are therefore taken singly: hide, move the page on, make blocks, move the localnet on by
  // the same 7,200 seconds, show.
  await setVisibility(page, 'hidden');
  await page.clock.fastForward('02:00:00');
  await localnet.control.blocks();
  await expect.poll(() => received(localnet, alice, 'Lunch')).toEqual([toNano('0.5')]);
  await localnet.control.clock({ advance: 7200 });
  await localnet.control.pace();
  await setVisibility(page, 'visible');
  await unlock(page);
  await expectHome(page);
  // The caller has heard of the payment exactly once, with success, although nobody was sent on.
  expect(await page.evaluate(() => [testHook.answers, window.name])).toEqual([[true], '']);
});

test('a form that closes behind the app lock leaves the way into the app', async ({ localnet, openPage }) => {
  const page = await openLocked(openPage, { lock: true });
  await button(page, /Earn up to .* with REZA/)
    .first()
    .click();
  await page.getByRole('group', { name: 'Best' }).getByRole('button').click();
  await press(page, 'Top Up');
  await field(page, 'Amount').fill('60.25');
  await press(page, 'Continue');
  await localnet.control.pace({ ms: 0 });
  const posted = page.waitForRequest(/\/send$/);
  await confirmPayment(page);
  await posted;

  // Eleven minutes are enough for the lock to come up while the confirmed payment hasn't landed
  // yet.
  await setVisibility(page, 'hidden');
  await page.clock.fastForward('11:00');
  await setVisibility(page, 'visible');
  await expect(lockPad(page)).toBeVisible();
  await localnet.control.pace();
  await localnet.control.blocks();
  // The payment lands, and its form has to go.
  await page.clock.runFor(10_000);
  await unlock(page);
  // The form removes itself while the lock lies on top of it. If it took away the wrong screen,
  // the lock could not be passed or the stack would not end at home alone.
  await eventually(page, async () => expect(await stack(page)).toEqual(['Home']));
});

for (const lock of [true, false]) {
  test(`what a PIN code has opened closes after ten minutes away, ${lock ? 'behind' : 'without'} the app lock`, async ({
    localnet,
    openPage,
  }) => {
    const page = await openLocked(openPage, { lock });
    const words = page.getByRole('listitem');
    const newCode = page.getByRole('heading', { name: 'Create PIN code' });
    await pass(page, localnet, 11);
    await page.evaluate(() => testHook.open('Security'));
    // Each route is paired with something that can be seen only after the PIN code: the first
    // word, or the heading that asks for a new code.
    for (const [route, opened] of [
      ['WalletBackup', words.first()],
      ['PasscodeChange', newCode],
    ] as const) {
      await page.evaluate((route) => testHook.open(route, { back: true } as never), route);
      await enterPasscode(page, '1234');
      await expect(opened).toBeVisible();
      // It is the time away that counts, not the age of the PIN code.
      await pass(page, localnet, 11);
      await sleepFor(page, localnet, 1);
      if (lock) await unlock(page);
      await expect(page.getByTestId('blur')).toHaveCount(0);
      // Eleven minutes in use and one away close nothing, and the blur that covers the content has
      // to be gone again.
      expect(await stack(page)).toEqual(['Home', 'Security', route]);
      await expect(opened).toBeVisible();

      await sleepFor(page, localnet, 10);
      // Without the lock, the ten minutes away have to be enough by themselves. With it, another
      // minute away comes before the PIN code is entered.
      if (lock) await sleepFor(page, localnet, 1);
      if (lock) await unlock(page);
      await expect.poll(() => stack(page)).toEqual(['Home', 'Security']);
      await expect(opened).toHaveCount(0);
    }
  });
}

for (const lock of [true, false]) {
  test(`words that are being written down stay for an hour away, and no longer, ${lock ? 'behind' : 'without'} the app lock`, async ({
    localnet,
    openPage,
  }) => {
    const page = await openLocked(openPage, { lock });
    await page.evaluate(() => testHook.open('WalletCreate', { additionalWallet: true }));
    const written = await readWords(page);
    for (const minutes of [59, 61]) {
      await sleepFor(page, localnet, minutes);
      if (lock) await unlock(page);
      if (minutes === 61) await hearOfNewWords(page);
      // One line serves both turns: after 59 minutes the words have to be the same, after 61 they
      // have to differ.
      expect((await readWords(page)).join() === written.join()).toBe(minutes === 59);
      // New words don't move the user elsewhere; the screen that shows them stays open.
      expect(await stack(page)).toEqual(['Home', 'WalletCreate']);
    }
  });
}

test('after ten minutes away the first eight of the words that are being typed in are missing, and no more', async ({
  localnet,
  openPage,
}, info) => {
  const page = await openPage('app');
  await expect.poll(() => stack(page)).toEqual(['Welcome']);
  await page.evaluate(() => testHook.open('WalletImport'));
  const fields = page.getByRole('textbox');
  const words = samplePhrase.split(' ');
  const expectWords = (expected: string[]) =>
    expect.poll(() => fields.evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value))).toEqual(expected);
  const note = page.getByText('the first 8 words were removed');
  // The whole phrase goes into the first field, and the app spreads it over all of them, as
  // `expectWords` confirms below.
  await fields.first().fill(samplePhrase);
  // The click waits until the list stands still at its end.
  await expect(button(page, 'Continue')).toBeInViewport({ ratio: 1 });
  await fields.last().click();
  // Nine minutes are within the limit and leave every word in place; the eleven below are beyond
  // it.
  await sleepFor(page, localnet, 9);
  await expectWords(words);
  await expect(note).toHaveCount(0);

  await sleepFor(page, localnet, 11);
  await expect(note).toBeInViewport({ ratio: 1 });
  // The first eight fields are empty and the rest keep their words at their old positions, so
  // nothing moves up to fill the gap.
  await expectWords([...Array(8).fill(''), ...words.slice(8)]);
  await page.screenshot({ path: info.outputPath('words.png') });
  // Only the missing words are typed again. Enter leads to the next field, so eight words fill
  // eight fields without another click.
  await fields.first().click();
  for (const word of words.slice(0, 8)) {
    await page.keyboard.type(word);
    await page.keyboard.press('Enter');
  }
  await expectWords(words);

  // Whoever finds the phone at a later step could choose the PIN code, and have the wallet.
  await press(page, 'Continue');
  await expect(page.getByRole('checkbox')).toHaveCount(2);
  await press(page, 'Continue');
  await expect(page.getByText('Create PIN code')).toBeVisible();
  await sleepFor(page, localnet, 11);
  // The app has to go back from the choice of a PIN code to the words, again without the first
  // eight, so whoever holds the phone can't finish without knowing them.
  await expect(note).toBeInViewport({ ratio: 1 });
  await expectWords([...Array(8).fill(''), ...words.slice(8)]);
});

test('whoever has written words down hears when the new wallet has others', async ({ localnet, openPage }, info) => {
  const page = await openPage('app');
  await getNewWallet(page);
  const written = await readWords(page);
  // 61 minutes are just past the hour for which new words are kept.
  await sleepFor(page, localnet, 61);
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.screenshot({ path: info.outputPath('alert.png') });
  await hearOfNewWords(page);
  expect(await readWords(page)).not.toEqual(written);

  // The phone has ended the app.
  await page.reload();
  // The reload has cleared the memory of the page. The notice has to come all the same, so the
  // fact that words were shown must outlast it.
  await getNewWallet(page);
  await hearOfNewWords(page);
  await readWords(page);
  await press(page, 'OK, I saved it');
  await choosePasscode(page, '1234');
  await press(page, 'Later');
  await press(page, 'Setup later');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  // The first wallet is finished by now, so its words were put to use. The words of a further
  // wallet are read without a notice before them.
  await page.evaluate(() => testHook.open('WalletCreate', { additionalWallet: true }));
  await readWords(page);
});

test("who finds the phone hours later at the choice of the first wallet's PIN code gets a wallet of other words", async ({
  localnet,
  openPage,
}) => {
  const page = await openPage('app');
  await page.evaluate(() => testHook.open('WalletCreate'));
  const written = await readWords(page);
  await press(page, 'OK, I saved it');
  const pad = page.getByText('Create PIN code');
  await expect(pad).toBeVisible();
  await sleepFor(page, localnet, 59);
  await expect(pad).toBeVisible();
  // Going back from the pad after 59 minutes shows the words as they were, so writing them down
  // wasn't in vain.
  await page.evaluate(() => testHook.back());
  expect(await readWords(page)).toEqual(written);

  await press(page, 'OK, I saved it');
  await expect(pad).toBeVisible();
  await sleepFor(page, localnet, 61);
  // After 61 minutes nobody goes back by hand: the app itself has to leave the pad and tell of the
  // new words.
  await hearOfNewWords(page);
  expect(await readWords(page)).not.toEqual(written);
});

/** Whoever finds the phone at the offer of biometrics goes back from there. */
async function expectFirstWallet(page: Page, words: readonly string[]): Promise<void> {
  // The wallet exists by the time of this offer. Leaving it must lead home, and opening the backup
  // with 1234 proves two things at once: the PIN code is the one first chosen, and the words are
  // those expected.
  await expect(page.getByText('Protect your wallet', { exact: true })).toBeVisible();
  await page.evaluate(() => testHook.back());
  await expect.poll(() => stack(page)).toEqual(['Home']);
  await page.evaluate(() => testHook.open('WalletBackup', { back: true }));
  await enterPasscode(page, '1234');
  expect(await readWords(page)).toEqual(words);
}

test('a new wallet whose PIN code was typed right before the phone slept has the words that were shown', async ({
  localnet,
  openPage,
}) => {
  const page = await openPage('app');
  await page.evaluate(() => testHook.open('WalletCreate'));
  const written = await readWords(page);
  await press(page, 'OK, I saved it');
  // Holds the derivation of keys until `release` is called. The original is bound and kept first,
  // so the delayed calls still do the real work, and the phone falls asleep with the code typed
  // but the wallet unfinished.
  await page.evaluate(() => {
    const derive = crypto.subtle.deriveBits.bind(crypto.subtle);
    const released = new Promise((release) => Object.assign(window, { release }));
    crypto.subtle.deriveBits = (...given) => released.then(() => derive(...given));
  });
  await choosePasscode(page, '1234');
  await expect(page.getByText('Confirm new PIN code')).toHaveCount(0);
  await sleepFor(page, localnet, 120);
  // The derivation goes on after two hours away. The user had finished the choice, so the wallet
  // has to be completed with the words that were written down, not with new ones.
  await page.evaluate(() => (window as unknown as { release(): void }).release());
  await expectFirstWallet(page, written);
});

test('nobody who finds the phone hours later chooses another PIN code for a first wallet', async ({
  localnet,
  openPage,
}) => {
  const page = await openPage('app');
  await page.evaluate(() => testHook.open('WalletImport'));
  await page.getByRole('textbox').first().fill(samplePhrase);
  await press(page, 'Continue');
  await expect(page.getByRole('checkbox')).toHaveCount(2);
  await press(page, 'Continue');
  await choosePasscode(page, '1234');
  await expect(button(page, 'Later')).toBeVisible();
  // The PIN code is already chosen here and just the offer of biometrics is open, so even two
  // hours must not lead back to the choice.
  await sleepFor(page, localnet, 120);
  await expectFirstWallet(page, samplePhrase.split(' '));
});

test('words that were opened before home give way to the question whether they are safe', async ({
  localnet,
  openPage,
}) => {
  await fillDevice(openPage, { isBackedUp: false, lock: true });
  const page = await openPage('app');
  await enterPasscode(page, '1234');
  // The words, and the pad that asks for them.
  for (const code of ['1234', '']) {
    await press(page, 'No, Go to backup');
    await expect(pads(page)).toBeVisible();
    if (code) await enterPasscode(page, code);
    // In the first turn the code is typed and 24 words are shown; in the second the pad is left
    // unanswered and there are none. Both have to end at the question.
    await expect(page.getByRole('listitem')).toHaveCount(code ? 24 : 0);
    await sleepFor(page, localnet, 11);
    await unlock(page);
    await expect(button(page, 'No, Go to backup')).toBeVisible();
  }
});

test('a PIN code that was typed right before the phone slept opens nothing two hours later', async ({
  localnet,
  openPage,
}) => {
  const page = await openLocked(openPage, { lock: true });
  await sleepFor(page, localnet, 11);
  await expect(lockPad(page)).toBeVisible();
  await page.clock.runFor(1000);
  // The clock stops at a moment ahead of the page's present time, since it can't be stopped in the
  // past. From here time passes only when the test says so.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000));
  for (const digit of '1234') await press(page, digit);
  // A mere 100 ms pass after the last digit, so the phone is put away before the lock has acted on
  // the code.
  await page.clock.runFor(100);
  await sleepFor(page, localnet, 120);
  await page.clock.resume();
  await page.clock.runFor(2000);
  // The lock is still there and no error is shown: the old code is dropped, neither accepted nor
  // counted as wrong. It has to be typed again.
  expect(await stack(page)).toEqual(['Home', 'AppAuth']);
  await expect(page.getByText('Incorrect PIN code')).toHaveCount(0);
  await unlock(page);
  expect(await stack(page)).toEqual(['Home']);
});
