/*
 * Checks in a browser what the synced balances are worth and which names known addresses carry,
 * against a local chain and service whose price and records a test can change.
 */
import { treasury } from '../localnet/ton/treasury';
import { choose, expect, party, status, test } from './support/wallets';

test('a balance is worth its price, which is at most a minute old', async ({ localnet: { control }, openPage }) => {
  const page = await openPage('sync');
  await expect(status(page, 'Value')).toHaveText('31.25 $');
  // 12.5 units are held: 31.25 is 12.5 × 2.5, and at the new price of 3 they come to 37.50. The
  // page's clock is run forward, so the test needn't wait a real minute.
  await control.price({ usd: 3 });
  await page.clock.runFor(60_000);
  await expect(status(page, 'Value')).toHaveText('37.50 $');
});

test('each wallet counts in its own currency', async ({ openPage }) => {
  const page = await openPage('sync');
  await choose(page, 'EUR');
  await expect(status(page, 'Value')).toHaveText('28.75 €');
  await choose(page, 'Wallet 3');
  await expect(status(page, 'Value')).toHaveText('0.00 $');
  await choose(page, 'Wallet 1');
  await expect(status(page, 'Value')).toHaveText('28.75 €');
});

test('known parties have their names, and services their pictures', async ({ localnet: { control }, openPage }) => {
  await control.serviceAddress({ address: treasury.toString(), service: 'postcash' });
  const page = await openPage('sync');
  await expect(party(page, 'OKX')).toContainText('needs a comment');
  await expect(party(page, 'TON Foundation')).toContainText('belongs to postcash');
  await choose(page, 'Testnet');
  await expect(party(page, 'OKX')).toHaveCount(0);
  await expect(party(page, 'tsUSDe Minter')).toHaveCount(1);
});
