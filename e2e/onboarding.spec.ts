/*
 * Walks through the first use of the app: welcome pages, terms, recovery words, PIN code and
 * biometrics, up to a stored wallet, and then the reminders to back it up. The tests act through
 * the visible buttons, and use the page's test hook where they need a screen directly or want to
 * go back. What the app shows is checked against the navigation stack, its stored records and an
 * address worked out here from the words. Several tests tap twice or turn back midway, since these
 * are the moments when words could be skipped or replaced.
 */
import type { Page } from '@playwright/test';
import { pbkdf2Sha512 } from '@/platform/pbkdf2.web';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { answerDevice, changeAppState, choosePasscode, enterPasscode, fillDevice, stored } from './support/device';
import { expect, test } from './support/localnet';
import { phrase } from './support/phrase';
import { press, stack } from './support/screen';
import { getNewWallet, readWords } from './support/words';

/**
 * Works out the address from the words alone, without the app's record, so that the test can
 * compare the two. The version must be the one that a new wallet gets, or the addresses differ
 * though the words are right.
 */
async function addressOf(words: string[]): Promise<string> {
  const { publicKey } = await mnemonicToKeyPair(words, pbkdf2Sha512);
  return contractFromPublicKey(publicKey, WalletVersions.v5R1, false).address.toString();
}

/**
 * Keyed by colour scheme, so the two runs of the test below also cover both answers to the offer
 * of biometrics: cancelled once and then confirmed, or declined twice.
 */
const answers = {
  light: async (page: Page) => {
    await press(page, 'Enable biometrics');
    await answerDevice(page, 'Cancel');
    await press(page, 'Enable biometrics');
    await answerDevice(page, 'Confirm');
  },
  dark: async (page: Page) => {
    await press(page, 'Later');
    await press(page, 'Setup later');
  },
};

for (const colorScheme of ['light', 'dark'] as const) {
  test.describe(colorScheme, () => {
    test.use({ colorScheme });

    test('someone gets a new wallet, and the next start knows them', async ({ openApp }, info) => {
      const page = await openApp();
      // Lets a second of page time pass before the picture, so that transitions are over.
      const look = async (name: string) => {
        await page.clock.runFor(1000);
        await page.screenshot({ path: info.outputPath(`${name}.png`) });
      };
      await look('welcome');
      // The second tap accepts no terms, and skips no words.
      await page.getByRole('button', { name: 'Get a new wallet' }).dblclick();
      await expect(page.getByRole('checkbox')).not.toBeChecked();
      await expect(page.getByRole('button', { name: 'Continue' })).toBeDisabled();
      await page.getByRole('checkbox').click();
      // The acceptance is stored as soon as the box is ticked, before Continue is pressed.
      expect(await stored(page, 'terms_accepted')).toBe('true');
      await look('terms');
      await page.getByRole('button', { name: 'Continue' }).dblclick();

      const words = await readWords(page);
      await look('words');
      await press(page, 'OK, I saved it');
      await choosePasscode(page, '1234');
      await expect(page.getByText('Protect your wallet', { exact: true })).toBeVisible();
      await look('protect');
      await answers[colorScheme](page);

      await expect(page.getByText('Wallet 1')).toBeVisible();
      const wallets = JSON.parse((await stored(page, 'app_state'))!).addresses;
      // The list has to match in length too, so the double taps above must not have left a second
      // wallet.
      expect(wallets).toMatchObject([{ address: await addressOf(words), version: 'v5R1' }]);
      await page.reload();
      await expect(page.getByText('Wallet 1')).toBeVisible();
      await look('home');
    });
  });
}

