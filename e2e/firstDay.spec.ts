/*
 * Plays a new user's first day in one long test against a local network: create a wallet, receive,
 * pay a contact, stake, send SOL, deal with two sites, get a card, change the language and
 * disconnect. The steps build on each other's screens and balances, so their order matters.
 * Afterwards the chains are compared with the exact list of expected payments. Storage and
 * recorded traffic are searched for the phrase, PIN, keys and tokens in several written forms.
 * Last, known values are planted and searched for, to prove that the search can find something.
 */
import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { fromBase64, fromHex, utf8 } from '@/ton/bytes';
import { toNano } from '@/ton/coins';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleNotes } from '../localnet/browser/catalogue';
import { appOrigin } from '../localnet/hosts';
import { people } from '../localnet/people';
import { payerNamed } from '../localnet/solana/payers';
import { solanaChain } from '../localnet/solana/SolanaChain';
import { poolAddress } from '../localnet/staking/books';
import type { Localnet } from '../localnet/start';
import { dollarMaster } from '../localnet/ton/genesis';
import { dollarsOf, dollarWallet, sentBy } from '../src/testing/onChain';
import { chip, revoke, showTab } from './support/browserTab';
import { expectCardPage } from './support/card';
import { choosePasscode, enterPasscode } from './support/device';
import { expect, test } from './support/localnet';
import { pressOnSite, site } from './support/pages';
import { button, press } from './support/screen';
import {
  allStorage,
  findSecrets,
  formsOf,
  formsOfPhrase,
  formsOfText,
  keysOfPasscode,
  openSealed,
  type Places,
  plantControls,
  recordTraffic,
  type Secrets,
  secretsOfPhrase,
} from './support/secrets';
import { confirmPayment, edit, field } from './support/send';
import { stakeOf } from './support/stakes';
import { answers, linkOf, openWebApp, scan } from './support/webApp';
import { readWords } from './support/words';

/** No number is written like this, so only the code itself is found. */
const PIN = '094827';
const alice = people.alice.wallet.address;
const friendOnSolana = payerNamed('friend').address;

// A minute on a quiet machine.
test.describe.configure({ timeout: 400_000 });
test.use({ permissions: ['camera'] });

/**
 * The same text can be in the page more than once, also where it is hidden, so this takes the
 * first copy that can be seen.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();
/**
 * Also used right after payments, hence the longer wait.
 */
const home = (page: Page) => expect(shown(page, 'Wallet 1')).toBeVisible({ timeout: 30_000 });

const confirm = (page: Page, name?: string) => confirmPayment(page, { pin: PIN, name });

/** Gives the words, as they are to be written down, and what is stored while they are shown. */
async function createWallet(page: Page): Promise<{ words: string[]; kept: Places }> {
  await press(page, 'Get a new wallet');
  await page.getByRole('checkbox').click();
  await press(page, 'Continue');
  const words = await readWords(page);
  // Taken while the words are on the screen and before a PIN exists to seal anything with. A
  // phrase written down in the clear at this stage would be missed by a look at the end alone.
  const kept = await allStorage(page);
  await press(page, 'OK, I saved it');
  await press(page, 'Use 6-digit PIN code');
  await choosePasscode(page, PIN);
  // This and the next press decline two further offers, so the wallet is protected by the PIN
  // alone.
  await press(page, 'Later');
  await press(page, 'Setup later');
  await home(page);
  return { words, kept };
}

/** The address that "Receive" shows for an asset. */
async function addressFor(page: Page, asset: RegExp): Promise<string> {
  await button(page, asset).click();
  const text = await button(page, /^Address/).innerText();
  // The screen shows non-breaking hyphens, so that an address isn't split there. The address
  // itself has plain ones and would not parse otherwise.
  const address = text.replace('Address', '').replaceAll('\u2011', '-').trim();
  await press(page, 'Back');
  return address;
}

