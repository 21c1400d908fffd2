/*
 * Runs the wallet app against a damaged device: local storage that refuses writes, broken account
 * records, a query cache of another shape, and code that throws on demand. A test prepares the
 * device first and opens the app afterwards, because the app picks up that state when it starts.
 * The refusal of writes also begins only with the next page load, so it has to be set up after the
 * seeding and before the opening. The total on the home screen serves as proof that the app works,
 * and the error log in local storage tells where a throw was caught.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { samplePhrase } from '../localnet/sample';
import { answerDevice, type Device, enterPasscode, fillDevice, stored } from './support/device';
import { expect, test } from './support/localnet';
import { press, stack } from './support/screen';

type OpenPage = (name: string) => Promise<Page>;

/**
 * One phrase serves both. The version is part of what makes a TON wallet's address, so the second
 * entry is still a wallet of its own.
 */
const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];
/**
 * The figure depends on the price that beforeEach sets. Changing that price or the sample balances
 * means changing this text too.
 */
const worth = (page: Page) => page.getByText('2 471.00 $').first();
const failure = (page: Page) => page.getByText('Something went wrong');

/**
 * A log that was never written counts as an empty list, so this can be polled before the first
 * entry exists.
 */
const loggedPlaces = (page: Page): Promise<string[]> =>
  page.evaluate(() =>
    JSON.parse(localStorage.getItem('quillon/error-logs/error_logs') ?? '[]').map(({ url }: { url: string }) => url),
  );

/** From the next start on, local storage takes nothing more. */
const fillStore = (page: Page) =>
  page.addInitScript(() => {
    // Replaced on the prototype, so session storage refuses as well. Reading and removing still
    // work, which keeps what was seeded before available to the app.
    Storage.prototype.setItem = () => {
      throw new DOMException('The quota has been exceeded', 'QuotaExceededError');
    };
  });

/** Puts an account in front of the others, and selects it. */
const addDamaged = (page: Page, damage: object) =>
  page.evaluate((damage) => {
    // The record must exist already, so fillDevice has to run before this.
    const key = 'quillon/default/app_state';
    const { addresses, ...record } = JSON.parse(localStorage.getItem(key)!);
    // The second account is the template for the damaged one and drops out itself. The list stays
    // at two: first the damaged account, then the healthy one.
    const [healthy, other] = addresses;
    const damaged = { ...other, ...damage };
    // Index 0 is the damaged account, so the app meets it as the selected one at its start and
    // can't simply leave it unread.
    localStorage.setItem(key, JSON.stringify({ ...record, selected: 0, addresses: [damaged, healthy] }));
  }, damage);

/** The saved query cache. With a text, replaces it first. */
const snapshot = (page: Page, text?: string) =>
  page.evaluate(async (text) => {
    const answer = <Value>(request: IDBRequest<Value>) =>
      new Promise<Value>((resolve) => {
        request.onsuccess = () => resolve(request.result);
      });
    // Opened without a version, this takes the database as the app left it. The app must have run
    // before, or there would be no "texts" store to open a transaction on.
    const database = await answer(indexedDB.open('quillon/query'));
    const texts = database.transaction('texts', 'readwrite').objectStore('texts');
    // Both requests share one transaction and run in order, so the read below already sees the new
    // text.
    if (text) texts.put(text, 'queryCache');
    const saved = await answer<string | undefined>(texts.get('queryCache'));
    // A connection left open would block a later upgrade or deletion of the database.
    database.close();
    // Nothing saved yet gives an empty text, so a poll with toContain goes on trying instead of
    // failing on undefined.
    return saved ?? '';
  }, text);

/**
 * The device's own settings come last and may replace the default wallets. This doesn't wait for
 * the home screen, since a device with a lock asks for its PIN first.
 */
async function openHome(openPage: OpenPage, device: Device = {}): Promise<Page> {
  await fillDevice(openPage, { wallets, ...device });
  return openPage('app');
}

test.beforeEach(async ({ localnet }) => {
  await localnet.control.price({ usd: 2 });
});

test('a device that is full before its migrations opens, and follows a tap', async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets });
  await fillStore(page);
  await openPage('app');
  await expect(worth(page)).toBeVisible();
  const toggle = page.getByRole('switch', { name: 'Cards' });
  await toggle.click();
  // The switch works from memory: the total makes way for the cards, although the choice can't be
  // written down.
  await expect(worth(page)).toHaveCount(0);
  await expect(toggle).toBeChecked();
});

test('an invitation and the terms can be accepted on a full device', async ({ openPage, page }) => {
  // No wallets are seeded here, so the app starts as it does for a new user.
  await fillStore(page);
  await openPage('app');
  await page.evaluate(() => testHook.open('DogsInvite'));
  await press(page, 'Continue');
  await press(page, 'Get a new wallet');
  await page.getByRole('checkbox').click();
  await press(page, 'Continue');
  // The list items are the 24 secret words. Reaching them shows that neither acceptance above
  // depended on being saved.
  await expect(page.getByRole('listitem')).toHaveCount(24);
});

test('whoever has saved the secret words gets past that question on a full device', async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets, isBackedUp: false });
  await fillStore(page);
  await openPage('app');
  await press(page, 'Yes, I saved them');
  await expect(worth(page)).toBeVisible();
});

test('a full device that stays with its wallet says so', async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets });
  await fillStore(page);
  await openPage('app');
  await page.evaluate(() => testHook.open('AccountSelector'));
  await page.getByRole('radio', { name: 'Wallet 2' }).click();
  // Unlike the cards switch, a change of wallet that can't be saved is not passed over in silence.
  await expect(page.getByText('Unfortunately we are unable to save data.')).toBeVisible();
});

