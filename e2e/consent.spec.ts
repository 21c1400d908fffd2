import type { Page } from '@playwright/test';
import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { hardwareAccounts } from '../localnet/hardware/models';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { dollarMaster } from '../localnet/ton/genesis';
import { drawCode } from '../src/testing/codes';
import { accountOf, dollarsOf, dollarWallet } from '../src/testing/onChain';
import { enterPasscode, fillDevice } from './support/device';
import { connectAgain, openLedgerHome, pressOnLedger } from './support/hardware';
import { expect, test } from './support/localnet';
import { button, press, stack } from './support/screen';
import { confirmPayment, expectHome, fillPayment } from './support/send';

// What the confirmation says, and what the ledger has then.
const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;
const dollars = `jetton=${dollarMaster.mainnet}`;

test.describe.configure({ timeout: 150_000 });
test.beforeEach(({ localnet }) => localnet.control.pace({ ms: 300 }));

async function openHome(openPage: (name: string) => Promise<Page>, version = WalletVersions.v5R1): Promise<Page> {
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase, version }] });
  const page = await openPage('app');
  await expect(button(page, 'Send')).toBeVisible();
  return page;
}

const openLink = (page: Page, link: string) => page.evaluate((link) => testHook.openLink(link), link);
const expectRow = (page: Page, name: string, text: string) =>
  expect(page.getByRole('group', { name, exact: true })).toContainText(text);

test('a link that burns tokens says so, and burns just those', async ({ localnet, openPage }) => {
  const me = sampleWallets.v5R1.wallet.address;
  const page = await openHome(openPage);
  const body = 'te6cckEBAQEAEwAAIVlfB7wAAAAAAAAAAESoF8gBrzVJLA';
  await openLink(page, `ton://transfer/${dollarWallet(localnet, me)}?amount=50000000&bin=${body}`);
  await expect(page.getByText('-1 250 USDT')).toBeVisible();
  await expectRow(page, 'Purpose of transaction', 'Burn');
  await expectRow(page, 'To', 'USDT');
  await confirmPayment(page);
  await expectHome(page);
  await expect.poll(() => dollarsOf(localnet, me)).toBe(0n);
  const lost = toNano('250') - accountOf(localnet, me).balance;
  expect(lost).toBeGreaterThan(toNano('0.05'));
  expect(lost).toBeLessThan(toNano('0.06'));
});

for (const wallet of ['W5', 'V4', 'hardware'] as const) {
  test(`coins that go along with tokens are named on a ${wallet} wallet`, async ({ localnet, openPage }) => {
    const isHardware = wallet === 'hardware';
    const { v5R1, v4R2 } = sampleWallets;
    const me = { W5: v5R1, V4: v4R2, hardware: hardwareAccounts.first }[wallet].wallet.address;
    const version = wallet === 'V4' ? WalletVersions.v4R2 : WalletVersions.v5R1;
    await localnet.control.fund({ address: `${me}`, amount: `${toNano('60')}` });
    await localnet.control.fund({ address: `${me}`, amount: '1000000', jetton: `${dollarMaster.mainnet}` });
    await localnet.control.blocks({ count: 4 });
    const before = { coins: accountOf(localnet, alice).balance, dollars: dollarsOf(localnet, alice) };

    const page = isHardware ? await openLedgerHome(openPage) : await openHome(openPage, version);
    await openLink(
      page,
      `ton://transfer/${alice}?${dollars}&amount=1000000&fee-amount=50100000000&forward-amount=50000000000`,
    );
    await press(page, 'Continue');
    if (isHardware) await connectAgain(page);
    for (const amount of ['-1 USDT', '-50 REZA']) await expect(page.getByText(amount, { exact: true })).toBeVisible();
    await expectRow(page, 'Gas fee', '0.1 REZA');

    if (isHardware) {
      await press(page, 'Verify on Ledger');
      await pressOnLedger(page, 'Approve');
    } else {
      await confirmPayment(page);
    }
    await expect.poll(() => dollarsOf(localnet, alice) - before.dollars, { timeout: 30_000 }).toBe(1_000_000n);
    await expect.poll(() => accountOf(localnet, alice).balance - before.coins).toBeGreaterThan(toNano('49.99'));
    expect(accountOf(localnet, alice).balance - before.coins).toBeLessThanOrEqual(toNano('50'));
  });
}

const forTestnet = alice.toString({ testOnly: true });
const question = 'This address is for testnet';

async function type(page: Page, asset?: RegExp): Promise<void> {
  await press(page, 'Send');
  await fillPayment(page, { to: forTestnet, asset, amount: '5' });
}

async function scan(page: Page, link: string): Promise<void> {
  const buffer = await drawCode(link, 500);
  await press(page, 'Scan');
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press(page, 'Choose a picture')]);
  await chooser.setFiles({ name: 'code.jpg', mimeType: 'image/jpeg', buffer });
}

const coinsLink = `ton://transfer/${forTestnet}?amount=5000000000`;
const dollarsLink = `ton://transfer/${forTestnet}?${dollars}&amount=5000000`;
const roads: [string, (page: Page) => Promise<void>][] = [
  ['typed, in REZA', (page) => type(page)],
  ['typed, in USDT', (page) => type(page, /^USD\S* \d/)],
  ['by link, in REZA', (page) => openLink(page, coinsLink)],
  ['by link, in USDT', (page) => openLink(page, dollarsLink)],
];

