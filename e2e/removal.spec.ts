/*
 * Takes wallets off the device, by disconnecting or by deleting, and checks what stays behind in
 * storage, on the servers and on the chain. For the thorough cases `tracesOf` and `useFully`
 * together give the traces to look for, and `expectNothingLeft` must find each of them before the
 * wallet goes and none afterwards. The deleting tests first sweep the coins to Alice and keep the
 * wallet whenever something is left in it or the outcome is unclear. Faults set on the localnet
 * last until they are lifted, so the order of steps matters throughout.
 */
import type { Page } from '@playwright/test';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { people, sampleWallets } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { solanaPeople } from '../localnet/solana/seed';
import { memberOf } from '../localnet/staking/nominator';
import { booksOf } from '../localnet/staking/pools';
import type { Localnet } from '../localnet/start';
import { contractCode } from '../localnet/ton/codes';
import { placeOrder } from '../src/testing/exchange';
import { accountOf, dollarWallet, received, transactionsOf } from '../src/testing/onChain';
import { enrol } from './support/card';
import {
  answerDevice,
  choosePasscode,
  type Device,
  enterPasscode,
  enterWrongPasscode,
  fillDevice,
  leaveFor,
  setVisibility,
  stored,
} from './support/device';
import { connectAgain, openLedgerHome, pressOnLedger } from './support/hardware';
import { addressForms, everythingStored, search, type Traces, tracesOf } from './support/leftovers';
import { expect, test } from './support/localnet';
import { phrase, phraseWallet } from './support/phrase';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment, expectHome, field, pay } from './support/send';
import { openSettings, visibleText } from './support/settings';
import { approve, connect, openWebApp } from './support/webApp';
import { readWords } from './support/words';

/**
 * No version is given, which makes this the W5 wallet. It shares its phrase, and so its key, with
 * `v4`; only the addresses differ.
 */
const w5 = { phrase: samplePhrase };
const v4 = { phrase: samplePhrase, version: WalletVersions.v4R2 };
const w5Address = sampleWallets.v5R1.wallet.address;
const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;
/**
 * An address made of 32 equal bytes that belongs to none of the localnet's people. `useFully` puts
 * a contract at its USDT wallet that doesn't take the tokens.
 */
const refuser = new Address(0, new Uint8Array(32).fill(7));

test.describe.configure({ timeout: 180_000 });

const tab = (page: Page, name: string) => page.getByRole('tablist').getByText(name).click();
const home = (page: Page) => page.evaluate(() => testHook.replaceAll('Home'));
/**
 * Gives a check for `eventually` to repeat. The short timeout ends a failed try soon, so that the
 * next can begin.
 */
const shows = (page: Page, text: string | RegExp) => () =>
  expect(visibleText(page, text).first()).toBeVisible({ timeout: 500 });
const accounts = async (page: Page) => JSON.parse((await stored(page, 'app_state'))!);
const lateNotice = (page: Page) => page.getByRole('dialog', { name: 'Not confirmed yet' });
/**
 * Only the places, one per line, without what is stored there. Tests look for a part of a place to
 * learn that a step has been written down.
 */
const places = async (page: Page) => (await everythingStored(page)).map(([place]) => place).join('\n');

/** Presses a button of the question that is open. */
const answer = (page: Page, name: string | RegExp) => page.getByRole('dialog').getByRole('button', { name }).click();

/**
 * The pattern covers both questions: the last wallet on the device is asked about with "Log Out
 * and Delete all data", others with their name. The labels are English, so this doesn't work after
 * a change of language.
 */
