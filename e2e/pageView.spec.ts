/*
 * Tests the view that holds a web page in a frame, without the wallet's screens around it. A test
 * hands an address and the scripts to viewHook, moves the page by links, scripts or the view's own
 * methods, and reads back what the view has reported in viewHook.events and viewHook.messages.
 * Because expectEvents compares the whole list and then empties it, each step must account for its
 * events, in order, before the next begins. Two origins are used: one that has a script of its
 * own, and a foreign one that must not get it.
 */
import type { Page } from '@playwright/test';
import { appOrigin } from '../localnet/hosts';
import type { PageScript } from '../src/platform/pageView/types';
import type {} from './pages/pageView';
import { expect, test } from './support/localnet';
import { answerIn, followLink, site, siteFrame } from './support/pages';

const first = appOrigin('page');
const foreign = appOrigin('foreignPage');

/**
 * The script without an origin goes to both sites, the other only to documents of its origin. The
 * text of the token is what the first test searches for.
 */
const scripts: PageScript[] = [
  { text: `window['dapp-for-all'] = true;` },
  { text: `window['dapp-own'] = Object.freeze({ token: 'the-secret' });`, origin: first },
];

async function show(page: Page, uri: string) {
  // The page sets viewHook by its own script, which may not have run yet when this is called.
  await page.waitForFunction(() => globalThis.viewHook);
  await page.evaluate(([uri, scripts]) => viewHook.show(uri, scripts), [uri, scripts] as const);
}

/** Waits for just these events, and forgets them. */
async function expectEvents(page: Page, ...events: string[]) {
  await expect.poll(() => page.evaluate(() => viewHook.events)).toEqual(events);
  // Empties the same array instead of putting a new one in its place, so later events still land
  // where they are looked for.
  await page.evaluate(() => viewHook.events.splice(0));
}

const drive = (page: Page, move: 'goBack' | 'goForward' | 'reload') =>
  page.evaluate((move) => viewHook.view.current![move](), move);

/**
 * The text goes between single quotes as it is, so it must not contain a quote or a backslash.
 */
const post = (page: Page, text: string) => siteFrame(page).evaluate(`ReactNativeWebView.postMessage('${text}')`);

/**
 * Takes only the origin and the text out of the browser, as a message also holds its reply
 * function, which can't be handed over.
 */
const heard = (page: Page) => page.evaluate(() => viewHook.messages.map(({ origin, text }) => `${origin} ${text}`));

test("a page gets its scripts before its own, and a foreign one nothing of the first one's", async ({ openPage }) => {
  const page = await openPage('pageView');
  await page.evaluate(() => localStorage.setItem('wallet', 'keys'));
  // Runs in each new document, also in the frame, before the document's own scripts. It records
  // what a page could have caught: messages posted to its window, and the data of message events
  // whenever somebody reads it. document.open removes the window's listeners, so the listener is
  // added again afterwards.
  await page.addInitScript(`window.posted = []; addEventListener('message', ({ data }) => posted.push(data));
    const open = document.open;
    document.open = function () {
      open.call(this);
      addEventListener('message', ({ data }) => posted.push(data));
    };
    const describe = Object.getOwnPropertyDescriptor(MessageEvent.prototype, 'data');
    Object.defineProperty(MessageEvent.prototype, 'data', {
      get() { return (window.lastRead = (window.lastRead ?? '') + describe.get.call(this)), describe.get.call(this); },
    });`);
  const everything = () =>
    siteFrame(page).evaluate<string>(`JSON.stringify([name, lastRead, posted, window['dapp-own']])`);
  await show(page, first);
  await expectEvents(page, `address ${first}/`, 'loaded');
  await expect(answerIn(page, 'Found')).toHaveText('dapp-for-all, dapp-own');
  // Shows that the record does catch the token. Without this, not finding it in the foreign page
  // would prove nothing.
  expect(await everything()).toContain('the-secret');

  // By the second link the move ends at another address than it set out for, so the scripts must
  // go by the origin of the document that arrives. Going back must bring both scripts again.
  for (const link of ['Foreign site', 'Redirect to the foreign site']) {
    await followLink(page, link);
    await expect(answerIn(page, 'Found')).toHaveText('dapp-for-all');
    expect(await everything()).toContain('dapp-for-all');
    expect(await everything()).not.toContain('the-secret');
    await drive(page, 'goBack');
    await expect(answerIn(page, 'Found')).toHaveText('dapp-for-all, dapp-own');
  }

  // Each attempt yields either 'reached' or the name of its error, so one that fails for some
  // other reason doesn't pass.
  for (const reach of ['parent.localStorage', 'parent.document', `top.location = '${foreign}'`]) {
    expect(await siteFrame(page).evaluate(`try { ${reach}; 'reached' } catch (error) { error.name }`)).toBe(
      'SecurityError',
    );
  }

  // A redirect can lead the frame to the wallet's own origin, where the wallet doesn't start.
  const wallet = page.url();
  await siteFrame(page).evaluate((to) => location.assign(`/redirect?to=${to}`), wallet);
  // After a plaintext element the parser takes all the rest as text. That is why no script or root
  // element is found below, although the address is the wallet's.
  await expect(site(page).locator('plaintext')).toBeAttached();
  expect(siteFrame(page).url()).toBe(wallet);
  expect(await siteFrame(page).evaluate(() => document.querySelector('script[src], #root'))).toBeNull();
});