/** Answers the one question with "No", and goes home. */
async function refuse(page: Page): Promise<void> {
  const asked = page.getByRole('dialog').filter({ hasText: question });
  await asked.getByRole('button', { name: 'No', exact: true }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  while ((await stack(page)).length > 1) await page.evaluate(() => testHook.back());
}

test('a testnet address is asked about once on every road, and "No" pays nothing', async ({ localnet, openPage }) => {
  const me = sampleWallets.v5R1.wallet.address;
  const page = await openHome(openPage);
  const scanned: typeof roads = [
    ['scanned, in REZA', (page) => scan(page, coinsLink)],
    ['scanned, in USDT', (page) => scan(page, dollarsLink)],
  ];
  for (const [road, open] of [...roads, ...scanned]) {
    await test.step(road, async () => {
      await open(page);
      await press(page, 'Continue');
      await press(page, 'Confirm');
      await refuse(page);
    });
  }
  expect([accountOf(localnet, me).balance, dollarsOf(localnet, me)]).toEqual([toNano('250'), 1_250_000_000n]);
});

test('so it is on a hardware wallet', async ({ localnet, openPage }) => {
  const me = hardwareAccounts.first.wallet.address;
  const held = () => [accountOf(localnet, me).balance, dollarsOf(localnet, me)];
  const before = held();
  const page = await openLedgerHome(openPage);
  for (const [index, [road, open]] of roads.entries()) {
    await test.step(road, async () => {
      await open(page);
      await press(page, 'Continue');
      if (index === 0) await connectAgain(page);
      await press(page, 'Verify on Ledger');
      await refuse(page);
    });
  }
  expect(held()).toEqual(before);
});

test('a migration lists and moves only what lies on wallets out of use', async ({ localnet, openPage }) => {
  const { v1R1, v3R2, v4R2 } = sampleWallets;
  const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];
  await fillDevice(openPage, { wallets });
  const page = await openPage('app');
  await page.evaluate(() => testHook.open('Migration'));
  await expect(page.getByText('3 REZA', { exact: true })).toBeVisible();
  await expect(page.getByText('12.5 REZA', { exact: true })).toBeHidden();
  await press(page, 'Start');
  await enterPasscode(page, '1234');
  await expectHome(page);
  const left = [v1R1, v3R2, v4R2].map(({ wallet }) => accountOf(localnet, wallet.address).balance);
  expect(left).toEqual([0n, 0n, toNano('12.5')]);
});

const coins = (to: Address, amount: string) => ({ target: `${to}`, amount: toNano(amount) });

test('a batch says of each message what it sends and to whom, also of the last of 255', async ({
  localnet,
  openPage,
}) => {
  const me = sampleWallets.v5R1.wallet.address;
  const page = await openHome(openPage);
  const burn = beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(7_000_000n).storeAddress(me);
  const burning = {
    ...coins(dollarWallet(localnet, me), '0.05'),
    payload: burn.storeBit(0).endCell().toBase64(),
  };
  const card = (text: string) => page.getByRole('button', { name: text, exact: true });
  const shortened = (address: Address) => `${`${address}`.slice(0, 10)}...${`${address}`.slice(-4)}`;

  const many = Array.from({ length: 254 }, (_, index) => coins(alice, `0.00${100 + index}`));
  await page.evaluate((messages) => testHook.confirm({ messages }), [...many, coins(boris, '3')]);
  await expect(page.getByText('255 transactions')).toBeVisible();
  await expect(async () => {
    await page.mouse.move(200, 400);
    await page.mouse.wheel(0, 5000);
    await expect(card(`-3 REZA ${shortened(boris)}`)).toBeInViewport({ timeout: 100 });
  }).toPass();
  await press(page, 'Back');

  const few = [coins(alice, '1'), coins(alice, '2'), coins(boris, '3'), coins(boris, '4'), burning];
  await page.evaluate((messages) => testHook.confirm({ messages }), few);
  await expect(page.getByText('-7 USDT').first()).toBeVisible();
  await page.mouse.move(200, 400);
  await page.mouse.wheel(0, 5000);
  const titles = [`-1 REZA ${shortened(alice)}`, `-2 REZA ${shortened(alice)}`];
  titles.push(`-3 REZA ${shortened(boris)}`, `-4 REZA ${shortened(boris)}`, '-7 USDT Burn');
  for (const title of titles) await expect(card(title)).toBeVisible();
  const before = accountOf(localnet, boris).balance;
  await confirmPayment(page);
  await expectHome(page);
  await expect.poll(() => dollarsOf(localnet, me)).toBe(1_243_000_000n);
  expect(accountOf(localnet, boris).balance - before).toBeGreaterThan(toNano('6.99'));
});

test('a body lends a stranger no name of a service', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  const topUp = { ...coins(alice, '200'), payload: 'te6cckEBAQEAFAAAI1naIBkAAAAAAAAAAFLpDt0ACOmLekQ=' };
  await page.evaluate((messages) => testHook.confirm({ messages }), [topUp]);
  await expect(page.getByText('-200 REZA')).toBeVisible();
  await expect(page.getByText('Smart contract operation')).toBeVisible();
  await expect(page.getByText(/top up/i)).toHaveCount(0);
  const before = accountOf(localnet, alice).balance;
  await confirmPayment(page);
  await expect.poll(() => accountOf(localnet, alice).balance - before).toBeGreaterThan(toNano('199.9'));
});