test('pages of the welcome turn by themselves, and wait anew after a swipe', async ({ openPage }) => {
  const page = await openPage('app');
  const first = page.getByRole('heading', { name: 'Protected' });
  const last = page.getByRole('heading', { name: 'Fast' });
  await expect(first).toBeInViewport();
  await page.clock.runFor(3500);
  await expect(last).toBeInViewport({ ratio: 1 });
  await page.clock.runFor(3500);
  await expect(first).toBeInViewport({ ratio: 1 });

  // The swipe comes 2000 ms into the wait. Another 3000 ms make 5000 since the page turned, more
  // than the 3500 that sufficed before, and still the page must stay. It turns by 4000 ms after
  // the swipe, so the wait began anew there.
  await page.clock.runFor(2000);
  await last.scrollIntoViewIfNeeded();
  await page.clock.runFor(3000);
  await expect(last).toBeInViewport({ ratio: 1 });
  await page.clock.runFor(1000);
  await expect(first).toBeInViewport({ ratio: 1 });
});

test('the terms can be read, and stand before the words until they are accepted', async ({ openPage }) => {
  const page = await openPage('app');
  const enterWords = async () => {
    await press(page, 'Enter recovery words');
    await page.clock.runFor(10);
  };
  // The double tap must open the selector once: the stack below holds it a single time, and no
  // terms were accepted by the second tap.
  await page.getByRole('button', { name: 'I already have one' }).dblclick();
  await enterWords();
  await expect.poll(() => stack(page)).toEqual(['Welcome', 'WalletImportSelector', 'LegalImport']);

  for (const [link, text] of [
    ['Privacy Policy', 'Your recovery phrase is made on your phone'],
    ['Terms of Service', 'You alone hold your keys'],
  ] as const) {
    // The documents are blocked before the link is opened, so that the first load fails and Reload
    // appears. The block has to be lifted before that button is pressed.
    await page.route('**/legal/*', (route) => route.abort());
    await page.getByRole('link', { name: link }).click();
    const reload = page.getByRole('button', { name: 'Reload' });
    await expect(reload).toBeVisible();
    await page.unroute('**/legal/*');
    await reload.click();
    await expect(page.frameLocator('iframe:visible').getByText(text)).toBeVisible();
    await press(page, 'Close');
    await expect(page.locator('iframe:visible')).toHaveCount(0);
  }
  // Reading both documents accepts nothing; only the box does.
  await expect(page.getByRole('checkbox')).not.toBeChecked();

  await page.getByRole('checkbox').click();
  await press(page, 'Continue');
  await expect.poll(() => stack(page)).toEqual(['Welcome', 'WalletImportSelector', 'WalletImport']);
  // Goes back to the selector to enter the words again. This time the terms must not come up, as
  // they are accepted.
  await page.evaluate(() => testHook.back());
  await enterWords();
  await expect.poll(() => stack(page)).toEqual(['Welcome', 'WalletImportSelector', 'WalletImport']);
});

test('screenshots are warned of for as long as the words can be seen', async ({ openPage }) => {
  const page = await openPage('app');
  await page.evaluate(() => testHook.open('WalletCreate'));
  const takeScreenshot = () => page.evaluate(() => void window.dispatchEvent(new Event('quillon:screenshot')));
  const words = await readWords(page);
  await takeScreenshot();
  await expect.poll(() => stack(page)).toEqual(['Welcome', 'WalletCreate', 'ScreenCapture']);
  await page.evaluate(() => testHook.back());

  await press(page, 'OK, I saved it');
  await expect(page.getByText('Create PIN code')).toBeVisible();
  await takeScreenshot();
  // WalletCreate is still the top screen while the PIN code is chosen, yet no warning may come.
  // The warning thus can't depend on the route alone, but on whether the words are showing.
  expect(await stack(page)).toEqual(['Welcome', 'WalletCreate']);
  await press(page, 'Back');
  // Going back brings the same words into view, and from then on a screenshot is warned of again.
  expect(await readWords(page)).toEqual(words);
  await takeScreenshot();
  await expect.poll(() => stack(page)).toEqual(['Welcome', 'WalletCreate', 'ScreenCapture']);
});

