/*
 * Drives the assistant's chat in a browser against a local network and reads the outcome from the
 * screen. The tests steer the far side through `control`: it sets the text of an answer, holds it
 * part way, releases it or takes the service down, and its log tells which connections are open.
 * An answer is scripted before the question it belongs to; where none is scripted but one is
 * awaited, a "Stickers" button marks its arrival. The chat tab belongs to cards mode, so
 * `switchMode` comes before the first press on it.
 */
import type { Page } from '@playwright/test';
import type { Control } from '../localnet/control';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { enrol, expectCardPage, openEnrolledHome, switchMode } from './support/card';
import { chatField, chatTab, conversation, expectGreeting, say } from './support/chat';
import { expect, test } from './support/localnet';
import { pressOnSite } from './support/pages';
import { phrase } from './support/phrase';
import { button, eventually, loader, press, stack } from './support/screen';

// The first test reads the clipboard back in the page, which Chromium does not let a script do
// without this permission.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

const address = sampleWallets.v5R1.wallet.address.toString();

/** On the assistant's tab, signed in and greeted. */
async function openChat(openPage: (name: string) => Promise<Page>, control: Control): Promise<Page> {
  await control.cardUser({ address, sample: true });
  const page = await openEnrolledHome(openPage);
  await switchMode(page);
  await chatTab(page).click();
  await expectGreeting(page);
  return page;
}

test('an answer streams into the tab, its card leads to the site, and the site asks in a chat of its own', async ({
  openPage,
  localnet: { control },
}) => {
  test.slow();
  await control.cardUser({ address, sample: true });
  const page = await openEnrolledHome(openPage);
  await expect(chatTab(page)).toHaveCount(0);
  await switchMode(page);
  await chatTab(page).click();
  await expectGreeting(page);

  const text = 'One **moment**, please. <chips><chip value="other" title="Spending"/></chips>';
  await control.chatAnswer({ text, holdAfter: 2 });
  await say(page, 'Hello');
  // The answer is held while its bold mark is still unrendered, so the asterisks are expected as
  // plain characters. The locked field has to be checked before the release, or the answer could
  // be over by then.
  await expect(conversation(page)).toContainText('One **moment');
  await expect(chatField(page)).not.toBeEditable();
  await control.chatRelease();
  await expect(chatField(page)).toBeEditable();
  await conversation(page).getByRole('button', { name: 'Copy' }).click();
  // Copy gives the source of the answer with its asterisks, but without the chips tag and the
  // space before it. The clipboard is written asynchronously, hence the poll.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('One **moment**, please.');

  await press(page, 'Spending');
  await expect(button(page, 'Stickers')).toBeVisible();
  await expect(conversation(page).getByRole('progressbar')).toHaveCount(0);
  await button(page, /^Corner Bakery -4.80 €/).click();
  await expectCardPage(page, 'Corner Bakery');

  // Scripted before the press, because the button on the site asks its question by itself and
  // nothing is typed here.
  await control.chatAnswer({ text: 'It was <tx type="nuvela" id="event-9" title="This one"/>' });
  await pressOnSite(page, 'Ask about this payment');
  await expect(conversation(page).getByText(/^Tell me more about this transaction: event-\d+$/)).toHaveCount(1);
  await expect(conversation(page)).not.toContainText('Hello');
  await button(page, /^This one/).click();
  await expectCardPage(page, 'Paper & Ink');
  // One card page for each of the two payments. The chat that was opened from the site is no
  // longer on the stack, which is why a single connection, that of the tab, is left in the log.
  expect(await stack(page)).toEqual(['Home', 'Nuvela', 'Nuvela']);
  await expect.poll(async () => (await control.chatLog()).connections).toHaveLength(1);

  await pressOnSite(page, 'Close');
  await expectCardPage(page, 'Corner Bakery');
  await pressOnSite(page, 'Close');
  // Closing both pages uncovers the tab with its own conversation: the spending answer is still
  // there, and the question asked from the site has not leaked into it.
  await expect(conversation(page)).toContainText('Your spending');
  await expect(conversation(page)).not.toContainText('Tell me more');
});

