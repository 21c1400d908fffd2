/*
 * Takes coins through staking from the first deposit to the last payout: nominator pools, the
 * liquid pool and USDe, with a software and a hardware wallet. A test acts on the page as a user
 * would, while `control` moves the other side: cycles, rounds, locks, blocks and failing answers.
 * What the screen claims is then often compared with the local chain through `payouts`, `tokensOf`
 * and `stakeOf`. Page and chain have clocks of their own, so a test that lets time pass may have
 * to move both. REZA cost 2 $ throughout, and every test ends by asking for `refusals`.
 */
import type { Locator, Page } from '@playwright/test';
import type { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { hardwareAccounts } from '../localnet/hardware/models';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { poolAddress } from '../localnet/staking/books';
import { memberOf } from '../localnet/staking/nominator';
import { booksOf } from '../localnet/staking/pools';
import { usdeAccounts } from '../localnet/staking/usde';
import type { Localnet } from '../localnet/start';
import { accountOf, transactionsOf } from '../src/testing/onChain';
import { pull } from './support/drag';
import { connectAgain, ledgerWindow, openLedgerHome, pressOnLedger } from './support/hardware';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { site } from './support/pages';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment, expectHome, field } from './support/send';
import { refusals, stakeOf, tokensOf } from './support/stakes';

const me = sampleWallets.v5R1.wallet.address;
const liquid = poolAddress('mainnet', 'liquid');
const { minter, tsMinter } = usdeAccounts.mainnet;

test.describe.configure({ timeout: 180_000 });
test.beforeEach(async ({ localnet }) => {
  await localnet.control.price({ usd: 2 });
});
// Whatever a test has looked at on the screen, it also fails if this list is not empty at its end.
test.afterEach(async ({ localnet }) => expect(await refusals(localnet)).toEqual([]));

/**
 * Takes the first of several matches, so it shows that a text is there, but not that it is there
 * once.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();
const row = (page: Page, name: RegExp) => button(page, name).first();
const stake = (page: Page) => page.getByTestId('stake');
const back = (page: Page) => page.evaluate(() => testHook.back());
const toHome = (page: Page) => page.getByRole('tab', { name: 'Home' }).click();

/**
 * Ends on the pool's screen with its top-up enabled, so the next press can't come too early.
 */
async function openPool(page: Page, name: RegExp): Promise<void> {
  await press(page, 'Add new product');
  await row(page, name).click();
  await expect(button(page, 'Top Up')).toBeEnabled();
}

/** As one does who goes to a field and types: what is selected is replaced. */
async function typeInto(page: Page, name: string, text: string): Promise<void> {
  // Keys go to whatever has the focus, so typing has to wait for it. The 100 ms on the page's
  // clock let timers run that the form sets when it comes up.
  await expect(field(page, name)).toBeFocused();
  await page.clock.runFor(100);
  await page.keyboard.type(text);
}

/**
 * Unlike `typeInto`, this sets the whole value and doesn't depend on focus or selection.
 */
async function enter(page: Page, name: string, amount: string): Promise<void> {
  await field(page, name).fill(amount);
  await press(page, 'Continue');
}

/** From the confirmation back to the pool: no form or choice is left. */
async function pay(page: Page): Promise<void> {
  await confirmPayment(page);
  await expectHome(page);
}

/** Unfolds home's two sections. */
async function expectTotals(page: Page, totals: { savings: string; earnings: string }): Promise<void> {
  // A row counts if its text has a letter, ends in dollars and isn't pending. Those with an APY
  // are stakes, the others savings. The filters are applied anew at each look, so they also find
  // rows that unfold later.
  const priced = page.getByRole('button').filter({ hasText: /[a-z].* \$$/i, hasNotText: 'pending', visible: true });
  const staked = priced.filter({ hasText: 'APY' });
  // Drops everything but digits, so "1 097.06 $" becomes 109706. Whole cents add up without
  // rounding errors.
  const cents = (text: string) => Number(text.replace(/\D/g, ''));
  const sumOf = async (rows: Locator) =>
    (await rows.allTextContents())
      .map((text) => cents(/([\d\s]+\.\d\d|0)\s\$$/.exec(text)![0]))
      .reduce((sum, worth) => sum + worth, 0);
  // The totals are read before the click. Both sections must be open before the sums are taken,
  // because the rows are filtered by visibility.
  for (const [title, total] of [
    ['Savings', totals.savings],
    ['Earnings', totals.earnings],
  ] as const) {
    await expect(button(page, title).last()).toContainText(total);
    await button(page, title).last().click();
  }
  await expect.poll(() => sumOf(staked)).toBe(cents(totals.earnings));
  await expect.poll(() => sumOf(priced.filter({ hasNotText: 'APY' }))).toBe(cents(totals.savings));
}

