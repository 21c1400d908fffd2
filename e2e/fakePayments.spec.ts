/*
 * Stages deceptive payments on a local network and checks what the app makes of them in a browser.
 * A test first puts payments on the chain, through `control.fund` or messages signed by a sample
 * person, and has blocks made so that they are recorded. It then opens the app and reads the
 * history, a token's own screen or the confirmation of a payment link. Deceptive entries must be
 * marked SCAM or SPAM, or not be listed, and genuine ones beside them must stay unmarked, so most
 * checks come in such pairs.
 */
import type { Page } from '@playwright/test';
import { AccountRole, createNoopSigner } from '@solana/kit';
import { AuthorityType, getSetAuthorityInstruction } from '@solana-program/token';
import { mimicOf, solanaMimicOf } from '@/testing/mimicOf';
import { dollarWallet } from '@/testing/onChain';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { internal } from '@/ton/tlb/message';
import { people, person, sampleWallets, sendFrom } from '../localnet/people';
import { solTransfer, tokenTransfer } from '../localnet/solana/payers';
import { solanaChain } from '../localnet/solana/SolanaChain';
import { solanaPeople } from '../localnet/solana/seed';
import { mints, tokenAccountOf } from '../localnet/solana/tokens';
import { dollarMaster } from '../localnet/ton/genesis';
import { arrivalOf } from '../localnet/ton/jettons';
import { findRow, historyList, openHistory, readAll, textsInSight } from './support/history';
import { openHome } from './support/home';
import { search } from './support/leftovers';
import { expect, test } from './support/localnet';
import { button, eventually, press } from './support/screen';
import { confirmPayment, expectHome, field, pay } from './support/send';
import { openLink } from './support/webApp';

const me = sampleWallets.v5R1.wallet.address.toString();
/** The app knows it as "OKX". */
const exchange = people.exchange.wallet.address.toString();

test.describe.configure({ timeout: 180_000 });

