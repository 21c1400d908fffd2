/*
 * Drives the home screen's banners and its token list in a browser: which banners appear, in what
 * order, what each opens, and when it goes away for good. Most tests put the services into a state
 * through localnet.control, open the home screen, click a banner and return with a shared helper
 * that also checks the route. The banners of the app itself are compared as a whole list, those
 * sent by the service by their title. Reloads in between show what has been stored and what was
 * only on the screen.
 */
import type { Page } from '@playwright/test';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { rowOf, showTab } from './support/browserTab';
import { expectCardPage, openEnrolledHome, switchMode } from './support/card';
import { enterPasscode, stored } from './support/device';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { phrase } from './support/phrase';
import { button, eventually, press, stack } from './support/screen';
import { expectHome } from './support/send';
import { serverBanner } from './support/serverBanner';
import { visibleText } from './support/settings';

test.describe.configure({ timeout: 150_000 });

const address = sampleWallets.v5R1.wallet.address.toString();
/**
 * The order is that of the screen: the first test expects the banners in it, and the next line
 * takes the names from it by position.
 */
const titles = ['Update your address', 'Add wallet W5', 'Solana is Now Available', 'Changelly in Quillon!'] as const;
const [oldForm, w5, solana, exchange] = titles;

/**
 * The text goes into a regular expression unescaped, which expectBanners uses to pass alternatives
 * in brackets.
 */
const banner = (page: Page, start: string) => button(page, new RegExp(`^${start}`));
const closeBanner = (page: Page, name: string) =>
  page.getByRole('group', { name }).getByRole('button', { name: 'Close' }).click();
/**
 * Matches any of the four titles and compares number and order, so a missing, extra or misplaced
 * one fails. Other banners are ignored, and an empty list means that none of the four may show.
 */
const expectBanners = (page: Page, shown: readonly string[]) =>
  expect(banner(page, `(${titles.join('|')})`)).toHaveText(shown.map((title) => new RegExp(title)));

async function leave(page: Page, route: string) {
  // The exact stack is awaited before going back; a call made too early would find no screen to
  // leave.
  await expect.poll(() => stack(page)).toEqual(['Home', route]);
  await page.evaluate(() => testHook.back());
  await expectHome(page);
}

test("an old wallet's four banners each open their screen, and W5 ends two of them", async ({ openPage }) => {
  const wallets = [{ phrase: samplePhrase, version: WalletVersions.v4R2 }];
  // The empty list asks for a home on which no banner has been hidden beforehand.
  const page = await openHome(openPage, { wallets, hiddenBanners: [] });
  await expectBanners(page, titles);

  await banner(page, oldForm).click();
  await leave(page, 'NewAddressFormat');
  await banner(page, solana).click();
  await expect(page.getByRole('heading', { name: /USD/ })).toBeVisible();
  await leave(page, 'SolanaReceive');
  await banner(page, exchange).click();
  await leave(page, 'Swap');

  await banner(page, w5).click();
  await press(page, 'Switch to W5');
  await expect(button(page, 'Wallet 2')).toBeVisible();
  // The new W5 wallet is now selected, and neither the address banner nor the offer of W5 applies
  // to it.
  await expectBanners(page, [solana, exchange]);
  await page.evaluate(() => testHook.selectWallet(0));
  // An expectation of no banner holds at once on the wrong wallet too, so the first wallet must be
  // seen before the count is taken.
  await expect(button(page, 'Wallet 1')).toBeVisible();
  await expect(banner(page, w5)).toHaveCount(0);
});

test('banners stand still when home comes back from a tab or from under a screen', async ({ openPage }) => {
  const page = await openHome(openPage, { wallets: [{ phrase: samplePhrase }], hiddenBanners: [] });
  await expectBanners(page, [solana, exchange]);
  // Waits for the entrance of the banners to end. Animations with another number of iterations
  // give false in place of a promise, so an endless one does not block the wait.
  await banner(page, exchange).evaluate(() =>
    Promise.all(document.getAnimations().map((one) => one.effect!.getTiming().iterations === 1 && one.finished)),
  );
  // Returns a handle to the live array, not a copy: the listener goes on filling it while the tabs
  // change, and jsonValue reads it at the end.
  const begun = page.evaluateHandle(() => {
    const texts: string[] = [];
    document.addEventListener('animationstart', ({ animationName, target }) => {
      if (animationName === 'FadeInUp') texts.push((target as HTMLElement).textContent);
    });
    return texts;
  });
  const tab = (name: string) => page.getByRole('tablist').getByText(name).click();
  await tab('Settings');
  await tab('Home');
  await banner(page, solana).click();
  await leave(page, 'SolanaReceive');
  // What comes back begins to move in the next frame.
  await page.waitForTimeout(200);
  const moved = await (await begun).jsonValue();
  // The screen that was opened comes in as well.
  expect(moved.filter((text) => titles.some((title) => text.includes(title)))).toEqual([]);
});

test("a closed banner stays away, Solana's for its own wallet alone, until the cache is reset", async ({
  openPage,
}) => {
  const page = await openHome(openPage, { wallets: [{ phrase: samplePhrase }, { phrase }], hiddenBanners: [] });
  await closeBanner(page, solana);
  await closeBanner(page, exchange);
  await expectBanners(page, []);
  expect(await stack(page)).toEqual(['Home']);

  await page.reload();
  await expect(button(page, 'Savings').first()).toBeVisible();
  await expectBanners(page, []);
  // The second wallet gets the Solana banner although the first has closed it, while the closing
  // of the exchange banner holds for both.
  await page.evaluate(() => testHook.selectWallet(1));
  await expectBanners(page, [solana]);

  await page.evaluate(() => testHook.open('DeveloperTools'));
  await press(page, 'Clean cache and reset');
  // The reset brings back both, the exchange banner included.
  await expectBanners(page, [solana, exchange]);
});

