/*
 * Follows the browser tab from its listings and search to opened pages, connected apps and
 * sign-ins by link. The phone runs the app, while a separate web page or the localnet service
 * plays the other side, so that most steps can be checked at both ends. Connections made early in
 * a test are the material of its later steps: they are found, rated, shared, shown on a second
 * phone or revoked. Failures of the service are put in just before the step that has to bear them.
 */
import type { Page } from '@playwright/test';
import { generateAppLink } from '@/core/links/generateAppLink';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleNotes } from '../localnet/browser/catalogue';
import { appOrigin } from '../localnet/hosts';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { chip, pane, revoke, rowOf, searchBox, showTab } from './support/browserTab';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { pressOnSite, site, siteFrame } from './support/pages';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment, expectHome, field } from './support/send';
import { close, visibleText } from './support/settings';
import { answers, approve, connect, openLink, openWebApp } from './support/webApp';

/**
 * Matches only links with "app" in their name, so it fits the one search below that types this
 * word.
 */
const suggestions = (page: Page) => page.getByRole('link', { name: /app/ });

async function choose(page: Page, entry: string) {
  await press(page, 'More');
  await page.getByRole('menuitem', { name: entry }).click();
  // Waits until the menu has gone, or the next click could land on it and not on the screen
  // beneath.
  await expect(page.getByRole('menu')).toHaveCount(0);
}

test('listings come in their order, the carousel goes round, the header gives way, and a tap opens the page', async ({
  openPage,
}) => {
  const page = await openHome(openPage);
  await showTab(page, 'Browser');
  await expect(chip(page, 'For you')).toHaveAttribute('aria-selected', 'true');
  await expect(pane(page).getByRole('heading')).toHaveText(['Try the wallet', 'DeFi', 'Games', 'Other']);
  // Of the listings with these limits in their names, exactly one may show on this phone.
  await expect(pane(page).getByRole('button', { name: /Only|Its time|Switched off/ })).toHaveText([/Desert Dollar/]);

  for (const name of ['Harbour Swap', 'Seedling', 'Orbit']) {
    const card = pane(page).getByRole('link', { name });
    // A list rests on whole pixels, and a card is 331.5 wide.
    const offCentre = () => card.boundingBox().then((box) => Math.abs(box!.x + box!.width / 2 - 195));
    // Each card has to reach the middle in turn without a touch. The short interval keeps the poll
    // from missing one while it rests there.
    await expect.poll(offCentre, { intervals: [100], timeout: 30_000 }).toBeLessThan(1);
  }

  const tops = () =>
    Promise.all([searchBox(page), chip(page, 'For you')].map(async (it) => (await it.boundingBox())!.y));
  const [search, chips] = (await tops()) as [number, number];
  await pane(page).hover();
  await page.mouse.wheel(0, 50);
  // The list was scrolled by 50, yet the search box rises by 81 and the chips by 36: the header
  // folds to a fixed state and does not just move along.
  await expect.poll(tops).toEqual([search - 81, chips - 36]);
  await chip(page, 'Connections').click();
  await expect.poll(tops).toEqual([search, chips]);
  await chip(page, 'For you').click();
  // The fold belongs to the pane: Connections showed the whole header, and the scrolled pane gets
  // its folded one back.
  await expect.poll(tops).toEqual([search - 81, chips - 36]);

  await rowOf(page, 'Tiny Worlds').click();
  await expect(site(page).getByRole('heading')).toHaveText('Tiny Worlds');
  await expect(visibleText(page, '127.0.0.1:4404')).toBeVisible();
});

test('the tab shows what it has at once when it comes back', async ({ openPage }) => {
  const page = await openHome(openPage);
  await showTab(page, 'Browser');
  await expect(rowOf(page, 'Tiny Worlds')).toBeVisible();
  // The library takes longer for the first entrance than for any other.
  await page.waitForTimeout(500);
  await showTab(page, 'Home');
  // The row must be hidden before the watch begins, or the loop would count frames from before the
  // return.
  await expect(page.getByText('Tiny Worlds')).toBeHidden();
  // Not awaited here, because the watch has to be running before the tab is opened to catch its
  // very first frames.
  const looks = page.getByText('Tiny Worlds').evaluate(async (row) => {
    const seen = new Set<string>();
    const frame = () => new Promise(requestAnimationFrame);
    // Without options, checkVisibility tells whether the row is rendered but does not look at the
    // visibility property. A row that is laid out yet still invisible therefore ends this loop and
    // is recorded by the next.
    while (!row.checkVisibility()) await frame();
    for (let count = 0; count < 30; count++) {
      // After the library's own work for the frame.
      await frame().then(() => seen.add(getComputedStyle(row).visibility));
    }
    return [...seen];
  });
  await showTab(page, 'Browser');
  // One invisible frame among the 30 would add a second value to the set and fail this.
  expect(await looks).toEqual(['visible']);
});