/**
 * Hidden elements don't count, so a zero count means that the user can't see the text, not that
 * the page lacks it.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true });

test('worthless tokens pass neither for thousands of dollars nor for a payment of an exchange', async ({
  localnet: { control },
  openPage,
}) => {
  // The fake tokens and the real dollars name the same sender and the same amount, 5 at six
  // decimals. Only the token differs, so the marks checked below can't come from anything else.
  // Within this test the name hides the imported `pay`.
  const pay = (jetton: string, comment: string) =>
    control.fund({ address: me, jetton, amount: '5000000', comment, sender: exchange });
  const masters: string[] = [];
  // Put after an amount, the first symbol would make 5 read as "5 000 USDT", and the second does
  // the same with letters. The rows below must show a plain "+5 USDT" for both.
  for (const symbol of ['000 USDT', 'OOO USDT', 'USDT']) {
    const { address } = await control.jetton({ name: `Fake ${symbol}`, symbol, decimals: 6, usd: 1 });
    masters.push(address);
    await pay(address, `As ${symbol}`);
  }
  await pay(dollarMaster.mainnet.toString(), 'Withdrawal 88121');
  await control.blocks();

  const page = await openHome(openPage);
  await openHistory(page);
  await eventually(page, () => expect(shown(page, 'SCAM')).toHaveCount(3, { timeout: 500 }));
  // The genuine payment keeps the name of its sender. The fakes show a bare address instead, which
  // is the `EQ` right after SCAM in their rows.
  await expect(await findRow(page, 'Withdrawal 88121')).toHaveText(/\+5\sUSDTOKX/);
  for (const comment of ['As 000 USDT', 'As OOO USDT', 'As USDT']) {
    const row = await findRow(page, comment);
    await expect(row).toHaveText(/\+5\sUSDT\s•\sSCAMEQ/);
    await row.click();
    await expect(shown(page, /^5\sUSDT/)).toBeVisible();
    await expect(shown(page, 'OKX')).toHaveCount(0);
    await press(page, 'Close');
  }

  await page.getByRole('tab', { name: 'Home' }).click();
  await button(page, 'Tokens').first().click();
  // Without a worth: whoever mints them can also make their price.
  await expect(button(page, /^Fake 000 USDT/)).toHaveText(/SCAM5.00\sUSDT$/);
  // The first master is that of "000 USDT". Its own screen has to repeat what the history does: no
  // zeros, no sender's name, the mark beside the heading, and no price in dollars.
  await page.evaluate((params) => testHook.open('JettonWallet', params), { owner: me, master: masters[0]! });
  await expect(historyList(page)).toHaveText(/\+5\sUSDT\s•\sSCAMEQ/);
  await expect(shown(page, 'OKX')).toHaveCount(0);
  await expect(page.getByRole('heading', { name: 'USDT' }).locator('..')).toHaveText(/SCAM$/);
  await expect(shown(page, /\d\s\$$/)).toHaveCount(0);
});

test('real dollars from an address that reads like a friend’s are spam in both histories', async ({
  localnet: { control },
  openPage,
}) => {
  const mimic = mimicOf(people.boris.wallet.address).toString();
  const jetton = dollarMaster.mainnet.toString();
  // 10,000 units are 0.01 dollars. The token is genuine here, so the mark can come only from the
  // sender.
  await control.fund({ address: me, jetton, amount: '10000', comment: 'Lunch', sender: mimic });
  await control.blocks();

  const page = await openHome(openPage);
  await openHistory(page);
  // The newest one, at the top.
  const row = historyList(page)
    .getByTestId('transfer')
    .filter({ hasText: /\+0.01\sUSDT/ });
  await expect(row).toHaveText(/^Token receivedSPAM/);
  await row.click();
  await expect(shown(page, 'SPAM')).toHaveCount(1);
  // The app writes addresses with non-breaking hyphens, so the plain ones have to be replaced
  // before the text can match.
  await expect(shown(page, mimic.replaceAll('-', '\u2011'))).toBeVisible();
  await press(page, 'Close');
  await page.evaluate((params) => testHook.open('JettonWallet', params), { owner: me, master: jetton });
  // `row` is a locator and is looked up anew on each use, so here it finds the row on the token's
  // screen, where the title is shorter.
  await expect(row).toHaveText(/^ReceivedSPAM/);
});

test('what a stranger has had fail has no row, and what failed for the wallet can be sent again', async ({
  localnet,
  openPage,
}) => {
  const { control, world } = localnet;
  const { me: mine, alice, spammer: thief, stranger } = solanaPeople;
  const solana = solanaChain(world);
  const rent = solTransfer(mine.address, thief.address, toNano('25'));
  // The transfer of 25 SOL out of the user's account needs the user's signature. Taking the
  // signer's role from that account lets the thief submit it alone, and it then fails on the
  // chain, but with the user named as the payer.
  const isUnsigned = ({ address }: { address: string }) => address === mine.address;
  const accounts = rent.accounts!.map((one) => (isUnsigned(one) ? { ...one, role: AccountRole.WRITABLE } : one));
  expect(solana.act(thief, { ...rent, accounts })?.err).toBeTruthy();
  // Emptied, and then made over to the wallet: its new owner is on record as who got the tokens, and who paid them.
  const emptied = getSetAuthorityInstruction({
    owned: tokenAccountOf(thief.address, mints.usdc),
    owner: createNoopSigner(thief.address),
    authorityType: AuthorityType.AccountOwner,
    newAuthority: mine.address,
  });
  // All of this goes into one transaction, and the order matters: the thief can move the tokens
  // only while the account is still the thief's, so the handover comes last. The transfer of one
  // unit makes the user a genuine party to it.
  const moves = [
    ...tokenTransfer(thief.address, mine.address, mints.usdc, 1n),
    ...tokenTransfer(thief.address, thief.address, mints.usdc, 777_000_000n),
    ...tokenTransfer(thief.address, stranger.address, mints.usdc, 777_000_000n),
  ];
  expect(solana.act(thief, ...moves, emptied)?.err).toBeNull();
  // A genuine payment, listed as 0.12 SOL, which later proves that the history has loaded.
  solana.act(alice, solTransfer(alice.address, mine.address, toNano('0.123')));

  const wallet = dollarWallet(localnet, sampleWallets.v5R1.wallet.address);
  // A stranger writes straight to the user's dollar wallet and claims that 5,000 dollars have
  // arrived, once from the exchange and once from the user. None of it is backed by tokens, so no
  // row may show the amount or the comment.
  for (const sender of [people.exchange.wallet.address, sampleWallets.v5R1.wallet.address]) {
    const body = arrivalOf(5_000_000_000n, { sender, comment: 'Withdrawal is on hold' });
    sendFrom(world.ton.mainnet, people.spammer, world.now(), internal({ to: wallet, value: toNano('0.1'), body }));
    await control.blocks({ count: 2 });
  }
  const jetton = dollarMaster.mainnet.toString();
  await control.fund({ address: me, jetton, amount: '5000000', comment: 'Withdrawal 88121', sender: exchange });
  await control.blocks();

  const page = await openHome(openPage);
  await openHistory(page);
  // Finds a genuine row first, since a list that hasn't loaded would pass the check for absent
  // rows.
  const expectNoneStaged = async (real: string | RegExp) => {
    await findRow(page, real);
    const rows = await readAll(page);
    // The lookbehind keeps amounts that merely end in 25 out of it: "25 SOL" matches, "0.25 SOL"
    // and "125 SOL" don't.
    expect(rows.filter((row) => row.match(/(?<![.\d])25\sSOL|777\sUSDC|5,000\sUSDT|on hold/))).toEqual([]);
  };
  await expectNoneStaged('Withdrawal 88121');
  await page.evaluate((params) => testHook.open('JettonWallet', params), { owner: me, master: jetton });
  await expectNoneStaged('Withdrawal 88121');
  const [owner, mint] = [mine.address, mints.usdc];
  await page.evaluate((params) => testHook.open('SolanaTokenWallet', params), { owner, mint });
  await expectNoneStaged(/^Sent-8\.51\sUSDC/);
  await page.evaluate((params) => testHook.open('SolanaWallet', params), { owner });
  await expectNoneStaged(/^Received\+0\.12\sSOL/);
  // The counterpart to the checks above: a payment of the wallet's own that failed keeps its row,
  // and "Send again" fills in its amount.
  await (await findRow(page, /^Failed.*40\sSOL/)).click();
  await press(page, 'Send again');
  await expect(field(page, 'Amount')).toHaveValue('40');
});

test('a look-alike is spam though small payments have hidden whom the user paid, and is no contact to add', async ({
  localnet: { control },
  openPage,
}) => {
  const boris = people.boris.wallet.address;
  const mimic = mimicOf(boris).toString();
  const page = await openHome(openPage);
  // This payment is what makes Boris someone the user has paid. It has to be on the chain before
  // the look-alike gets anything.
  await pay(page, { to: boris.toString(), amount: '1', comment: 'Rent' });
  await control.blocks({ count: 3 });
  // A site has a little sent there as well, so that the user seems to know the address.
  const messages = [people.alice.wallet.address.toString(), mimic].map((target) => ({ target, amount: 1_000_000n }));
  const app = { title: 'Shop', domain: 'shop.example', url: 'https://shop.example' };
  await page.evaluate((order) => testHook.confirm(order), { messages, app });
  await confirmPayment(page);
  await expectHome(page);
  await control.blocks({ count: 3 });
  await page.evaluate((account) => testHook.open('AddressBook', { account, onSelected: () => {} }), me);
  await expect(shown(page, 'Recent')).toBeVisible();
  await expect(shown(page, `${mimic.slice(0, 4)}...${mimic.slice(-4)}`)).toHaveCount(0);
  // For as long as it is on its way, its record hides what is newer.
  await expect.poll(() => search(page, { open: ['"external"'] })).toEqual([]);
  // Takes the first page out of the app before the chain moves on, so that what follows is read by
  // the page opened below.
  await page.goto('about:blank');

  // These entries are newer than the payment to Boris and push it back in the history. The
  // look-alike has to be recognised even so.
  await control.history({ address: me, count: 34 });
  await control.blocks({ count: 2 });
  const jetton = dollarMaster.mainnet.toString();
  await control.fund({ address: me, jetton, amount: '10000', comment: 'Lunch', sender: mimic });
  await control.blocks();

  const again = await openPage('app');
  await openHistory(again);
  const row = historyList(again)
    .getByTestId('transfer')
    .filter({ hasText: /\+0.01\sUSDT/ });
  await expect(row).toHaveText(/^Token receivedSPAM/);
  await again.evaluate((params) => testHook.open('JettonWallet', params), { owner: me, master: jetton });
  await expect(row).toHaveText(/^ReceivedSPAM/);
  await again.evaluate(() => testHook.open('Contacts'));
  await expect(shown(again, 'No contacts yet')).toBeVisible();
  // Somebody is still offered here, so the zero count below isn't that of an empty list.
  await expect(shown(again, 'Add').first()).toBeVisible();
  await expect(shown(again, new RegExp(`^${boris.toString().slice(0, 4)}`))).toHaveCount(0);
});

test('a link to a look-alike of a friend or of the wallet itself is confirmed as spam, also on a new phone', async ({
  openPage,
}) => {
  const page = await openHome(openPage);
  // Nothing is paid or added in this test, so the mark has to come from what the app finds out
  // about the wallet by itself.
  await openLink(page, `ton://transfer/${mimicOf(people.boris.wallet.address)}?amount=1000000000`);
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  await expect(shown(page, 'SPAM')).toBeVisible();
  await press(page, 'Close');

  // The first address is the user's own: a look-alike of it has to be marked as well, not just one
  // of somebody else.
  for (const { address } of [solanaPeople.me, solanaPeople.alice]) {
    await openLink(page, `solana:${solanaMimicOf(address)}?amount=0.1`);
    await expect(button(page, 'Confirm')).toBeVisible();
    await expect(shown(page, 'SPAM')).toBeVisible();
    await press(page, 'Close');
  }
});

/** Up to the confirmation of what a link asks for. */
async function expectMark(page: Page, link: string, isSpam: boolean): Promise<void> {
  await openLink(page, link);
  // A TON link opens the form first, while a Solana link leads to the confirmation at once. The
  // confirmation is left open, and the caller either pays or closes it.
  if (link.startsWith('ton:')) await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeVisible();
  // Counted only once "Confirm" is visible; before that, a zero would prove nothing.
  await expect(shown(page, 'SPAM')).toHaveCount(isSpam ? 1 : 0);
}

