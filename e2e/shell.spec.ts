/*
 * Checks the frame around the screens: the tab bar, the stack above it, and what is opened at the
 * start or from outside. Wallets or a lock are put on the device before `openPage('app')`, so that
 * the app finds them when it starts. `stack` lists the screens that lie over one another; screens
 * inside a tab do not appear there and are recognised by their heading and the tab bar.
 */
import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { changeAppState, enterPasscode, fillDevice, rememberWallets } from './support/device';
import { stack } from './support/screen';
import { expect, test } from './support/test';

/**
 * Each address is 32 equal bytes, all 1 or all 2, so the two differ and stay the same in every
 * run.
 */
const addresses = [1, 2].map((fill) => new Address(0, new Uint8Array(32).fill(fill)).toString());

/**
 * Accepts either markup, tabs or plain buttons inside a tab list, so the tests do not depend on
 * which one is drawn.
 */
const tabs = (page: Page) => page.getByRole('tab').or(page.getByRole('tablist').getByRole('button'));

for (const colorScheme of ['light', 'dark'] as const) {
  test.describe(colorScheme, () => {
    // Applies to this `describe` block alone, so the test below runs once in each colour scheme.
    test.use({ colorScheme });

    test('home shows the tabs of the mode that each wallet keeps', async ({ page, openPage }, info) => {
      await rememberWallets(page, addresses);
      await openPage('app');
      await expect(page.getByText('Wallet 1')).toBeVisible();
      await expect(tabs(page)).toHaveText(['Home', 'History', 'Browser', 'Settings']);
      await page.clock.runFor(1000);
      // The picture is written to the test's output and compared with nothing; the checks are in
      // the expectations.
      await page.screenshot({ path: info.outputPath('wallet.png') });

      await page.getByRole('switch', { name: 'Cards' }).click();
      await page.clock.runFor(1000);
      // A list is matched in number and order, so this also proves that Browser is gone.
      await expect(tabs(page)).toHaveText(['Home', 'History', 'Settings']);
      await page.screenshot({ path: info.outputPath('cards.png') });
      await page.reload();
      await expect(tabs(page)).toHaveText(['Home', 'History', 'Settings']);

      // The second wallet was not switched, so it must still have four tabs although the first
      // keeps three.
      await changeAppState(page, { selected: 1 });
      await page.reload();
      await expect(page.getByText('Wallet 2')).toBeVisible();
      await expect(tabs(page)).toHaveText(['Home', 'History', 'Browser', 'Settings']);
    });
  });
}

test('a second press that turns the thumb back changes no mode', async ({ page, openPage }) => {
  await rememberWallets(page, addresses);
  await openPage('app');
  const toggle = page.getByRole('switch', { name: 'Cards' });
  await toggle.click();
  // No clock time is run between the two clicks, so the second arrives before the first has
  // changed the mode.
  await toggle.click();
  await page.clock.runFor(1000);
  await expect(toggle).not.toBeChecked();
  const modes = await page.evaluate(() => localStorage.getItem('quillon/sharedPersistence/walletsAppModes'));
  // `toContain` refuses null even when negated, so some modes must have been stored for this to
  // pass.
  expect(modes).not.toContain('cards');
});

test("a tab's screen opened from a modal stands above the wallet, with the tab bar", async ({ page, openPage }) => {
  await rememberWallets(page, addresses);
  await openPage('app');
  await tabs(page).getByText('Settings').click();
  await page.evaluate(() => testHook.open('Security'));
  expect(await stack(page)).toEqual(['Home', 'Security']);
  await expect(tabs(page)).toHaveCount(0);

  await page.evaluate(() => testHook.open('StakingPools'));
  // Security has left the stack, and the staking screen is not listed because it lies inside a
  // tab, where the tab bar stays visible.
  expect(await stack(page)).toEqual(['Home']);
  await expect(tabs(page)).toHaveCount(4);
  await expect(page.getByRole('heading', { name: 'Reza (prev. TON) Staking' })).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  // Back leads to the wallet, although Settings was the open tab before.
  await expect(page.getByRole('button', { name: 'Wallet 1', exact: true })).toBeVisible();
});

test('home opens what it was handed once: first the target, then the hardware wallet', async ({ page, openPage }) => {
  await rememberWallets(page, addresses);
  await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  const params = { navigateTo: { type: 'deep-link', deepLinkType: 'security' }, ledger: true } as const;
  await page.evaluate((params) => testHook.replaceAll('Home', params), params);
  // The order matters: the target goes on the stack first and the hardware wallet above it.
  await expect.poll(() => stack(page)).toEqual(['Home', 'Security', 'Ledger']);
  // The same parameters now reach a home that already exists, which closes both screens and must
  // not open them again.
  await page.evaluate((params) => testHook.open('Home', params), params);
  // New parameters of a home that is there already open nothing.
  await page.clock.runFor(1000);
  expect(await stack(page)).toEqual(['Home']);
});

test('what is opened from outside waits for the PIN code, and comes up once', async ({ openPage }) => {
  await fillDevice(openPage, { lock: true });
  const page = await openPage('app');
  await expect(page.getByText('Enter your PIN code')).toBeVisible();
  await page.evaluate(() => testHook.open('Currency'));
  // While the app is locked, the request is held back and leaves no trace on the stack.
  expect(await stack(page)).toEqual(['AppStartAuth']);
  await enterPasscode(page, '1234');
  await expect.poll(() => stack(page)).toEqual(['Home', 'Currency']);
  await page.evaluate(() => testHook.back());
  // Going back must not bring Currency up again, so the held request was used up when it opened.
  await expect.poll(() => stack(page)).toEqual(['Home']);
});

test('products that another part hands to home open above the wallet', async ({ page, openPage }) => {
  await rememberWallets(page, addresses);
  await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  // Unlike the 'security' target above, this one opens inside a tab: the four tabs stay in view.
  const params = { navigateTo: { type: 'deep-link', deepLinkType: 'earnings' } } as const;
  await page.evaluate((params) => testHook.replaceAll('Home', params), params);
  await expect(page.getByRole('heading', { name: 'Reza (prev. TON) Staking' })).toBeVisible();
  await expect(tabs(page)).toHaveCount(4);
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page.getByRole('button', { name: 'Wallet 1', exact: true })).toBeVisible();
});

test('a failure that nobody takes is kept in the error log', async ({ page, openPage }) => {
  await rememberWallets(page, addresses);
  await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  const log = await page.evaluate(async () => {
    addEventListener('unhandledrejection', (event) => event.preventDefault());
    Promise.reject(new Error('A button gave up'));
    // The browser reports an unhandled rejection after the current task, so the log is read one
    // timer turn later.
    await new Promise((done) => setTimeout(done));
    // Finds the key by its ending; if there is none, the result is undefined and the check below
    // fails.
    return Object.entries(localStorage).find(([key]) => key.endsWith('/error_logs'))?.[1];
  });
  expect(log).toContain('A button gave up');
});

test('a reboot chooses the first screen anew', async ({ page, openPage }) => {
  await rememberWallets(page, addresses);
  await openPage('app');
  await expect(page.getByText('Wallet 1')).toBeVisible();
  await page.evaluate(() => {
    localStorage.clear();
    // Cleared and rebooted in one step and without a reload, so Welcome can come just from the app
    // choosing its first screen again.
    testHook.reboot();
  });
  await expect.poll(() => stack(page)).toEqual(['Welcome']);
});
