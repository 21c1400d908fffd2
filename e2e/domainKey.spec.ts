/*
 * Takes a test page with a domain key through what it can ask of the wallet: a configuration, a
 * signature and a payment. The device is filled before the app opens, and the key is made in the
 * settings of the `DevDAppWebView` screen. From then on buttons on the page are pressed in turn,
 * some requests being turned down and some approved, and the page's own answer is read each time.
 */
import { toNano } from '@/ton/coins';
import { people } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { received } from '../src/testing/onChain';
import { enterPasscode, fillDevice } from './support/device';
import { expect, test } from './support/localnet';
import { answerIn, pressOnSite } from './support/pages';
import { phrase } from './support/phrase';
import { button, press, stack } from './support/screen';
import { confirmPayment } from './support/send';
import { close } from './support/settings';
import { approve } from './support/webApp';

test('a page with a domain key gets a configuration, a signature and a payment', async ({ openPage, localnet }) => {
  test.setTimeout(180_000);
  // The first wallet signs and pays. The second is there to be switched to while a request is
  // open.
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }, { phrase }] });
  const page = await openPage('app');
  await expect(button(page, 'Receive')).toBeVisible();
  await page.evaluate(() => testHook.open('DevDAppWebView'));
  await press(page, 'Settings');
  await page.getByRole('tab', { name: 'quillon-x' }).click();
  await button(page, /^Create Domain key/).click();
  await enterPasscode(page, '1234');
  await expect(page.getByText('Exists')).toBeVisible();
  await press(page, 'Save');

  // The stack is checked as well as the answer: nothing may be left above the page, where it would
  // cover the next button.
  const expectAnswer = async (text: string) => {
    await expect(answerIn(page, 'quillon-x')).toContainText(text, { timeout: 30_000 });
    await expect.poll(() => stack(page)).toEqual(['Home', 'DevDAppWebView']);
  };
  await pressOnSite(page, 'Verify configuration');
  await expectAnswer('{"ok":true}');

  await pressOnSite(page, 'Sign');
  for (const text of ['I have read the test page', '127.0.0.1:4404']) await expect(page.getByText(text)).toBeVisible();
  await expect(page.getByRole('group', { name: 'From' })).toContainText('Wallet 1');
  // Closing without approval is an answer too: the page hears `rejected` and isn't left waiting.
  await close(page);
  await expectAnswer('{"state":"rejected","result":null}');

  await pressOnSite(page, 'Sign');
  await approve(page, 'Sign');
  await expectAnswer('"state":"sent"');
  await pressOnSite(page, 'Verify signature');
  await expectAnswer('{"ok":true}');

  await pressOnSite(page, 'Transfer');
  await expect(button(page, 'Continue')).toBeVisible();
  // A change of wallet ends the open request, and the page hears `rejected` although nobody closed
  // anything.
  await page.evaluate(() => testHook.selectWallet(1));
  await expectAnswer('{"state":"rejected","result":null}');
  await page.evaluate(() => testHook.selectWallet(0));

  await pressOnSite(page, 'Transfer');
  await press(page, 'Continue');
  await confirmPayment(page);
  await expectAnswer('"state":"sent"');
  // Exactly one payment, so the transfer that was cut off above has sent nothing.
  await expect.poll(() => received(localnet, people.alice.wallet.address, 'From the test page')).toEqual([toNano('1')]);

  // Whoever backs out too late stands before the filled send screen, and can't see what the page has heard.
  await localnet.control.pace({ ms: 0 });
  await pressOnSite(page, 'Transfer');
  await press(page, 'Continue');
  // Listens before the confirmation, or a quick response could be missed.
  const posted = page.waitForResponse(/\/send$/);
  await confirmPayment(page);
  await posted;
  // The payment has been posted by now, so going back can't recall it, and the page must hear
  // `sent` in the end.
  await press(page, 'Back');
  await expect(button(page, 'Continue')).toBeVisible();
  await localnet.control.pace();
  await expect(page.getByText('Your transfer went through')).toBeVisible({ timeout: 30_000 });
  await press(page, 'OK');
  await close(page);
  await expectAnswer('"state":"sent"');
});