test('whoever pays a look-alike stays warned of it, on a new phone too, and its friend is never marked', async ({
  localnet: { control },
  openPage,
  openOther,
}) => {
  const boris = people.boris.wallet.address;
  const contact = people.restricted.wallet.address;
  // TON links count in nano and Solana links in whole coins, so 10,000,000 here and 0.01 below are
  // the same number of coins.
  const linkTo = (address: unknown) => `ton://transfer/${address}?amount=10000000`;
  const onSolana = (address: string) => `solana:${address}?amount=0.01`;
  const page = await openHome(openPage);
  await page.evaluate((address) => testHook.addContacts({ [address]: { name: 'Anna' } }), `${contact}`);
  const thieves = [
    linkTo(mimicOf(boris)),
    linkTo(mimicOf(contact)),
    onSolana(solanaMimicOf(solanaPeople.alice.address)),
  ];
  // The user pays each look-alike in spite of the mark. Having been paid must not turn them into
  // known addresses, which the second round below checks.
  for (const link of thieves) {
    await expectMark(page, link, true);
    await confirmPayment(page);
    await expectHome(page);
    await control.blocks({ count: 3 });
  }

  const inOtherCase = 'EQBELCu-GBy2Vo-INZAAlVzhmxu_UbIoY__bB08Edw999c1w';
  // Anna was added on the first page alone, yet her look-alike must be marked on both. The address
  // in other case was never paid in this test and is expected to be marked too.
  for (const phone of [page, await openHome(openOther)]) {
    await openHistory(phone);
    // Waits for the last of the payments to be listed, so that the links are judged with the
    // history at hand.
    await findRow(phone, /-0.01\sSOL/);
    for (const link of [...thieves, linkTo(inOtherCase)]) {
      await expectMark(phone, link, true);
      await press(phone, 'Close');
    }
    for (const link of [linkTo(boris), onSolana(solanaPeople.alice.address)]) {
      await expectMark(phone, link, false);
      await press(phone, 'Close');
    }
  }
});

