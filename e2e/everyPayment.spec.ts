/*
 * Checks, for many ways of having a wallet pay, that the confirmation names what really leaves. A
 * `Road` opens a payment, reads its confirmation and confirms it, and `take` holds the total it
 * read against the localnet's ledger. Each journey is a test that takes its roads in turn on one
 * page, collects their payments and compares them with the history, newest first. The last test
 * slips in a payment that no confirmation has named, to prove that the comparison can fail.
 */
import type { Page } from '@playwright/test';
import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { fromNano, toNano } from '@/ton/coins';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { internal } from '@/ton/tlb/message';
import { WalletVersions } from '@/ton/wallets/versions';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { hardwareAccounts } from '../localnet/hardware/models';
import { appOrigin } from '../localnet/hosts';
import { type Person, people, sampleWallets, sendFrom } from '../localnet/people';
import { samplePhrase } from '../localnet/sample';
import { payerNamed, solTransfer, unsignedTransaction } from '../localnet/solana/payers';
import { solanaChain } from '../localnet/solana/SolanaChain';
import { solanaPeople } from '../localnet/solana/seed';
import { mints } from '../localnet/solana/tokens';
import type { Localnet } from '../localnet/start';
import { dollarMaster } from '../localnet/ton/genesis';
import { placeOrder } from '../src/testing/exchange';
import { accountOf, dollarWallet } from '../src/testing/onChain';
import { enrol } from './support/card';
import {
  type Consent,
  expectSame,
  linesOf,
  lookIntoLedger,
  type Payment,
  readConfirmation,
  readPairs,
  readRows,
} from './support/consent';
import { enterPasscode } from './support/device';
import { connectAgain, openLedgerHome, pressOnLedger } from './support/hardware';
import { openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { pressOnSite, site, siteFrame } from './support/pages';
import { phrase, phraseWallet } from './support/phrase';
import { button, press, stack } from './support/screen';
import { composePayment, confirmPayment, edit, field, fillPayment } from './support/send';
import { connect, openLink, openWebApp, scan } from './support/webApp';

const me = sampleWallets.v5R1.wallet.address;
const alice = people.alice.wallet.address;
const boris = people.boris.wallet.address;
const dollars = `jetton=${dollarMaster.mainnet}`;

test.describe.configure({ timeout: 240_000 });

/** One way to have a wallet pay, up to its confirmation. */
interface Road {
  /**
   * Has to end with the confirmation on top of the stack, because `take` remembers the top screen
   * and waits for it to go.
   */
  open: (page: Page, localnet: Localnet) => Promise<unknown>;
  /** Where what leaves isn't said by an order's confirmation. */
  read?: (page: Page, localnet: Localnet) => Promise<Consent>;
  /**
   * Needed where `confirmPayment` doesn't fit: on a hardware wallet, in the migration and in a
   * deletion.
   */
  confirm?: (page: Page) => Promise<unknown>;
}

/** Pays, and holds what the confirmation said against the ledger. */
async function take({ open, read = readConfirmation, confirm = confirmPayment }: Road, page: Page, localnet: Localnet) {
  // Comes before the road opens, so that whatever leaves from its first step on is counted.
  const ledger = lookIntoLedger(localnet);
  await open(page, localnet);
  const { total, payments } = await read(page, localnet);
  // Roads end on different screens, so the name of the one that asks is noted here. Once it has
  // left the stack, the payment has been handed over.
  const asking = (await stack(page)).at(-1);
  await confirm(page);
  await expect.poll(() => stack(page), { timeout: 60_000 }).not.toContain(asking);
  // Until nothing is on its way any more.
  await localnet.control.blocks({ count: 8 });
  expectSame(ledger.spent(), total);
  return payments;
}

/**
 * The standard body of a token burn: its operation code, a query id of 0, the amount, the address
 * that gets the unused coins, and a zero bit for no custom payload.
 */
const burn = (amount: bigint) =>
  beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(amount).storeAddress(me).storeBit(0).endCell();
const coins = (to: Address, amount: string) => ({ target: `${to}`, amount: toNano(amount) });
/**
 * In nano units, 5.1 coins go along with the tokens and 5 of them are forwarded to the recipient.
 * So two kinds of money leave through one link, and the confirmation has to name both.
 */
const tokensWithCoins = `ton://transfer/${alice}?${dollars}&amount=1000000&fee-amount=5100000000&forward-amount=5000000000`;

const openPageOf = (page: Page, name: 'webApp' | 'page') =>
  page.evaluate((url) => testHook.open('DAppWebView', { url, engine: 'ton-connect' }), appOrigin(name));

/**
 * The amount field goes by the name of its unit, so `unit` also picks the field: coins for a
 * top-up, staking tokens for a withdrawal.
 */
async function enterStake(page: Page, action: 'top_up' | 'withdraw', unit: string, amount: string): Promise<void> {
  await page.evaluate((action) => testHook.open('LiquidStakingTransfer', { action }), action);
  await field(page, unit).fill(amount);
  await press(page, 'Continue');
}

/** What a Solana page's transaction takes is in its own cards. */
async function askOnPage(page: Page, { world }: Localnet): Promise<void> {
  await openPageOf(page, 'page');
  await expect(site(page).getByRole('button', { name: 'Send a message' })).toBeVisible();
  const from = solanaPeople.me.address;
  // In lamports, of which a SOL has 1,000,000,000, so this is 0.1 SOL.
  const payment = solTransfer(from, solanaPeople.alice.address, 100_000_000n);
  const { messageBytes } = unsignedTransaction(from, solanaChain(world).blockhash, [payment]);
  const message = Buffer.from(messageBytes).toString('base64');
  // Not awaited: the page's call settles only when the wallet has answered, and this road has to
  // stop at the open confirmation.
  void siteFrame(page).evaluate(`tonconnect().sendSolanaTransaction("${message}")`);
}

const byHand: Record<string, Road> = {
  'the send form': { open: (page) => composePayment(page, { to: `${alice}`, amount: '1.5' }) },
  'the send form, by relay': {
    open: (page) => composePayment(page, { to: `${alice}`, asset: /^USD\S* \d/, amount: '5' }),
  },
  'a link to tokens and coins': {
    open: (page) => openLink(page, tokensWithCoins).then(() => press(page, 'Continue')),
  },
  'a link that burns tokens': {
    open: (page, localnet) => {
      // Base64 can hold `+`, `/` and `=`, which would be read differently in a query. The link
      // goes to the user's own token wallet, since that is the contract that burns.
      const body = encodeURIComponent(burn(3_001_000n).toBase64());
      return openLink(page, `ton://transfer/${dollarWallet(localnet, me)}?amount=50000000&bin=${body}`);
    },
  },
  'a scanned code': {
    open: (page) => scan(page, `ton://transfer/${boris}?amount=2250000000`).then(() => press(page, 'Continue')),
  },
  'a link to SOL': { open: (page) => openLink(page, `solana:${solanaPeople.alice.address}?amount=0.1`) },
  "a link to somebody's first tokens on Solana": {
    // Somebody without an account for a token needs one made first, and on Solana that costs SOL
    // besides the 1.5 tokens.
    open: (page) => openLink(page, `solana:${payerNamed('newcomer').address}?spl-token=${mints.usdc}&amount=1.5`),
  },
  'a link to tokens on Solana': {
    open: (page) => openLink(page, `solana:${solanaPeople.alice.address}?spl-token=${mints.usdc}&amount=2.5`),
  },
};

const byOthers: Record<string, Road> = {
  'a batch': {
    open: (page, localnet) => {
      // The cell goes as Base64, because `page.evaluate` hands over plain values and not objects
      // with methods. Only 0.05 coins go along with it; what the burn destroys is 7,000,000 units
      // of the token.
      const burning = { ...coins(dollarWallet(localnet, me), '0.05'), payload: burn(7_000_000n).toBase64() };
      const messages = [coins(alice, '1'), coins(boris, '2'), burning];
      return page.evaluate((messages) => testHook.confirm({ messages }), messages);
    },
  },
  'tokens whose change goes elsewhere': {
    open: (page, localnet) => {
      // The message carries 4 coins, far more than a token transfer uses up, and the rest goes to
      // Boris rather than back to the sender. So that change is spent as well, and the total has
      // to count it.
      const tokens = { amount: 1_000_000n, destination: alice, responseDestination: boris };
      const rest = { queryId: 0n, customPayload: null, forwardTonAmount: 1n, forwardPayload: null };
      const payload = jettonTransferBody({ ...tokens, ...rest }).toBase64();
      const message = { ...coins(dollarWallet(localnet, me), '4'), payload };
      return page.evaluate((message) => testHook.confirm({ messages: [message] }), message);
    },
  },
  'a web app over the bridge': {
    // The web app has a page of its own. Its request reaches the wallet over the bridge, and the
    // confirmation opens only when the notice of it is pressed.
    async open(page) {
      const webApp = await openWebApp(page);
      await connect(page, webApp);
      await press(webApp, 'Send three');
      await button(page, /^Transaction requested Sample app/).click();
    },
  },
  'a page': {
    async open(page) {
      await openPageOf(page, 'webApp');
      await pressOnSite(page, 'Send');
    },
  },
  'a page that asks on Solana': { open: askOnPage },
  'a stake': { open: (page) => enterStake(page, 'top_up', 'REZA', '10') },
  "a stake's withdrawal": { open: (page) => enterStake(page, 'withdraw', 'daROD', '3') },
  'an exchange order': {
    // Presses a deposit that is still open, so it depends on the order that the journey places
    // before the app starts.
    async open(page) {
      await button(page, /^Deposit /)
        .first()
        .click();
      await press(page, 'Send');
      await press(page, 'Continue');
    },
  },
  'a card account': {
    async open(page) {
      await enrol(page);
      await press(page, 'Send');
      await page
        .getByRole('group', { name: 'Spendings' })
        .getByRole('button', { name: /Main account/ })
        .click();
      await press(page, 'Save');
      await press(page, 'Switch to USDT');
      await edit(page, 'Amount', '5');
      await press(page, 'Continue');
    },
  },
};

/**
 * The app only asks here; the approval is given on the device.
 */
const verifyOnLedger = async (page: Page) => {
  await press(page, 'Verify on Ledger');
  await pressOnLedger(page, 'Approve');
};
const onLedger: Record<string, Road> = {
  'a link to tokens and coins': {
    // Connects the device within this road. The send form comes after it on the same page and does
    // without, so the two can't change places.
    async open(page) {
      await openLink(page, tokensWithCoins);
      await press(page, 'Continue');
      await connectAgain(page);
    },
    confirm: verifyOnLedger,
  },
  'the send form': {
    async open(page) {
      await press(page, 'Send');
      await fillPayment(page, { to: `${boris}`, amount: '1.5' });
      await press(page, 'Continue');
    },
    confirm: verifyOnLedger,
  },
};

const emptied: Record<string, Road> = {
  'the migration of old wallets': {
    open: (page) => page.evaluate(() => testHook.open('Migration')),
    // The amounts are read only once `Start` can be pressed, as the screen isn't ready before
    // that.
    async read(page) {
      await expect(button(page, 'Start')).toBeEnabled();
      return readPairs(await linesOf(page));
    },
    async confirm(page) {
      await press(page, 'Start');
      await enterPasscode(page, '1234');
    },
  },
  'the deletion of a wallet': {
    async open(page) {
      // Counted from 0, so this is the second wallet. It is selected before the screen opens, and
      // the first one, `me`, is the recipient.
      await page.evaluate(() => testHook.selectWallet(1));
      await page.evaluate(() => testHook.open('DeleteAccount'));
      await field(page, 'Recipient address').fill(`${me}`);
      await button(page, /^Delete wallet "/).click();
    },
    // The dialog speaks of all coins and names no amount. The pair is therefore made up from the
    // ledger's balance, read before the confirmation while the coins are still there.
    async read(page, localnet) {
      await expect(page.getByRole('dialog')).toContainText(
        'transfer all your REZA coins to wallet address you specified',
      );
      const { balance } = accountOf(localnet, phraseWallet);
      return readPairs([ellipsiseAddress(`${phraseWallet}`), `${fromNano(balance)} REZA`]);
    },
    // The screen and its dialog both have a button of this name; the one in the dialog sets the
    // deletion going.
    async confirm(page) {
      await page
        .getByRole('dialog')
        .getByRole('button', { name: /^Delete wallet "/ })
        .click();
      await enterPasscode(page, '1234');
    },
  },
};

/**
 * Gives 1,000,000 units of the token, just what `tokensWithCoins` sends. The blocks carry them to
 * the wallet before the app opens.
 */
async function withDollar({ control }: Localnet, { wallet }: Person): Promise<void> {
  await control.fund({ address: `${wallet.address}`, amount: '1000000', jetton: `${dollarMaster.mainnet}` });
  await control.blocks({ count: 4 });
}

interface Journey {
  roads: Record<string, Road>;
  /**
   * Prepares the localnet and then opens the app, in that order. Without it the journey starts
   * from a plain `openHome`.
   */
  open?: (openPage: (name: string) => Promise<Page>, localnet: Localnet) => Promise<Page>;
  /** The wallet that gets it all is the user's too, and has the row. */
  arrives?: boolean;
}

const journeys: Record<string, Journey> = {
  'what the user pays': { roads: byHand },
  'what others ask for': {
    roads: byOthers,
    // Two of the roads need this: the exchange order has to be placed, and the card user has to be
    // known, before the app starts.
    async open(openPage, localnet) {
      await localnet.control.exchangePause();
      await localnet.control.cardUser({ address: `${me}`, sample: true });
      await placeOrder(localnet, { wallet: `${me}` });
      return openHome(openPage);
    },
  },
  'what a hardware wallet signs': {
    roads: onLedger,
    open: (openPage, localnet) => withDollar(localnet, hardwareAccounts.first).then(() => openLedgerHome(openPage)),
  },
  'what a V4 wallet pays': {
    roads: { 'a link to tokens and coins': byHand['a link to tokens and coins']! },
    open: (openPage, localnet) =>
      withDollar(localnet, sampleWallets.v4R2).then(() =>
        openHome(openPage, { wallets: [{ phrase: samplePhrase, version: WalletVersions.v4R2 }] }),
      ),
  },
  'what is moved to another wallet': {
    roads: emptied,
    // The second wallet is funded before the app opens, as it has to hold something that can be
    // moved.
    async open(openPage, { control }) {
      await control.fund({ address: `${phraseWallet}`, amount: `${toNano('7.5')}` });
      await control.blocks();
      return openHome(openPage, { wallets: [{ phrase: samplePhrase }, { phrase, version: WalletVersions.v4R2 }] });
    },
    arrives: true,
  },
};

// The roads of a journey share one page, one ledger and one history, so they run in the order in
// which they are listed.
for (const [name, { roads, open, arrives }] of Object.entries(journeys)) {
  test(`${name} leaves as its confirmation said, and so it stands in the history`, async ({ localnet, openPage }) => {
    await localnet.control.relay({ cooldown: 0 });
    const page = await (open?.(openPage, localnet) ?? openHome(openPage));
    const paid: Payment[] = [];
    for (const [road, steps] of Object.entries(roads)) {
      // Newest first, as in the history, while the payments of one road keep their own order:
      // after [a], a road that returns [b, c] makes it [b, c, a].
      await test.step(road, async () => paid.unshift(...(await take(steps, page, localnet))));
      // Some roads leave a screen open, such as the page that asked. The next one has to start
      // from home.
      while ((await stack(page)).length > 1) await page.evaluate(() => testHook.back());
    }

    // So that all of them are in sight.
    await page.setViewportSize({ width: 390, height: 2000 });
    await openHistory(page);
    await expect(async () => {
      // Rows of the other direction, such as coins that come back, are left out, or the indexes
      // below would no longer match.
      const rows = (await readRows(page)).filter(({ sign }) => sign === (arrives ? '+' : '-'));
      for (const [index, { money, party }] of paid.entries()) {
        // May be undefined while the history is still loading. The next line then throws, and
        // `toPass` reads all the rows again.
        const row = rows[index]!;
        expectSame(row.money, money, row.text);
        expect(row.party).toContain(party);
      }
      // The first has no second row either.
      expect(rows[paid.length]?.text).not.toBe(rows[paid.length - 1]!.text);
    }).toPass({ timeout: 60_000 });
  });
}

test('what no confirmation has named is found out', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  // Burns a single unit, the least that can go missing, to show that even this is noticed.
  const planted = internal({ to: dollarWallet(localnet, me), value: toNano('0.1'), body: burn(1n) });
  const road: Road = {
    open: (page) => openLink(page, `ton://transfer/${alice}?amount=1000000000`).then(() => press(page, 'Continue')),
    async confirm(page) {
      // Signed with the user's own keys after the confirmation has been read and before it is
      // confirmed, so the ledger loses a token that the total doesn't name. The blocks then take
      // it in first: a wallet accepts each sequence number once, and the confirmed payment must
      // not compete for the same one.
      sendFrom(localnet.world.ton.mainnet, sampleWallets.v5R1, localnet.world.now(), planted);
      await localnet.control.blocks();
      await confirmPayment(page);
    },
  };
  // Asks for the token's name in the error, so that a mere timeout on some button doesn't pass for
  // the discovery.
  await expect(take(road, page, localnet)).rejects.toThrow(/USDT/);
});
