/*
 * Checks the home screen in a browser against a local network: the sum of what a wallet holds, the
 * rows behind it, and how both keep up with payments, closed connections and failing services. The
 * app starts with two wallets of one phrase, and the price is set before each test, so the sums in
 * the expectations follow from fixed holdings. Faults meant for the first reading are set before
 * the app opens. What the app repeats by timers is reached by moving the page's clock, mostly in
 * small steps between looks at the screen.
 */
import type { Locator, Page } from '@playwright/test';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { airdroppedMint, solanaPeople } from '../localnet/solana/seed';
import { mints } from '../localnet/solana/tokens';
import { type Device, fillDevice, setVisibility } from './support/device';
import { drag } from './support/drag';
import { expectTop, findRow, openHistory } from './support/history';
import { expect, test } from './support/localnet';
import { button, eventually } from './support/screen';

test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

/**
 * The first wallet below has this address though it names no version, as the test that copies the
 * address shows.
 */
const me = sampleWallets.v5R1.wallet.address.toString();
/** The first holds 250 REZA, 1,250 dollars and a savings jetton, the second 12.5 REZA; their key 607.60 $ on Solana. */
const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];

const toggle = (page: Page) => page.getByRole('switch', { name: 'Cards' });
const tabBar = (page: Page) => page.getByRole('tablist');

/** What the first wallet is worth. */
const worth = (page: Page) => page.getByText('2 471.00 $').first();

/**
 * The device is filled before the app opens, so that the wallets are there at its start. What a
 * test passes is spread last and can add settings or replace the wallets.
 */
async function openHome(openPage: (name: string) => Promise<Page>, device: Device = {}): Promise<Page> {
  await fillDevice(openPage, { wallets, ...device });
  return openPage('app');
}

/** For what the app tries again only after some seconds. */
const runUntil = (page: Page, awaited: Locator) =>
  expect(async () => {
    // Each try fires two seconds' worth of the page's timers and then looks for just 0.3 seconds
    // of real time, so long waits of the app pass quickly.
    await page.clock.runFor(2000);
    await expect(awaited).toBeVisible({ timeout: 300 });
  }).toPass({ intervals: [50] });

/** For what it reads again by itself. Each leap of the clock leaves its requests three seconds for their answers. */
const expectWorth = (page: Page, worth: string) =>
  eventually(page, () => expect(page.getByText(worth).first()).toBeVisible({ timeout: 3000 }), 20_000);

// At this price the first wallet's 250 REZA make 500.00 $. With 1,250.00 in dollars and 607.60 on
// Solana, 113.40 of the 2,471.00 are left for the savings jetton.
test.beforeEach(async ({ localnet }) => {
  await localnet.control.price({ usd: 2 });
});

test('home shows what the wallet is worth, and a payment as soon as it is there', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  await expect(worth(page)).toBeVisible({ timeout: 5000 });
  // 10000000000 units are 10 REZA, worth 20.00 $ more: 2,471.00 becomes 2,491.00.
  await localnet.control.fund({ address: me, amount: '10000000000' });
  await expect(page.getByText('2 491.00 $').first()).toBeVisible();
});

test('no sum is shown while a part of it is on its way', async ({ localnet: { control }, openPage, page: phone }) => {
  // Without the list the wallet's dollars are looked up by themselves.
  await control.fault({ path: '/jettons/wallet', times: 1e6, status: 503 });
  // Closes the other way to the dollars' wallet as well, so their amount stays unread as long as
  // the list is missing.
  await phone.route('**/get_wallet_address/**', (route) => route.abort());
  // First the list is held back, and from the reload on it is refused with 503. In both cases the
  // sum has to stay away.
  await control.hold({ path: '/hints/full', times: 1e6 });
  const page = await openHome(openPage);
  // The log of requests tells when the app has asked the chain for the wallet's state. Only then
  // does a second of the clock make sense.
  const read = async () => Object.keys(await control.requests()).some((path) => path.endsWith('/lite'));
  await expect.poll(read).toBe(true);
  await page.clock.runFor(1000);
  const showsWhatIsKnown = async () => {
    await expect(button(page, /^REZA /)).toContainText('250 REZA');
    await expect(button(page, /^USDT/).getByTestId('unread amount')).toBeVisible();
    await expect(page.getByRole('progressbar')).toBeVisible();
    // The price of one coin, and what the rows of REZA and of Solana are worth.
    const worths = ['2.00 $', '500.00 $', '300.00 $', '125.00 $', '129.60 $', '53.00 $'];
    // The array has to match all amounts on the screen, in order, so a sum in any place would make
    // a seventh and fail. The last four add up to the 607.60 $ on Solana.
    await expect(page.getByText(/\.\d\d \$/)).toHaveText(worths);
  };
  await button(page, 'Savings').first().click();
  await showsWhatIsKnown();

  await control.hold({ path: '/hints/full', times: 0 });
  await control.fault({ path: '/hints/full', times: 1e6, status: 503 });
  await page.reload();
  await button(page, 'Savings').first().click();
  await showsWhatIsKnown();
  // Gives the retries time to fail too: still no partial sum after ten seconds.
  await page.clock.runFor(10_000);
  await showsWhatIsKnown();

  await control.fault({ path: '/hints/full', times: 0 });
  await runUntil(page, worth(page));
});