test('nobody makes a friend look like a fraud, whatever the user is led to sign', async ({
  localnet: { control, world },
  openPage,
  openOther,
}) => {
  // The friend is new and known to the user only by the 100 TON sent below. If the look-alike came
  // to seem the older acquaintance, the mark would move to the friend.
  const friend = person('somebody new');
  const thief = mimicOf(friend.wallet.address);
  await control.fund({ address: `${friend.wallet.address}`, amount: `${toNano('200')}` });
  await control.blocks();
  const rent = { to: sampleWallets.v5R1.wallet.address, value: toNano('100'), body: commentBody('Rent') };
  sendFrom(world.ton.mainnet, friend, world.now(), internal(rent));
  await control.blocks({ count: 2 });

  const page = await openHome(openPage);
  const expectMarks = async (phone: Page) => {
    await openHistory(phone);
    await expect(await findRow(phone, 'Rent')).toHaveText(/^Received\+100/);
    for (const address of [friend.wallet.address, thief]) {
      // Exactly one of the two may be marked. Comparing the objects is enough, as both come from
      // the list just above.
      await expectMark(phone, `ton://transfer/${address}?amount=10000000`, address === thief);
      await press(phone, 'Close');
    }
  };
  const sign = async () => {
    await confirmPayment(page);
    await expectHome(page);
    await control.blocks({ count: 3 });
  };

  const shop = people.alice.wallet.address.toString();
  // This body reads as a transfer of one token unit to the look-alike, but it is sent to the
  // shop's ordinary wallet, so no token moves. The record of it must not count as a payment to
  // that address.
  const body = jettonTransferBody({
    queryId: 0n,
    amount: 1n,
    destination: thief,
    responseDestination: null,
    customPayload: null,
    forwardTonAmount: 0n,
    forwardPayload: null,
  });
  // Base64 may contain "+", "/" and "=", which would not survive in a query unless they are
  // encoded.
  await openLink(page, `ton://transfer/${shop}?amount=50000000&bin=${encodeURIComponent(body.toBase64())}`);
  await sign();
  await expectMarks(page);
  await expectMarks(await openHome(openOther));

  // This time the look-alike really is paid: one nano, beside 0.05 TON for the shop in the same
  // order. Even a true payment must leave the friend unmarked.
  const messages = [
    { target: shop, amount: toNano('0.05') },
    { target: `${thief}`, amount: 1n },
  ];
  const app = { title: 'Shop', domain: 'shop.example', url: 'https://shop.example' };
  await page.evaluate((order) => testHook.confirm(order), { messages, app });
  await sign();
  await expectMarks(page);
});

