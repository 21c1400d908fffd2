/*
 * Checks in a browser which blocks stand under the buttons of home, in which order and how far
 * apart, for a wallet whose words the app holds and for a hardware wallet. Each test lays down the
 * state of the local network and servers through `control`, opens home, hides or requests some
 * things, and then compares the whole list through `expectBlocks` in both modes. The steps build
 * on each other: a token hidden or a payment left pending early on still counts in the later
 * lists, so moving a step changes the expectations after it.
 */
import type { Page } from '@playwright/test';
import type { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { hardwareAccounts } from '../localnet/hardware/models';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { solanaPeople } from '../localnet/solana/seed';
import { memberOf } from '../localnet/staking/nominator';
import { booksOf } from '../localnet/staking/pools';
import type { Localnet } from '../localnet/start';
import { placeOrder } from '../src/testing/exchange';
import { expectCardPage, openEnrolledHome, switchMode, turnLockOn } from './support/card';
import { swipe } from './support/drag';
import { connectAgain, openLedgerHome, pressOnLedger } from './support/hardware';
import { expect, test } from './support/localnet';
import { pressOnSite, site } from './support/pages';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment, expectHome } from './support/send';
import { serverBanner } from './support/serverBanner';
import { connect, openLink, openWebApp } from './support/webApp';

test.describe.configure({ timeout: 300_000 });
test.use({ viewport: { width: 390, height: 3400 }, deviceScaleFactor: 1 });

/** What stands below home's buttons from top to bottom, each by a part of its text, with no gap but the usual ones. */
async function expectBlocks(page: Page, texts: string[]): Promise<void> {
  // Texts and edges are read in one call inside the page, so each try compares a single moment of
  // the layout. A failed expectation leads to a fresh reading, until the 30 seconds are over.
  await expect(async () => {
    // `toJSON` is needed because the edges of a DOMRect are getters, which a spread would not
    // copy. Sorting by `top` compares what is seen, even if the elements stand in another order in
    // the document.
    const blocks = await page
      .getByTestId('blocks')
      .evaluate((list) =>
        [...list.children]
          .map((block) => ({ text: block.textContent, ...block.getBoundingClientRect().toJSON() }))
          .sort((a, b) => a.top - b.top),
      );
    // Comparing whole arrays also fixes the number of blocks: one too many fails just like one
    // missing.
    expect(blocks.map(({ text }) => text)).toEqual(texts.map((text) => expect.stringContaining(text)));
    // `slice(1)` starts at the second block while `entries()` counts from 0, so `above` is the
    // index of the block before. With a bottom edge at 300.2 and the next top at 316.1 the gap
    // rounds to 16 and passes.
    for (const [above, { top }] of blocks.slice(1).entries())
      expect([16, 24]).toContain(Math.round(top - blocks[above].bottom));
  }).toPass({ timeout: 30_000 });
}

/** An exchange order and a withdrawal that is ready. */
async function leaveWaiting(localnet: Localnet, wallet: Address): Promise<void> {
  await placeOrder(localnet, { wallet: wallet.toString() });
  // Written straight into the pool's books instead of being earned by transactions, so it has to
  // be there before home reads them. At nine decimals the amount is 1 coin.
  memberOf(booksOf(localnet.world, 'mainnet').nominators[1]!, wallet).position.withdraw = 1_000_000_000n;
}

/**
 * Hiding this row is why the hardware test expects a `Hidden tokens` block, and one row fewer once
 * the filter is switched.
 */
async function hideCoffee(page: Page): Promise<void> {
  await button(page, 'Tokens').first().click();
  await swipe(page, /^Coffee Club/, 'Hide Coffee Club');
}