/** All that the account has got in single messages of at least one coin, newest first. */
const payouts = (localnet: Localnet, to: Address, from: Address) =>
  transactionsOf(localnet, to).flatMap(({ inMessage }) => {
    const info = inMessage?.info;
    // An empty array vanishes in `flatMap`, a value stays. The limit of one coin keeps small
    // change out of the list.
    return info?.type === 'internal' && info.src?.equals(from) && info.value.coins >= toNano('1')
      ? info.value.coins
      : [];
  });

test('REZA go into a nominator pool, through two cycles, and out again', async ({ localnet, openPage }) => {
  const { control } = localnet;
  const page = await openHome(openPage);
  await expect(shown(page, '2 471.00 $')).toBeVisible();
  await row(page, /Earn up to 4\.50% with REZA/).click();
  await page.getByRole('group', { name: 'Best' }).getByRole('button').click();
  await expect(shown(page, /^Next cycle/)).toBeVisible();
  // The service learns of the stake later than the pool.
  await control.fault({ path: '/staking/member/info', times: 1e6, status: 200, body: {} });
  await press(page, 'Top Up');
  await expect(field(page, 'Amount')).toHaveValue('20.25');
  // The form comes up with 20.25 in it. Typing must give 60 and not something like 20.2560, so the
  // suggestion has to be selected.
  await typeInto(page, 'Amount', '60');
  await expect(field(page, 'Amount')).toHaveValue('60');
  await enter(page, 'Amount', '20.24');
  await expect(shown(page, 'Minimum amount is 20.25 REZA')).toBeVisible();
  // 0.25 go along for the pool's work: 60.25 sent become a stake of 60. This is also why 20.25 is
  // the least for a stake of 20.
  await field(page, 'Amount').fill('60.25');
  // Both clicks fall into one call inside the page, before the app can put another screen over the
  // button. The stack must still hold a single Transfer.
  await button(page, 'Continue').evaluate((target: HTMLElement) => [target.click(), target.click()]);
  await expect.poll(() => stack(page)).toEqual(['Home', 'StakingTransfer', 'Transfer']);
  await pay(page);
  const pending = shown(page, /^Depositpending60 REZA/);
  await expect(pending).toBeVisible();
  await toHome(page);
  await expect(pending).toBeVisible();
  // The pending 60 REZA, 120.00 $, still count. What is gone from 2 471.00 $ is about the 0.25
  // REZA, or 0.50 $.
  await expect(shown(page, /^2 470\.5\d \$/)).toBeVisible();
  await expect(button(page, /Earn up to/)).toHaveCount(0);

  // Between two cycles the pool pays out at once, so the 10 leave the stake without a pending row.
  // Once the next cycle runs, the other 50 have to wait for its end.
  await control.endCycle({});
  await row(page, /^Nominators 1.*60 REZA/).click();
  await expect(shown(page, /^Simplified period$/)).toBeVisible();
  await press(page, 'Withdraw');
  await enter(page, 'Amount', '10');
  await pay(page);
  await expect(stake(page)).toHaveText('50 REZA');

  await control.startCycle({});
  await expect(shown(page, /^Next cycle/)).toBeVisible();
  await press(page, 'Withdraw');
  // An empty field is taken for zero and gets a message of its own.
  await press(page, 'Continue');
  await expect(shown(page, "Unfortunately you can't send zero coins")).toBeVisible();
  await press(page, 'OK');
  await press(page, 'Max');
  await press(page, 'Continue');
  await pay(page);
  // Nothing is left to be asked for.
  await expect(button(page, 'Withdraw')).toBeDisabled();
  await toHome(page);
  await expect(shown(page, /^Withdrawpending50 REZA/)).toBeVisible();

  await control.endCycle({});
  await row(page, /Withdraw ready/).click();
  await expect(field(page, 'Amount')).toHaveValue('50');
  await press(page, 'Continue');
  await pay(page);
  await expect(button(page, /Withdraw ready/)).toHaveCount(0);
  await expect(row(page, /Earn up to 4\.50% with REZA/)).toBeVisible();
  const pool = poolAddress('mainnet', 'nominators1');
  // Newest first: the 50 of the second withdrawal, then the 10 of the first, each with 0.05 REZA
  // on top.
  await expect.poll(() => payouts(localnet, me, pool)).toEqual([toNano('50.05'), toNano('10.05')]);
});

