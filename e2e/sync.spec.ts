import type { Page } from '@playwright/test';
import { pbkdf2Sha512 } from '@/platform/pbkdf2.web';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { fillDevice, phrase } from './device';
import { expect, test } from './localnet';

const status = (page: Page, name: string) => page.getByRole('status', { name });
const choose = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

const { publicKey } = await mnemonicToKeyPair(phrase.split(' '), pbkdf2Sha512);
/** On its network. */
const addressOf = (version: WalletVersions, isTestnet = false) =>
  contractFromPublicKey(publicKey, version, isTestnet).address.toString({ testOnly: isTestnet });
const first = addressOf(WalletVersions.v5R1);

test.beforeEach(async ({ localnet, openPage }) => {
  await localnet.control.pace({ ms: 300 });
  await fillDevice(openPage, { wallets: [{ phrase }, { phrase, version: WalletVersions.v4R2 }] });
});

test('a payment is on the balance after the next block', async ({ localnet, openPage }) => {
  await localnet.control.fund({ address: first, amount: '12500000000' });
  const page = await openPage('sync');
  await expect(status(page, 'Balance')).toHaveText('12.5 REZA');
  await expect(status(page, 'Sync')).toHaveText('online');
  await localnet.control.fund({ address: first, amount: '3000001000' });
  await expect(status(page, 'Balance')).toHaveText('15.5 REZA');
});

for (const missed of [3, 10]) {
  test(`money that moved while the stream said nothing of ${missed} blocks is on the balance`, async ({
    localnet: { control },
    openPage,
  }) => {
    await control.pace({ ms: 0 });
    await control.fund({ address: first, amount: '12500000000' });
    const page = await openPage('sync');
    await expect(async () => {
      await control.blocks({ count: 1 });
      await expect(status(page, 'Balance')).toHaveText('12.5 REZA', { timeout: 500 });
    }).toPass();

    await control.stream({ state: 'silent' });
    await control.fund({ address: first, amount: '3000001000' });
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
  await control.fund({ address: first, amount: '12500000000' });
  const page = await openPage('sync');
  await expect(async () => {
    await control.blocks({ count: 1 });
    await expect(status(page, 'Balance')).toHaveText('12.5 REZA', { timeout: 500 });
  }).toPass();
  await page.clock.runFor(2000);

  // The block is seen, but nothing is read any more.
  await control.hold({ path: '/block', times: 1e6 });
  await control.fund({ address: first, amount: '3000001000' });
  await control.blocks();
  await expect(status(page, 'Sync')).toHaveText('updating');
  await page.reload();
  await control.hold({ path: '/block', times: 0 });
  await expect(status(page, 'Balance')).toHaveText('12.5 REZA');
  await expect(async () => {
    await control.blocks({ count: 1 });
    await expect(status(page, 'Balance')).toHaveText('15.5 REZA', { timeout: 500 });
  }).toPass();
});

test('what was known stays while nothing answers, also after a restart', async ({ localnet, openPage }) => {
  const { control } = localnet;
  await control.fund({ address: first, amount: '12500000000' });
  const page = await openPage('sync');
  await expect(status(page, 'Balance')).toHaveText('12.5 REZA');
  // The cache is written once a second.
  await page.clock.runFor(2000);

  await control.hold({ path: '/', times: 1e6 });
  await control.stream({ state: 'closed' });
  await control.fund({ address: first, amount: '3000001000' });
  await page.reload();
  await expect(status(page, 'Balance')).toHaveText('12.5 REZA');
  await expect(status(page, 'Sync')).toHaveText('connecting');

  await control.hold({ path: '/', times: 0 });
  await control.stream({ state: 'open' });
  await page.clock.runFor(20_000);
  await expect(status(page, 'Balance')).toHaveText('15.5 REZA');
  await expect(status(page, 'Sync')).toHaveText('online');
});

test('each network shows its own balance, whichever was left', async ({ localnet: { control }, openPage }) => {
  const onTestnet = addressOf(WalletVersions.v5R1, true);
  await control.fund({ address: first, amount: '12500000000' });
  await control.fund({ address: onTestnet, amount: '7000000000', network: 'testnet' });
  const page = await openPage('sync');
  await expect(status(page, 'Balance')).toHaveText('12.5 REZA');

  await choose(page, 'Testnet');
  await expect(status(page, 'Balance')).toHaveText('7 REZA');
  await control.fund({ address: first, amount: '3000001000' });
  await choose(page, 'Mainnet');
  await expect(status(page, 'Balance')).toHaveText('15.5 REZA');
  await control.fund({ address: onTestnet, amount: '1000001000', network: 'testnet' });
  await choose(page, 'Testnet');
  await expect(status(page, 'Balance')).toHaveText('8 REZA');

  await choose(page, 'Wallet 2');
  await expect(status(page, 'Balance')).toHaveText('0 REZA');
});
