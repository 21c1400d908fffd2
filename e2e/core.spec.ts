/*
 * Runs the app's `core` page in a browser and checks what outlives a reboot, a reload and a change
 * of network, what two phones with the same phrases come to share, and when an update is offered.
 * The tests act through labelled buttons and fields, and read the state back from plain text such
 * as `Note: 1`. Where two phones are needed, both get the same wallets first, and the pages are
 * reloaded until what one wrote shows on the other. Between the steps, `localnet.control` holds
 * writes back, makes requests fail or publishes a document.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/localnet';
import { press } from './support/screen';

test('a reboot reads the stores again and keeps the query cache, and a restart restores it', async ({ openPage }) => {
  const page = await openPage('core');
  await press(page, 'Add one');
  await press(page, 'Cache a big integer');
  await expect(page.getByText('Note: 1')).toBeVisible();
  await expect(page.getByText('storage: flag-secure-module, spamCommentsMigrated')).toBeVisible();

  // The store gets 40 while the screen goes on showing 1, so the 40 seen after the reboot can only
  // have come from reading the store again.
  await press(page, 'Write 40 behind the atom');
  await expect(page.getByText('Note: 1')).toBeVisible();
  await press(page, 'Reboot');
  // The old tree fades out.
  await expect(page.getByText('Note: 1')).toHaveCount(0);
  await expect(page.getByText('Note: 40')).toBeVisible();
  await expect(page.getByText('Cached: bigint 1000000000000000000000000000000')).toBeVisible();

  // Moves the page's own clock on by a second, so that a write put off by a timer of up to that
  // length gets its turn before the database is read.
  await page.clock.runFor(1000);
  await expect
    .poll(() =>
      page.evaluate(async () => {
        const open = indexedDB.open('quillon/query');
        await new Promise((done) => open.addEventListener('success', done));
        const read = open.result.transaction('texts').objectStore('texts').getAll();
        await new Promise((done) => read.addEventListener('success', done));
        // `getAll` gives an array, and `String` joins its texts with commas, so one search covers
        // all records. The number has to be found as `bn=` and its digits, since JSON has no form
        // for a bigint.
        return String(read.result);
      }),
    )
    .toContain('bn=1000000000000000000000000000000');
  await page.reload();
  await expect(page.getByText('Cached: bigint 1000000000000000000000000000000')).toBeVisible();
});

test('wallets keep selection and name, each network its own address and name', async ({ openPage }) => {
  const page = await openPage('core');
  await addWallets(page);
  await press(page, 'Select 2');
  await expect(page.getByText('Name: Wallet 2')).toBeVisible();
  await page.getByLabel('Wallet name').fill('Savings');
  // Kept to be compared at the end. In TON's friendly form a bounceable address begins with EQ on
  // mainnet and with kQ on testnet, so the first letters tell which network the page is on.
  const mainnetAddress = await page.getByText('Address: EQ').textContent();

  await page.reload();
  await expect(page.getByText('Name: Savings')).toBeVisible();

  await press(page, 'Switch network');
  await expect(page.getByText('Address: kQ')).toBeVisible();
  // `Savings` was given on mainnet only, so the same wallet still has its first name here.
  await expect(page.getByText('Name: Wallet 2')).toBeVisible();
  const preferences = () => Object.keys(localStorage).filter((key) => key.startsWith('quillon/persistence/'));
  expect(await page.evaluate(preferences)).toEqual([]);

  await press(page, 'Switch network');
  await expect(page.getByText('Name: Savings')).toBeVisible();
  await expect(page.getByText('Address: EQ')).toHaveText(mainnetAddress!);
});

async function addWallets(page: Page) {
  await press(page, 'Add two wallets');
  await expect(page.getByText('Name: Wallet 1')).toBeVisible();
}

type Open = (name: string) => Promise<Page>;

/** Two phones with the same phrases. */
async function openBoth(openPage: Open, openOther: Open): Promise<[one: Page, two: Page]> {
  const phones: [Page, Page] = [await openPage('core'), await openOther('core')];
  for (const page of phones) await addWallets(page);
  return phones;
}

/**
 * Done as soon as the phone itself lists the address, which says nothing about the service. The
 * tests below rely on that: they install while writes are held or refused.
 */