test('REZA become daROD, and two requests are collected with one message', async ({ localnet, openPage }) => {
  const { control } = localnet;
  const page = await openHome(openPage);
  // Starts and ends on the pool's screen. One daROD is worth 1.25 REZA, so after 4 of the 8 are
  // withdrawn, 4 × 1.25 = 5 REZA are left, and after 2 more 2.5.
  const withdraw = async (shares: string, left: string) => {
    await press(page, 'Withdraw');
    await expect(shown(page, 'Withdraw your daROD')).toBeVisible();
    await button(page, 'Withdraw').last().click();
    await enter(page, 'daROD', shares);
    await pay(page);
    await expect(stake(page)).toHaveText(left);
  };
  await openPool(page, /^Veskar Liquid.*APY/);
  await press(page, 'Top Up');
  await typeInto(page, 'REZA', '60');
  await expect(field(page, 'REZA')).toHaveValue('60');
  // Either field can lead, and the other follows at the same rate: 4 daROD give 5 REZA, and 10
  // REZA give 8 daROD.
  await field(page, 'daROD').click();
  await typeInto(page, 'daROD', '7');
  await expect(field(page, 'daROD')).toHaveValue('7');
  await field(page, 'daROD').fill('4');
  await expect(field(page, 'REZA')).toHaveValue('5');
  await field(page, 'REZA').fill('10');
  await expect(field(page, 'daROD')).toHaveValue('8');
  await press(page, 'Continue');
  await pay(page);
  await expect(stake(page)).toHaveText('10 REZA');

  // The 8 daROD are a token in the wallet and a stake of 10 REZA at the same time. Counted as
  // both, they would raise the total by 20.00 $.
  await toHome(page);
  // Once in the worth, less the fees.
  await expect(shown(page, /^2 470\.6\d \$/)).toBeVisible();
  await row(page, /^Savings$/).click();
  await expect(row(page, /8\.00 daROD/)).toBeVisible();
  await row(page, /^Veskar Liquid.*APY/).click();
  await withdraw('4', '5 REZA');
  // A round between the requests makes them fall due apart. Two rounds later the first is ready
  // and the second, 2.5 REZA, still waits; one more round and both make 7.5.
  await control.nextRound({});
  await withdraw('2', '2.5 REZA');

  await control.nextRound({ count: 2 });
  await pull(page);
  await expect(row(page, /^Withdraw ready/)).toContainText('5 REZA');
  await expect(shown(page, '2.500 REZA')).toBeVisible();
  await control.nextRound({});
  await pull(page);
  await toHome(page);
  await row(page, /^Withdraw ready.*7\.5 REZA/).click();
  await expect(stake(page)).toBeVisible();
  // Halts the chain, so that the message stays under way until `pace` is called again without a
  // time.
  await control.pace({ ms: 0 });
  await row(page, /^Withdraw ready.*7\.5 REZA/).evaluate((target: HTMLElement) => [target.click(), target.click()]);
  await expect.poll(() => stack(page)).toEqual(['Home', 'Transfer']);
  await pay(page);
  // Nobody pays for a second message while the first is under way.
  await expect(shown(page, /^Withdraw readypending7\.5 REZA/)).toBeVisible();
  await expect(button(page, /^Withdraw ready/)).toHaveCount(0);
  // Nor while the service still offers what has been paid.
  const path = '/staking/member/liquid/info';
  const question = { method: 'POST', body: JSON.stringify({ isTestnet: false, address: `${me}` }) };
  // Keeps the service's answer from before the payout, in which the 7.5 REZA are still on offer.
  // Served again afterwards, it plays a service that lags behind the chain.
  const body = await (await fetch(localnet.urls.service + path, question)).json();
  await control.fault({ path, times: 1e6, status: 200, body });
  await control.pace();
  // One message has collected both requests: 7.5 REZA and 0.1 on top. Two would show up here as
  // two entries.
  await expect.poll(() => payouts(localnet, me, liquid)).toEqual([toNano('7.6')]);
  await page.clock.runFor(10_000);
  await expect(shown(page, /^Sent/)).toHaveCount(0);
  await expect(shown(page, /^Withdraw readypending7\.5 REZA/)).toBeVisible();
  await control.fault({ path, times: 0 });
  // Long enough for the app to ask again, now that the service tells the truth.
  await page.clock.runFor(6000);
  await expect(shown(page, 'Withdraw ready')).toHaveCount(0);
  // 8 daROD less the 4 and the 2 that were withdrawn.
  expect(tokensOf(localnet, liquid, me)).toBe(toNano('2'));

  await press(page, 'Withdraw');
  await press(page, 'Swap instantly');
  await expect(site(page).getByText('Here daROD is swapped at once.')).toBeVisible();
  // The choice between swapping and withdrawing must be gone as well once the site is left.
  await back(page);
  await expectHome(page);
  await expect(stake(page)).toBeVisible();
});