test('every block of home stands in its place, in both modes', async ({ localnet, openPage }) => {
  const { control } = localnet;
  const wallet = sampleWallets.v4R2.wallet.address;
  const address = wallet.toString();
  const features = { swap: true, quillonXDogsBanner: true };
  const changelly = { minAmount: 31, minAmountCurrency: 'usd' };
  await control.document({ name: 'appConfig', value: { txTimeout: 600, features, changelly } });
  await control.jettons({ address, count: 2 });
  await control.cardUser({ address, sample: true });
  await control.cardInvite({ address, answer: { allowed: true, banners: [serverBanner(101, 'Travel money')] } });
  await control.walletRequest({ from: 'alice', to: address });
  await leaveWaiting(localnet, wallet);
  const wallets = [{ phrase: samplePhrase, version: WalletVersions.v4R2 }];
  const page = await openEnrolledHome(openPage, { wallets, hiddenBanners: [] });

  await button(page, 'Tokens').first().click();
  // One token and one account are hidden, each in its own mode, so that `Hidden tokens` and
  // `Hidden accounts` have something to stand for.
  await swipe(page, /^Token 1/, 'Hide Token 1');
  await switchMode(page);
  await swipe(page, /^Trust account/, 'Hide Trust account');
  await switchMode(page);
  await openLink(page, 'https://quillon.test/nuvela/i/dogs');
  // Going back must wait until the linked page is on the stack, or it would act on home itself.
  await expect.poll(() => stack(page)).toHaveLength(2);
  await page.evaluate(() => testHook.back());

  const webApp = await openWebApp(page);
  await connect(page, webApp);
  await press(webApp, 'Sign text');
  await control.cardPayment({ address, amount: '4.5', currency: 'EUR', seconds: 3000 });

  // Both payments stay pending: TON makes no block, and nothing is heard of Solana.
  await control.pace({ ms: 0 });
  for (const path of ['/solana/transactions/', '/transactions/v3']) {
    await control.fault({ path, status: 503, times: Infinity });
  }
  // The function runs in the page and can't see the test's variables, so the address is handed
  // over as an argument.
  await page.evaluate(
    (target) => testHook.confirm({ messages: [{ target, amount: 1_000_000n }] }),
    `${people.alice.wallet.address}`,
  );
  await confirmPayment(page);
  await expectHome(page);
  await openLink(page, `solana:${solanaPeople.alice.address}?amount=0.1`);
  await confirmPayment(page);
  await expectHome(page);

  // 1_000_000 units at nine decimals are 0.001, while the link gives its 0.1 in whole coins. Both
  // payments are expected in both modes.
  const pending = ['Sending-0.001', 'Sending-0.1'];
  await expectBlocks(page, [
    'Quillon X Dogs',
    'Waiting for transfer',
    ...pending,
    'Withdraw ready',
    'New payment request',
    'Wants to send you funds',
    'Update your address',
    'Add wallet W5',
    'Solana is Now Available',
    'Changelly in Quillon!',
    'Transaction requests',
    'Travel money',
    'Savings',
    'Earnings',
    'Tokens',
    'Hidden tokens',
  ]);

  await switchMode(page);
  await expectBlocks(page, [
    ...pending,
    'New payment request',
    'Deposits via IBAN',
    'Transaction requests',
    'Travel money',
    'USDC deposits',
    'Intelligent Finance',
    'Spendings',
    'Prepaid cards',
    'Hidden accounts',
  ]);
  // `as const` keeps each pair a tuple, so `banner` stays a pattern and `panel` a string. Going
  // back at the end of each turn brings home and the next banner into reach.
  for (const [banner, panel] of [
    [/^Deposits via IBAN/, 'IBAN'],
    [/^USDC deposits/, 'Deposit'],
  ] as const) {
    await button(page, banner).click();
    await expect(site(page).getByRole('region', { name: panel })).toBeVisible();
    await page.evaluate(() => testHook.back());
  }
});

test("a hardware wallet's home has its own blocks, tokens and card offer", async ({ localnet, openPage }) => {
  const { control } = localnet;
  const wallet = hardwareAccounts.first.wallet.address;
  const address = wallet.toString();
  await control.jettons({ address, count: 5 });
  await control.cardInvite({ address, answer: { allowed: true, banners: [serverBanner(101, 'Travel money')] } });
  await control.walletRequest({ from: 'alice', to: address });
  await leaveWaiting(localnet, wallet);
  const page = await openLedgerHome(openPage, undefined, { hiddenBanners: [] });

  await hideCoffee(page);
  const offers = ['Changelly in Quillon!', 'Quillon card'];
  await expectBlocks(page, [
    'Waiting for transfer',
    'Withdraw ready',
    ...offers,
    'Savings',
    'Earnings',
    'Tokens',
    'Hidden tokens',
  ]);

  await page.getByRole('link', { name: 'Show more' }).click();
  await expect.poll(() => stack(page)).toEqual(['LedgerApp', 'LedgerProductsList']);
  const rows = button(page, /^(Token \d|Coffee Club)/);
  // Five jettons were made, and Coffee Club is still listed here although it is hidden: six rows.
  // After the switch in the filter five are left.
  await expect(rows).toHaveCount(6);
  await press(page, 'Filter');
  await page.getByRole('switch', { name: 'Hidden tokens' }).click();
  await page.mouse.click(10, 10);
  await expect(rows).toHaveText(Array(5).fill(/^Token/));
  await press(page, 'Back');

  await switchMode(page);
  await expectBlocks(page, offers);
  await button(page, /^Quillon card/).click();
  await connectAgain(page);

  // The account now has a card but no IBAN. Once the page's clock has jumped a minute, the card
  // offer has given way to `Spendings`, and `Deposits via IBAN` is not there yet.
  await control.cardUser({ address, sample: true, iban: false });
  await page.clock.fastForward(60_000);
  await expectBlocks(page, ['Changelly in Quillon!', 'Spendings']);

  await page.getByText('Main account').last().click();
  await turnLockOn(page);
  await pressOnSite(page, 'Get started');
  await pressOnLedger(page, 'Approve');
  await expectCardPage(page, 'Main account');

  // The payment stays pending: no block is made.
  await control.pace({ ms: 0 });
  await page.evaluate(() => testHook.back());
  await swipe(page, /^Trust account/, 'Hide Trust account');
  await page.evaluate(
    (target) => testHook.confirmOnLedger({ target, amount: 1_000_000n, text: 'rent' }),
    people.alice.wallet.address.toRawString(),
  );
  await press(page, 'Verify on Ledger');
  await pressOnLedger(page, 'Approve');
  await eventually(page, () => expect(page.getByText('Not confirmed yet')).toBeVisible({ timeout: 500 }), 5000);
  await press(page, 'OK');
  const cards = ['Changelly in Quillon!', 'Spendings', 'Prepaid cards', 'Hidden accounts'];
  await expectBlocks(page, ['Sending-0.001', ...cards]);

  // Whoever comes back to the cards sees what is offered now.
  await control.cardUser({ address, iban: true });
  await switchMode(page);
  // Seeing `Savings` proves that the first switch is done. Without this wait the second one could
  // come too early, and the cards would not be entered anew.
  await expect(page.getByText('Savings').first()).toBeVisible();
  await switchMode(page);
  await expectBlocks(page, ['Sending-0.001', 'Deposits via IBAN', ...cards]);
});
