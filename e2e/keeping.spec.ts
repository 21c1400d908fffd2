/*
 * Checks how the keys of wallets are sealed on the device and opened again, by PIN code, by
 * biometrics, and when the records of an early release are upgraded. `fillDevice` prepares the
 * storage before the app opens, and `answerDevice` plays the person or sensor at the prompt. What
 * the screen says is then compared with `app_state` as stored, so a wallet counts only once it is
 * written there.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { answerDevice, changeAppState, choosePasscode, enterPasscode, fillDevice, stored } from './support/device';
import { expect, test } from './support/localnet';
import { phrase } from './support/phrase';
import { button, press } from './support/screen';

/**
 * Needs a stored record; without one, reading `addresses` throws.
 */
const accounts = async (page: Page): Promise<{ address: string }[]> =>
  JSON.parse((await stored(page, 'app_state'))!).addresses;

/**
 * Each item reads as its number, a line break and the word, which is the form that a known phrase
 * must be brought into for a comparison.
 */
const words = (page: Page) => page.getByRole('listitem').allInnerTexts();

/** On a device with one wallet and biometrics, makes another and lets the device answer. Answers the new words. */
async function addWallet(openPage: (name: string) => Promise<Page>, answer: Parameters<typeof answerDevice>[1]) {
  await fillDevice(openPage, { biometrics: true });
  const page = await openPage('app');
  await page.evaluate(() => testHook.open('WalletCreate', { additionalWallet: true }));
  await expect(page.getByRole('listitem')).toHaveCount(24);
  // Read before the button is pressed, since the words leave the screen afterwards.
  const made = await words(page);
  await press(page, 'OK, I saved it');
  await answerDevice(page, answer);
  return { page, made };
}

test('whoever goes back from the offer has no wallet yet, and chooses the PIN code anew', async ({ openPage }) => {
  const page = await openPage('app');
  await page.evaluate(() => testHook.open('WalletCreate'));
  await press(page, 'OK, I saved it');
  await choosePasscode(page, '1234');
  await expect(page.getByText('Protect your wallet', { exact: true })).toBeVisible();
  expect(await accounts(page)).toHaveLength(1);
  await page.evaluate(() => testHook.back());
  await choosePasscode(page, '5678');
  await press(page, 'Later');
  await press(page, 'Setup later');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  // The second round takes the place of the account stored in the first; it doesn't add another.
  expect(await accounts(page)).toHaveLength(1);

  await page.evaluate(() => testHook.open('WalletBackup'));
  // The second PIN code opens the words, so they were sealed anew and not left under the first
  // one.
  await enterPasscode(page, '5678');
  await expect(page.getByRole('listitem')).toHaveCount(24);
});

test('a further wallet is sealed by biometrics at once', async ({ openPage }) => {
  const { page } = await addWallet(openPage, 'Confirm');
  await expect(page.getByText('Wallet 2')).toBeVisible();
  expect(await accounts(page)).toHaveLength(2);
});

test('a cancelled prompt asks for the PIN code, and both phrases open afterwards', async ({ openPage }) => {
  const { page, made } = await addWallet(openPage, 'Cancel');
  await enterPasscode(page, '1234');
  await expect(page.getByText('Wallet 2')).toBeVisible();

  const shown: string[][] = [];
  // The new wallet is opened first and the older one second, the same order as in the final
  // comparison. The reload makes the app read the changed selection.
  for (const selected of [1, 0]) {
    await changeAppState(page, { selected });
    await page.reload();
    await expect(page.getByText(`Wallet ${selected + 1}`)).toBeVisible();
    await page.evaluate(() => testHook.open('WalletBackup'));
    await answerDevice(page, 'Confirm');
    await expect(page.getByRole('listitem')).toHaveCount(24);
    shown.push(await words(page));
  }
  expect(shown).toEqual([made, phrase.split(' ').map((word, index) => `${index + 1}\n${word}`)]);
});

test('a tired sensor adds no wallet', async ({ openPage }) => {
  const { page, made } = await addWallet(openPage, 'Too many tries');
  await expect(page.getByText('Biometrics cooldown')).toBeVisible();
  await press(page, 'OK');
  await expect(page.getByRole('listitem')).toHaveCount(24);
  // The same words must still be there, so that whoever has written them down can try again.
  expect(await words(page)).toEqual(made);
  expect(await accounts(page)).toHaveLength(1);
});

for (const answer of ['Key is missing', 'Biometrics changed'] as const) {
  test(`"${answer}" leaves the PIN code`, async ({ openPage }) => {
    const { page } = await addWallet(openPage, answer);
    await expect(page.getByText('New biometrics detected')).toBeVisible();
    await press(page, 'Continue with Passcode');
    await enterPasscode(page, '1234');
    await expect(page.getByText('Wallet 2')).toBeVisible();
    expect(await accounts(page)).toHaveLength(2);
  });
}

