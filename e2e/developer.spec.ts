/*
 * Drives the developer tools: copying secrets, switching the network, resetting the cache and
 * uploading error logs. Each test begins with that screen open, which the hook before it sees to.
 * Minutes pass by moving the page's clock, and failed uploads are arranged through `localnet`, so
 * neither is left to chance.
 */
import type { Page } from '@playwright/test';
import { toHex } from '@/ton/bytes';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { enterPasscode } from './support/device';
import { expect, test } from './support/localnet';
import { button, eventually, press, stack } from './support/screen';
import { openSettings, visibleText } from './support/settings';

// The tests read and write the clipboard from within the page, which the browser allows only with
// these permissions.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] });
test.describe.configure({ timeout: 90_000 });

const openTools = (page: Page) => page.evaluate(() => testHook.open('DeveloperTools'));
const clipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

test.beforeEach(async ({ openPage }) => {
  await openTools(await openSettings(openPage));
});

test('a copied secret leaves the clipboard after a minute, and what was copied since stays', async ({ page }) => {
  const copy = async (row: string, secret: string) => {
    await press(page, row);
    await press(page, 'Copy');
    await enterPasscode(page, '1234');
    await expect.poll(() => clipboard(page)).toBe(secret);
  };
  await copy('Copy 24 words seed phrase', samplePhrase);
  await page.clock.fastForward(60_000);
  await expect.poll(() => clipboard(page)).toBe('');

  await copy('Copy Solana private key', toHex(sampleWallets.v5R1.keys.secretKey));
  // Takes the secret's place before the minute is over, so the clearing that is due must find
  // another text and leave it.
  await page.evaluate(() => navigator.clipboard.writeText('Shopping list'));
  await page.clock.fastForward(60_000);
  // An unchanged clipboard gives nothing to wait for. Going through another screen first gives a
  // late clearing the time to show itself.
  await press(page, 'Storage Status');
  await expect(page.getByRole('group', { name: 'Storage Key' })).toContainText('error');
  expect(await clipboard(page)).toBe('Shopping list');
});

test('the network changes and changes back, and balances return after a cache reset', async ({ page }) => {
  // The second row undoes the first, so the reset below starts from mainnet and its balance.
  for (const [from, to, name, balance] of [
    ['Mainnet', 'Testnet', '[test] Wallet 1', '0.00 $'],
    ['Testnet', 'Mainnet', 'Wallet 1', '596.00 $'],
  ] as const) {
    await press(page, `Network ${from}`);
    await expect(page.getByText(`Switching to ${to} network`)).toBeVisible();
    await press(page, 'Switch');
    await press(page, 'Back');
    await page.getByRole('tablist').getByText('Home').click();
    for (const text of [name, balance]) await expect(visibleText(page, text).first()).toBeVisible();
    await openTools(page);
  }
  await press(page, 'Clean cache and reset');
  await expect.poll(() => stack(page)).toEqual(['Home']);
  await expect(visibleText(page, '596.00 $').first()).toBeVisible();
});

test('errors are uploaded one by one, and no more once the screen has closed', async ({ localnet, page }) => {
  const { control } = localnet;
  const KEY = 'quillon/error-logs/error_logs';
  const records = [1, 2, 3].map((n) => ({ id: `${n}_a`, timestamp: n, message: `Fault ${n}`, additionalData: { n } }));
  const store = () => page.evaluate(([key, text]) => localStorage.setItem(key!, text!), [KEY, JSON.stringify(records)]);
  const left = async () => JSON.parse((await page.evaluate((key) => localStorage.getItem(key), KEY))!);
  const reports = async () => (await control.received({ name: 'error' })).map(({ body }) => body);

  await store();
  await press(page, 'Error Logs');
  // Uploads go in the order 1, 2, 3. The first gets a 200 from this fault and counts as sent, the
  // second gets the 500 and stays in the store, and the third reaches the service, which therefore
  // has a report of Fault 3 alone.
  await control.fault({ path: '/client-error', status: 200, body: 'Thanks' });
  await control.fault({ path: '/client-error', status: 500 });
  // The wait starts before the press, as the toast might be gone again by the time the press
  // returns.
  const toast = page.getByText('Sent: 2, Failed: 1').waitFor();
  await press(page, 'Send All Errors');
  await toast;
  expect(await left()).toEqual([records[1]]);
  expect(await reports()).toMatchObject([
    { message: 'Fault 3', platform: 'android', additionalData: { n: 3, errorId: '3_a', errorTimestamp: 3 } },
  ]);

  await store();
  await press(page, 'Refresh');
  const { promise: hasLeft, resolve } = Promise.withResolvers<void>();
  // Holds uploads back in the browser until `resolve` is called, so that the screen can be closed
  // while the first is under way.
  await page.route(/client-error/, (route) => hasLeft.then(() => route.continue()));
  await press(page, 'Send All Errors');
  await expect(button(page, 'Clear All Errors')).toBeDisabled();
  await page.evaluate(() => testHook.back());
  await expect(button(page, 'Clear All Errors')).toHaveCount(0);
  resolve();
  // The upload that had begun still ends and takes its record away; the other two stay, because
  // none follows it.
  await eventually(page, async () => expect(await left()).toEqual(records.slice(1)));
  await page.clock.runFor(1000);
  // Fault 3 from the first round and Fault 1 from this one.
  expect(await reports()).toHaveLength(2);
});
