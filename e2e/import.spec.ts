/*
 * Drives the import of wallets by recovery words: typing and pasting into 24 numbered fields,
 * choosing among the wallets found, and what home shows afterwards. `openWords` walks there from
 * the welcome page, while `openImport` opens the form directly through `testHook`. Where balances
 * matter, the tests fund addresses and hold or break the servers' answers before the words are
 * entered, because those answers decide which wallet opens. `restore` runs the whole way to home
 * and can be told what to wait for before it accepts the choice.
 */
import type { Page } from '@playwright/test';
import { pbkdf2Sha512 } from '@/platform/pbkdf2.web';
import { toNano } from '@/ton/coins';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { choosePasscode, fillDevice } from './support/device';
import { addressForms, search } from './support/leftovers';
import { expect, test } from './support/localnet';
import { phrase } from './support/phrase';
import { button, eventually, press, stack } from './support/screen';

// `paste` writes to the clipboard from inside the page, which the browser refuses without these
// permissions.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

/**
 * Fields are named by their number alone. Without `exact`, a search for 1 would also match 10 to
 * 19 and 21.
 */
const field = (page: Page, number: number) => page.getByRole('textbox', { name: `${number}`, exact: true });

async function closeAlert(page: Page) {
  await press(page, 'OK');
  // Waits until the alert is gone, so that the next click or key reaches the page beneath.
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

async function paste(page: Page, number: number, text: string) {
  // The text goes through the real clipboard and a key press, so the form gets a true paste event.
  // Filling the field would pass by the code that spreads a phrase over the fields.
  await page.evaluate((text) => navigator.clipboard.writeText(text), text);
  await field(page, number).click();
  await page.keyboard.press('Control+V');
}

async function openImport(openPage: (name: string) => Promise<Page>): Promise<Page> {
  const page = await openPage('app');
  // The first page must be on the stack before the import is put on top of it, since tests go back
  // or expect the form to close onto it.
  await expect.poll(() => stack(page)).toHaveLength(1);
  await page.evaluate(() => testHook.open('WalletImport'));
  return page;
}

/**
 * Matches every checkbox on the page, so it stands for wallets only once the choice is shown; the
 * page before the words has a checkbox too.
 */
const rows = (page: Page) => page.getByRole('checkbox');

/** From "Welcome". */
async function openWords(page: Page): Promise<void> {
  await press(page, 'I already have one');
  await press(page, 'Enter recovery words');
  await page.getByRole('checkbox').click();
  await press(page, 'Continue');
}

/** Whoever restores a wallet takes what is ticked, here once something is `known`. */
async function restore(page: Page, text: string, known?: Promise<unknown>): Promise<void> {
  await openWords(page);
  await paste(page, 1, text);
  await press(page, 'Continue');
  await expect(rows(page)).toHaveCount(2);
  // The ticks may still change while balances are being read, so `known` is awaited after the rows
  // appear and before they are accepted. Callers create the promise before the import begins, so
  // an early answer is not missed. Without `known` this passes at once.
  await known;
  await press(page, 'Continue');
  await choosePasscode(page, '1234');
  await press(page, 'Later');
  await press(page, 'Setup later');
}

for (const colorScheme of ['light', 'dark'] as const) {
  test.describe(colorScheme, () => {
    test.use({ colorScheme });

    test('brings in the chosen wallet of a pasted phrase', async ({ openPage }, info) => {
      const page = await openPage('app');
      await openWords(page);
      await paste(page, 1, samplePhrase);
      // Pasting into field 1 fills all fields and leaves the focus in the last one.
      await expect(field(page, 24)).toBeFocused();
      await expect(field(page, 24)).toHaveValue('lobster');
      await expect(page.getByRole('button', { name: 'Continue' })).toBeInViewport({ ratio: 1 });
      await page.screenshot({ path: info.outputPath('words.png') });
      await press(page, 'Continue');

      await expect(page.getByRole('heading', { name: 'Choose wallets to add' })).toBeVisible();
      // Label and balance run together in the text: `W5` and 250, then `v4R2` and 12.5.
      await expect(rows(page)).toHaveText([/^UQ.*W5250 REZA$/, /^UQ.*v4R212.5 REZA$/]);
      await page.screenshot({ path: info.outputPath('wallets.png') });
      // Both rows start ticked, so this click takes the W5 wallet out. Home then shows the 12.5 of
      // the other one.
      await rows(page).first().click();
      await press(page, 'Continue');
      await choosePasscode(page, '1234');
      await press(page, 'Later');
      await press(page, 'Setup later');
      await button(page, 'Savings').first().click();
      await expect(page.getByText(/^12\.50? REZA$/)).toBeVisible();
      await page.clock.runFor(60_000);
      // After a minute of the app's timers, no form of the address that was left out may turn up
      // in what `search` looks through.
      expect(await search(page, { ofOther: addressForms(sampleWallets.v5R1.wallet.address) })).toEqual([]);
    });
  });
}

/**
 * Derives the address from the phrase in the test itself, so a wallet can be funded before the app
 * has ever seen the words.
 */
const ofPhrase = async (version: WalletVersions) => {
  const { publicKey } = await mnemonicToKeyPair(phrase.split(' '), pbkdf2Sha512);
  return `${contractFromPublicKey(publicKey, version, false).address}`;
};

test.describe('a restored wallet opens where its money is', () => {
  // The v5R1 wallet holds 200 in both cases. With 0 in v4R2 the first opens, at 500.00 $, which
  // makes 2.50 $ a coin; with 300 in v4R2 the second opens, at 300 × 2.50 = 750.00 $.
  for (const [name, v4, worth] of [
    ['Wallet 1', '0', '500.00 $'],
    ['Wallet 2', '300', '750.00 $'],
  ] as const) {
    test(`in ${name}`, async ({ localnet: { control }, openPage }, info) => {
      await control.fund({ address: await ofPhrase(WalletVersions.v5R1), amount: `${toNano('200')}` });
      await control.fund({ address: await ofPhrase(WalletVersions.v4R2), amount: `${toNano(v4)}` });
      const page = await openPage('app');
      await restore(page, phrase);
      await expect(page.getByText(name)).toBeVisible();
      await expect(page.getByText(worth).first()).toBeVisible();
      await page.screenshot({ path: info.outputPath('home.png') });
    });
  }

  test('in Wallet 1 while no server tells', async ({ localnet: { control }, openPage }) => {
    await control.fund({ address: await ofPhrase(WalletVersions.v4R2), amount: `${toNano('300')}` });
    // Answers are held back, not refused, until `times: 0` lets them through. All the money is in
    // v4R2, yet Wallet 1 opens because nothing is known of it.
    await control.hold({ path: '/block', times: 1e6 });
    const page = await openPage('app');
    const word = page.getByText('Check your internet connection');
    await restore(page, phrase, word.waitFor());
    await expect(page.getByText('Wallet 1')).toBeVisible();
    await eventually(page, () => expect(word).toBeVisible({ timeout: 100 }));
    await control.hold({ path: '/block', times: 0 });
    await eventually(page, () => expect(word).toHaveCount(0, { timeout: 100 }));
  });

  test('also where the first answer fails', async ({ localnet: { control }, openPage }) => {
    const address = await ofPhrase(WalletVersions.v4R2);
    await control.fund({ address, amount: `${toNano('300')}` });
    const page = await openPage('app');
    let refused = 0;
    // `refused++` yields 0 for the first request, which is aborted, and a positive number for each
    // later one, which goes on to the server.
    await page.route(new RegExp(`${address}/lite$`), (route) => (refused++ ? route.continue() : route.abort()));
    // Listening starts before the import, and `restore` goes on only after a good answer for this
    // address. Otherwise the choice could be accepted on the failed reading.
    const second = page.waitForResponse((answer) => answer.ok() && answer.url().endsWith(`${address}/lite`));
    await restore(page, phrase, second);
    await expect(page.getByText('Wallet 2')).toBeVisible();
  });
});

test('completes words, and keeps them all when one is wrong', async ({ openPage }) => {
  const page = await openImport(openPage);
  const suggestions = page.getByRole('button').filter({ hasNotText: 'Continue' });
  await field(page, 1).click();
  await page.keyboard.type('hos');
  await expect(suggestions.filter({ hasText: /^hos/ })).toHaveText(['host', 'hospital']);
  // Enter takes `hospital`, although `host` is listed before it.
  await page.keyboard.press('Enter');
  await expect(field(page, 1)).toHaveValue('hospital');
  await expect(field(page, 2)).toBeFocused();
  await page.keyboard.type('ab');
  await expect(suggestions.filter({ hasText: /^ab/ })).toHaveText(['ability', 'abandon', 'able']);
  await press(page, 'able');
  await expect(field(page, 2)).toHaveValue('able');

  await expect(field(page, 3)).toBeFocused();
  // No word is offered for `zz`, so Enter marks the field and keeps the focus there. The next key
  // takes the mark away.
  await page.keyboard.type('zz');
  await page.keyboard.press('Enter');
  await expect(field(page, 3)).toHaveAttribute('aria-invalid', 'true');
  await expect(field(page, 3)).toBeFocused();
  await page.keyboard.type('z');
  await expect(field(page, 3)).not.toHaveAttribute('aria-invalid', 'true');

  await field(page, 3).fill('');
  const wrong = samplePhrase.replace('lobster', 'loan');
  // Capitals and line breaks must not matter, nor must the field: a full phrase pasted into field
  // 3 still fills from field 1, in lower case.
  await paste(page, 3, wrong.toUpperCase().replaceAll(' ', '\n'));
  await page.keyboard.press('Enter');
  await expect(page.getByText('Incorrect words')).toBeVisible();
  await closeAlert(page);
  const texts = page.getByRole('textbox');
  await expect
    .poll(() => texts.evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value)))
    .toEqual(wrong.split(' '));
  await field(page, 24).fill('Lob');
  // A single Enter both completes `Lob` to the last word and sends the phrase, whose other 23
  // words were kept after the alert.
  await page.keyboard.press('Enter');
  await expect(rows(page)).toHaveCount(2);
});