async function receive(page: Page, { control }: Localnet) {
  await press(page, 'Receive');
  // The two addresses are read one after the other, as both use the same screen.
  const [ton, sol] = [await addressFor(page, /^REZA /), await addressFor(page, /^Solana/)];
  // Amounts are in the smallest units: 3000000000 lamports are 3 SOL, and with six decimals
  // 100000000 units below are 100 dollars.
  await control.fundSolana({ address: sol, amount: '3000000000' });
  await control.fund({ address: ton, amount: `${toNano('200')}` });
  await control.fund({ address: ton, amount: '100000000', jetton: dollarMaster.mainnet.toString(), comment: 'Wages' });
  await press(page, 'Close');
  await expect(shown(page, '1 050.00 $')).toBeVisible({ timeout: 30_000 });
  // Parsed, so that later comparisons don't depend on which written form the screen uses.
  return { ton: Address.parse(ton), sol };
}

async function payContact(page: Page): Promise<void> {
  await showTab(page, 'Settings');
  await press(page, 'Contacts');
  await press(page, 'Add Contact');
  await field(page, 'Name (required)').fill('Alice');
  await field(page, 'Wallet address (required)').fill(alice.toString({ bounceable: false }));
  await press(page, 'Save');
  await expect(page.getByRole('heading', { name: 'Alice' })).toBeVisible();
  // One press closes the contact, the next one the list under it.
  await press(page, 'Close');
  await press(page, 'Close');

  await showTab(page, 'Home');
  await press(page, 'Send');
  await press(page, 'Address book');
  await button(page, /^Alice/).click();
  await press(page, 'Save');
  await edit(page, 'Amount', '12.5');
  await edit(page, 'Message (optional)', 'Lunch');
  await press(page, 'Continue');
  await confirm(page);
  await home(page);

  await showTab(page, 'History');
  // The pattern wants the name "Alice" in the line, so the history must have matched the address
  // with the saved contact.
  await button(page, /^Sent -12\.5 REZA Alice .* Lunch$/).click();
  await expect(shown(page, '-12.500000000 REZA')).toBeVisible();
  await press(page, 'Close');
}

async function stake(page: Page): Promise<void> {
  await showTab(page, 'Home');
  await button(page, /Earn up to .* with REZA/).click();
  await button(page, /^Nominators 1/)
    .first()
    .click();
  await press(page, 'Top Up');
  await field(page, 'Amount').fill('60');
  await press(page, 'Continue');
  await confirm(page);
  // Of the 60 sent, 59.75 count as stake: 0.25 goes to the pool's costs. The end of the test
  // checks both figures on the chain.
  await expect(shown(page, '59.75 REZA')).toBeVisible({ timeout: 30_000 });
  await press(page, 'Back');
  await press(page, 'Back');
}

async function sendSol(page: Page): Promise<void> {
  await press(page, 'Send');
  await field(page, 'Wallet address or domain').fill(friendOnSolana);
  await press(page, 'Save');
  await edit(page, 'Amount', '0.5');
  await press(page, 'Continue');
  await confirm(page);
  await home(page);
}

async function payWebApp(page: Page, webApp: Page): Promise<void> {
  await scan(page, await linkOf(webApp, 'Connect'));
  await confirm(page, 'Connect');
  await press(page, 'Back');
  // The site has checked the signed proof by now. Its request for a payment comes only after that.
  await expect(webApp.locator('#proof')).toHaveText('Proof accepted');

  await press(webApp, 'Send');
  // The request reaches the wallet through the connection just made, and waits there as a button.
  await button(page, /^Transaction requested/).click();
  await confirm(page);
  // The site answers only once it has found the payment on the chain, so this also waits for the
  // transfer to go through.
  await expect(answers(webApp)).toHaveText(['sendTransaction: Found on the chain'], { timeout: 30_000 });
  await home(page);
}

/** At a site that asks for a key of its own. */
async function signIn(page: Page, notes: Page): Promise<void> {
  await notes.goto(sampleNotes.url);
  // The link's visible text is the connect link itself, which is what the wallet scans.
  await scan(page, await notes.getByRole('link', { name: /^ton:/ }).innerText());
  // The box has to be ticked before the wallet goes on to "Connect".
  await page.getByRole('checkbox').click();
  await confirm(page, 'Connect');
  await expect(site(page).getByRole('status')).toHaveText('Domain signature accepted');
  await press(page, 'Back');
  await home(page);
}