test('a Solana token that nobody can read takes nothing off the sum', async ({ localnet: { control }, openPage }) => {
  const usdc = { address: mints.usdc, symbol: 'USDC', name: 'USD Coin', decimals: 6, amount: '5000000000' };
  // The token without a name comes first, so trouble in reading it must not stop the one after it
  // from being counted.
  const body = [{ ...usdc, address: airdroppedMint, name: null }, usdc];
  await control.fault({ path: '/solana/tokens', times: 1e6, status: 200, body });
  const page = await openHome(openPage);
  // 5,000 in place of 307.60.
  await expect(page.getByText('7 163.40 $').first()).toBeVisible();
});

test('dollars that come in on Solana are on home after a minute', async ({ localnet: { control }, openPage }) => {
  const page = await openHome(openPage);
  await expect(worth(page)).toBeVisible();
  await control.fundSolana({ address: solanaPeople.me.address, amount: '5000000000', mint: mints.usdc });
  // One second more than the minute after which the app reads Solana again. The 5,000 USDC raise
  // 2,471.00 to 7,471.00.
  await page.clock.runFor(61_000);
  await expect(page.getByText('7 471.00 $').first()).toBeVisible();
});

test('an unread balance is a bar, never 0', async ({ localnet: { control }, openPage }) => {
  // Fails what is read from blocks, and with it the REZA, while the dollars still arrive another
  // way.
  await control.fault({ path: '/block/', times: 1e6, status: 503 });
  const page = await openHome(openPage);
  await button(page, 'Savings').first().click();
  await expect(button(page, /^USDT/)).toContainText('1 250 USDT');
  await expect(button(page, /^REZA /).getByTestId('unread amount')).toBeVisible();
  await button(page, /^REZA /).click();
  await expect(page.getByRole('heading', { name: 'REZA' })).toBeVisible();
  // The patterns are anchored at the start, so that a text such as "250 REZA" doesn't count as a
  // zero. The heading is awaited first, which makes sure that the check is made on the asset's own
  // screen.
  await expect(page.getByText(/^0\sREZA|^0\.00 \$/)).toHaveCount(0);
});

test('with the stream closed home says so, and shows a payment after a while, or after a pull', async ({
  localnet: { control },
  openPage,
}) => {
  const page = await openHome(openPage);
  await expect(worth(page)).toBeVisible();
  await control.stream({ state: 'closed' });
  // 100 REZA are 200.00 $, so each of the two payments moves the sum by that much: 2,671.00, then
  // 2,871.00.
  await control.fund({ address: me, amount: '100000000000' });
  await expectWorth(page, '2 671.00 $');
  await expect(page.getByRole('img', { name: 'Connecting' })).toBeVisible();

  await control.fund({ address: me, amount: '100000000000' });
  // A pull shows what has come, and some servers are a block behind.
  await control.blocks({ count: 3 });
  await drag(page, [200, 400], [200, 650]);
  // By itself the app looks again half a minute later.
  await expect(page.getByText('2 871.00 $').first()).toBeVisible({ timeout: 20_000 });

  await control.stream({ state: 'open' });
  await runUntil(page, page.getByRole('img', { name: 'Connected' }));
});