test('only the page is heard, and only the document that asked is answered', async ({ openPage }) => {
  const page = await openPage('pageView');
  await show(page, first);
  await expectEvents(page, `address ${first}/`, 'loaded');
  await post(page, 'one');

  await siteFrame(page).evaluate(
    (src) => void document.body.append(Object.assign(document.createElement('iframe'), { src })),
    foreign,
  );
  await expect(site(page).frameLocator('iframe').getByRole('heading', { name: 'Foreign site' })).toBeAttached();
  await siteFrame(page)
    .childFrames()[0]!
    .evaluate(() => {
      // The embedded site introduces itself to the top window with a port and a message of its
      // own. 'embedded' must be missing from what is heard below.
      const { port1, port2 } = new MessageChannel();
      top!.postMessage({ quillonPage: location.href }, '*', [port2]);
      port1.postMessage({ kind: 'message', text: 'embedded' });
    });

  await drive(page, 'reload');
  // The address is the same after a reload, so only the loading is reported.
  await expectEvents(page, 'loaded');
  await post(page, 'two');
  await expect.poll(() => heard(page)).toEqual([`${first} one`, `${first} two`]);
  // Replies to both messages, though the document that sent 'one' is gone since the reload. Were
  // its reply run in the new document, the answers would be 'one' and 'two' instead of 'two'
  // alone.
  await page.evaluate(() => {
    for (const { text, reply } of viewHook.messages) reply(`(window.answers ??= []).push('${text}');`);
  });
  await expect.poll(() => siteFrame(page).evaluate('window.answers')).toEqual(['two']);
});

test('moves are judged, remembered and reported', async ({ openPage }) => {
  const page = await openPage('pageView');
  await show(page, first);
  await expectEvents(page, `address ${first}/`, 'loaded');
  const inPage = (script: string) => siteFrame(page).evaluate(`void ${script}`);

  // The view reports the wish, but no address follows: the page stays where it is.
  await inPage(`open('/?refused')`);
  await expectEvents(page, `asked ${first}/?refused`);
  await inPage(`location.assign('tg://resolve')`);
  await expectEvents(page, 'asked tg://resolve');
  // Changes the address without loading a document, so there is neither a question nor a 'loaded'.
  await inPage(`history.pushState(null, '', '/?pushed')`);
  await expectEvents(page, `address ${first}/?pushed`);
  await followLink(page, 'Plain page');
  await expectEvents(page, `asked ${first}/plain`, `address ${first}/plain`, 'loaded');
  await drive(page, 'goBack');
  await expectEvents(page, `address ${first}/?pushed`, 'loaded');
  await inPage('history.back()');
  await expectEvents(page, `address ${first}/`, 'loaded');
  // The page is at its first address again, so this goBack leads nowhere and reports nothing. Both
  // events below belong to goForward.
  await drive(page, 'goBack');
  await drive(page, 'goForward');
  await expectEvents(page, `address ${first}/?pushed`, 'loaded');

  // The click puts the focus into the frame, so the key is pressed inside the page and the view
  // has to learn of it from there.
  await site(page).getByRole('heading', { name: 'Test page' }).click();
  await page.keyboard.press('Escape');
  await expectEvents(page, 'escape');

  await page.route(`${foreign}/**`, (route) => route.abort());
  await followLink(page, 'Foreign site');
  await expectEvents(page, `asked ${foreign}/`, `address ${foreign}/`, 'failed');
  await page.unrouteAll();
  // The reload after the failure goes to the foreign address, which had become the current one
  // even though it never loaded.
  await drive(page, 'reload');
  await expectEvents(page, 'loaded');

  // Neither address is taken, so no 'address' event comes. Had the script been run, 'ran' would
  // stand in the list and the comparison would fail.
  for (const uri of ['javascript:parent.viewHook.events.push("ran")', page.url()]) {
    await show(page, uri);
    await expectEvents(page, 'failed');
  }
});