test('a question that the assistant refuses has the reason, and waits for no answer', async ({
  openPage,
  localnet: { control },
}) => {
  const page = await openChat(openPage, control);
  await control.chatAnswer({ text: "You have reached today's limit", refused: true });
  await say(page, 'Hello');
  await expect(page.getByText("You have reached today's limit")).toBeVisible();
  await expect(loader(page)).toHaveCount(0);
});

test('a question that gets no answer says so after a while', async ({ openPage, page, localnet: { control } }) => {
  // The route has to be in place before the page opens its socket, since sockets that exist
  // already are not intercepted.
  await page.routeWebSocket(/socket\.io/, (socket) => {
    const server = socket.connectToServer();
    // A message handler stops the automatic forwarding from page to server, so the rest is passed
    // on by hand. For a frame with "send_message" the left side is true and `send` is skipped: the
    // question is lost while the connection stays up.
    socket.onMessage((message) => `${message}`.includes('send_message') || server.send(message));
  });
  await openChat(openPage, control);
  await say(page, 'Hello');
  await eventually(page, () => expect(page.getByText('Check your internet connection')).toBeInViewport({ ratio: 1 }));
});

test('an answer that stops in its middle leaves the field to the next question, and may still go on', async ({
  openPage,
  localnet: { control },
}) => {
  const page = await openChat(openPage, control);
  await control.chatAnswer({ text: 'It depends on the weather', holdAfter: 1 });
  await say(page, 'Hello');
  await expect(chatField(page)).not.toBeEditable();
  await eventually(page, () => expect(page.getByText('Check your internet connection')).toBeVisible({ timeout: 300 }));
  // The field is free although the answer is still held. The release comes after this check, to
  // show that a late remainder still finds its place.
  await expect(chatField(page)).toBeEditable();
  await control.chatRelease();
  await expect(page.getByText('It depends on the weather')).toBeVisible();
});

test('the next wallet neither reads nor speaks as the last, though the tab was behind', async ({
  openPage,
  localnet: { control },
}) => {
  const page = await openEnrolledHome(openPage, { wallets: [{ phrase: samplePhrase }, { phrase }] });
  const connected = async () => (await control.chatLog()).connections.map(({ address }) => address);
  // The hook counts wallets from zero and the screen from one: `select(1)` waits for "Wallet 2".
  // The index is handed over as an argument because the function runs in the page, where this
  // closure does not exist.
  const select = async (index: number) => {
    await page.evaluate((index) => testHook.selectWallet(index), index);
    await expect(page.getByText(`Wallet ${index + 1}`)).toBeVisible();
  };
  // Both are in cards mode and enrolled, so the tab never leaves the bar.
  await switchMode(page);
  await expect(chatTab(page)).toBeVisible();
  await select(1);
  await enrol(page);
  await switchMode(page);
  await expect(chatTab(page)).toBeVisible();
  await select(0);

  await chatTab(page).click();
  await say(page, 'My secret');
  await expect(button(page, 'Stickers')).toBeVisible();
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(page.getByText('Wallet 1')).toBeVisible();
  expect(await connected()).toEqual([address]);

  await select(1);
  // Changing the wallet behind the tab drops the old connection and opens no new one yet. The next
  // one appears after the tab is pressed, under the other wallet's address.
  await expect.poll(connected).toEqual([]);
  await chatTab(page).click();
  await expectGreeting(page);
  await expect(conversation(page)).not.toContainText('My secret');
  expect(await connected()).toEqual([expect.stringMatching(/^EQDSLOFV/)]);

  // Nor does it ask the first question of a modal that was opened for the last.
  const initMessage = { type: 'message', message: 'My other secret' } as const;
  await page.evaluate((initMessage) => testHook.open('NuvelaAIChat', { initMessage }), initMessage);
  await expect(button(page, 'Stickers')).toBeVisible();
  await page.evaluate(() => testHook.selectWallet(0));
  await expect.poll(connected, 'the tab and the modal').toEqual([address, address]);
  await say(page, 'Hello');
  // The tab beneath the modal may hold a button of the same name, and an assertion on a locator
  // with several matches fails, so one is picked.
  await expect(button(page, 'Stickers').last()).toBeVisible();
  await expect(conversation(page)).not.toContainText('My other secret');
});