test('where no web socket passes, a restart and a return show what has come, and a phone put away asks for nothing', async ({
  localnet: { control },
  openPage,
}) => {
  // Triples the timeout, as the test waits several times for what the app reads without the
  // stream.
  test.slow();
  const page = await openHome(openPage);
  await expect(worth(page)).toBeVisible();
  // Closed before the payment, so news of it can't come through the stream, neither now nor after
  // the reload.
  await control.stream({ state: 'closed' });
  await control.fund({ address: me, amount: `${toNano('1000')}` });
  await page.reload();
  await expectWorth(page, '4 471.00 $');
  await openHistory(page);
  await expectTop(page, /1 000 REZA/);

  await page.getByRole('tab', { name: 'Home' }).click();
  await setVisibility(page, 'hidden');
  await control.fund({ address: me, amount: `${toNano('1000')}` });
  // What a change has planned is still read.
  await page.clock.runFor(6000);
  // The result is dropped on purpose: reading the log empties it. The next reading then holds just
  // the requests of the 40 seconds in between, and there must be none.
  await control.requests();
  await page.clock.runFor(40_000);
  expect(await control.requests()).toEqual({});
  await setVisibility(page, 'visible');
  await expectWorth(page, '6 471.00 $');
});

test('an extra currency follows a payment by itself, though the service is behind the chain', async ({
  localnet: { control },
  openPage,
}) => {
  // Puts the service five blocks behind the chain before the app starts. The new amount has to
  // show nevertheless, without a pull or a reload.
  await control.lag({ blocks: 0, index: 5 });
  const page = await openHome(openPage);
  await button(page, 'Tokens').first().click();
  await expect(button(page, /^TALER/)).toContainText('15.00');
  // 200000000 units raise the amount from 15.00 to 17.00, so one TALER is 10^8 units.
  await control.fund({ address: me, amount: '200000000', currency: 100 });
  await expect(button(page, /^TALER/)).toContainText('17.00');
});

test('without a price there is no sum, and no arrow for its change', async ({ localnet: { control }, openPage }) => {
  // Status 200 with a body that has no price: the app must treat this as a missing price, though
  // the request itself succeeded.
  await control.fault({ path: '/v2/price', times: 1e6, status: 200, body: { error: 'busy' } });
  const page = await openHome(openPage);
  const arrow = page.getByRole('img', { name: /%$/ });
  await button(page, 'Savings').first().click();
  await expect(button(page, /^REZA /)).toContainText('250 REZA');
  await expect(page.getByRole('progressbar')).toBeVisible();
  // Checked once the balance is on the screen, so the arrow is missing for want of a price and not
  // because home is still empty.
  await expect(arrow).toHaveCount(0);
  await control.fault({ path: '/v2/price', times: 0 });
  await runUntil(page, worth(page));
  await expect(arrow).toBeVisible();
});