test('accounts of an early release are brought up to date, all or none', async ({ openPage }, info) => {
  // The same words in reverse order serve as a second phrase, with keys of its own.
  const otherPhrase = phrase.split(' ').reverse().join(' ');
  const wallets = [phrase, otherPhrase].map((phrase) => ({ phrase, version: WalletVersions.v4R2 }));
  // Without a passcode, biometrics are the only way to these keys, and the app offers to create a
  // PIN code after the upgrade.
  await fillDevice(openPage, { wallets, passcode: null, biometrics: true });
  const page = await openPage('device');
  const intact = await page.evaluate(() => {
    const record = JSON.parse(localStorage.getItem('quillon/default/app_state')!);
    const addresses = record.addresses.map(({ address, publicKey, secretKeyEnc }: Record<string, string>) => ({
      address,
      publicKey,
      secretKeyEnc,
    }));
    // Indented output puts a space after each colon, which the pattern below relies on.
    // `addresses` and `secretKeyEnc` also have to come last in their objects: the greedy match
    // then ends at the final quote, and the 8 characters before it are cut from the second
    // account.
    const text = JSON.stringify({ version: 1, selected: 1, addresses }, null, 1);
    // The second phrase lacks its last bytes.
    const damaged = text.replace(/(.*"secretKeyEnc": ".*).{8}"/s, '$1"');
    localStorage.setItem('quillon/default/app_state', damaged);
    return text;
  });
  const damaged = await stored(page, 'app_state');
  // A pattern that matches nothing returns the text unchanged, so this proves that the damage was
  // done.
  expect(damaged).not.toBe(intact);

  await openPage('app');
  await expect(page.getByText('Please, allow the app access to wallet keys')).toBeVisible();
  await page.screenshot({ path: info.outputPath('upgrade.png') });
  // A cancelled prompt and a failure at the second account must both leave the stored text exactly
  // as it was. The first account could be upgraded, but is not written alone.
  for (const answer of ['Cancel', 'Confirm'] as const) {
    await press(page, 'Allow upgrade');
    await answerDevice(page, answer);
    // The button is busy while the attempt runs; reading the storage earlier would prove nothing.
    await expect(page.getByRole('button', { name: 'Allow upgrade' })).not.toHaveAttribute('aria-busy');
    expect(await stored(page, 'app_state')).toBe(damaged);
  }
  await expect(page.getByRole('dialog', { name: "This wallet can't be opened" })).toBeVisible();
  await press(page, 'OK');

  // The page is not reloaded, so the next attempt has to read the record from storage again.
  await page.evaluate((text) => localStorage.setItem('quillon/default/app_state', text), intact);
  await press(page, 'Allow upgrade');
  await answerDevice(page, 'Confirm');
  await expect(page.getByText('Create PIN code')).toBeVisible();
  await press(page, 'Later');
  await expect(page.getByText('Wallet 2')).toBeVisible();
  // Upgraded records may have further fields, but address, public key and sealed secret must be
  // the same as before.
  expect(await accounts(page)).toMatchObject(JSON.parse(intact).addresses);
});

test('where biometrics no longer open them, the PIN code brings them up to date', async ({ openPage }) => {
  const wallets = [phrase, phrase.split(' ').reverse().join(' ')].map((phrase) => ({
    phrase,
    version: WalletVersions.v4R2,
  }));
  await fillDevice(openPage, { wallets });
  const page = await openPage('device');
  // Only the version number is turned back, which is enough for the app to ask for the upgrade.
  await changeAppState(page, { version: 1 });
  await openPage('app');
  await press(page, 'Allow upgrade');
  await enterPasscode(page, '1234');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  expect(await accounts(page)).toHaveLength(2);
});

test('on a small phone the words are confirmed behind the last of them', async ({ openPage, page }) => {
  await page.setViewportSize({ width: 320, height: 568 });
  await fillDevice(openPage, { isBackedUp: false });
  await openPage('app');
  // On this small screen 24 words push the button out of view. Whoever scrolls down to it has the
  // last word in full view as well, both for a backup and for a new wallet.
  const expectButtonLast = async () => {
    await expect(page.getByRole('listitem')).toHaveCount(24);
    await expect(button(page, 'OK, I saved it')).not.toBeInViewport();
    await button(page, 'OK, I saved it').scrollIntoViewIfNeeded();
    await expect(page.getByRole('listitem').last()).toBeInViewport({ ratio: 1 });
  };
  await press(page, 'No, Go to backup');
  await enterPasscode(page, '1234');
  await expectButtonLast();
  await press(page, 'OK, I saved it');
  await page.evaluate(() => testHook.open('WalletCreate', { additionalWallet: true }));
  await expectButtonLast();
});
