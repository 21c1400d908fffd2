/*
 * Checks how the app lists what a wallet holds: sections that unfold, tokens that can be hidden,
 * and lists too long to show at once. A device is filled with the sample phrase before the app is
 * opened, and two devices with the same phrase share what is hidden. Where a test needs odd or
 * numerous tokens, it replaces a service's answer with `control.fault` before the page loads.
 */
import type { Page } from '@playwright/test';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { mints } from '../localnet/solana/tokens';
import { fillDevice } from './support/device';
import { swipe } from './support/drag';
import { expect, test } from './support/localnet';
import { button, press, stack } from './support/screen';

const me = sampleWallets.v5R1.wallet.address.toString();
const wallets = [{ phrase: samplePhrase }];

/** The title of a section; folded, its face has the same name. */
const section = (page: Page, name: string) => button(page, name).first();

test('savings unfold into their rows', async ({ openPage }) => {
  await fillDevice(openPage, { wallets });
  const page = await openPage('app');
  await expect(button(page, /^REZA /)).toHaveCount(0);
  await section(page, 'Savings').click();
  for (const row of [/^REZA.*250 REZA/, /^USDT.*1 250 USDT/, /^Staked REZA.*42\.00 stREZA/]) {
    await expect(button(page, row)).toBeVisible();
  }
  await page.getByText('Hide', { exact: true }).filter({ visible: true }).click();
  await expect(button(page, /^REZA /)).toHaveCount(0);
});

test('a token hidden on one device is hidden on all, until it is shown again', async ({ openPage, openOther }) => {
  await fillDevice(openPage, { wallets });
  const page = await openPage('app');
  await section(page, 'Tokens').click();
  const tokens = page.getByRole('button', { name: /(TALER|BEAN|BOAT|USD₮)$|BEAN.*\$|BOAT.*\$/ });
  await expect(tokens).toHaveText([/TALER/, /Coffee Club/, /Paper Boat/, /SCAM/]);

  await swipe(page, /^Coffee Club/, 'Hide Coffee Club');
  await expect(tokens).toHaveCount(3);
  // Lets timers due within two seconds run, such as a delayed save, which the reload would
  // otherwise drop.
  await page.clock.runFor(2000);
  await page.reload();
  await button(page, /^Hidden tokens/).click();
  await expect(button(page, /^Coffee Club/)).toBeVisible();

  await fillDevice(openOther, { wallets });
  const other = await openOther('app');
  await button(other, /^Hidden tokens/).click();
  await swipe(other, /^Coffee Club/, 'Show Coffee Club');
  await expect(button(other, /^Hidden tokens/)).toHaveCount(0);

  // The second device has shown the token again, and the first takes that over when it loads.
  await page.reload();
  await section(page, 'Tokens').click();
  await expect(tokens).toHaveCount(4);
  await expect(button(page, /^Hidden tokens/)).toHaveCount(0);

  // It went away unfolded.
  await section(other, 'Tokens').click();
  await swipe(other, /^Coffee Club/, 'Hide Coffee Club');
  await expect(button(other, /^Hidden tokens/)).toHaveAttribute('aria-expanded', 'false');
});