test('takes a phrase from a table, and from a numbered note', async ({ openPage }) => {
  const page = await openImport(openPage);
  await paste(page, 1, samplePhrase.replaceAll(' ', '\t'));
  await press(page, 'Continue');
  await expect(rows(page)).toHaveCount(2);
  // Back to empty fields.
  await page.evaluate(() => testHook.back());
  await expect(field(page, 1)).toHaveValue('');

  // Gives `1. word`, `2. word` and so on, one to a line; the numbers and dots must not end up in
  // the fields.
  const note = samplePhrase.split(' ').map((word, index) => `${index + 1}. ${word}\n`);
  await paste(page, 1, note.join(''));
  await page.keyboard.press('Enter');
  await expect(rows(page)).toHaveCount(2);
});

test('shows the field in hand while somebody types fast above a keyboard', async ({ openPage }) => {
  const page = await openImport(openPage);
  await field(page, 1).click();
  await field(page, 7).click();
  // What is left above the keyboard.
  await page.setViewportSize({ width: 390, height: 480 });
  await expect(field(page, 7)).toBeInViewport({ ratio: 1 });
  await field(page, 1).click();
  for (const [index, word] of samplePhrase.split(' ').entries()) {
    await expect(field(page, index + 1)).toBeFocused();
    await expect(field(page, index + 1)).toBeInViewport({ ratio: 1 });
    await page.keyboard.type(word);
    // Enter accepts the word and moves the focus on, which the next turn checks before it types.
    // After word 24 it sends the phrase.
    await page.keyboard.press('Enter');
  }
  await expect(rows(page)).toHaveCount(2);
});

