/*
 * Opens web pages in the app's own screens and checks what the app adds around them: the objects a
 * page finds, where its links lead, what the back key does, and what is shown when loading fails.
 * The page is worked through its frame, the app through testHook, its buttons and its stack of
 * screens. Each test starts at home with one wallet, and later steps rely on the screens that
 * earlier ones left open. Where something must not happen there is nothing to wait for, so a later
 * message or toast from the page shows that the earlier ones have been dealt with.
 */
import type { Page } from '@playwright/test';
import { appOrigin } from '../localnet/hosts';
import { samplePhrase } from '../localnet/sample';
import { fillDevice, setVisibility } from './support/device';
import { openForm } from './support/everyScreen';
import { expect, test } from './support/localnet';
import { answerIn, followLink, openBrowserScreen, pressOnSite, site, siteFrame } from './support/pages';
import { button, press, stack } from './support/screen';
import { field } from './support/send';
import { close } from './support/settings';
import { approve } from './support/webApp';

test.describe.configure({ timeout: 120_000 });

test.beforeEach(async ({ openPage, page }) => {
  // The device is filled before the app opens, so that the app starts with its wallet.
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  await openPage('app');
  await button(page, 'Send').waitFor();
});

const expectAboveHome = (page: Page, ...routes: string[]) =>
  expect.poll(() => stack(page)).toEqual(['Home', ...routes]);
const expectSite = (page: Page, name: string) => expect(site(page).getByRole('heading', { name })).toBeVisible();
const loader = (page: Page) => page.getByRole('progressbar').filter({ visible: true });
const pressEscape = (page: Page) => page.keyboard.press('Escape');

/** Messages are heard in their order: with this answer, all that the page has posted before has been dealt with. */
const letMessagesArrive = (page: Page) =>
  siteFrame(page).evaluate(`new Promise(window['quillon-auth'].getLastAuthTime)`);

test("the developer's view gives a page the native button", async ({ page }) => {
  await page.evaluate(() => testHook.open('DeveloperTools'));
  await press(page, 'Dev WebView');
  await expect(answerIn(page, 'Found')).toHaveText('quillon-bridge, quillon');

  await press(page, 'Settings');
  await page.getByRole('switch', { name: 'Main button API' }).click();
  await pressEscape(page);
  await expect(answerIn(page, 'Found')).toHaveText('main-button, quillon-bridge, quillon');
  // The button is looked for in the app and not in the frame: the page only asks for it, and the
  // app draws it.
  await expect(button(page, 'Press me').locator('div').first()).toHaveCSS('background-color', 'rgb(10, 125, 75)');
  await press(page, 'Press me');
  await press(page, 'Press me');
  // Both presses have to travel from the app's button back into the page, which counts them.
  await expect(answerIn(page, 'Presses')).toHaveText('2');
});

test('an open page keeps what was typed, whatever colour and permission its phone takes', async ({ page }) => {
  const seen = [];
  for (const route of ['DAppWebView', 'NuvelaLanding', 'Exchanges', 'Dedust'] as const) {
    // The round before ended in dark colours. Without going back to light first, the change below
    // would be none.
    await page.emulateMedia({ colorScheme: 'light' });
    await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(255, 255, 255)');
    await openForm(page, [route, 'plain']);
    if (route === 'Dedust') {
      await page.getByRole('checkbox').first().click();
      await press(page, 'Continue');
      await expect(site(page).locator('body')).toBeVisible();
    }
    // A variable of the window lives only as long as its document. If the frame were loaded or
    // built anew, reading it would give undefined and the final comparison would fail.
    await siteFrame(page).evaluate(`window.typed = '${route}'`);
    await page.emulateMedia({ colorScheme: 'dark' });
    await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(0, 0, 0)');
    await setVisibility(page, 'hidden');
    // Granted while the app is hidden, as when somebody leaves for the phone's settings. The app
    // can notice it when it is visible again.
    await page.evaluate(() => Object.assign(testHook.notifications, { permission: 'granted' }));
    await setVisibility(page, 'visible');
    // A reload that must not happen gives no sign to wait for, so a possible one gets half a
    // second to show itself.
    await page.waitForTimeout(500);
    seen.push(await siteFrame(page).evaluate('window.typed'));
    await page.evaluate(() => testHook.replaceAll('Home'));
  }
  expect(seen).toEqual(['DAppWebView', 'NuvelaLanding', 'Exchanges', 'Dedust']);
});