test('the words that were shown are those of the next new wallet, until it is stored', async ({ openPage }) => {
  const page = await openPage('app');
  // Two ways to the words: through the welcome for the first wallet, and directly for an
  // additional one once a wallet exists. Both return the words shown, for comparison.
  const createWords = async () => {
    await getNewWallet(page);
    return readWords(page);
  };
  const addWords = async () => {
    await page.evaluate(() => testHook.open('WalletCreate', { additionalWallet: true }));
    return readWords(page);
  };
  const words = await createWords();
  // The words have to survive a return from each depth: from their own screen here, and below from
  // the offer of biometrics after a PIN code was chosen. Otherwise someone could write down words
  // that no stored wallet has.
  await press(page, 'Back');
  expect(await createWords()).toEqual(words);

  await press(page, 'OK, I saved it');
  await choosePasscode(page, '1234');
  await expect(page.getByText('Protect your wallet', { exact: true })).toBeVisible();
  await press(page, 'Back');
  await press(page, 'Back');
  expect(await readWords(page)).toEqual(words);
  await press(page, 'Back');
  expect(await createWords()).toEqual(words);

  await press(page, 'OK, I saved it');
  await choosePasscode(page, '1234');
  await press(page, 'Later');
  await press(page, 'Setup later');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  const others = await addWords();
  // The first wallet is stored by now, so its words are used up and others must come.
  expect(others).not.toEqual(words);

  // Some write the words down, go back, and type them in.
  await press(page, 'Back');
  await page.evaluate(() => testHook.open('WalletImport', { additionalWallet: true }));
  // The whole phrase goes into the field of the first word, as when it is pasted.
  await page.getByRole('textbox', { name: '1', exact: true }).fill(others.join(' '));
  await press(page, 'Continue');
  await expect(page.getByRole('checkbox')).toHaveCount(2);
  await press(page, 'Continue');
  await enterPasscode(page, '1234');
  await expect(page.getByText('Wallet 2')).toBeVisible();
  // Importing the shown words uses them up just as creating the wallet does. The next new wallet
  // must have neither set.
  expect([words, others]).not.toContainEqual(await addWords());
});

test('asks about the backup of each wallet until it is safe', async ({ openPage }) => {
  // The second phrase is the first in reverse order, which gives the device two wallets with
  // different words.
  const wallets = [{ phrase }, { phrase: phrase.split(' ').reverse().join(' ') }];
  await fillDevice(openPage, { wallets, isBackedUp: false });
  const page = await openPage('app');
  await press(page, 'No, Go to backup');
  // Closing the reminder does not count as a backup, so the question must be there again right
  // away.
  await press(page, 'Close');
  await press(page, 'No, Go to backup');
  await enterPasscode(page, '1234');
  expect(await readWords(page)).toEqual(phrase.split(' '));
  await press(page, 'OK, I saved it');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  // After the words were seen and confirmed, a new start goes to the wallet without asking.
  await page.reload();
  await expect(page.getByText('Wallet 1')).toBeVisible();

  // The backup of the first wallet says nothing about the second. The selection is changed in the
  // stored record, and the reload makes the app read it.
  await changeAppState(page, { selected: 1 });
  await page.reload();
  await press(page, 'Yes, I saved them');
  await expect(page.getByText('Wallet 2')).toBeVisible();
  await page.reload();
  await expect(page.getByText('Wallet 2')).toBeVisible();
});

test('an alert acts once it has closed, and only by its button', async ({ openPage }) => {
  await fillDevice(openPage);
  const page = await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  const seen: string[][] = [];
  // Makes a function of the test callable from the page, so that the callback can report the stack
  // at the moment when it runs.
  await page.exposeFunction('act', (stack: string[]) => seen.push(stack));
  const open = () =>
    page.evaluate(() =>
      testHook.open('Alert', {
        title: 'Careful',
        callback: () => (globalThis as unknown as { act(stack: string[]): void }).act(testHook.stack()),
      }),
    );
  await open();
  await press(page, 'Close');
  await expect(page.getByText('Careful')).toHaveCount(0);
  await open();
  await press(page, 'OK');
  // One entry proves three things: Close did not act, OK acted once, and the alert had already
  // left the stack by then.
  await expect.poll(() => seen).toEqual([['Home']]);
});