test.describe('on a narrow screen', () => {
  test.use({ viewport: { width: 320, height: 568 } });

  test("what a stranger's token brings along leaves its digits whole and in order", async ({ localnet, openPage }) => {
    // Two decimals put '125000750' at 1 250 007.50 and twenty nines at 999 999 999 999 999 999.99,
    // a number that a double can't hold exactly. The Hebrew symbols run from right to left and
    // could reorder the groups of digits if the line took its direction from them.
    const token = (symbol: string, balance: string) => ({
      balance,
      walletAddress: { address: symbol },
      jetton: {
        address: symbol,
        name: 'A token with a long name',
        symbol,
        decimals: 2,
        image: `${localnet.urls.service}/none`,
      },
    });
    const body = {
      hints: [token('שקלים־חדשים', '125000750'), token('שקל', '125000'), token('MANY', '9'.repeat(20))],
      addressesIndex: {},
    };
    await localnet.control.fault({ path: '/hints/full', times: 1e6, status: 200, body });
    await fillDevice(openPage, { wallets });
    const page = await openPage('app');
    await section(page, 'Tokens').click();

    for (const digits of ['1 250 007.50', '1 250.00', '999 999 999 999 999 999.99']) {
      const line = page.getByText(digits, { exact: true }).filter({ visible: true }).locator('..');
      await expect(line).toBeVisible();
      // How far the digits reach past the right edge of their line, in pixels. Up to one is
      // allowed for rounding.
      const cutOff = () =>
        line.evaluate(
          (text) => text.firstElementChild!.getBoundingClientRect().right - text.getBoundingClientRect().right,
        );
      await expect.poll(cutOff).toBeLessThanOrEqual(1);
      await expect(line).toHaveCSS('direction', 'ltr');
    }
    const pictures = button(page, /^A token/)
      .first()
      .locator('img');
    // The token's image leads nowhere, so the placeholder has to take its place.
    await expect(pictures.last()).toHaveAttribute('src', /appPlaceholder/);
  });
});

test('ten tokens are listed, and more are a tap away', async ({ localnet: { control }, openPage }) => {
  // With the four that the wallet holds in this section already, seven more make eleven, one past
  // what the list shows. The blocks that follow let them arrive before the app reads the chain.
  await control.jettons({ address: me, count: 7 });
  await control.blocks();
  await fillDevice(openPage, { wallets });
  const page = await openPage('app');
  await section(page, 'Tokens').click();
  await page.clock.runFor(400);
  const names = page.getByText(/^(Token \d|TALER|Coffee Club|Paper Boat|USDT)$/).filter({ visible: true });
  await expect(names).toHaveCount(10);
  await page.getByRole('link', { name: 'Show more' }).click();
  await expect.poll(() => stack(page)).toEqual(['Home', 'ProductsList']);

  // The list keeps its place below another screen.
  const row = page.getByText('Token 3', { exact: true }).filter({ visible: true });
  // The wheel scrolls what lies under the pointer, so it is moved over the list first. The real
  // wait lets the scrolling end before the place is measured.
  await row.hover();
  await page.mouse.wheel(0, 250);
  await page.waitForTimeout(200);
  const place = await row.boundingBox();
  await page.evaluate(() => testHook.open('Contacts'));
  await expect(row).toHaveCount(0);
  await page.evaluate(() => testHook.back());
  await expect.poll(() => row.boundingBox()).toEqual(place);
});

test('the thousands of Solana tokens that anybody can send freeze no list and hide no savings', async ({
  localnet: { control },
  openPage,
}) => {
  const token = (address: string, name: string) => ({ address, name, symbol: name, amount: '5000000' });
  const gifts = Array.from({ length: 2000 }, (_, at) => token(`Gift${at}`, `Gift ${at}`));
  // USD Coin stands last behind 2000 gifts, so a list cut short before it is sorted would lose it.
  const body = [...gifts, token(mints.usdc, '')];
  await control.fault({ path: '/solana/tokens', times: 1e6, status: 200, body });
  await fillDevice(openPage, { wallets });
  const page = await openPage('app');
  await section(page, 'Savings').click();
  for (const row of [/^USD Coin/, /^Staked REZA/, /^Gift 0/]) await expect(button(page, row)).toBeVisible();

  await page.evaluate(() => testHook.open('ReceiveAssets'));
  await expect(button(page, /^USD Coin/)).toBeVisible();
  await expect(button(page, /^Gift/)).toHaveCount(9);
  // Nine of the 2000 gifts are shown, which leaves 1991, and a tap adds ten more.
  await press(page, 'Show more (1991)');
  await expect(button(page, /^Gift/)).toHaveCount(19);
});
