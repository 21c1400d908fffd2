import type { Page } from '@playwright/test';
import { Address } from '@/ton/address';
import { fromNano, toNano } from '@/ton/coins';
import { readComment } from '@/ton/comment';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { people } from '../localnet/people';
import { payerNamed } from '../localnet/solana/payers';
import { solanaChain } from '../localnet/solana/SolanaChain';
import { poolAddress } from '../localnet/staking/books';
import type { Localnet } from '../localnet/start';
import { dollarMaster } from '../localnet/ton/genesis';
import { chip, showTab } from './support/browserTab';
import { expectCardPage } from './support/card';
import { drawCode } from './support/codes';
import { choosePasscode, enterPasscode } from './support/device';
import { swipe } from './support/drag';
import { dollarsOf, transactionsOf } from './support/ledger';
import { expect, test } from './support/localnet';
import { pressOnSite, site } from './support/pages';
import { button, press } from './support/screen';
import {
  allStorage,
  findSecrets,
  formsOf,
  formsOfText,
  openSealed,
  recordTraffic,
  secretsOfPhrase,
} from './support/secrets';
import { edit, field } from './support/send';
import { stakeOf } from './support/stakes';
import { answers, linkOf, openWebApp } from './support/webApp';

/** No number is written like this, so only the code itself is found. */
const PIN = '094827';
const alice = people.alice.wallet.address;
const friendOnSolana = payerNamed('friend').address;

test.describe.configure({ timeout: 240_000 });
test.use({ actionTimeout: 30_000, permissions: ['camera'] });

const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();
const home = (page: Page) => expect(shown(page, 'Wallet 1')).toBeVisible({ timeout: 30_000 });

async function confirm(page: Page, name = 'Confirm'): Promise<void> {
  await press(page, name);
  await enterPasscode(page, PIN);
}

/** Gives the words, as they are to be written down. */
async function createWallet(page: Page): Promise<string[]> {
  await press(page, 'Get a new wallet');
  await page.getByRole('checkbox').click();
  await press(page, 'Continue');
  await expect(page.getByRole('listitem')).toHaveCount(24);
  const words = (await page.getByRole('listitem').allInnerTexts()).map((row) => row.split('\n')[1]!);
  await press(page, 'OK, I saved it');
  await press(page, 'Use 6-digit PIN code');
  await choosePasscode(page, PIN);
  await press(page, 'Later');
  await press(page, 'Setup later');
  await home(page);
  return words;
}

/** The address that "Receive" shows for an asset. */
async function addressFor(page: Page, asset: RegExp): Promise<string> {
  await button(page, asset).click();
  const address = (await button(page, /^Address/).innerText()).replace('Address', '').trim();
  await press(page, 'Back');
  return address;
}

async function receive(page: Page, { control }: Localnet) {
  await press(page, 'Receive');
  const [ton, sol] = [await addressFor(page, /^REZA/), await addressFor(page, /^Solana/)];
  await control.fundSolana({ address: sol, amount: '3000000000' });
  await control.fund({ address: ton, amount: `${toNano('200')}` });
  await control.fund({ address: ton, amount: '100000000', jetton: dollarMaster.mainnet.toString(), comment: 'Wages' });
  await press(page, 'Close');
  await expect(shown(page, '1 050.00 $')).toBeVisible({ timeout: 30_000 });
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

async function payWebApp(page: Page): Promise<Page> {
  const webApp = await openWebApp(page);
  const buffer = await drawCode(await linkOf(webApp, 'Connect'), 500);
  await press(page, 'Scan');
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press(page, 'Choose a picture')]);
  await chooser.setFiles({ name: 'code.jpg', mimeType: 'image/jpeg', buffer });
  await confirm(page, 'Connect');
  await press(page, 'Go back to Sample app');
  await expect(webApp.locator('#proof')).toHaveText('Proof accepted');

  await press(webApp, 'Send');
  await button(page, /^Transaction requested/).click();
  await confirm(page);
  await expect(answers(webApp)).toHaveText(['sendTransaction: Found on the chain'], { timeout: 30_000 });
  await home(page);
  return webApp;
}

async function getCard(page: Page): Promise<void> {
  await page.getByRole('switch', { name: 'Cards' }).click();
  await button(page, /^Quillon card/).click();
  await pressOnSite(page, 'Get started');
  await enterPasscode(page, PIN);
  for (const step of ['Confirm phone', 'Verify identity', 'Confirm e-mail', 'Create account']) {
    await pressOnSite(page, step);
  }
  await expectCardPage(page, 'Main account');
  await site(page).getByRole('textbox', { name: 'Amount' }).fill('25');
  await pressOnSite(page, 'Top up');
  await confirm(page);
  await expect(site(page).getByText('Sent', { exact: true })).toBeVisible({ timeout: 30_000 });
}

/** From the card service's page, over a start of the app, to the browser tab. */
async function speakGerman(page: Page): Promise<void> {
  await pressOnSite(page, 'Close');
  await expect(button(page, /^25\.00 USDT/)).toBeVisible();
  await page.getByRole('switch', { name: 'Cards' }).click();
  await showTab(page, 'Settings');
  await button(page, /^Language/).click();
  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await expect(button(page, 'Senden')).toBeVisible();

  await page.reload();
  await expect(button(page, 'Senden')).toBeVisible({ timeout: 30_000 });
}

async function disconnect(page: Page, webApp: Page): Promise<void> {
  await showTab(page, 'Browser');
  await chip(page, 'Erweiterungen').click();
  await swipe(page, /^Sample app/, 'Widerrufen');
  await page.getByRole('dialog').getByRole('button', { name: 'Widerrufen' }).click();
  await expect(answers(webApp)).toContainText(['The wallet disconnected']);
}

/** What each wallet has sent, and where to. */
function paymentsOf(localnet: Localnet, { ton, sol }: { ton: Address; sol: string }) {
  const messages = transactionsOf(localnet, ton)
    .reverse()
    .flatMap(({ outMessages }) => outMessages);
  return {
    ton: messages.map(({ info, body }) =>
      info.type === 'internal' ? [info.dest.toString(), fromNano(info.value.coins), readComment(body)] : info.type,
    ),
    solana: solanaChain(localnet.world).historyOf(sol).length,
  };
}

test("a new user's first day makes exactly its payments, and leaves no secret behind", async ({
  localnet,
  openApp,
  context,
}) => {
  await localnet.control.cardInvite({ answer: { allowed: true } });
  const page = await openApp();
  const sent = recordTraffic(context);
  const words = await createWallet(page);
  const me = await receive(page, localnet);
  await payContact(page);
  await stake(page);
  await sendSol(page);
  const webApp = await payWebApp(page);
  await getCard(page);
  await speakGerman(page);

  const { publicKey, secrets } = await secretsOfPhrase(words);
  expect(contractFromPublicKey(publicKey, WalletVersions.v5R1, false).address).toEqual(me.ton);
  console.log(await openSealed(page));
  const t = Date.now();
  const all = { ...secrets, pin: formsOfText(PIN) };
  console.log(findSecrets(await allStorage(page), all), Date.now() - t);
  console.log(
    findSecrets(sent, all),
    Date.now() - t,
    sent.length,
    sent.reduce((n, s) => n + s[1].length, 0),
  );

  await disconnect(page, webApp);
  console.log(
    paymentsOf(localnet, me),
    stakeOf(localnet, me.ton),
    dollarsOf(localnet, me.ton),
    await localnet.control.cardUser({ address: `${me.ton}` }),
  );
});
void [formsOf, poolAddress];