test('a contact may send a link or small change with a comment, and a stranger may not', async ({
  localnet: { control, world },
  openPage,
}) => {
  const { boris, alice } = people;
  const bill = 'The bill: https://www.example.com/march.pdf';
  const page = await openHome(openPage);
  await page.evaluate((address) => testHook.addContacts({ [address]: { name: 'Boris' } }), `${boris.wallet.address}`);
  const to = sampleWallets.v5R1.wallet.address;
  // Both send the same two messages, and only Boris is a contact. He comes second, so his rows are
  // on top of the list.
  for (const sender of [alice, boris]) {
    const messages = [
      internal({ to, value: toNano('5'), body: commentBody(bill) }),
      internal({ to, value: toNano('0.04'), body: commentBody('Coffee') }),
    ];
    sendFrom(world.ton.mainnet, sender, world.now(), ...messages);
    await control.blocks({ count: 2 });
  }
  await openHistory(page);
  // The rows of Boris end in the comment, those of the stranger in a worth in dollars, with the
  // comment left out. The link is spam even with 5 TON, and "Coffee" is spam without any link
  // because it comes with just 0.04.
  await expect
    .poll(async () => (await textsInSight(page)).slice(0, 4))
    .toEqual(
      [
        /^Received\+0.04 REZABoris.*Coffee$/,
        /^Received\+5 REZABoris.*march\.pdf$/,
        /^ReceivedSPAM\+0.04 REZAEQ.*\$$/,
        /^ReceivedSPAM\+5 REZAEQ.*\$$/,
      ].map((row) => expect.stringMatching(row)),
    );
});

test('no link makes an exchange’s deposit read as if it had the user’s own memo', async ({ openPage }) => {
  const page = await openHome(openPage);
  // The first character turns the direction of the text around, so the digits after it would be
  // seen as 8412073 while 3702148 is sent. The app has to drop it and show the digits in their
  // real order.
  const memo = '\u202e3702148';
  await openLink(page, `ton://transfer/${exchange}?amount=1000000000&text=${encodeURIComponent(memo)}`);
  await expect(field(page, 'Check your memo/tag before sending')).toHaveValue('3702148');
  // The same memo as a finished message body doesn't pass through the memo field, so the
  // confirmation has to clean it up for itself.
  const body = encodeURIComponent(commentBody(memo).toBase64());
  await openLink(page, `ton://transfer/${exchange}?amount=1000000000&bin=${body}`);
  await expect(button(page, 'Confirm')).toBeVisible();
  await expect(page.getByRole('group', { name: 'Message' })).toHaveText('Message3702148');
});