test('a first PIN code can be put off on a full device', async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets, passcode: null, biometrics: true });
  await fillStore(page);
  await openPage('app');
  await press(page, 'Later');
  await expect(worth(page)).toBeVisible();
});

test('a full device puts off the move out of the old key store', async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets, oldKeyStore: true });
  await fillStore(page);
  await openPage('app');
  await press(page, 'Start');
  await enterPasscode(page, '1234');
  await answerDevice(page, 'Confirm');
  await press(page, 'OK');
  // The old store still holds the keys at this point, so a move that can't be written must not
  // stand between the user and the wallet.
  await expect(worth(page)).toBeVisible();
});

test('a PIN that only the journal of a full device holds opens the app', async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets, lock: true });
  await page.evaluate(() => {
    const salt = 'ton-storage-passcode-nacl';
    // The valid entry goes into the journal before the lines below overwrite it in its usual
    // place.
    const journal = { [salt]: localStorage.getItem(`quillon/default/${salt}`), 'passcode-length': 4 };
    localStorage.setItem('quillon/default/store-together', JSON.stringify(journal));
    localStorage.setItem(`quillon/default/${salt}`, 'of the PIN before');
    // The journal says 4 digits and the plain entry says 6. If the plain entry won, "1234" would
    // not even complete the input, so the test passes only if the journal is read first.
    localStorage.setItem('quillon/default/passcode-length', '6');
  });
  await fillStore(page);
  await openPage('app');
  await enterPasscode(page, '1234');
  await expect(worth(page)).toBeVisible();
});

test('an account with a key of 31 bytes is passed over, and kept', async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets });
  // An Ed25519 public key has 32 bytes, so this one is a byte short.
  const publicKey = Buffer.alloc(31, 1).toString('base64');
  await addDamaged(page, { publicKey, version: WalletVersions.v5R1 });
  await openPage('app');
  await expect(worth(page)).toBeVisible();
  // The account is skipped on the screen but stays in storage, so the start of the app loses no
  // data.
  expect(await stored(page, 'app_state')).toContain(publicKey);
});

test('an account with a damaged phrase does not keep the lock shut', async ({ openPage, page }) => {
  await fillDevice(openPage, { wallets, lock: true });
  await addDamaged(page, { secretKeyEnc: 'AAAA' });
  await openPage('app');
  await enterPasscode(page, '1234');
  // The stack is polled, as the lock leaves it only some time after the last digit. The damaged
  // account is the selected one here.
  await expect.poll(() => stack(page)).toEqual(['Home']);
});

test('saved answers of another shape are dropped', async ({ openPage }) => {
  const page = await openHome(openPage);
  await expect(worth(page)).toBeVisible();
  await expect.poll(() => snapshot(page)).toContain('xaut0Price');
  // Leaves the app before the cache is edited, so a running app can't save its own copy over the
  // edit.
  await openPage('device');
  await snapshot(page, (await snapshot(page)).replaceAll('xaut0Price', 'gone'));

  await openPage('app');
  // An entry in the log proves that the edited cache was really read and caused a throw. Without
  // this check the test would also pass if the cache had been ignored.
  await expect.poll(() => loggedPlaces(page)).toContainEqual(expect.stringMatching(/:draw$|^home:/));
  await expect(worth(page)).toBeVisible();
  await expect(failure(page)).toHaveCount(0);
  // The proper name is back, so fresh answers have replaced the edited ones.
  await expect.poll(() => snapshot(page)).toContain('xaut0Price');
});

test('a block that throws leaves the rest of home standing', async ({ openPage }) => {
  const page = await openHome(openPage);
  await expect(worth(page)).toBeVisible();
  await page.evaluate(() => testHook.breakDown('block'));
  await expect(failure(page)).toBeVisible();
  await expect(worth(page)).toBeVisible();
  await expect(page.getByText('Savings', { exact: true }).first()).toBeVisible();
  expect(await loggedPlaces(page)).toContain('home:broken');

  // The cause has to go first, or the new try would throw again.
  await page.evaluate(() => testHook.mend());
  await press(page, 'Try again');
  await expect(failure(page)).toHaveCount(0);
});

test('an app that throws again after its reboot says so, and can be tried again', async ({ openPage }) => {
  const page = await openHome(openPage, { lock: true });
  await enterPasscode(page, '1234');
  await expect(worth(page)).toBeVisible();
  await page.evaluate(() => testHook.breakDown('app'));
  await expect(page.getByText('The app is broken')).toBeVisible();
  // One entry comes from the first throw and one from the throw after the automatic reboot. Only
  // then does the app give up and show the message.
  expect((await loggedPlaces(page)).filter((place) => place === 'app:draw')).toHaveLength(2);

  await page.evaluate(() => testHook.mend());
  await press(page, 'Try again');
  // Trying again starts the app anew, so the lock asks for the PIN once more.
  await enterPasscode(page, '1234');
  await expect(worth(page)).toBeVisible();
});

test('a screen that throws has a way back', async ({ openPage }) => {
  const page = await openPage('app');
  await expect(page.getByText('Get a new wallet')).toBeVisible();
  // There are no words to show.
  await page.evaluate(() => testHook.open('WalletBackup'));
  await expect(failure(page)).toBeVisible();
  await press(page, 'Back');
  // "Back" leads to the welcome screen, because this device has no wallet and so no home.
  await expect.poll(() => stack(page)).toEqual(['Welcome']);
});