test('USDe become tsUSDe, and come back when their lock has run out', async ({ localnet, openPage }) => {
  const owner = sampleWallets.v4R2.wallet.address;
  const page = await openHome(openPage, { wallets: [{ phrase: samplePhrase, version: WalletVersions.v4R2 }] });
  // The lock's end is the chain's affair.
  await page.clock.setSystemTime(Date.now() + 3_600_000);
  await openPool(page, /^USDe Liquid.*APY/);
  await press(page, 'Top Up');
  await expect(field(page, 'USDe')).toHaveValue('500');
  await typeInto(page, 'USDe', '60');
  await expect(field(page, 'USDe')).toHaveValue('60');
  // Leaves the form without paying. The 60 was there to show that typing replaces the 500, which
  // is the whole balance.
  await back(page);
  await press(page, 'Calculate');
  // 1 tsUSDe is worth 1.1 USDe, so the calculator's 110 arrive in the form as 100 tsUSDe.
  await field(page, 'Amount').fill('110');
  await expect(shown(page, '≈ 9.37 USDe')).toBeVisible();
  await press(page, 'Go to Top Up');
  await expect(field(page, 'tsUSDe')).toHaveValue('100');
  await press(page, 'Continue');
  await expect(shown(page, /\(USDe Vault\)/)).toBeVisible();
  await pay(page);
  await expect(shown(page, '100 tsUSDe')).toBeVisible();

  await press(page, 'Withdraw');
  await expect(shown(page, 'Withdraw your tsUSDe')).toBeVisible();
  await button(page, 'Withdraw').last().click();
  await enter(page, 'tsUSDe', '50');
  await pay(page);
  await expect(shown(page, /^Withdraw pending16\d:.*55\.000 USDe/)).toBeVisible();

  await toHome(page);
  // Earnings are 150 REZA at 2 $, which is 300.00 $, and the 55.00 $ of the 50 tsUSDe that are
  // left. The 55 USDe in the lock are pending and in neither sum.
  await expectTotals(page, { savings: '1 097.06 $', earnings: '355.00 $' });
  await row(page, /^Veskar Liquid.*APY/).click();
  await press(page, 'Withdraw');
  await button(page, 'Withdraw').last().click();
  await enter(page, 'daROD', '8');
  // The 8 daROD, worth 20.00 $, stood in both sections, so home's total was 1 097.06 + 355.00 −
  // 20.00 = 1 432.06 $. A total that forgot the 10 REZA under way would be another 20.00 $ lower.
  await pay(page);
  await toHome(page);
  // The coins that both pools still owe count too: only the fees are gone.
  await expect(shown(page, /^1 431\.\d\d \$/)).toBeVisible();
  await expect(shown(page, /^Withdrawpending10 REZA/)).toBeVisible();
  await row(page, /^USDe Liquid.*APY/).click();

  // The page's clock is an hour ahead. Measured by it, a lock of 20 seconds would long be over,
  // but the countdown must still run.
  await localnet.control.unlock({ address: `${owner}`, seconds: 20 });
  await pull(page);
  await expect(shown(page, /^Withdraw pending00:00:/)).toBeVisible();
  // The chain has to be past the lock to pay out, and the page past it to offer the payout, so
  // both go 21 seconds on.
  await localnet.control.clock({ advance: 21 });
  await page.clock.fastForward(21_000);
  // The list of tokens may leave out one that the user has unstaked.
  const body = { hints: [], addressesIndex: {} };
  await localnet.control.fault({ path: '/hints/full', times: 1e6, status: 200, body });
  await pull(page);
  await row(page, /^Withdraw ready.*55 USDe/).click();
  await pay(page);
  await expect(button(page, /^Withdraw ready/)).toHaveCount(0);
  // 500 USDe less the 110 staked and with the 55 that came back, in units of 6 decimals.
  await expect.poll(() => tokensOf(localnet, minter, owner)).toBe(445_000_000n);
  expect(tokensOf(localnet, tsMinter, owner)).toBe(50_000_000n);
});

