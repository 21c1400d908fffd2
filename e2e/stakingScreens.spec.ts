/*
 * Checks what the staking screens and home show when pools, yields or services change, fail or lag
 * behind. Apart from form input hardly anything is paid here: `control` sets the state, and the
 * test waits for the page to follow. One wallet is a newcomer without stakes, the other a staker
 * with 150 REZA in three pools. Where something must be absent, a test mostly waits first for a
 * sign that the screen is ready, since an empty page would pass too.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { poolAddress } from '../localnet/staking/books';
import { usdeAccounts } from '../localnet/staking/usde';
import { setVisibility } from './support/device';
import { pull } from './support/drag';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { site } from './support/pages';
import { button, eventually, press, stack } from './support/screen';

const newcomer = sampleWallets.v5R1.wallet.address.toString();
/** Has 100 REZA in "Nominators 2", 40 in "Zadaduriz 1", and 8 daROD. */
const staker = { wallets: [{ phrase: samplePhrase, version: WalletVersions.v4R2 }] };
/**
 * A string and not an address object, because it is handed into the page through `evaluate`.
 */
const pool = poolAddress('mainnet', 'nominators2').toString();

/**
 * Takes no first match, so several visible ones fail a check for visibility, and a count can tell
 * how many there are.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true });
const face = (page: Page) => button(page, 'Earnings').last();
const stake = (page: Page) => page.getByTestId('stake');
const back = (page: Page) => page.evaluate(() => testHook.back());
/**
 * Cuts a single look short inside `eventually`, which then has time to look again.
 */
const atOnce = { timeout: 300 };

test("a club's pool takes no top-up until the wallet is permitted", async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  // Used before and after the reload. It waits for the cycle's countdown, so a missing banner
  // afterwards isn't just a screen that has yet to load.
  const openClub = async () => {
    await button(page, /Earn up to 4\.50% with REZA/).click();
    await expect(page.getByRole('group', { name: 'Best' })).toContainText(/Nominators 1.*APY ≈ 2\.19%/);
    await button(page, /^Club 1/).click();
    await expect(shown(page, /^Next cycle in 3\d:/)).toBeVisible();
    await expect(button(page, 'Top Up')).toBeDisabled();
  };
  await openClub();
  const banner = page.getByRole('group', { name: 'Join our Club' });
  await banner.getByRole('button', { name: /^Close/ }).click();
  await expect(banner).toHaveCount(0);

  // The closed banner must stay closed in a fresh start of the app too, so this has to be stored.
  await page.reload();
  await openClub();
  await expect(banner).toHaveCount(0);
  await localnet.control.permit({ address: newcomer, pool: 'Club 1' });
  await pull(page);
  await expect(button(page, 'Top Up')).toBeEnabled();

  await press(page, 'More info');
  await expect(site(page).getByRole('heading', { name: 'Club pools' })).toBeVisible();
});

test("a pool's screen follows the selector, and hands on the pool that it shows", async ({ openPage }) => {
  const page = await openHome(openPage, staker);
  // 100 and 40 REZA in the two nominator pools, and 8 daROD at 1.25 REZA, which are 10 more.
  await expect(face(page)).toContainText('150 REZA');
  await face(page).click();
  await button(page, /^Nominators 2/).click();
  await expect(stake(page)).toHaveText('100 REZA');

  await press(page, 'Nominators 2');
  await expect(page.getByRole('radio', { checked: true })).toContainText('APY ≈ 2.13% • Pool Fee 12.5%');
  await page.getByRole('radio', { name: /^Zadaduriz 1/ }).click();
  await expect(stake(page)).toHaveText('40 REZA');

  await press(page, 'Calculate');
  // The calculator starts with the stake in the pool that was chosen last, not in the one that the
  // screen was opened with.
  await expect(page.getByRole('textbox')).toHaveValue('40');
  await page.getByRole('textbox').fill('10');
  await press(page, 'Go to Top Up');
  // The calculator and the pool's screen are gone from the stack, so the way back from the form
  // leads straight home. The calculated 10 isn't carried over; the form suggests 20.25.
  await expect.poll(() => stack(page)).toEqual(['Home', 'StakingTransfer']);
  await expect(page.getByRole('textbox')).toHaveValue('20.25');

  // The field takes the focus a moment after the form comes up.
  await expect(page.getByRole('textbox')).toBeFocused();
  // As on a phone, the back key first leaves the field, and then the screen.
  await page.getByRole('textbox').press('Escape');
  await expect(page.getByRole('textbox')).not.toBeFocused();
  await page.keyboard.press('Escape');
  await expect.poll(() => stack(page)).toEqual(['Home']);
});