test('offers only what is missing, and shows no balance that it could not read', async ({ openPage }) => {
  await fillDevice(openPage, { wallets: [{ phrase }, { phrase: samplePhrase }] });
  const page = await openImport(openPage);
  let refused = 0;
  const readsBalance = new RegExp(`/block/\\d+/${sampleWallets.v4R2.wallet.address}/lite$`);
  await page.route(readsBalance, (route) => {
    refused++;
    return route.abort();
  });
  await paste(page, 1, samplePhrase);
  await press(page, 'Continue');
  await expect(rows(page)).toHaveText([/v4R2/]);
  // Makes sure that a balance was really asked for and refused, so the `~` checked below stands
  // for a failed reading.
  await expect.poll(() => refused).toBeGreaterThan(0);
  // Unticks the only row, so Continue has nothing to add and must say so.
  await rows(page).click();
  await press(page, 'Continue');
  await expect(page.getByText('No wallet version selected')).toBeVisible();
  await closeAlert(page);
  await expect(rows(page)).toHaveText([/~ REZA$/]);
  const note = page.getByText('Check your internet connection');
  await eventually(page, () => expect(note).toBeVisible({ timeout: 500 }));
  // From here requests get through again, and the note has to go without anybody pressing a
  // button.
  await page.unroute(readsBalance);
  await eventually(page, () => expect(note).toHaveCount(0));
});

test('closes when the app has all wallets of the phrase', async ({ openPage }) => {
  // One wallet for each known version leaves nothing to offer, so the form closes instead of
  // showing an empty choice.
  await fillDevice(openPage, { wallets: Object.values(WalletVersions).map((version) => ({ phrase, version })) });
  const page = await openImport(openPage);
  await paste(page, 1, phrase);
  await press(page, 'Continue');
  await expect.poll(() => stack(page)).toEqual(['Home']);
});