test('a hardware wallet stakes in all three ways, and the software wallet is left alone', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  const owner = hardwareAccounts.first.wallet.address;
  await control.fund({ address: `${owner}`, amount: `${toNano('50')}` });
  await control.fund({ address: `${owner}`, amount: '11000000', jetton: `${minter}` });
  // Taken before the app opens and compared at the very end. A payment made from the wrong wallet
  // would change it.
  const before = accountOf(localnet, me);
  const page = await openLedgerHome(openPage);
  // Afterwards the stack must be down to the hardware wallet's home, so each round also shows that
  // its forms have closed.
  const sign = async (onDevice?: string) => {
    await press(page, 'Verify on Ledger');
    if (onDevice) await expect(ledgerWindow(page)).toContainText(onDevice);
    await pressOnLedger(page, 'Approve');
    await expect.poll(() => stack(page), { timeout: 30_000 }).toEqual(['LedgerApp']);
  };

  await openPool(page, /^Veskar Liquid.*APY/);
  await press(page, 'Top Up');
  await enter(page, 'REZA', '4');
  await connectAgain(page);
  await sign('Deposit');
  await expect(shown(page, '3.2 daROD')).toBeVisible();
  // The first deposit is signed without this setting, and the device names it. The messages from
  // here on are signed with it switched on.
  await control.device({ blindSigning: true });
  await press(page, 'Withdraw');
  await enter(page, 'daROD', '1');
  await sign();
  await expect(shown(page, '2.2 daROD')).toBeVisible();

  await back(page);
  await row(page, /^Nominators 1/).click();
  await press(page, 'Top Up');
  await enter(page, 'Amount', '20.25');
  // The wallet's own words, which no stranger has asked for.
  await expect(shown(page, 'Staking: Top Up')).toBeVisible();
  await expect(page.getByText('whoever requested')).toHaveCount(0);
  await sign();
  await expect(shown(page, /^Depositpending20 REZA/)).toBeVisible();

  await back(page);
  await row(page, /^USDe Liquid.*APY/).click();
  await press(page, 'Top Up');
  await enter(page, 'USDe', '11');
  await sign();
  await expect(shown(page, '10 tsUSDe')).toBeVisible();
  await press(page, 'Withdraw');
  await press(page, 'Max');
  await press(page, 'Continue');
  await sign();
  await expect(shown(page, '11.000 USDe')).toBeVisible();
  // A negative time puts the lock's end a minute into the past, so neither clock has to be moved.
  await control.unlock({ address: `${owner}`, seconds: -60 });
  await pull(page);
  await row(page, /^Withdraw ready/).click();
  await sign();

  await expect.poll(() => tokensOf(localnet, minter, owner)).toBe(11_000_000n);
  // 4 REZA gave 3.2 daROD, of which 1 was withdrawn. The pool has 20 of the 20.25 REZA sent.
  expect([tokensOf(localnet, liquid, owner), stakeOf(localnet, owner).pendingDeposit]).toEqual(
    ['2.2', '20'].map(toNano),
  );
  expect(accountOf(localnet, me)).toEqual(before);
});