async function getCard(page: Page): Promise<void> {
  await page.getByRole('switch', { name: 'Cards' }).click();
  await button(page, /^Quillon card/).click();
  await pressOnSite(page, 'Get started');
  await enterPasscode(page, PIN);
  // The site shows these steps one after another, so their order is fixed.
  for (const step of ['Confirm phone', 'Verify identity', 'Confirm e-mail', 'Create account']) {
    await pressOnSite(page, step);
  }
  await expectCardPage(page, 'Main account');
  // 25 of the 100 dollars received. The balances at the end, 75 and 25, rest on this figure.
  await site(page).getByRole('textbox', { name: 'Amount' }).fill('25');
  await pressOnSite(page, 'Top up');
  await confirm(page);
  await expect(site(page).getByText('Sent', { exact: true })).toBeVisible({ timeout: 30_000 });
}

/** From the card service's page, over a start of the app, to the browser tab. */
async function speakGerman(page: Page): Promise<void> {
  await pressOnSite(page, 'Close');
  await expect(button(page, /^25\.00 USDT/)).toBeVisible();
  // Turns the cards off again, which brings the usual home screen back.
  await page.getByRole('switch', { name: 'Cards' }).click();
  await showTab(page, 'Settings');
  await button(page, /^Language/).click();
  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await expect(button(page, 'Senden')).toBeVisible();

  // The language is checked again after a reload, which shows that it was saved. The searches that
  // follow then look at a device whose app has been started twice.
  await page.reload();
  await expect(button(page, 'Senden')).toBeVisible({ timeout: 30_000 });
}

async function disconnect(page: Page, webApp: Page): Promise<void> {
  // The labels below are German, so this works only after speakGerman.
  await showTab(page, 'Browser');
  await chip(page, 'Erweiterungen').click();
  await revoke(page, 'Sample app', 'Widerrufen', 'Sample app den Zugriff entziehen');
  await expect(answers(webApp)).toContainText(['The wallet disconnected']);
}

/** The device's key, the secrets that the app has sealed with it by now, and the token of the card service. */
async function madeSecrets(
  page: Page,
): Promise<Record<'deviceKey' | 'session' | 'domainKey' | 'cardToken', Uint8Array[]>> {
  const { deviceKey, texts } = await openSealed(page);
  const sealed = texts.join('\n');
  // Collects what the pattern's group has captured, without the text around it. The results are
  // turned into bytes afterwards, from hex, base64 or plain text, so that one function can produce
  // the written forms to look for.
  const all = (pattern: RegExp) => [...sealed.matchAll(pattern)].map(([, text]) => text!);
  return {
    deviceKey: [deviceKey],
    session: all(/"secretKey":"(\w+)"/g).map(fromHex),
    domainKey: all(/"secret":"([^"]+)"/g).map(fromBase64),
    cardToken: all(/"(card-token-\w+)"/g).map(utf8.encode),
  };
}