test('hostile listings and catalogue pictures open nothing and break nothing', async ({
  openPage,
  localnet: { control },
}) => {
  const listing = { banner_type: 'listItem', enabled: true, start_date: 0, expiration_date: 9e15 };
  // Each entry pairs a product link that must open nothing with a picture hash that cannot be
  // decoded. Both still have to appear as rows, since they are clicked below.
  const banners = [
    { ...listing, id: 1, title: 'Script', product_url: 'javascript://a.test/%0aalert(1)', image_url: 'blurhash:/x' },
    { ...listing, id: 2, title: 'Sign-in', product_url: 'ton://connect/AAAA', image_url: 'thumbhash:/%' },
  ];
  await control.document({ name: 'browserListings', value: { banners } });
  // The placeholder is unreadable while the preview has a real address, so a failure to draw the
  // one must not take the screen down.
  const image = { blurhash: 'rubbish', preview256: `${sampleNotes.url}icon` };
  const metadata = { title: 'Notes', url: sampleNotes.url, color: null, description: null, originalImage: null, image };
  await control.catalogueApp({ url: sampleNotes.url, metadata });

  const page = await openHome(openPage);
  await showTab(page, 'Browser');
  for (const { title } of banners) await rowOf(page, title).click();
  expect(await stack(page)).toEqual(['Home']);

  // Only a picture that is known from the first drawing gets its placeholder.
  for (const _ of ['from the service', 'from the cache']) {
    await page.evaluate((url) => testHook.open('Review', { type: 'report', url }), sampleNotes.url);
    await expect(page.getByRole('heading', { name: 'Notes' })).toBeVisible();
    await close(page);
    await expectHome(page);
  }
});

test('a connected app is found, opens connected, and is told when its access is taken away', async ({
  openPage,
  localnet,
}) => {
  await localnet.control.document({ name: 'browserListings', value: { banners: [] } });
  const page = await openHome(openPage);
  const webApp = await openWebApp(page);
  await connect(page, webApp);
  await showTab(page, 'Browser');
  // With no listings the tab starts on the extensions, not on "For you" as in the first test.
  await expect(chip(page, 'Extensions')).toHaveAttribute('aria-selected', 'true');

  await searchBox(page).fill('app');
  await expect(page.getByText('Search in DuckDuckGo')).toBeVisible();
  // The connected app comes first and shows its host, then the typed words themselves, then the
  // suggestions of the search service.
  await expect(suggestions(page)).toHaveText([
    'Sample app127.0.0.1:4403',
    'app',
    'app store',
    'apple pie',
    'application key',
  ]);
  // Fails the first load only, so the same suggestion can be pressed again below and must then
  // work.
  await page.route('**/127.0.0.1:4403/**', (route) => route.abort(), { times: 1 });
  await suggestions(page).first().click();
  await expect(page.getByText('URL is not reachable')).toBeVisible();
  expect(await stack(page)).toEqual(['Home']);

  await suggestions(page).first().click();
  await expect(site(page).locator('#address')).toHaveText(await webApp.locator('#address').innerText());
  // The page was told whose wallet this is, and the friend's must not take it for theirs.
  expect(siteFrame(page).url()).toContain('address=EQ');
  await button(page, 'More').last().click();
  await press(page, 'Share');
  // The exact match proves that the shared link is the bare origin, without the address that the
  // open page has in its own.
  await expect(page.getByText(`${appOrigin('webApp')}/`, { exact: true })).toBeVisible();
  await button(page, 'Cancel').last().click();
  await close(page);
  await expect(searchBox(page)).toHaveValue('');

  await searchBox(page).fill('<b>tides');
  await searchBox(page).press('Enter');
  await expect(site(page).getByText('Results for <b>tides')).toBeVisible();
  // The lookahead refuses "address=" anywhere in the link: results pages get the language but are
  // not told the wallet.
  expect(siteFrame(page).url()).toMatch(/^(?!.*address=).*lang=en/);
  await close(page);

  await chip(page, 'Connections').click();
  await expect(page.getByText('Your connected apps are under "Extensions"')).toBeVisible();
  await chip(page, 'Extensions').click();
  await revoke(page, 'Sample app');
  // The message appears on the web app's own page, so the revocation has travelled to the other
  // side and not only changed the list.
  await expect(answers(webApp)).toHaveText(['The wallet disconnected']);
  await expect(page.getByText('No extensions yet')).toBeVisible();
});

