/*
 * Checks that the balance, value and sync state on the page follow a local chain through new
 * blocks, gaps in the stream, reloads, outages and a change of network. The tests move the chain
 * through `control` and read the result from the page. Where the pace is 0 the test has to make
 * the blocks itself, which `makeBlocksUntil` does until the balance fits. Tests that reload call
 * `letItSave` first, because the old figures they expect afterwards must have been stored.
 */
import type { Page } from '@playwright/test';
import { sampleWallets } from '../localnet/people';
import type { Localnet } from '../localnet/start';
import { choose, expect, letItSave, status, test, token, tokens } from './support/wallets';

const addressOf = ({ wallet }: { wallet: { address: object } }) => `${wallet.address}`;
const first = addressOf(sampleWallets.v4R2);
const second = addressOf(sampleWallets.v5R1);
const secondOnTestnet = addressOf(sampleWallets.v5R1Testnet);
/** Three, and what the chain takes for keeping the account. */
const THREE = '3000010000';

/** For a chain that makes blocks on demand alone. */
const makeBlocksUntil = (balance: string, page: Page, { control }: Localnet) =>
  expect(async () => {
    // Each try makes another block, and the short wait below lets a failed try give way quickly to
    // the next one.
    await control.blocks({ count: 1 });
    await expect(status(page, 'Balance')).toHaveText(balance, { timeout: 500 });
  }).toPass();

test('a payment is on the balance after the next block', async ({ localnet: { control }, openPage }) => {
  const page = await openPage('sync');
  await expect(status(page, 'Balance')).toHaveText('12.5 REZA');
  await expect(status(page, 'Value')).toHaveText('31.25 $');
  await expect(status(page, 'Sync')).toHaveText('online');
  await control.fund({ address: first, amount: THREE });
  await expect(status(page, 'Balance')).toHaveText('15.5 REZA');
  // The price stays at 31.25 / 12.5 = 2.5 $, so 15.5 REZA come to 38.75 $.
  await expect(status(page, 'Value')).toHaveText('38.75 $');
});

for (const missed of [3, 10]) {
  test(`money that moved while the stream said nothing of ${missed} blocks is on the balance`, async ({
    localnet,
    openPage,
  }) => {
    const { control } = localnet;
    await control.pace({ ms: 0 });
    const page = await openPage('sync');
    await makeBlocksUntil('12.5 REZA', page, localnet);

    // The stream goes silent before the payment, so the blocks that carry it go by unannounced.
    await control.stream({ state: 'silent' });
    await control.fund({ address: first, amount: THREE });
    await control.blocks({ count: missed });
    await control.stream({ state: 'open' });
    // The first block after a gap only begins to count again.
    await control.blocks({ count: 2 });
    await expect(status(page, 'Balance')).toHaveText('15.5 REZA');
  });
}

test('an app that is closed right after a payment shows it at the next start', async ({ localnet, openPage }) => {
  const { control } = localnet;
  await control.pace({ ms: 0 });
  const page = await openPage('sync');
  await makeBlocksUntil('12.5 REZA', page, localnet);
  await letItSave(page);

  // The block is seen, but nothing is read any more.
  await control.hold({ path: '/block', times: 1e6 });
  await control.fund({ address: first, amount: THREE });
  await control.blocks();
  // Waiting for "updating" proves that the page noticed the block before the reload cuts it off.
  await expect(status(page, 'Sync')).toHaveText('updating');
  await page.reload();
  await control.hold({ path: '/block', times: 0 });
  // The stored balance is still the old one, so the payment has to be found by reading again.
  await expect(status(page, 'Balance')).toHaveText('12.5 REZA');
  await makeBlocksUntil('15.5 REZA', page, localnet);
});

test('what was known is there while nothing answers, and goes on afterwards', async ({
  localnet: { control },
  openPage,
}) => {
  const page = await openPage('sync');
  await choose(page, 'Wallet 2');
  await choose(page, 'EUR');
  await expect(status(page, 'Balance')).toHaveText('250 REZA');
  await expect(status(page, 'Value')).toHaveText('575.00 €');
  await expect(token(page, 'TALER')).toContainText('15');
  await expect(token(page, 'stREZA')).toContainText('42');
  // Taken as rendered text, and compared below with `useInnerText`, so that both sides treat line
  // breaks alike.
  const known = await tokens(page).innerText();
  await letItSave(page);

  await control.hold({ path: '/', times: 1e6 });
  await control.stream({ state: 'closed' });
  // Payment and price change while the page is cut off; 250 REZA and 575.00 € after the reload are
  // therefore the stored figures.
  await control.fund({ address: second, amount: '3010000000' });
  await control.price({ usd: 3 });
  await page.reload();
  await expect(status(page, 'Balance')).toHaveText('250 REZA');
  await expect(status(page, 'Value')).toHaveText('575.00 €');
  await expect(tokens(page)).toHaveText(known, { useInnerText: true });
  // What a block touched just before the stream closed is being read, which says "updating".
  await expect(status(page, 'Sync')).toHaveText(/^(connecting|updating)$/);

  await control.hold({ path: '/', times: 0 });
  await control.stream({ state: 'open' });
  // The stream is tried again every few seconds.
  await expect(async () => {
    await page.clock.runFor(1000);
    await expect(status(page, 'Balance')).toHaveText(/^253\.0/, { timeout: 500 });
  }).toPass();
  await expect(status(page, 'Sync')).toHaveText('online');
  await page.clock.runFor(60_000);
  // One REZA was 575 / 250 = 2.30 €. With the dollar price up from 2.5 to 3 that is 2.76 €, and
  // about 253.01 REZA make some 698.3 €; the old price would give about 582 €.
  await expect(status(page, 'Value')).toHaveText(/^698\.\d\d €$/);
});

test('each network shows its own balance, whichever was left', async ({ localnet: { control }, openPage }) => {
  const page = await openPage('sync');
  await choose(page, 'Wallet 2');
  await expect(status(page, 'Balance')).toHaveText('250 REZA');

  await choose(page, 'Testnet');
  await expect(status(page, 'Balance')).toHaveText('100 REZA');
  // This pays the mainnet account while Testnet is on screen; the testnet payment further down is
  // the reverse case.
  await control.fund({ address: second, amount: '3010000000' });
  await choose(page, 'Mainnet');
  await expect(status(page, 'Balance')).toHaveText(/^253\.0/);
  await control.fund({ address: secondOnTestnet, amount: THREE, network: 'testnet' });
  await choose(page, 'Testnet');
  await expect(status(page, 'Balance')).toHaveText('103 REZA');

  await choose(page, 'Wallet 1');
  // A string has to match the whole text, so a leftover "250 REZA" would not pass as "0 REZA".
  await expect(status(page, 'Balance')).toHaveText('0 REZA');
});