async function install(page: Page, url: string) {
  await page.getByLabel('Web app', { exact: true }).fill(url);
  await press(page, 'Install');
  await expect(installed(page)).toContainText(url);
}
const installed = (page: Page) => page.getByText('Installed: ');

test('web apps that two phones install at once are on both', async ({ openPage, openOther, localnet }) => {
  const [one, two] = await openBoth(openPage, openOther);

  await localnet.control.holdWrites();
  await install(one, 'https://one.io');
  await install(two, 'https://two.io');
  // Asking to hold again also tells how many writes wait. Both must be there before the release,
  // so that neither phone has seen the other's web app when it sends its own list.
  await expect.poll(() => localnet.control.holdWrites()).toEqual({ waiting: 2 });
  await localnet.control.holdWrites({ release: true });

  // A reload can come too early, so both phones are checked from the start again until they agree,
  // in the same order. The timeout of a second cuts a vain wait short and brings on the next
  // reload.
  await expect(async () => {
    for (const page of [one, two]) {
      await page.reload();
      await expect(installed(page)).toHaveText('Installed: https://one.io, https://two.io', { timeout: 1000 });
    }
  }).toPass();
});

test('a web app that is installed while the service is down gets to the other phone later', async ({
  openPage,
  openOther,
  localnet,
}) => {
  const [one, two] = await openBoth(openPage, openOther);

  const path = '/storage/';
  // The count is high so that the fault outlasts every retry and reload up to the call with
  // `times: 0`, which lifts it.
  await localnet.control.fault({ path, status: 503, times: 1000 });
  await install(one, 'https://one.io');
  await one.reload();
  await expect(installed(one)).toHaveText('Installed: https://one.io');
  await two.reload();
  await expect(installed(two)).toHaveText('Installed: none');

  await localnet.control.fault({ path, times: 0 });
  await expect(async () => {
    await two.reload();
    await expect(installed(two)).toHaveText('Installed: https://one.io', { timeout: 1000 });
  }).toPass();
});

test('a contact that is saved on one phone is on the other', async ({ openPage, openOther }) => {
  const [one, two] = await openBoth(openPage, openOther);
  // The second name changes the contact that the first one made: the other phone must still count
  // one contact after both rounds.
  for (const name of ['Anna', 'Anne']) {
    await one.getByLabel("Friend's name").fill(name);
    await press(one, 'Save friend');
    await expect(one.getByText(`Friend: ${name}`)).toBeVisible();
    await expect(async () => {
      await two.reload();
      await expect(two.getByText(`Friend: ${name}`)).toBeVisible({ timeout: 1000 });
    }).toPass();
    await expect(two.getByText('Contacts: 1')).toBeVisible();
  }
});

test('a newer version is offered until it is closed, and a critical one can not be closed', async ({
  openPage,
  localnet,
}) => {
  const publish = (critical: string, latest: string) => {
    const entry = { critical, latest, url: 'https://store.invalid/app' };
    const value = { ios: entry, android: entry, createdAt: 1, updatedAt: 1 };
    return localnet.control.document({ name: 'versions', value });
  };
  const page = await openPage('core');
  const offer = page.getByRole('link', { name: 'Update Quillon' });
  // Waits for a text that comes with the loaded page. Without it, a count of no offers could pass
  // merely because nothing had been drawn yet.
  const reload = async () => {
    await page.clock.runFor(300_000);
    await page.reload();
    await expect(page.getByText('Features: ethena')).toBeVisible();
  };
  await expect(page.getByText('Features: ethena')).toBeVisible();
  await expect(offer).toHaveCount(0);

  await publish('0.1', '99.1');
  await reload();
  await expect(offer).toBeVisible();
  await press(page, 'Close');
  await expect(offer).toHaveCount(0);
  await reload();
  await expect(offer).toHaveCount(0);

  // Newer than the 99.1 that was closed, so the offer returns. Read as decimal fractions the two
  // would be equal; part by part, 10 is more than 1.
  await publish('0.1', '99.10');
  await reload();
  await expect(offer).toBeVisible();

  // Only the critical version moves, from 0.1 to 99, and that alone takes the `Close` button away.
  await publish('99', '99.10');
  await reload();
  await expect(offer).toBeVisible();
  await expect(page.getByRole('button', { name: 'Close', exact: true })).toHaveCount(0);
});