test('links stay, leave or pay, and no other site gets the rights of the first', async ({ page }) => {
  await openBrowserScreen(page, { engine: 'quillon-x', useToaster: true });
  // This page asks to connect as soon as it opens, so its request is already above it.
  await expectAboveHome(page, 'DAppWebView', 'Install');
  await approve(page, 'Connect');
  await expect(answerIn(page, 'Found')).toHaveText('toaster, quillon-x, quillon');
  await expect(button(page, 'Back')).toHaveCount(0);

  await followLink(page, 'Allowed site');
  await expect(answerIn(page, 'Found')).toHaveText('toaster, quillon');
  // Must have no effect on this site, which lacks quillon-x. The toast is asked for afterwards, so
  // once it is visible the transaction has had its turn and the stack can be read without polling.
  await pressOnSite(page, 'Hand-made tx');
  await pressOnSite(page, 'Toast');
  await expect(page.getByText('A toast from the page')).toBeVisible();
  expect(await stack(page)).toEqual(['Home', 'DAppWebView']);
  await press(page, 'Back');
  await expectSite(page, 'Test page');
  await expect(button(page, 'Back')).toHaveCount(0);
  // The same button does open a transfer on the first page, which shows that the silence on the
  // other site was not the button's fault.
  await pressOnSite(page, 'Hand-made tx');
  await expectAboveHome(page, 'DAppWebView', 'Transfer');
  await pressEscape(page);
  await expectAboveHome(page, 'DAppWebView');

  // Waiting begins before the click, or the new browser page could open unnoticed. Here the link
  // leaves the app, while with safeMode below it stays in the frame.
  const opening = page.context().waitForEvent('page');
  await followLink(page, 'Foreign site');
  await expect(await opening).toHaveURL(`${appOrigin('foreignPage')}/`);
  await (await opening).close();
  await expectSite(page, 'Test page');

  await close(page);
  await openBrowserScreen(page, { engine: 'quillon-x', safeMode: true, useToaster: true });
  await followLink(page, 'Foreign site');
  await expectSite(page, 'Foreign site');
  await expect(page.getByText(new URL(appOrigin('foreignPage')).host)).toBeVisible();
  await expect(page.getByText('test.page')).toHaveCount(0);
  await expect(answerIn(page, 'Found')).toHaveText('toaster, quillon');
  await followLink(page, 'Transfer link');
  await expect(field(page, 'Amount')).toHaveValue('2');

  // A page that is covered opens nothing. Its toast comes after its link.
  await siteFrame(page).evaluate(`document.querySelector('a[href^="ton:"]').click();
    toaster.show({ message: 'Asked again', type: 'default' })`);
  // Attached is enough here, because the toast may lie under the transfer screen.
  await expect(page.getByText('Asked again')).toBeAttached();
  expect(await stack(page)).toEqual(['Home', 'DAppWebView', 'SimpleTransfer']);
});