test("operations and chart show a member's history", async ({ openPage }) => {
  const page = await openHome(openPage, staker);
  await page.evaluate((pool) => testHook.open('StakingOperations', { pool }), pool);
  // Newest first and complete: 70 + 45 − 15 is the stake of 100.
  await expect(page.getByTestId('transfer')).toHaveText([/^Withdraw-15\./, /^Top Up\+45/, /^Top Up\+70/]);
  await back(page);

  await page.evaluate((pool) => testHook.open('StakingAnalytics', { pool }), pool);
  // The chart's labels run together into one text, so each pattern counts them: seven days with
  // three letters each, six dates, twelve months of three letters, four dates.
  const labels = { '1W': /^(\d\d\D{3}){7}$/, '1M': /^(\d\d\.\d\d){6}$/, '1Y': /^\D{36}$/, All: /^(\d\d\.\d\d){4}$/ };
  for (const [name, text] of Object.entries(labels)) {
    await page.getByRole('tab', { name, exact: true }).click();
    await expect(page.getByTestId('chart')).toHaveText(text);
  }
});

test('without the indexer yields come from the chain; a failing service leaves a stake on the screen', async ({
  localnet: { control },
  openPage,
}) => {
  for (const path of ['/status', '/indexer']) await control.fault({ path, times: 1e6, status: 503 });
  const shares = usdeAccounts.mainnet.tsMinter.toString();
  // 100 tsUSDe in units of 6 decimals, worth 110 USDe at 1.1 each.
  await control.fund({ address: newcomer, amount: '100000000', jetton: shares });
  const page = await openHome(openPage);
  await press(page, 'Add new product');
  await expect(page.getByRole('group', { name: 'Best' })).toContainText('APY ≈ 2.19%');

  await page.evaluate((pool) => testHook.open('StakingAnalytics', { pool }), pool);
  await page.getByRole('tab', { name: '1M' }).click();
  // Waits until the tab has really changed. Only then does an empty chart say something about the
  // month.
  await expect(page.getByRole('tab', { name: '1M', selected: true })).toBeEnabled();
  await expect(page.getByTestId('chart')).toHaveText('');
  await expect(page.getByText(/^\+/)).toHaveCount(0);
  await back(page);

  await button(page, /^USDe Liquid/).click();
  await expect(stake(page)).toHaveText('110 USDe');
  await control.fault({ path: '/usde', times: 1e6, status: 503 });
  // The result is dropped. The call is made so that the poll after the pull finds a request that
  // came after the fault, not an earlier one.
  await control.requests();
  await pull(page);
  await expect.poll(async () => Object.keys(await control.requests())).toContain('/usde/staking/member/liquid/info');
  // Gives the failed answer time to reach the screen, which must keep the stake that it had. After
  // the reload there is no earlier screen to keep it from.
  await page.clock.runFor(2000);
  await expect(stake(page)).toHaveText('110 USDe');
  await page.reload();
  await button(page, /^USDe Liquid.*100 tsUSDe/).click();
  await expect(stake(page)).toHaveText('110 USDe');
});

test('while one pool fails, home shows no worth and its screen no stake', async ({
  localnet: { control },
  openPage,
}) => {
  await control.pool({ pool: 'Zadaduriz 1', failing: true });
  const page = await openHome(openPage, staker);
  await expect(face(page)).toContainText('150 REZA');
  await expect(button(page, 'Savings').last()).toContainText('$');
  // The card has its 150 REZA, yet home's worth stays open: a sum without the failing pool would
  // be too low.
  await page.clock.runFor(5000);
  await expect(page.getByRole('progressbar')).toBeVisible();

  await face(page).click();
  await button(page, /^Zadaduriz 1/).click();
  await expect(stake(page).getByTestId('unread amount')).toBeVisible();
  await expect(button(page, 'Withdraw')).toBeDisabled();
  // Topping up remains possible while the stake is unknown, and the pool's minimum is still
  // enforced.
  await press(page, 'Top Up');
  await press(page, 'Continue');
  await expect(shown(page, 'Minimum amount is 50 REZA')).toBeVisible();
  await back(page);

  await control.pool({ pool: 'Zadaduriz 1', failing: false });
  await eventually(page, () => expect(stake(page)).toHaveText('40 REZA', atOnce), 5000);
  await press(page, 'Back');
  // The wallet's name comes where the progress was. Waiting for it first shows that home is back
  // before the progress bar is found missing.
  await expect(shown(page, 'Wallet 1')).toBeVisible();
  await expect(page.getByRole('progressbar')).toHaveCount(0);
});

