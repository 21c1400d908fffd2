/*
 * Runs a card payment and an exchange order on a page whose clock is an hour wrong, and checks
 * that both still end by the time of their service. The page gets its wrong clock when it opens;
 * after that `pass` moves the page and the local world by the same amount, so the error between
 * them stays.
 */
import type { Page } from '@playwright/test';
import { sampleWallets } from '../localnet/people';
import { placeOrder } from '../src/testing/exchange';
import { openEnrolledHome } from './support/card';
import { expect, test } from './support/localnet';
import { button } from './support/screen';

const wallet = `${sampleWallets.v5R1.wallet.address}`;

test.describe.configure({ timeout: 120_000 });

for (const [name, error] of [
  ['ahead', 3_600_000],
  ['behind', -3_600_000],
] as const) {
  test(`on a phone that is an hour ${name}, payments and orders end when their service says so`, async ({
    localnet,
    openPage,
  }) => {
    const { control, world } = localnet;
    await control.cardUser({ address: wallet, sample: true });
    await control.exchangePause();
    await placeOrder(localnet, { wallet });
    // The card service takes no proof of another hour, and only blocks tell which one it is.
    const page = await openEnrolledHome(async (name) => {
      const page = await openPage(name, { at: new Date(Date.now() + error) });
      if (name === 'app') await page.waitForFunction(() => 'quillon/sharedPersistence/chainClockLead' in localStorage);
      return page;
    });
    const pass = async (seconds: number) => {
      // The world goes first, so that page timers which fire on the jump meet services already at
      // the new time.
      world.advance(seconds);
      await page.clock.fastForward(seconds * 1000);
    };
    const held = page.getByText('New payment request');
    await control.cardPayment({ address: wallet, amount: '12.50', currency: 'EUR', merchant: 'Bakery', seconds: 240 });
    await expect(held).toBeVisible();
    // 240 seconds are 4:00, less what has already run. Counted by the phone's own clock, the time
    // left would be an hour off.
    await expect(timer(page)).toHaveText(/^0[34]:\d\d$/);

    await button(page, /^Deposit /).click();
    await expect(button(page, 'Send')).toBeVisible();
    await pass(240);
    await expect(button(page, 'Send')).toBeVisible();
    // The order outlasts the payment's 240 seconds, but not this further hour.
    await pass(3600);
    await expect(button(page, 'Contact support')).toBeVisible();
    await expect(button(page, 'Send')).toHaveCount(0);
    await page.evaluate(() => testHook.back());
    await expect(held).toHaveCount(0);
  });
}

const timer = (page: Page) => page.getByRole('timer').filter({ visible: true }).last();