test('a tap copies the whole address', async ({ openPage }) => {
  const page = await openHome(openPage);
  // The button shows a shortened address, while the clipboard has to receive all of it.
  await button(page, /^Wallet address: EQ.+\.\.\./).click();
  await expect(page.getByText('Wallet address copied')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(me);
});

test('an asset opens above the tab bar, and back leads home', async ({ openPage }) => {
  const page = await openHome(openPage);
  await button(page, 'Savings').first().click();
  // The click below aims at a fixed point of the row, so the rows get time to come to rest.
  await page.clock.runFor(400);
  // Not in its middle, where the mark of fees in dollars explains itself.
  await button(page, /^USDT/).click({ position: { x: 40, y: 40 } });
  await expect(page.getByText('1 250 USDT').filter({ visible: true })).toHaveCount(1);
  await expect(page.getByText('1.00$')).toBeVisible();
  await expect(tabBar(page)).toBeVisible();
  await button(page, 'Back').click();
  await expect(toggle(page)).toBeVisible();
});

test('an asset screen that gets no addresses closes', async ({ openPage }) => {
  const page = await openHome(openPage);
  await expect(worth(page)).toBeVisible();
  // Fails while anything lies above home.
  const isInReach = async () => {
    // Leaves time for a screen to close. The trial click then checks that the toggle could be hit,
    // without switching the mode.
    await page.clock.runFor(500);
    await toggle(page).click({ trial: true });
  };
  // In this call and the next two, one value is "x", which is no address. The screen has to close
  // by itself instead of showing an empty or broken asset.
  await page.evaluate((owner) => testHook.open('JettonWallet', { owner, master: owner, wallet: 'x' }), me);
  await isInReach();
  await page.evaluate(() => testHook.open('TonWallet', { owner: 'x' }));
  await isInReach();
  await page.evaluate(() => testHook.open('SolanaTokenWallet', { owner: '1'.repeat(32), mint: 'x' }));
  await isInReach();
  // A jetton that the wallet doesn't hold has nothing to show but the way back.
  await page.evaluate((owner) => testHook.open('JettonWallet', { owner, master: owner }), me);
  await button(page, 'Back').click();
  await isInReach();
});

test('one tap leads to the next wallet, and another to a new one', async ({ openPage }) => {
  const page = await openHome(openPage);
  await button(page, 'Wallet 1').click();
  await expect(page.getByRole('radio')).toHaveText([/Wallet 1/, /Wallet 2/]);
  await expect(page.getByRole('radio', { checked: true })).toHaveText(/Wallet 1/);
  await page.getByRole('radio', { name: 'Wallet 2' }).click();
  // Both wallets have the same key, so the 607.60 $ on Solana count here as well, along with 25.00
  // $ for 12.5 REZA.
  await expect(page.getByText('1 432.60 $').first()).toBeVisible();

  await button(page, 'Wallet 2').click();
  await button(page, 'Add wallet').click();
  await button(page, 'Add new wallet').click();
  await expect(page.getByText('Your Backup Key')).toBeVisible();
  await button(page, 'Back').click();
  await expect(toggle(page)).toBeVisible();
  // Leaving before the new wallet is made changes nothing: the second wallet is still the chosen
  // one.
  await expect(button(page, 'Wallet 2')).toBeVisible();
});

test('pulled down, home reads its wallet again, and stops trying to when nothing answers', async ({
  localnet: { control },
  openPage,
}) => {
  const page = await openHome(openPage);
  const mark = page.getByRole('progressbar');
  // Pulls down by 250 pixels and waits for the mark to come before waiting for it to go. Without
  // the first check a pull that did nothing would pass.
  const pull = async () => {
    await drag(page, [200, 400], [200, 650]);
    await page.clock.runFor(300);
    await expect(mark).toBeVisible();
    await expect(async () => {
      await page.clock.runFor(1000);
      await expect(mark).toBeHidden({ timeout: 100 });
    }).toPass({ intervals: [50] });
  };
  await expect(worth(page)).toBeVisible();
  await page.clock.runFor(2000);
  // The steps up to the pull keep other requests out of the count: the clock runs out what the
  // start has planned, the chain halts so that no block causes a reading, and the log is emptied
  // last. The delay keeps the mark up long enough to be seen.
  await control.pace({ ms: 0 });
  await control.fault({ path: '/hints', delay: 1500 });
  await control.requests();
  await pull();
  // Pictures and descriptions of tokens may still be coming in.
  const read = Object.keys(await control.requests())
    .filter((path) => !/^\/(pictures|jettons\/metadata|icon\.svg)/.test(path))
    .map((path) => path.replace(/EQ.*?(?=\/|$)|(?<=get_member\/).*|\d+/g, '…'));
  // Addresses, numbers and call arguments have become "…", so "/v2/public/accounts" reads
  // "/v…/public/accounts" and the list doesn't depend on the current block. Keys are unique, so
  // the eight equal lines stand for eight different paths. Sorting makes the order of the requests
  // irrelevant, and a new entry has to go in at its sorted place.
  expect(read.sort()).toEqual([
    '/block/…/…/lite',
    ...Array(8).fill('/block/…/…/run/get_member/…'),
    '/hints/extra/…',
    '/hints/full/…',
    '/solana-rpc/provider/mainnet/getAccountInfo',
    '/solana/tokens/mainnet',
    '/staking/member/liquid/info',
    '/transactions/v…',
    '/usde/staking/member/liquid/info',
    '/v…/public/accounts',
  ]);

  // The path "/" covers every request to the services. The mark has to vanish although nothing
  // succeeds, and after a reload the sum can come just from what was saved.
  await control.fault({ path: '/', times: 1e6, status: 503, delay: 500 });
  await pull();
  await page.reload();
  await expect(worth(page)).toBeVisible();
  await pull();
});

// `as const` keeps the two words as literal types, which the `colorScheme` option asks for.
for (const colorScheme of ['light', 'dark'] as const) {
  test.describe(colorScheme, () => {
    test.use({ colorScheme });

    test('scrolled, the toggle takes the place of name and price, and cards mode shows the owner', async ({
      openPage,
    }, info) => {
      const page = await openHome(openPage);
      const top = async () => (await toggle(page).boundingBox())!.y;
      await expect(worth(page)).toBeVisible();
      await page.clock.runFor(1000);
      // The pictures go to the test's output folder for people to look at. Nothing is compared
      // with them.
      await page.screenshot({ path: info.outputPath('rest.png') });
      const [name, price] = [button(page, 'Wallet 1'), button(page, 'REZA: 2.00 $')];
      expect(await top()).toBe(80);

      await button(page, 'Savings').first().click();
      await page.clock.runFor(400);
      // The wheel acts on what lies under the mouse, so the mouse has to be over the list first.
      await page.mouse.move(200, 600);
      await page.mouse.wheel(0, 300);
      // From 80 the toggle rises by 54 pixels and stops there, although the wheel has turned by
      // 300.
      await expect.poll(top).toBe(26);
      await page.clock.runFor(300);
      // The opacity is set on the element around each button, hence the step to the parent.
      for (const faded of [name, price]) await expect(faded.locator('..')).toHaveCSS('opacity', '0');
      await page.screenshot({ path: info.outputPath('scrolled.png') });
      await page.mouse.wheel(0, -300);
      await expect.poll(top).toBe(80);

      await toggle(page).click();
      await page.clock.runFor(1000);
      await expect(page.getByText('Owner:')).toBeVisible();
      await expect(button(page, 'Payments')).toBeDisabled();
      await expect(button(page, 'Scan')).toHaveCount(0);
      await page.screenshot({ path: info.outputPath('cards.png') });
    });
  });
}

test('on testnet home says so, whatever the wallet is called, and coins are worth nothing', async ({
  localnet: { control },
  openPage,
}) => {
  // Testnet addresses have a written form of their own, and the wallet is funded under it before
  // the app opens.
  const address = sampleWallets.v5R1Testnet.wallet.address.toString({ testOnly: true });
  await control.fund({ address, amount: '8000000000000', comment: 'For the car', network: 'testnet' });
  // The jetton has a price of 4 dollars, so a worth of 0.00 $ further down comes from the network
  // being testnet and not from a missing price.
  const { address: jetton } = await control.jetton({ name: 'Beans', symbol: 'BEAN', usd: 4, network: 'testnet' });
  await control.fund({ address, jetton, amount: '5000000000', network: 'testnet' });
  await control.blocks({ network: 'testnet' });

  const page = await openHome(openPage, { isTestnet: true });
  await button(page, 'Edit: [test] Wallet 1').click();
  await page.getByRole('textbox', { name: 'Wallet name' }).fill('Main wallet');
  // The event is sent straight to the button, without the checks and the pointer movement of an
  // ordinary click.
  await button(page, 'Save').dispatchEvent('click');
  await expect(button(page, '[test] Main wallet')).toBeVisible();
  await button(page, 'Edit: [test] Main wallet').click();
  // The first name had no mark and got one in front. This one has it already and must not show it
  // twice.
  await page.getByRole('textbox', { name: 'Wallet name' }).fill('[test] Savings');
  await button(page, 'Save').dispatchEvent('click');
  await expect(button(page, '[test] Savings')).toBeVisible();
  await expect(button(page, 'Send')).toBeVisible();
  await expect(button(page, 'Swap')).toHaveCount(0);
  // Takes in whole texts that are an amount in dollars, with or without a plus. The locator is
  // evaluated anew at each use, so it also finds the single "+0.00 $" on the transfer's screen at
  // the end.
  const amounts = page.getByText(/^[+\d\s]+\.\d+ \$$/).filter({ visible: true });
  // The price of the coin, the wallet's worth and the worth of its savings.
  await expect(amounts).toHaveText(['0.00 $', '0.00 $', '0.00 $']);
  await expect(page.getByRole('img', { name: /%$/ })).toHaveCount(0);
  await button(page, 'Tokens').first().click();
  await expect(button(page, /^Beans/)).toHaveText(/^Beans5.00\sBEAN$/);

  await openHistory(page);
  // 8000000000000 units are 8,000 REZA, shown with a space between the thousands.
  await (await findRow(page, /\+8 000\sREZA.*\+0\.00 \$For the car/)).click();
  await expect(amounts).toHaveText('+0.00 $');
});