// Follows the user through the day, then checks secrets and payments.
test("a new user's first day makes exactly its payments, and leaves no secret in the clear", async ({
  localnet,
  openApp,
  context,
}) => {
  // Set before the app opens, so that the offer of a card is there when the app asks for it.
  await localnet.control.cardInvite({ answer: { allowed: true } });
  const page = await openApp();
  // Recording starts before the wallet exists, so nothing sent since the words were made can
  // escape the search.
  const sent = recordTraffic(context);
  const { words, kept } = await createWallet(page);
  const me = await receive(page, localnet);
  await payContact(page);
  await stake(page);
  await sendSol(page);
  // This page stays connected until the end, where the wallet disconnects from it. The second one
  // below is sent on to the other site.
  const webApp = await openWebApp(page);
  await payWebApp(page, webApp);
  await signIn(page, await openWebApp(page));
  await getCard(page);
  await speakGerman(page);

  const { publicKey, secrets: ofPhrase } = await secretsOfPhrase(words);
  // The address worked out from the words alone equals the one on the screen, so the words shown
  // really restore this wallet.
  expect(contractFromPublicKey(publicKey, WalletVersions.v5R1, false).address).toEqual(me.ton);
  // The card token is kept apart, since one service may receive it. The other secrets may go
  // nowhere.
  const { cardToken, ...made } = await madeSecrets(page);
  // Guards the search: if a pattern found nothing, there would be nothing to look for and the
  // checks below would pass without meaning.
  expect([made.session, made.domainKey, cardToken].map(({ length }) => length)).toEqual([1, 1, 1]);
  const secrets: Secrets = {
    ...ofPhrase,
    ...(await keysOfPasscode(page, PIN)),
    pin: formsOfText(PIN),
    ...Object.fromEntries(Object.entries(made).map(([name, keys]) => [name, keys.flatMap(formsOf)])),
  };
  const token = { cardToken: cardToken.flatMap(formsOf) };
  // Turns ws into http and wss into https, so that a socket to the card service counts as that
  // service too.
  const isCardService = ([place]: Places[number]) =>
    [appOrigin('card'), appOrigin('cardApi')].some((origin) => place.replace(/^ws/, 'http').startsWith(origin));
  // Looks for the secrets everywhere, but for the card token only outside the card service.
  const find = (places: Places) => [
    ...findSecrets(places, secrets),
    ...findSecrets(
      places.filter((place) => !isCardService(place)),
      token,
    ),
  ];
  // Covers the moment when the words were shown and the state at the end of the day, with the site
  // still connected.
  expect(find([...kept, ...(await allStorage(page))])).toEqual([]);

  await disconnect(page, webApp);
  const { accounts } = await localnet.control.cardUser({ address: `${me.ton}` });
  // The whole list is compared, in order, so one payment too many or sent twice would fail too.
  // The last entry goes to the user's own dollar wallet: tokens are moved by a message to that
  // contract, and the 0.1 pays for its work.
  expect(sentBy(localnet, me.ton)).toEqual([
    { to: `${alice}`, amount: toNano('12.5'), comment: 'Lunch' },
    { to: `${poolAddress('mainnet', 'nominators1')}`, amount: toNano('60'), comment: null },
    { to: `${alice}`, amount: toNano('1.5'), comment: 'Sample order' },
    { to: `${dollarWallet(localnet, me.ton)}`, amount: toNano('0.1'), comment: null },
  ]);
  expect(stakeOf(localnet, me.ton).pendingDeposit).toBe(toNano('59.75'));
  // With six decimals: 100 dollars received less 25 for the card leave 75, and the card account
  // holds the 25.
  expect([me.ton, Address.parse(accounts[0]!.address)].map((owner) => dollarsOf(localnet, owner))).toEqual([
    75_000_000n,
    25_000_000n,
  ]);
  const solana = solanaChain(localnet.world);
  // Two entries in the history: the 3 SOL that came in and the 0.5 SOL that went out, which are
  // 500000000 lamports.
  expect([solana.historyOf(me.sol).length, solana.balance(friendOnSolana)]).toEqual([2, 500_000_000n]);

  // Searched once more, as disconnecting has changed what is stored.
  expect(find(await allStorage(page))).toEqual([]);
  expect(find(sent)).toEqual([]);
  // The token must turn up in the traffic to its own service. An empty result would mean that the
  // recording or the search is blind.
  expect(findSecrets(sent, token)).not.toEqual([]);

  // The same search finds what lies and leaves in the open.
  const control = Uint8Array.from({ length: 32 }, (_, index) => (index * 89 + 251) % 256);
  const run = ['abandon', 'ability', 'able', 'about'];
  const service = appOrigin('service');
  const socket = `${service.replace('http', 'ws')}/solana/mainnet/account/${me.sol}/ws`;
  await plantControls(page, control, run, { server: service, socket });
  const controls = { control: formsOf(control), words: formsOfPhrase(run) };
  // Keeps only the name and the place of a hit, which stand before the first colon followed by a
  // space.
  const found = findSecrets([...(await allStorage(page)), ...sent], controls).map((hit) => hit.split(': ')[0]);
  // Both sides are sorted, as the order of hits doesn't matter. The list is exact: a place that
  // the search misses fails here, and so does one it reports wrongly.
  expect(found.sort()).toEqual(
    [
      'control in quillon/error-logs/control',
      'control in control',
      `control in control/${new URL(page.url()).origin}/`,
      'control in control/items/control',
      'control in cookie 127.0.0.1 control',
      ...['url', 'header', 'body'].map((way) => `control in ${service}/${way}`),
      `words in ${service}/words`,
      `control in ${socket}`,
      `words in ${socket}`,
    ].sort(),
  );
});