test('a page stands under its domain, whatever the link that installed it calls it', async ({ openPage }) => {
  const page = await openHome(openPage);
  // The title in the link is chosen by whoever makes the link, here one that sounds like a part of
  // the wallet. The host has to stand beside it.
  await openLink(page, generateAppLink(`${appOrigin('foreignPage')}/`, 'Restore wallet', false));
  await approve(page, 'Connect');
  const title = page.getByRole('heading', { name: 'Restore wallet' });
  await expect(title).toBeVisible();
  await expect(visibleText(page, new URL(appOrigin('foreignPage')).host)).toBeVisible();

  await expect(site(page).getByRole('heading', { name: 'Foreign site' })).toBeVisible();
  // The page moves itself to another origin from within the frame. The shown host must follow, and
  // the title given for the first origin must go.
  await siteFrame(page).evaluate((address) => location.assign(address), appOrigin('allowedPage'));
  await expect(visibleText(page, new URL(appOrigin('allowedPage')).host)).toBeVisible();
  await expect(title).toHaveCount(0);
});

test('a sign-in installs the extension with one PIN code; it pays, is rated, and reaches other phones and wallets', async ({
  openPage,
  openOther,
  localnet,
}) => {
  // Triples the time limit of this test, which runs through two phones.
  test.slow();
  // Both wallets come from one phrase and differ in version, so the same keys lead to two
  // addresses.
  const wallets = [{ phrase: samplePhrase }, { phrase: samplePhrase, version: WalletVersions.v4R2 }];
  const page = await openHome(openPage, { wallets });
  const notes = await openWebApp(page);
  await notes.goto(sampleNotes.url);
  await openLink(page, await notes.getByRole('link', { name: /^ton:/ }).innerText());
  await page.getByRole('checkbox').click();
  // This single approval must cover both the connection on the web page and the signature that the
  // opened extension reports below.
  await approve(page, 'Connect');
  await expect(notes.locator('#address')).toHaveText(sampleWallets.v5R1.wallet.address.toString());
  await expect(site(page).getByRole('status')).toHaveText('Domain signature accepted');

  await pressOnSite(page, 'Pay for storage');
  await press(page, 'Continue');
  await expect(visibleText(page, 'Sample notes')).toBeVisible();
  await confirmPayment(page);
  await expect(site(page).getByRole('listitem')).toHaveText(['tx: sent'], { timeout: 30_000 });

  await choose(page, 'Review extension');
  await page.getByRole('radio', { name: '4 / 5' }).click();
  await field(page, 'Review (optional)').fill('Tidy');
  // The first sending fails. The second press of Send types nothing anew, so the stars and the
  // text must have outlived the error.
  await localnet.control.fault({ path: '/apps/reviews', status: 500 });
  await press(page, 'Send');
  await expect(page.getByText('Error posing review')).toBeVisible();
  await press(page, 'OK');
  await press(page, 'Send');
  await expect(page.getByText('Thanks for your feedback!')).toBeVisible();
  await page.evaluate(() => testHook.back());
  // Now reading the earlier review fails at first; the longer timeout below leaves room for
  // another attempt to fill the form.
  await localnet.control.fault({ path: '/apps/reviews', status: 503 });
  await choose(page, 'Review extension');
  await expect(page.getByRole('radio', { name: '4 / 5' })).toBeChecked({ timeout: 15_000 });
  await expect(field(page, 'Review (optional)')).toHaveValue('Tidy');
  await close(page);

  await choose(page, 'Report');
  await field(page, 'Message (required)').fill('A note is gone');
  await press(page, 'Send');
  await expect(page.getByText('Your report is sent')).toBeVisible();
  expect(await localnet.control.received({ name: 'report' })).toMatchObject([{ body: { type: 'bug' } }]);
  await page.evaluate(() => testHook.back());

  await choose(page, 'Share');
  // The link is kept as text because the second phone opens it later with its other wallet.
  const appLink = await page.getByText(/^https:\/\/quillon.test\/app\//).innerText();

  // The list is shared, domain keys are not.
  const other = await openHome(openOther, { wallets });
  await showTab(other, 'Browser');
  await chip(other, 'For you').waitFor();
  await chip(other, 'Extensions').click();
  // An average of 4 from one review: the sending that failed has not been counted as another.
  await expect(rowOf(other, 'Sample notes')).toContainText('4 (1)');
  await rowOf(other, 'Sample notes').click();
  // The second phone knows the extension from the shared list but has no domain key for it, so it
  // must ask to install before it opens.
  await expect.poll(() => stack(other)).toEqual(['Home', 'Install']);
  await press(other, 'Cancel');
  await expectHome(other);

  await other.evaluate(() => testHook.selectWallet(1));
  await openLink(other, appLink);
  await approve(other, 'Connect');
  await expect(site(other).getByRole('status')).toHaveText('Domain signature accepted');
  // The friendly forms of one address differ in their first characters and in the checksum at the
  // end. Taking positions 2 to 39 of the 48 compares the part they have in common.
  await expect(site(other).locator('#address')).toContainText(
    sampleWallets.v4R2.wallet.address.toString().slice(2, 40),
  );
});

test('revoking a connection reaches the service with every key, also over a reload, and no late grant follows', async ({
  openPage,
  localnet: { control },
}) => {
  const page = await openHome(openPage);
  await control.requests();
  // The sign-ins are created one after the other, which fixes the order in which the sessions are
  // compared below.
  const [first, second] = [await control.signIn(), await control.signIn()];
  // A link with an added endpoint must fail, stay so for ten seconds, and cause no request under
  // /connect.
  await openLink(page, `${first.link}?endpoint=evil.test`);
  await expect(page.getByText('Authentication failed')).toBeVisible();
  await page.clock.fastForward(10_000);
  await expect(page.getByText('Authentication failed')).toBeVisible();
  await expect(button(page, 'Connect')).toBeDisabled();
  expect(Object.keys(await control.requests()).filter((path) => path.startsWith('/connect'))).toEqual([]);
  await press(page, 'Cancel');
  await expectHome(page);

  // The answer to the first sign-in meets a 502, and the approval still has to finish and return
  // home.
  await control.lose({ path: '/connect/answer', status: 502 });
  await openLink(page, first.link);
  await approve(page, 'Connect');
  await expectHome(page);

  // Both calls fail until further notice, which leaves the second session ready but without its
  // grant and holds back every revocation.
  for (const path of ['/connect/grant', '/connect/revoke']) await control.fault({ path, status: 503, times: Infinity });
  await openLink(page, second.link);
  await approve(page, 'Connect');
  await expect
    .poll(() => control.sessions())
    .toMatchObject([{ isGranted: true }, { state: 'ready', isGranted: false }]);
  await close(page);

  await showTab(page, 'Browser');
  await chip(page, 'Connections').click();
  // Two sign-ins to the same app make one row, so one tap on revoke has to deal with the keys of
  // both.
  await expect(rowOf(page, 'Sample notes')).toHaveCount(1);
  await revoke(page, 'Sample notes');
  await expect(page.getByText('No connected apps yet')).toBeVisible();

  await page.reload();
  // Setting times to 0 lifts the failures. It follows the reload, so what is sent now must come
  // from what the app had stored.
  for (const path of ['/connect/grant', '/connect/revoke']) await control.fault({ path, times: 0 });
  // Two revocations, one for each key, though the user revoked once and the page has been reloaded
  // since.
  await eventually(page, async () => expect(await control.received({ name: 'revoke' })).toHaveLength(2), 5000);
  // Only the first session's grant ever arrived. The one still waiting for the second must be
  // dropped, or it would give access back after the revocation.
  expect(await control.received({ name: 'grant' })).toMatchObject([{ body: { key: first.session } }]);
  expect(await control.sessions()).toMatchObject([{ isGranted: false }, { isGranted: false }]);
});