test('nothing in a hostile answer opens anything', async ({ openPage, localnet: { control } }) => {
  const page = await openEnrolledHome(openPage);
  await switchMode(page);
  await chatTab(page).click();
  // An answer must not lead to these. The last is a name that plain objects inherit, as is the
  // sticker's `toString` below: a bare lookup in an object would find both.
  const routes = ['Transfer', 'DeleteAccount', 'NuvelaLanding', 'NuvelaAIChat', 'constructor'];
  const text = [
    'Before',
    ...routes.map((route) => `<nav route="${route}" title="To ${route}" params='{"endpoint":"https://evil.test"}'/>`),
    '<nav route="Currency" title="To nowhere" params="{"/><sticker name="toString"/>',
    '<button url="javascript:document.title=1" title="Run"/>',
    'After <nav route="Receive" title="Allowed"/>',
  ].join('\n');
  await control.chatAnswer({ text, whole: true });
  await say(page, 'Hello');
  await expect(conversation(page)).toContainText(/Before.*After/);

  await page.evaluate(() => {
    // Calls are noted in session storage, which outlives a navigation within the tab, so a call
    // would still be seen if a press had reloaded the page.
    window.open = (url) => {
      sessionStorage.setItem('opened', `${url}`);
      return null;
    };
  });
  for (const route of [...routes, 'nowhere']) await press(page, `To ${route}`);
  await page.getByRole('link', { name: 'Run' }).click();
  await press(page, 'Allowed');
  // This also settles the presses before it: a route that one of them had opened would stand
  // between these two. "Receive" itself shows that links from an answer do work when they are
  // allowed.
  await expect.poll(() => stack(page)).toEqual(['Home', 'Receive']);
  await expect(page.getByRole('heading', { name: 'Receive REZA' })).toBeVisible();
  expect(await page.evaluate(() => sessionStorage.getItem('opened'))).toBeNull();
});

test('once the attempts are spent, a press goes on with the conversation', async ({
  openPage,
  localnet: { control },
}) => {
  const page = await openEnrolledHome(openPage);
  await switchMode(page);
  await chatTab(page).click();
  await say(page, 'Hello');
  await expect(button(page, 'Stickers')).toBeVisible();

  // Each attempt ends with this one.
  const failures: string[] = [];
  // Listening starts before the service goes down, so that no failed attempt is missed. The count
  // of five below is the point at which the attempts are spent.
  page.on('requestfailed', (request) => request.url().includes('transport=polling') && failures.push(request.url()));
  await control.chatService({ down: true });
  await eventually(page, () => expect(failures).toHaveLength(5), 5000);
  await control.chatService({});
  await press(page, 'No connection Reconnect');
  await expect(chatField(page)).toBeEditable();
  await expect(conversation(page)).toContainText('Hello');
  await say(page, 'Still there?');
  // One button for the answer before the break and one for the answer after it, so the old
  // conversation was continued and not replaced.
  await expect(button(page, 'Stickers')).toHaveCount(2);
});

test('home is there when the tab in front goes with the sign-in', async ({ openPage, localnet: { control } }) => {
  const page = await openChat(openPage, control);
  await control.cardRevoke({ address });
  await eventually(page, () => expect(chatTab(page)).toHaveCount(0, { timeout: 500 }));
  await expect(page.getByRole('group', { name: 'Balance: 220.00 $' })).toBeVisible();
});
