import type { Page } from '@playwright/test';
import { expect, test } from './test';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('a reboot reads the stores again and keeps the query cache, and a restart restores it', async ({ openPage }) => {
  const page = await openPage('core');
  await press(page, 'Add one');
  await press(page, 'Cache a big integer');
  await expect(page.getByText('Note: 1')).toBeVisible();
  await expect(page.getByText('storage: flag-secure-module, spamCommentsMigrated')).toBeVisible();

  await press(page, 'Write 40 behind the atom');
  await expect(page.getByText('Note: 1')).toBeVisible();
  await press(page, 'Reboot');
  // The old tree fades out.
  await expect(page.getByText('Note: 1')).toHaveCount(0);
  await expect(page.getByText('Note: 40')).toBeVisible();
  await expect(page.getByText('Cached: bigint 1000000000000000000000000000000')).toBeVisible();

  await page.clock.runFor(1000);
  await expect
    .poll(() =>
      page.evaluate(async () => {
        const open = indexedDB.open('quillon/query');
        await new Promise((done) => open.addEventListener('success', done));
        const read = open.result.transaction('texts').objectStore('texts').getAll();
        await new Promise((done) => read.addEventListener('success', done));
        return String(read.result);
      }),
    )
    .toContain('bn=1000000000000000000000000000000');
  await page.reload();
  await expect(page.getByText('Cached: bigint 1000000000000000000000000000000')).toBeVisible();
});

test('wallets keep selection and name, each network its own address and name', async ({ openPage }) => {
  const page = await openPage('core');
  await press(page, 'Add two wallets');
  await expect(page.getByText('Name: Wallet 1')).toBeVisible();
  await press(page, 'Select 2');
  await expect(page.getByText('Name: Wallet 2')).toBeVisible();
  await page.getByLabel('Wallet name').fill('Savings');
  const mainnetAddress = await page.getByText('Address: EQ').textContent();

  await page.reload();
  await expect(page.getByText('Name: Savings')).toBeVisible();

  await press(page, 'Switch network');
  await expect(page.getByText('Address: kQ')).toBeVisible();
  await expect(page.getByText('Name: Wallet 2')).toBeVisible();
  const preferences = () => Object.keys(localStorage).filter((key) => key.startsWith('quillon/persistence/'));
  expect(await page.evaluate(preferences)).toEqual([]);

  await press(page, 'Switch network');
  await expect(page.getByText('Name: Savings')).toBeVisible();
  await expect(page.getByText('Address: EQ')).toHaveText(mainnetAddress!);
});

test('a newer version is offered until it is closed, and a critical one can not be closed', async ({
  openPage,
  context,
}) => {
  const entry = { critical: '0.1', latest: '99.1', url: 'https://store.invalid/app' };
  await context.route('**/appconfig/versions/mainnet', (route) =>
    route.fulfill({
      headers: { 'access-control-allow-origin': '*' },
      json: { ios: entry, android: entry, createdAt: 1, updatedAt: 1 },
    }),
  );
  const page = await openPage('core');
  const offer = page.getByRole('link', { name: 'Update Quillon' });
  await expect(offer).toBeVisible();
  await press(page, 'Close');
  await expect(offer).toHaveCount(0);

  const reload = async () => {
    await page.clock.runFor(300_000);
    await page.reload();
    await expect(page.getByText('Network: Mainnet')).toBeVisible();
  };
  await reload();
  await expect(offer).toHaveCount(0);

  entry.latest = '99.10';
  await reload();
  await expect(offer).toBeVisible();

  entry.critical = '99';
  await reload();
  await expect(offer).toBeVisible();
  await expect(page.getByRole('button', { name: 'Close', exact: true })).toHaveCount(0);
});
