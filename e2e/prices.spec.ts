import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { samplePhrase } from '../localnet/sample';
import { treasury } from '../localnet/ton/treasury';
import { fillDevice, phrase } from './device';
import { expect, test } from './localnet';

const status = (page: Page, name: string) => page.getByRole('status', { name });
const choose = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();
const party = (page: Page, name: string) =>
  page.getByRole('list', { name: 'Parties' }).getByRole('listitem').filter({ hasText: name });

test.beforeEach(async ({ localnet, openPage }) => {
  await localnet.control.pace({ ms: 300 });
  // The first holds 12.5 REZA.
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase, version: WalletVersions.v4R2 }, { phrase }] });
});

test('a balance is worth its price, which is at most a minute old', async ({ localnet: { control }, openPage }) => {
  const page = await openPage('sync');
  await expect(status(page, 'Value')).toHaveText('31.25 $');
  await control.price({ usd: 3 });
  await page.clock.runFor(60_000);
  await expect(status(page, 'Value')).toHaveText('37.50 $');
});

test('each wallet counts in its own currency', async ({ openPage }) => {
  const page = await openPage('sync');
  await choose(page, 'EUR');
  await expect(status(page, 'Value')).toHaveText('28.75 €');
  await choose(page, 'Wallet 2');
  await expect(status(page, 'Value')).toHaveText('0.00 $');
  await choose(page, 'Wallet 1');
  await expect(status(page, 'Value')).toHaveText('28.75 €');
});

test('the last prices are there while nothing answers', async ({ localnet: { control }, openPage }) => {
  const page = await openPage('sync');
  await choose(page, 'EUR');
  await expect(status(page, 'Value')).toHaveText('28.75 €');
  // The cache is written once a second.
  await page.clock.runFor(2000);
  await control.hold({ path: '/', times: 1e6 });
  await control.price({ usd: 3 });
  await page.reload();
  await expect(status(page, 'Value')).toHaveText('28.75 €');

  await control.hold({ path: '/', times: 0 });
  await page.clock.runFor(60_000);
  await expect(status(page, 'Value')).toHaveText('34.50 €');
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