test('the back key follows the policy of the page, which closes one screen and no more', async ({ page }) => {
  const open = async (useQueryAPI = false) => {
    await openBrowserScreen(page, { useQueryAPI, webViewProps: { useAuthApi: true } });
    await expectSite(page, 'Test page');
    // Only once the page has finished loading are keys and messages sent to it.
    await expect(loader(page)).toHaveCount(0);
  };
  const query = () => new URL(siteFrame(page).url()).search;
  // A second screen lies under the page, so that closing one screen too many would show: Home
  // alone would be left.
  await page.evaluate(() => testHook.open('Theme'));

  // Starting at '?second', the first Escape under 'back' returns to the first page, whose query
  // has utm_source, and the second Escape leaves the screen open. Under 'lock' both leave
  // '?second' in place. For 'close' no key is pressed here.
  for (const policy of ['back', 'lock', 'close']) {
    await open();
    await followLink(page, 'Second page');
    await expect.poll(query).toBe('?second');
    await pressOnSite(page, `Policy ${policy}`);
    await letMessagesArrive(page);
    if (policy !== 'close') {
      await pressEscape(page);
      await expect.poll(query).toContain(policy === 'back' ? 'utm_source' : 'second');
      // Puts the focus into the frame, so that the second Escape is pressed inside the page.
      await site(page).getByRole('heading', { name: 'Test page' }).click();
      await pressEscape(page);
      await letMessagesArrive(page);
      expect([await stack(page), query().includes('second')]).toEqual([
        ['Home', 'Theme', 'DAppWebView'],
        policy === 'lock',
      ]);
    }
    await close(page);
    await expectAboveHome(page, 'Theme');
  }

  // An address without a policy means "close". While a passcode is asked, the key is the passcode's.
  await open(true);
  // Eleven minutes, written as minutes and seconds. The page's request to authenticate then leads
  // to the PIN.
  await page.clock.fastForward('11:00');
  await pressOnSite(page, 'Authenticate');
  await expect(page.getByText('Enter your PIN')).toBeVisible();
  // Or the page would hear the digits.
  await expect(page.locator('iframe:visible')).not.toBeFocused();
  // The first Escape ends only the PIN, and the page is told that nobody was authenticated. The
  // next one closes the page's screen.
  await pressEscape(page);
  await expect(answerIn(page, 'quillon-auth')).toHaveText('{"isAuthenticated":false}');
  await pressEscape(page);
  await expectAboveHome(page, 'Theme');

  await open(true);
  await followLink(page, 'Close by address');
  await expectAboveHome(page, 'Theme');

  // Under another screen it waits for its turn.
  await open();
  await page.evaluate(() => testHook.open('Currency'));
  // The page asks twice to be closed while Currency covers it, and for now nothing closes.
  await siteFrame(page).evaluate(
    `for (const _ of [1, 2]) ReactNativeWebView.postMessage('{"data":{"name":"closeApp"}}')`,
  );
  await letMessagesArrive(page);
  await expectAboveHome(page, 'Theme', 'DAppWebView', 'Currency');
  // With Currency gone the page's wish is carried out, but once only: two requests must not take
  // Theme away as well.
  await close(page);
  await expectAboveHome(page, 'Theme');
});

test('a site that is down, then no network, then the page, which says when it is ready', async ({ page, context }) => {
  await page.route(`${appOrigin('page')}/**`, (route) => route.abort());
  await openBrowserScreen(page, { webViewProps: { useEmitter: true } });
  await expect(button(page, 'Contact support')).toBeVisible();

  await context.setOffline(true);
  // The same failure now has another cause, so the advice changes and the support button goes.
  await press(page, 'Reload');
  await expect(page.getByRole('heading', { name: 'Check your internet connection' })).toBeVisible();
  await expect(button(page, 'Contact support')).toHaveCount(0);

  await page.unrouteAll();
  // Nobody presses Reload after this: the page has to load by itself when the network is back.
  await context.setOffline(false);
  await expect(answerIn(page, 'Found')).toHaveText('dapp-emitter, quillon');
  // Lets a second of the app's timers pass. The loader must still be there, because with
  // useEmitter the page itself says when it is ready.
  await page.clock.runFor(1000);
  await expect(loader(page)).toHaveCount(1);
  await pressOnSite(page, 'Ready');
  await expect(loader(page)).toHaveCount(0);
});