test('nobody is invited to start earning before each pool has answered', async ({
  localnet: { control },
  openPage,
}) => {
  await control.pool({ pool: 'Zadaduriz 1', failing: true });
  const page = await openHome(openPage);
  await expect(button(page, 'Savings').last()).toContainText('$');
  // Time enough for an invitation to come too early. As long as one pool is silent, the app can't
  // know that this wallet has no stake there.
  await page.clock.runFor(2000);
  await expect(button(page, 'Add new product')).toBeVisible();
  await expect(shown(page, 'Start Earning')).toHaveCount(0);

  await control.pool({ pool: 'Zadaduriz 1', failing: false });
  await eventually(page, () => expect(shown(page, 'Start Earning')).toHaveCount(2, atOnce), 5000);
});

test('what home promises stands in the list that it opens; without a yield there is no figure', async ({
  localnet: { control },
  openPage,
}) => {
  const usde = '/usde/mainnet/apy';
  const paths = [usde, '/net/mainnet/elections/latest/apy'];
  // Both sources of yields fail, one for USDe and one for REZA. The invitations must then come
  // without a figure, rather than with zero or an old one.
  for (const path of paths) await control.fault({ path, times: 1e6, status: 503 });
  const page = await openHome(openPage);
  await expect(shown(page, 'Start Earning')).toHaveCount(2);
  await expect(shown(page, /Earn up to/)).toHaveCount(0);
  await page.evaluate(() => testHook.open('Products'));
  await expect(shown(page, 'Reza (prev. TON) Staking').last()).toBeVisible();
  await expect(shown(page, /Earn up to/)).toHaveCount(0);
  await back(page);

  for (const path of paths) await control.fault({ path, times: 0 });
  // Has to follow the loop, which would lift it again. A yield of 3 is unlike the usual one, so
  // the 3.00% on home and in the list can only come from this answer.
  await control.fault({ path: usde, times: 1e6, status: 200, body: { apy: 3 } });
  await eventually(page, () => expect(shown(page, 'Earn up to 3.00% with USDe')).toBeVisible(atOnce));
  await eventually(page, () => expect(shown(page, 'Earn up to 4.50% with REZA')).toBeVisible(atOnce));
  await button(page, /with USDe/).click();
  await expect(button(page, /^USDe Liquid.*APY ≈ 3\.00%/)).toBeVisible();
  await expect(button(page, /^Veskar Liquid.*APY ≈ 4\.50%/)).toBeVisible();
});

test('what a pool has earned is on home at once, or as soon as the user is back', async ({
  localnet: { control },
  openPage,
}) => {
  const page = await openHome(openPage, staker);
  // The reward is 6 REZA in units of 9 decimals. It is paid when a cycle ends, so the two ends
  // below lift 150 to 156 and then to 162.
  const cycle = { pool: 'Nominators 2', reward: '6000000000' };
  await expect(face(page)).toContainText('150 REZA');
  // The rows, which ask the pool, come after everything else.
  await expect.poll(async () => Object.keys(await control.requests()).join()).toContain('get_staking_status');
  // Ends the cycle only after the rows have asked the pool. Otherwise they could read 156 at the
  // first go, and nothing would have to be refreshed.
  await control.endCycle(cycle);
  await expect(face(page)).toContainText('156 REZA');
  await control.startCycle(cycle);
  await setVisibility(page, 'hidden');
  await control.endCycle(cycle);
  // The server that is behind has it, too.
  await control.blocks({ count: 2 });
  // A minute goes by with the app hidden. The new sum is asked for after it has come back.
  await page.clock.runFor(60_000);
  await setVisibility(page, 'visible');
  await expect(face(page)).toContainText('162 REZA');
});