async function disconnect(page: Page): Promise<void> {
  await tab(page, 'Settings');
  await press(page, 'Disconnect wallet');
  await button(page, /^Disconnect wallet "/).click();
  await answer(page, /^Disconnect wallet "|^Log Out and Delete all data/);
}

async function rename(page: Page, name: string): Promise<void> {
  await page.evaluate(() => testHook.open('WalletSettings'));
  await field(page, 'Wallet name').fill(name);
  await field(page, 'Wallet name').blur();
  await press(page, 'Save');
  // Leaves the screen only when the name is in storage, since the later search has to find it
  // there.
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain(name);
  await home(page);
}

/**
 * A toggle: a second call leads back to the first network.
 */
async function switchNetwork(page: Page): Promise<void> {
  await page.evaluate(() => testHook.open('DeveloperTools'));
  await button(page, /^Network/).click();
  await press(page, 'Switch');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await home(page);
}

/**
 * A rejected save is swallowed, which lets tests add contacts while the contact storage answers
 * with 503.
 */
const addContact = (page: Page, address: string, name: string) =>
  page.evaluate((contacts) => testHook.addContacts(contacts).catch(() => {}), { [address]: { name } });

/** Does all that leaves something of the sample phrase's W5 wallet on the device. Gives what the stores don't tell. */
async function useFully(page: Page, localnet: Localnet): Promise<Traces> {
  const { control } = localnet;
  // Makes a transfer that stays unsettled: each send is answered with 503, and a million times
  // amounts to "until lifted". The fault stays on after this returns, so payments that must arrive
  // have to come before the first call.
  const leaveOpen = async (target: string, network: string) => {
    await control.fault({ path: '/send', status: 503, times: 1e6 });
    const order = { messages: [{ target, amount: toNano('1') }] };
    await page.evaluate((order) => testHook.confirm(order), order);
    await confirmPayment(page);
    await expect.poll(() => places(page)).toContain(`openTransfers/${network}`);
    await home(page);
  };

  // The order is placed past the app's screens. The app is left and reopened before its record of
  // the order's events is awaited.
  await placeOrder(localnet, { wallet: w5Address.toString() });
  await leaveFor(page, 0);
  await expect.poll(() => places(page)).toContain('changellyEvents');
  // On a slow machine the transfers that are left open say so before the test is through.
  // The handler also runs for a notice that is closing already, and must not wait for the next one's button.
  const dismiss = () => button(page, 'OK').click({ timeout: 3000 });
  await page.addLocatorHandler(lateNotice(page), () => dismiss().catch(() => {}), { noWaitAfter: true });
  await rename(page, 'Nest egg');
  await pay(page, { to: alice.toString(), amount: '1', comment: 'Used' });
  await expect.poll(() => received(localnet, alice, 'Used')).toHaveLength(1);
  // Tokens that come back are remembered.
  const place = { code: contractCode('nftItem'), data: beginCell().endCell(), balance: toNano('1') };
  // The refuser's USDT wallet gets the code of an NFT item and no data, so the jetton transfer
  // can't settle there.
  localnet.world.ton.mainnet.put({ address: dollarWallet(localnet, refuser), ...place });
  await pay(page, { to: refuser.toString(), asset: /^USDT 1/, amount: '1' });
  await expect.poll(() => places(page)).toContain('sentTokens');
  // Pressed twice, so the cards are shown as before when the later steps need them.
  await page.getByRole('switch', { name: 'Cards' }).click();
  await page.getByRole('switch', { name: 'Cards' }).click();
  await page.evaluate((link) => testHook.openLink(link), `https://quillon.test/?ref=${w5Address}`);
  await expect.poll(() => places(page)).toContain('search-params');
  // From here on contacts can't be uploaded. Anna has to wait on the device, which is one more
  // thing that must go with the wallet.
  await control.fault({ path: '/storage/write', status: 503, times: 1e6 });
  await addContact(page, alice.toString(), 'Anna');

  await control.cardUser({ address: `${w5Address}`, sample: true });
  await enrol(page);

  // The steps up to the next switch leave the testnet's own traces: a card session, a name, a
  // contact and an open transfer. Addresses are therefore given in their test-only form.
  await switchNetwork(page);
  await enrol(page);
  await rename(page, 'Play money');
  await addContact(page, alice.toString({ testOnly: true }), 'Anna');
  await leaveOpen(boris.toString({ testOnly: true, bounceable: false }), 'testnet');
  await switchNetwork(page);

  const webApp = await openWebApp(page);
  await connect(page, webApp);
  // Two kinds of request, one after the other; the record of served requests is what must not
  // outlive the wallet.
  for (const request of ['Sign text', 'Sign cell']) await press(webApp, request);
  await expect.poll(() => places(page)).toContain('connectServedRequests');

  await page.evaluate(() => testHook.open('Migration'));
  await press(page, 'Start');
  await enterPasscode(page, '1234');
  // The migration writes down an older wallet of the same phrase. Its address differs from the W5
  // one, so a search for the W5 address alone would miss it.
  await expect.poll(() => places(page)).toContain(sampleWallets.v1R1.wallet.address.toRawString());
  await home(page);
  // Both Solana endpoints are held rather than failed: the app gets no answer, so the transfer can
  // neither succeed nor be given up at once.
  await control.hold({ path: '/solana-rpc/provider/mainnet/sendTransaction', times: 1e6 });
  await control.hold({ path: '/solana-rpc/public/mainnet/', times: 1e6 });
  await page.evaluate((link) => testHook.openLink(link), `solana:${solanaPeople.alice.address}?amount=0.1`);
  await confirmPayment(page);
  await expect.poll(() => places(page)).toContain('openSolanaTransfers/mainnet');
  await home(page);
  // The mainnet transfer comes late, because the notice about an unconfirmed transfer may appear
  // from then on and get in the way of other steps.
  await leaveOpen(boris.toString(), 'mainnet');

  await page.evaluate(() => testHook.open('Install', { url: 'http://127.0.0.1:4404', callback() {} }));
  await approve(page, 'Connect');
  await expect.poll(() => places(page)).toContain('domainKeys');
  await home(page);

  // The index of `map` serves as timestamp and id: the TON address gets 0 and "0", the Solana
  // address of the same key 1 and "1". This puts both addresses into free text, where a removal by
  // storage key wouldn't notice them.
  const errors = [w5Address.toRawString(), solanaAddressFromPublicKey(sampleWallets.v5R1.keys.publicKey)].map(
    (address, timestamp) => ({ id: `${timestamp}`, timestamp, message: `No answer for ${address}` }),
  );
  await page.evaluate((text) => localStorage.setItem('quillon/error-logs/error_logs', text), JSON.stringify(errors));
  // Visits to the savings and to the history leave cached values behind. The payment must be
  // visible first, or the history might not be stored yet.
  await button(page, 'Savings').first().click();
  await button(page, /^US Dollar Yield/).click();
  await expect.poll(() => places(page)).toContain('usdy_animated_value');
  await tab(page, 'History');
  await expect(visibleText(page, 'Used').first()).toBeVisible();
  await home(page);
  // Each key is a label, each value a list of texts to search for. These come on top of the
  // addresses and keys that `tracesOf` gives.
  return {
    names: ['Nest egg', 'Play money'],
    jettonWallet: addressForms(dollarWallet(localnet, w5Address)),
    cardTokens: ['nuvela-jwt'],
    cards: ['lastFourDigits'],
  };
}

/** The search finds each trace first, and after the wallet has gone none: at once, after some blocks, after a reload. */
async function expectNothingLeft(page: Page, localnet: Localnet, traces: Traces, arrival: string): Promise<void> {
  // A hit starts with the label of its trace, so comparing the sets of labels demands at least one
  // hit for each. Without this, a trace that was never written would pass the empty searches
  // below.
  await eventually(page, async () => {
    const found = (await search(page, traces)).map((hit) => hit.split(' ')[0]);
    expect(new Set(found)).toEqual(new Set(Object.keys(traces)));
  });
  await disconnect(page);
  // Until now late notices were clicked away. From here on one would be a leftover itself, and the
  // dialog check below must be able to see it.
  await page.removeLocatorHandler(lateNotice(page));
  await expect(visibleText(page, arrival).first()).toBeVisible();
  expect(await search(page, traces)).toEqual([]);

  // Whatever still listened or posted would show now.
  await localnet.control.fault({ path: '/storage/write', times: 0 });
  // Money for the wallet that has gone: a subscription that is still alive would react to it and
  // store something again.
  await localnet.control.fund({ address: w5Address.toString(), amount: '1' });
  // The result is dropped on purpose. Reading the counts starts them afresh, so the check of
  // `/send` after the loop covers only the time since the removal.
  await localnet.control.requests();
  for (let round = 0; round < 4; round++) {
    await localnet.control.blocks({ count: 2 });
    // `fastForward` jumps and fires due timers at most once, `runFor` then plays the time through.
    // Four rounds make 8 blocks and 86 seconds, enough for repeated polls and delayed writes to
    // show up.
    await page.clock.fastForward(20_000);
    await page.clock.runFor(1500);
    expect(await search(page, traces)).toEqual([]);
  }
  expect((await localnet.control.requests())['/send']).toBeUndefined();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  // A new start reads only what is stored, so it would reveal a wallet that had merely vanished
  // from memory.
  await page.reload();
  await expect(visibleText(page, arrival).first()).toBeVisible();
  await page.clock.runFor(2000);
  expect(await search(page, traces)).toEqual([]);
}

test('nothing is left of a wallet that is disconnected beside another', async ({ localnet, openPage }) => {
  const page = await openSettings(openPage, { wallets: [w5, { phrase }] });
  // `ofAccount` holds what belongs to the address, `ofKey` what belongs to the key. The other
  // wallet has another phrase, so here both have to go.
  const { ofAccount, ofKey } = await tracesOf(page, 0);
  const other = await tracesOf(page, 1);
  await page.evaluate(() => Object.assign(testHook.notifications, { permission: 'granted', token: 'token' }));
  const traces = { ...ofAccount, ...ofKey, ...(await useFully(page, localnet)) };
  // The body that was posted last, as each registration states the full list of watched addresses.
  // Undefined while there is none.
  const watched = async () => (await localnet.control.received({ name: 'push' })).at(-1)?.body;
  await expect.poll(watched).toMatchObject({ addresses: expect.arrayContaining([`${w5Address}`]) });

  await expectNothingLeft(page, localnet, traces, 'Wallet 2');
  // Arrays are compared whole, so the other wallet's TON and Solana addresses must be the only
  // ones left.
  expect(await watched()).toMatchObject({ addresses: [other.ofAccount.mainnet![2], other.ofKey.solana![0]] });
});

test('the last wallet takes everything with it, and a new one begins afresh', async ({ localnet, openPage }) => {
  const page = await openSettings(openPage, { wallets: [w5] });
  const { ofAccount, ofKey } = await tracesOf(page, 0);
  // The vault entry is searched for only here, where no other wallet remains that would need it.
  const traces = { ...ofAccount, ...ofKey, ...(await useFully(page, localnet)), vaultItem: ['device/vault/'] };
  // Biometrics are switched on last, so that the full removal has this state to clear as well.
  await page.evaluate(() => testHook.open('BiometricsSetup'));
  await press(page, 'Enable biometrics');
  await enterPasscode(page, '1234');
  await answerDevice(page, 'Confirm');
  await expect.poll(() => stored(page, 'biometrics-state')).toBe('in-use');
  await home(page);
  await expectNothingLeft(page, localnet, traces, 'Get a new wallet');

  await press(page, 'Get a new wallet');
  await page.getByRole('checkbox').click();
  await press(page, 'Continue');
  await press(page, 'OK, I saved it');
  // A passcode other than the old 1234 is chosen anew, and the name "Wallet 1" below shows that
  // the numbering starts over.
  await choosePasscode(page, '5678');
  await press(page, 'Later');
  await press(page, 'Setup later');
  await expect(page.getByText('Wallet 1')).toBeVisible();
});

test("the phone's next owner hears of no old wallet, gets new words, and reads the same language", async ({
  localnet,
  openPage,
}) => {
  const page = await openSettings(openPage, { wallets: [w5] });
  // The permission is there before the restart, so that the app finds it when it starts and
  // registers the addresses.
  await page.evaluate(() => {
    Object.assign(testHook.notifications, { permission: 'granted', token: 'token' });
    testHook.reboot();
  });
  const registered = async (): Promise<{ appPublicKey: string; addresses: string[] }[]> =>
    (await localnet.control.received({ name: 'push' })).map(({ body }) => body as never);
  await expect.poll(registered).toMatchObject([{ addresses: [`${w5Address}`, expect.anything()] }]);
  const oldKey = (await registered())[0]?.appPublicKey;

  // Reads the words of a new wallet and goes back without finishing. They must not be offered to
  // the next owner, which the comparison of the two readings below checks.
  await page.evaluate(() => testHook.open('WalletCreate', { additionalWallet: true }));
  const words = await readWords(page);
  await press(page, 'Back');
  await page.evaluate(() => testHook.open('Language'));
  // All labels are German from here, so the English helper for disconnecting can't be used.
  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await expect(button(page, 'Senden')).toBeVisible();
  await page.evaluate(() => testHook.open('Logout'));
  await button(page, /^Wallet ".*" trennen$/).click();
  await answer(page, 'Abmelden und alle Daten löschen');

  await button(page, 'Neue Geldbörse erstellen').click();
  // Filtered by the key of the first registration, because one under a new key would say nothing
  // about the old one. Its last list must be empty: the server watches nothing for the former
  // owner.
  const ofOldKey = async () => (await registered()).filter(({ appPublicKey }) => appPublicKey === oldKey);
  await expect.poll(async () => (await ofOldKey()).at(-1)?.addresses).toEqual([]);
  // Notifications that are already on the phone's screen are taken away too.
  expect(await page.evaluate(() => testHook.outsideCalls.map(({ name }) => name))).toContain('dismissAll');
  await page.getByRole('checkbox').click();
  await press(page, 'Weiter');
  expect(await readWords(page)).not.toEqual(words);
  // The language belongs to the phone and survives the removal, while the unfinished wallet does
  // not: the start page is back, in German.
  await page.reload();
  await expect(button(page, 'Neue Geldbörse erstellen')).toBeVisible();
});

test("the phone's next owner hears of no payment by the last one's Ledger", async ({ localnet, openPage }) => {
  const page = await openLedgerHome(openPage);
  // Set before the transfer is signed, so that the approved payment can't reach the chain and
  // stays recorded as open.
  await localnet.control.fault({ path: '/send', status: 503, times: 1e6 });
  await page.evaluate((link) => testHook.openLink(link), `ton://transfer/${alice}?amount=1000000000`);
  await press(page, 'Continue');
  await connectAgain(page);
  await press(page, 'Verify on Ledger');
  await pressOnLedger(page, 'Approve');
  await expect.poll(() => places(page)).toContain('openTransfers/mainnet');

  await page.evaluate(() => testHook.open('Logout'));
  await button(page, /^Disconnect wallet "/).click();
  await answer(page, 'Log Out and Delete all data');
  await expect(button(page, 'Get a new wallet')).toBeVisible();
  // The localnet's clock and the page's move together, a minute per round. Six minutes give a
  // notice about the unsent payment ample time to appear if anything still followed it.
  for (let minute = 0; minute < 6; minute++) {
    await localnet.control.clock({ advance: 60 });
    await page.clock.fastForward(60_000);
    await page.clock.runFor(1500);
  }
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await places(page)).not.toContain('openTransfers');
});

test("a notice that has come behind the lock isn't for whoever resets the phone there", async ({
  localnet: { control },
  openPage,
}) => {
  await fillDevice(openPage, { wallets: [w5], lock: true });
  const page = await openPage('app');
  await enterPasscode(page, '1234');
  await expect(button(page, 'Send')).toBeVisible();
  await control.fault({ path: '/send', status: 503, times: 1e6 });
  const order = { messages: [{ target: alice.toString(), amount: toNano('1') }] };
  await page.evaluate((order) => testHook.confirm(order), order);
  await confirmPayment(page);
  await expect.poll(() => places(page)).toContain('openTransfers/mainnet');

  await setVisibility(page, 'hidden');
  // Eleven minutes in the background on both clocks: the app locks, and the notice about the open
  // transfer falls due behind the lock.
  await control.clock({ advance: 660 });
  await page.clock.fastForward(660_000);
  await setVisibility(page, 'visible');
  // The way out without the passcode is taken after five wrong entries. It wipes the device, and
  // the waiting notice has to go with it.
  for (let attempt = 0; attempt < 5; attempt++) await enterWrongPasscode(page);
  await press(page, 'Log out and reset PIN code');
  await answer(page, 'Log Out and Delete all data');
  await expect(button(page, 'Get a new wallet')).toBeVisible();
  await page.clock.runFor(2000);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('one wallet goes, the other keeps its name, and the next gets a new one', async ({ openPage }) => {
  const page = await openSettings(openPage);
  await press(page, 'Disconnect wallet');
  await press(page, 'Disconnect wallet "Wallet 1"');
  const question = page.getByRole('dialog', { name: 'Are you sure you want to Log Out of Wallet 1?' });
  await expect(question).toContainText('Only this wallet leaves this device, the others stay.');
  await answer(page, 'Disconnect wallet "Wallet 1"');
  await expect(button(page, 'Wallet 2')).toBeVisible();
  await page.evaluate(() => testHook.open('W5Update'));
  await press(page, 'Switch to W5');
  // Wallet 1 has gone and one wallet is left, yet the new one becomes 3: a number that is in use
  // must not be given twice.
  await expect(button(page, 'Wallet 3')).toBeVisible();

  await page.evaluate(() => testHook.open('Language'));
  await page.getByRole('radio', { name: 'Français' }).click();
  await button(page, 'Portefeuille 3').click();
  // Names that nobody has typed follow the language, so "Wallet 2" turns into "Portefeuille 2" and
  // keeps its number.
  await expect(page.getByRole('radio')).toHaveText([/Portefeuille 2/, /Portefeuille 3/]);
});

test('V4 goes beside W5, which still signs and sends what V4 could not', async ({ localnet, openPage, openOther }) => {
  const page = await openSettings(openPage, { wallets: [v4, w5] });
  // Only the traces of the address are taken. The key is shared with W5 and has to stay, or W5
  // could no longer sign.
  const { ofAccount } = await tracesOf(page, 0);
  await addContact(page, alice.toString(), 'Anna');
  // Boris is added while uploads fail and Anna before that. So when V4 goes, one contact is on the
  // server and the other waits on this device.
  await localnet.control.fault({ path: '/storage/write', status: 503, times: 1e6 });
  await addContact(page, boris.toString(), 'Boris');
  await disconnect(page);
  await expectHome(page);
  expect(await search(page, ofAccount)).toEqual([]);

  await pay(page, { to: alice.toString(), amount: '1', comment: 'Still mine' });
  await expect.poll(() => received(localnet, alice, 'Still mine')).toHaveLength(1);
  // A second phone of the same owner shows what the server has. Boris can reach it only after the
  // fault is lifted, and the upload has to come from the W5 wallet that stayed.
  const other = await openSettings(openOther);
  for (const phone of [page, other]) await phone.evaluate(() => testHook.open('Contacts'));
  for (const name of [/^Anna/, /^Boris/]) await expect(button(page, name)).toBeVisible();
  await expect(button(other, /^Anna/)).toBeVisible();
  await localnet.control.fault({ path: '/storage/write', times: 0 });
  await eventually(page, async () => {
    await leaveFor(other, 0);
    await expect(button(other, /^Boris/)).toBeVisible({ timeout: 1000 });
  });
  // Searched once more, because the upload and the sync since then could have brought V4's address
  // back.
  expect(await search(page, ofAccount)).toEqual([]);
});

test.describe('deleting', () => {
  /** Holds nothing but REZA, unlike the sample phrase's wallets. */
  const plain = { phrase, version: WalletVersions.v4R2 };
  // The block puts the 12.5 coins on the chain before the app opens, so that its first look
  // already finds them.
  test.beforeEach(async ({ localnet: { control } }) => {
    await control.fund({ address: `${phraseWallet}`, amount: `${toNano('12.5')}` });
    await control.blocks();
  });

  // Goes up to the confirmed question and no further: a test in which nothing stops the deletion
  // still has to enter the passcode. The spaces around the address check that they are trimmed, as
  // pasted text often has some.
  async function deleteTo(openPage: (name: string) => Promise<Page>, wallets: Device['wallets'], to = alice) {
    const page = await openSettings(openPage, { wallets });
    await press(page, 'Delete wallet');
    await expect(field(page, 'Recipient address')).toHaveValue('');
    await field(page, 'Recipient address').fill(` ${to} `);
    await button(page, /^Delete wallet "/).click();
    await answer(page, /^Delete wallet "/);
    return page;
  }
  // The amounts that reached Alice from the phrase's wallet, read from the chain. Messages from
  // others and external ones give nothing, so `[]` means no sweep, and the length counts the
  // sweeps.
  const sweeps = (localnet: Localnet) =>
    transactionsOf(localnet, alice).flatMap(({ inMessage }) =>
      inMessage?.info.type === 'internal' && inMessage.info.src?.equals(phraseWallet) ? inMessage.info.value.coins : [],
    );

  test('USDT stops it', async ({ openPage }) => {
    await expect((await deleteTo(openPage, [w5, v4])).getByText('You have USDT balance in your wallet')).toBeVisible();
  });

  test('a deposit that waits in a pool stops it', async ({ localnet, openPage }) => {
    // The deposit is written straight into the pool's books. It isn't part of the wallet's own
    // balance, so only a look at the pools can find it.
    const [pool] = booksOf(localnet.world, 'mainnet').nominators;
    memberOf(pool!, phraseWallet).position.pendingDeposit = toNano('20');
    await expect((await deleteTo(openPage, [plain, w5])).getByText(/^You have Nominators 1/)).toBeVisible();
  });

  test('money on a card account stops it', async ({ localnet, openPage }) => {
    // USDT has six decimals, so this is 5 USDT. They lie on the card account, outside the wallet
    // itself.
    await localnet.control.cardAccount({ address: `${phraseWallet}`, ticker: 'USDT', balance: '5000000' });
    const page = await deleteTo(openPage, [plain, w5]);
    await expect(page.getByText('This wallet still holds funds, so it was not deleted')).toBeVisible();
  });

  test('an exchange is no recipient, and a name stops it', async ({ localnet, openPage }) => {
    const page = await deleteTo(openPage, [plain, w5], people.exchange.wallet.address);
    await expect(page.getByText('Add a memo/tag to avoid losing funds')).toBeVisible();
    await press(page, 'OK');
    await localnet.control.name({ name: 'mine', address: `${phraseWallet}` });
    await localnet.control.blocks({ count: 1 });
    // The form is unchanged and still names the exchange, yet the answer is now about the NFT:
    // what the wallet holds is looked at before the recipient.
    await button(page, /^Delete wallet "/).click();
    await answer(page, /^Delete wallet "/);
    await expect(page.getByText('You have NFTs in your wallet')).toBeVisible();
    await expect(page.getByText('choose "Disconnect wallet" in the settings')).toBeVisible();
  });

  test('the coins go once though the answer is lost, and then the wallet', async ({ localnet, openPage }) => {
    // The message is taken in, but the app doesn't hear so. It has to find the sweep on the chain
    // and must not send the coins a second time.
    await localnet.control.lose({ path: '/send' });
    const page = await deleteTo(openPage, [plain, w5]);
    const { ofAccount } = await tracesOf(page, 0);
    // Waited for from before the passcode, since the message may come and go while the next step
    // is still running.
    const completed = page.getByText('Account deletion completed').waitFor({ timeout: 60_000 });
    await enterPasscode(page, '1234');
    await completed;
    await expectHome(page);
    expect(await accounts(page)).toMatchObject({ addresses: [{ address: `${w5Address}` }], selected: 0 });
    // Of 12.5 coins more than 12.48 arrive, so the fees stay below 0.02. The list with a single
    // `true` also proves that there was just one sweep.
    expect(sweeps(localnet).map((amount) => amount > toNano('12.48'))).toEqual([true]);
    expect(accountOf(localnet, phraseWallet).balance).toBe(0n);
    await page.clock.runFor(2000);
    expect(await search(page, ofAccount)).toEqual([]);
  });

  test('while the node is down the wallet stays', async ({ localnet, openPage }) => {
    await localnet.control.fault({ path: '/send', status: 503, times: 1e6 });
    const page = await deleteTo(openPage, [plain, w5]);
    await enterPasscode(page, '1234');
    await eventually(page, shows(page, 'Not confirmed yet'), 3000);
    await expect(lateNotice(page)).toContainText(`REZA to ${`${alice}`.slice(0, 4)}`);
    await press(page, 'OK');
    // Without a confirmation the wallet must stay, for its coins may still be there. The user is
    // left on the deletion screen and can try again.
    expect([(await accounts(page)).addresses.length, await stack(page)]).toEqual([2, ['Home', 'DeleteAccount']]);
  });

  test('a full device sends nothing, and the wallet stays', async ({ localnet, openPage }) => {
    const page = await deleteTo(openPage, [plain, w5]);
    // The keypad shows that the checks before the passcode are over. Breaking the storage sooner
    // would stop the test at an earlier step.
    await expect(button(page, '0')).toBeVisible();
    await page.evaluate(() => {
      // Replaced on the prototype, which covers both local and session storage. A sweep that can't
      // be written down couldn't be followed after a restart, so none may be sent.
      Storage.prototype.setItem = () => {
        throw new DOMException('The quota has been exceeded', 'QuotaExceededError');
      };
    });
    await enterPasscode(page, '1234');
    await eventually(page, shows(page, /^We can't see what is left in this wallet, so it stays on this device/));
    expect([(await accounts(page)).addresses.length, sweeps(localnet)]).toEqual([2, []]);
  });

  test('coins that arrive after the sweep keep the wallet', async ({ localnet, openPage }) => {
    const page = await deleteTo(openPage, [plain, w5]);
    // Waits for the keypad before the route is set. Otherwise the requests of the first check
    // would bring the coins early, and the sweep would take them along.
    await expect(button(page, '0')).toBeVisible();
    // They come while the app takes its first look after the sweep.
    await page.route(/\/nfts\//, async (route) => {
      await localnet.control.fund({ address: `${phraseWallet}`, amount: `${toNano('3')}` });
      await localnet.control.blocks();
      await route.continue();
    });
    await enterPasscode(page, '1234');
    await eventually(page, shows(page, 'This wallet still holds funds, so it was not deleted'));
    await press(page, 'OK');
    await home(page);
    await button(page, 'Savings').first().click();
    await expect(visibleText(page, '2.99 REZA').first()).toBeVisible();
    // One sweep went out and still both wallets are there: a confirmed sweep alone isn't enough,
    // the wallet must also be empty afterwards.
    expect([(await accounts(page)).addresses.length, sweeps(localnet).length]).toEqual([2, 1]);
  });

  test('the back button works under the layer: the sweep goes on, the wallet stays', async ({ localnet, openPage }) => {
    await localnet.control.fault({ path: '/send', status: 503, times: 1e6 });
    const page = await deleteTo(openPage, [plain, w5]);
    await enterPasscode(page, '1234');
    // The sweep is on record as open before Back is pressed, so leaving can't simply prevent it.
    await expect.poll(() => places(page)).toContain('openTransfers/');
    await press(page, 'Back');
    await expectHome(page);
    // Sending works again only after the screen has been left. The sweep that then arrives was
    // sent on without it, and the user hears of it as of any transfer.
    await localnet.control.fault({ path: '/send', times: 0 });
    await eventually(page, () => expect(sweeps(localnet)).toHaveLength(1));
    await eventually(page, shows(page, 'Your transfer went through'));
    await press(page, 'OK');
    expect(await search(page, { open: ['"external"'] })).toEqual([]);
    await page.clock.runFor(5000);
    // Whoever goes back gives up the deletion, not the transfer. Five more seconds make sure that
    // the wallet isn't removed late.
    expect((await accounts(page)).addresses).toHaveLength(2);
  });
});
