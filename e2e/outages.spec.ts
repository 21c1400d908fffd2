/*
 * Runs payments, staking and app connections while parts of the services around the chain fail.
 * Results are read from the local chain's own books and not from the screen, so a hopeful message
 * alone can't pass. Some tests break the services before the app first opens; others open it
 * normally and then make a single path fail.
 */
import { toNano } from '@/ton/coins';
import { people, sampleWallets } from '../localnet/people';
import { poolAddress } from '../localnet/staking/books';
import { dollarsOf, received } from '../src/testing/onChain';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { breakServices } from './support/outage';
import { button, eventually, press } from './support/screen';
import { confirmPayment, expectHome, fillPayment, pay } from './support/send';
import { stakeOf, tokensOf } from './support/stakes';
import { connect, openWebApp } from './support/webApp';

const me = sampleWallets.v5R1.wallet.address;
const alice = people.alice.wallet.address;
const USDT = /account .*USDT/;

test.describe.configure({ timeout: 180_000 });

test('a new phone pays REZA and dollars while only the chain answers', async ({ localnet, openPage, page }) => {
  // Has to come before the app opens, so that its very first start already meets the outage.
  await breakServices(page);
  await openHome(openPage);
  await pay(page, { to: `${alice}`, amount: '2', comment: 'Coins' });
  await expect.poll(() => received(localnet, alice, 'Coins')).toEqual([toNano('2')]);

  // Only the difference is compared, so it doesn't matter what the recipient holds already. With
  // six decimals, 5 USDT are 5,000,000 units.
  const before = dollarsOf(localnet, alice);
  await button(page, 'Savings').first().click();
  await button(page, USDT).click();
  await press(page, 'Send');
  await fillPayment(page, { to: `${alice}`, amount: '5' });
  // Switches the asset to REZA and back. The amount and the recipient must outlast both changes,
  // as the confirmation below still shows -5 USDT.
  await press(page, 'USDT');
  await page.getByRole('radio', { name: 'REZA' }).click();
  await press(page, 'REZA');
  await page.getByRole('radio', { name: 'USDT' }).click();
  await press(page, 'Continue');
  await expect(page.getByText('-5 USDT')).toBeVisible();
  await confirmPayment(page);
  await expect.poll(() => dollarsOf(localnet, alice) - before).toBe(5_000_000n);
});

test('a new phone stakes, and takes back, while only the chain answers', async ({ localnet, openPage, page }) => {
  await breakServices(page);
  await openHome(openPage);
  // The steps that each stake and withdrawal share, from the amount to the home screen. The right
  // form must be open already.
  const submit = async (amount: string) => {
    await page.getByRole('textbox').first().fill(amount);
    await press(page, 'Continue');
    await confirmPayment(page);
    await expectHome(page);
  };
  await press(page, 'Add new product');
  await button(page, /^Nominators 1/).click();
  await press(page, 'Top Up');
  await submit('60');
  // Of the 60 entered, 59.75 are booked as the pending deposit, 0.25 less.
  await expect.poll(() => stakeOf(localnet, me).pendingDeposit).toBe(toNano('59.75'));

  const shares = () => tokensOf(localnet, poolAddress('mainnet', 'liquid'), me);
  await page.evaluate(() => testHook.open('LiquidStaking'));
  await press(page, 'Top Up');
  await submit('10');
  // The 10 coins become 8 shares. The withdrawal of 3 is counted in shares, not coins, so 8 - 3 =
  // 5 remain.
  await expect.poll(shares).toBe(toNano('8'));
  await press(page, 'Withdraw');
  await button(page, 'Withdraw').last().click();
  await submit('3');
  await expect.poll(shares).toBe(toNano('5'));
});

test('without the relay the fee for dollars is paid in REZA', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  // Set after the app has opened, so only the estimate for this payment meets the error.
  await localnet.control.fault({ path: '/gasless/mainnet/estimate', status: 503, times: 3 });
  const before = dollarsOf(localnet, alice);
  await press(page, 'Send');
  await fillPayment(page, { to: `${alice}`, asset: /USDT/, amount: '5' });
  await press(page, 'Continue');
  await eventually(page, () => expect(page.getByRole('dialog')).toContainText('Try again later'));
  // Nothing loads while the user reads that.
  await page.clock.fastForward(15_000);
  await expect(page.getByText('Check your internet connection')).toHaveCount(0);
  await press(page, 'Pay gas in REZA');
  await confirmPayment(page);
  await expect.poll(() => dollarsOf(localnet, alice) - before).toBe(5_000_000n);
});

test('an app connects without the older connect service, which hears of it later', async ({ localnet, openPage }) => {
  const { control } = localnet;
  const heard = () => control.received({ name: 'answer' });
  // So large a count lasts for the whole test; setting it to 0 further down ends the fault.
  await control.fault({ path: '/connect/answer', status: 503, times: 1e6 });
  const page = await openHome(openPage);
  await connect(page, await openWebApp(page));
  // The connection is complete although the older service has heard nothing, so the app can't have
  // waited for it.
  expect(await heard()).toEqual([]);
  await control.fault({ path: '/connect/answer', times: 0 });
  // The answer is delivered later without any action of the user, and exactly once.
  await eventually(page, async () => expect(await heard()).toHaveLength(1));
});
