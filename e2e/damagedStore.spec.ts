/*
 * Checks that the app gets by with damaged local storage. A well-filled phone is opened once and
 * its storage copied; the app then starts from that copy again and again, with all but the vital
 * records damaged in one way each time. The last start has the vital records and one stale
 * selection, and there the wallet must still show its phrase and pay.
 */
import { people } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { enterPasscode } from './support/device';
import { openFullPhone } from './support/fullPhone';
import { expect, test } from './support/localnet';
import { press, stack } from './support/screen';
import { pay } from './support/send';

/** The wallets, what opens them, and whether their words are on paper. */
const isVital = (key: string) => /\/(app_state|ton-storage-|backup_)/.test(key);

/**
 * From `{"a":12}`, half of the text is `{"a"`, which no longer parses, while quoting the numbers
 * gives `{"a":"12"}`, which parses with a wrong type. `-1e400` is valid JSON too, and is read as
 * minus infinity.
 */
const ways: Record<string, (text: string) => string> = {
  'an empty text': () => '',
  'half of the text': (text) => text.slice(0, text.length / 2),
  'another record': () => '{"a":[null,{}]}',
  'another list': () => '[7,null,"a",{}]',
  'a number': () => '-1e400',
  'texts in place of numbers': (text) => text.replace(/\d+/g, '"$&"'),
};

test('whatever else is damaged or lost on a phone, it starts, opens its wallet and pays', async ({
  localnet,
  openPage,
}) => {
  test.setTimeout(180_000);
  const page = await openFullPhone(localnet, openPage);
  const app = page.url();
  const whole = await page.evaluate(() => Object.entries(localStorage));
  // Beside the app: it would write on.
  await page.route('**/nowhere', (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  // Local storage belongs to the origin, so a blank page on another path can replace the records.
  const startWith = async (store: [string, string][]) => {
    await page.goto(new URL('/nowhere', app).href);
    await page.evaluate((store) => {
      localStorage.clear();
      for (const [key, text] of store) localStorage.setItem(key, text);
    }, store);
    await page.goto(app);
    await expect(page.getByText('Wallet 1')).toBeVisible();
    expect(await stack(page)).toEqual(['Home']);
  };

  for (const [name, damage] of Object.entries(ways)) {
    await test.step(name, () => startWith(whole.map(([key, text]) => [key, isVital(key) ? text : damage(text)])));
  }
  // A hardware wallet was in use, and is no longer known.
  await startWith([...whole.filter(([key]) => isVital(key)), ['quillon/default/app_ledger_selected', 'EQ']]);
  await page.evaluate(() => testHook.open('WalletBackup'));
  await press(page, 'Use 4-digit PIN code');
  await enterPasscode(page, '1234');
  // Holds the words to their order and count; what stands before a word in its item is left open.
  await expect(page.getByRole('listitem')).toHaveText(samplePhrase.split(' ').map((word) => new RegExp(`${word}$`)));
  await page.evaluate(() => testHook.replaceAll('Home'));
  await pay(page, { to: `${people.alice.wallet.address}`, amount: '1' });
});