test("what a pool holds ready is asked for with the pool's own fee, and once", async ({ localnet, openPage }) => {
  const { control, world } = localnet;
  // This is the very object that the local pool keeps its books in. Changing it here, as is done
  // again further down, changes what the pool answers and pays.
  const { position } = memberOf(booksOf(world, 'mainnet').nominators[0]!, me);
  Object.assign(position, { balance: toNano('90'), withdraw: toNano('50') });
  // The pool has to fail before home opens, so that the app can't learn from it that the 50 are
  // ready.
  await control.pool({ pool: 'Nominators 1', failing: true });
  const page = await openHome(openPage);
  const card = row(page, /^Earnings: Nominators 1/);
  await card.click();
  await expect(shown(page, /^0\.2 REZA/)).toBeVisible();
  // The service alone says that it is ready. What isn't, the pool would take out of the stake.
  await expect(button(page, 'Continue')).toBeDisabled();
  await back(page);
  await control.pool({ pool: 'Nominators 1', failing: false });

  const terms = Promise.withResolvers<void>();
  // Holds back the pool's terms until the promise is resolved. After that, requests that waited
  // and any later ones go through.
  await page.route(/get_params/, (route) => terms.promise.then(() => route.continue()));
  await card.click();
  await expect(page.getByRole('textbox')).toHaveValue('50');
  // The amount is known by now, but the fee isn't, so the form must not go on.
  await expect(button(page, 'Continue')).toBeDisabled();
  await page.clock.runFor(10_000);
  await expect(page.getByText('Check your internet connection')).toBeVisible();
  terms.resolve();
  await press(page, 'Continue');

  await expect(button(page, 'Confirm')).toBeVisible();
  // Another phone has collected it.
  position.withdraw = 0n;
  await confirmPayment(page);
  await expect(shown(page, 'Your transfer went through')).toBeVisible();
  await press(page, 'OK');
  // A message that found nothing ready must neither touch the 90 at stake nor leave a new request
  // behind.
  expect(position).toMatchObject({ balance: toNano('90'), pendingWithdraw: 0n });

  position.withdraw = toNano('50');
  // Blocks every two seconds leave enough time to see the card disabled before the payout removes
  // it.
  await control.pace({ ms: 2000 });
  await pay(page);
  await expect(card).toBeDisabled();
  await expect(card).toHaveCount(0);
});

test("a hardware wallet's form without an account closes, and leaves what lies over it", async ({ openPage }) => {
  const page = await openHome(openPage);
  // Both screens open in one call, so the form is already covered when it closes. It must take
  // itself off the stack and not whatever lies on top.
  await page.evaluate(() => {
    testHook.open('LedgerLiquidStakingTransfer', { action: 'top_up' });
    testHook.open('Currency');
  });
  await expect.poll(() => stack(page)).toEqual(['Home', 'Currency']);
});

test('a top-up whose answer is lost is made once, and its form closes though the user went back to it', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  const page = await openHome(openPage);
  await openPool(page, /^Nominators 1/);
  await press(page, 'Top Up');
  await enter(page, 'Amount', '30.25');
  await expect(button(page, 'Confirm')).toBeVisible();
  // With the chain halted, the app can learn of the payment neither from the lost answer nor from
  // a block.
  await control.pace({ ms: 0 });
  await control.lose({ path: '/send' });
  await confirmPayment(page);
  await expect.poll(async () => (await control.requests())['/send']).toBeGreaterThan(0);
  // Goes back from the confirmation to the form and covers it. Once blocks come again, the form
  // must disappear from underneath.
  await back(page);
  await page.evaluate(() => testHook.open('Currency'));
  await expect.poll(() => stack(page)).toEqual(['Home', 'StakingTransfer', 'Currency']);

  await control.pace();
  await eventually(page, async () => expect(await stack(page)).toEqual(['Home', 'Currency']));
  // A message sent twice would get its chance in these blocks, and the stake would then be 60
  // instead of 30.
  await control.blocks({ count: 5 });
  expect(stakeOf(localnet, me).pendingDeposit).toBe(toNano('30'));
});

test('testnet has two nominator pools, the liquid one and USDe', async ({ localnet, openPage }) => {
  const owner = sampleWallets.v5R1Testnet.wallet.address;
  const page = await openHome(openPage, { isTestnet: true });
  await press(page, 'Add new product');
  // The array fixes number and order. "Nominators 1" stands in it twice, which is why `row` takes
  // the first.
  const pools = [/^USDe Liquid/, /^Nominators 1/, /^Veskar Liquid/, /^Nominators 1/, /^Nominators 2/];
  await expect(page.getByRole('group').getByRole('button').filter({ hasText: 'APY' })).toHaveText(pools);
  await row(page, /^Nominators 1/).click();
  await press(page, 'Top Up');
  await enter(page, 'Amount', '20.25');
  await pay(page);
  await expect(shown(page, /^Depositpending20 REZA/)).toBeVisible();
  expect(stakeOf(localnet, owner, 'testnet').pendingDeposit).toBe(toNano('20'));

  await page.evaluate(() => testHook.open('LiquidUSDeStakingUnstake'));
  await expect(shown(page, 'Withdraw your tsUSDe')).toBeVisible();
  await expect(button(page, 'Swap instantly')).toHaveCount(0);
});
