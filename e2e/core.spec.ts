import { expect, test } from './test';

test('a reboot reads the stores again and keeps the query cache, and a restart restores it', async ({ openPage }) => {
  const page = await openPage('core');
  const press = (name: string) => page.getByRole('button', { name }).click();

  await press('Add one');
  await press('Switch network');
  await press('Cache a big integer');
  await expect(page.getByText('Note: 1')).toBeVisible();
  await expect(page.getByText('Network: Testnet')).toBeVisible();
  await expect(page.getByText('storage: flag-secure-module, isTestnet, spamCommentsMigrated')).toBeVisible();

  await press('Write 40 behind the atom');
  await expect(page.getByText('Note: 1')).toBeVisible();
  await press('Reboot');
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
  await expect(page.getByText('Network: Testnet')).toBeVisible();
  await expect(page.getByText('Cached: bigint 1000000000000000000000000000000')).toBeVisible();
});