test("the card offer's chip follows the enrolment, and tells of a failure once", async ({ localnet, openPage }) => {
  const { control } = localnet;
  await control.cardInvite({ address, answer: { allowed: true, banner: serverBanner(1, 'Your own card') } });
  const page = await openEnrolledHome(openPage);
  // The inner timeout of one second keeps each attempt short, so that the outer helper can try
  // again while the state is still on its way.
  const expectChip = (text: string) =>
    eventually(page, () => expect(banner(page, 'Your own card')).toContainText(text, { timeout: 1000 }), 5000);
  await expectChip('Get a card');

  await control.cardUser({ address, state: 'need-email' });
  await expectChip('Verify your email');
  await control.cardUser({ address, kyc: 'pending' });
  await expectChip('Verify your identity');
  await control.cardUser({ address, kyc: 'RED' });
  await expectChip('Verification failed');

  // Opening the banner counts as having seen the failure: afterwards the chip makes the first
  // offer again, although the service still reports RED.
  await banner(page, 'Your own card').click();
  await leave(page, 'Nuvela');
  await expectChip('Get a card');
  await page.clock.runFor(2000);
  await page.reload();
  // The reload locks the app, and the chip must still not return to the failure once it is open.
  await enterPasscode(page, '1234');
  await expectChip('Get a card');

  await control.cardUser({ address, state: 'ok' });
  await expectChip('Get it now');
  // With the enrolment done, the stored mark of the clicked failure must not be set any more.
  expect(await stored(page, 'failedBannerClicked')).not.toContain('true');
});

test("the card service's own banners open its pages and the support chat", async ({ localnet, openPage }) => {
  const { control } = localnet;
  // The third entry has a video and no title, unlike those built by serverBanner. It must not keep
  // the other two from showing.
  const banners = [
    serverBanner(101, 'Travel money', '/account/account-3'),
    serverBanner(103, 'On its way', '/support/1'),
    // Of a kind that comes later.
    { id: 104, video: 'https://card.example/tour' },
  ];
  const settingsBanners = [serverBanner(102, 'Another card')];
  await control.cardInvite({ address, answer: { allowed: true, banners, settingsBanners } });
  await control.cardUser({ address, sample: true });
  const page = await openEnrolledHome(openPage);
  // The chat's banner stands once the enrolment is known.
  await switchMode(page);
  await banner(page, 'Intelligent Finance').click();
  await expect(page.getByRole('textbox')).toBeVisible();
  await showTab(page, 'Home');
  await switchMode(page);

  await banner(page, 'Travel money').click();
  await expectCardPage(page, 'Travel');
  await leave(page, 'Nuvela');
  await banner(page, 'On its way').click();
  const support = page.getByRole('dialog', { name: 'Support' });
  await expect(support).toContainText('my physical Nuvela card delivery');
  await support.getByRole('button', { name: 'Close' }).click();

  // Banners from settingsBanners have their place on this tab, not among those of the home screen.
  await showTab(page, 'Settings');
  await expect(banner(page, 'Another card')).toBeVisible();
  await showTab(page, 'Browser');
  await rowOf(page, 'Nuvela accounts').click();
  await expect.poll(() => stack(page)).toEqual(['Home', 'Nuvela']);
});

test('the promo stands while the invite check is down, until its page reports a subscription', async ({
  localnet,
  openPage,
}) => {
  const { control } = localnet;
  await control.promo({ on: true });
  // Repeats without end, so the check also fails after the reload further down; the promo may not
  // depend on it.
  await control.fault({ path: '/v2/invite', status: 503, times: Infinity });
  const page = await openHome(openPage);
  await banner(page, 'The Owl Letter').click();
  // The page reports the subscription by itself and home returns without a step back in the test.
  await press(page, 'Subscribe');
  await expectHome(page);
  await expect(banner(page, 'The Owl Letter')).toHaveCount(0);

  await page.reload();
  // Something that home always shows is awaited first, since a page that is still loading has no
  // banner either.
  await expect(button(page, 'Savings').first()).toBeVisible();
  await expect(banner(page, 'The Owl Letter')).toHaveCount(0);
});

test('"Show more" lists all tokens, under a filter that every way out applies', async ({ localnet, openPage }) => {
  await localnet.control.jettons({ address, count: 7 });
  const page = await openHome(openPage);
  await page.setViewportSize({ width: 390, height: 1500 });
  await page.getByRole('button', { name: 'Tokens', exact: true }).first().click();
  await page.getByRole('link', { name: 'Show more' }).click();
  const rows = page.getByRole('button', { name: /TALER|TOK\d|BEAN|BOAT|USD[T₮]|stREZA/ });
  // This full count is the measure for the filter: with the SCAM token alone taken out, 12 of the
  // 13 must remain.
  await expect(rows).toHaveCount(13);
  await expect(rows.first()).toContainText('TALER');

  const toggle = (name: string) => page.getByRole('switch', { name });
  await press(page, 'Filter');
  await toggle('Unverified').click();
  // Switching off unverified tokens removes the SCAM switch as well, so the two can only be set
  // apart while the first is on.
  await expect(toggle('SCAM')).toHaveCount(0);
  await press(page, 'Apply');
  await expect(rows).toHaveText([/TALER/, /USDT/, /stREZA/, /BEAN/]);

  await press(page, 'Filter');
  await toggle('Unverified').click();
  await toggle('SCAM').click();
  // A click outside the sheet closes it without pressing Apply, and the choice must take effect
  // all the same.
  await page.mouse.click(10, 10);
  await expect(rows).toHaveCount(12);
  await expect(visibleText(page, 'SCAM')).toHaveCount(0);
});
