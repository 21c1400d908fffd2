/*
 * Drives the wallet's Solana payments end to end in a browser against a local chain, and compares
 * what the screens say with what the chain holds. Each test opens the home screen, or the
 * published build, and starts a payment through the form, a `solana:` link, a shop or a web page,
 * then reads balances and history straight from the chain. Between those steps it makes the nodes
 * fail, lose answers or fall silent through `localnet.control`, or moves the chain on by slots.
 * Order matters: a fault has to be in place before the action that should meet it, and an earlier
 * transfer has to be settled before the next can go out. The expected amounts build on the seeded
 * 2 SOL and 125 USDC of `me`.
 */
import type { Page } from '@playwright/test';
import { base58 } from '@scure/base';
import { getBase64EncodedWireTransaction } from '@solana/kit';
import { TOKEN_2022_PROGRAM } from '@/solana/tokenAccounts';
import { toBase64 } from '@/ton/bytes';
import { fromNano } from '@/ton/coins';
import { appOrigin } from '../localnet/hosts';
import { samplePhrase } from '../localnet/sample';
import { minting, payerNamed, solTransfer, treasury, unsignedTransaction } from '../localnet/solana/payers';
import { solanaChain } from '../localnet/solana/SolanaChain';
import { airdroppedMint, solanaPeople } from '../localnet/solana/seed';
import { shop } from '../localnet/solana/shop';
import { mints, placeMint, readTokenAccount, tokenAccountOf } from '../localnet/solana/tokens';
import type { Localnet } from '../localnet/start';
import { fillDevice } from './support/device';
import { historyList, openHistory } from './support/history';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { answerIn, pressOnSite } from './support/pages';
import { button, eventually, loader, press, stack } from './support/screen';
import { confirmPayment, edit, expectHome, field, recipientField } from './support/send';

const me = solanaPeople.me.address;
/**
 * Has nothing on the chain at first, so its balance equals the sum of what arrived: a payment made
 * twice shows up as double the amount.
 */
const newcomer = payerNamed('newcomer').address;
/**
 * Lamports in one SOL. Balances are bigints, so fractions are written as divisions that come out
 * even: `SOL / 2n` is 500,000,000 lamports.
 */
const SOL = 1_000_000_000n;
/**
 * Path prefixes of the two nodes. With a method's name appended they address that one method, as
 * in `sendTransaction`; bare, they stand for whatever the node is asked.
 */
const PROVIDER = '/solana-rpc/provider/mainnet/';
const PUBLIC = '/solana-rpc/public/mainnet/';

// Replaces Playwright's default of 30 seconds for each test here.
test.describe.configure({ timeout: 150_000 });

const chainOf = ({ world }: Localnet) => solanaChain(world);
/**
 * Hidden copies of a text are left out, so a count of zero means that nobody can see it, not that
 * it has left the page. Playwright ignores `exact` for a regular expression, which is why the
 * patterns passed here carry their own anchors where the whole text counts.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text, { exact: true }).filter({ visible: true });
const group = (page: Page, name: string) => page.getByRole('group', { name, exact: true });
const dialog = (page: Page) => page.getByRole('dialog');
/**
 * The callback runs in the browser, where this module's variables don't exist, so the link has to
 * travel as an argument.
 */
const openLink = (page: Page, link: string) => page.evaluate((link) => testHook.openLink(link), link);

/** From home, up to "Continue". */
async function fill(page: Page, to: string, amount: string, { token = '', comment = '' } = {}) {
  await press(page, 'Send');
  await recipientField(page).fill(to);
  await press(page, 'Save');
  // The token picker is opened by the name of the current token, so this works only on a form that
  // still stands at SOL. An empty `token` leaves it there.
  if (token) {
    await press(page, 'SOL');
    await page.getByRole('radio', { name: token }).click();
  }
  await edit(page, 'Amount', amount);
  if (comment) await edit(page, 'Message (optional)', comment);
}

/**
 * Takes the same arguments as `fill` by deriving their types from it, so a new option there needs
 * no change here. The first of them is the page.
 */
async function compose(...payment: Parameters<typeof fill>) {
  await fill(...payment);
  await press(payment[0], 'Continue');
}

test('SOL arrives with its memo, and the pending row gives way to one row of the history', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  await compose(page, newcomer, '0.5', { comment: 'Lunch' });
  // 5000 lamports, the network's charge for one signature: 5000 / 1,000,000,000 = 0.000005.
  await expect(group(page, 'Network fee')).toContainText('0.000005 SOL');
  await expect(group(page, 'To')).toContainText(newcomer);

  // Closing the passcode is no failure.
  await press(page, 'Confirm');
  await expect(button(page, '1')).toBeVisible();
  await page.evaluate(() => testHook.back());
  await expect(button(page, '1')).toBeHidden();
  await expect(dialog(page)).toHaveCount(0);

  await localnet.control.pace({ ms: 0 });
  await confirmPayment(page);
  await expectHome(page);
  await shown(page, 'Sending').click();
  const status = (name: string) => page.getByRole('heading', { name, exact: true });
  await expect(status('Sending')).toBeVisible();
  // `others` catches a second payment: it has to be empty. The memo is read from the first step,
  // so it must come before the transfer. If nothing has landed, the template yields the text
  // "undefined" and the comparison fails with a readable difference instead of a TypeError.
  const [landed, ...others] = chainOf(localnet).historyOf(newcomer);
  expect([chainOf(localnet).balance(newcomer), `${landed?.steps[0]?.data}`, others]).toEqual([SOL / 2n, 'Lunch', []]);

  await localnet.control.solanaSlots({ count: 2 });
  // The short inner timeout ends a failed attempt after 300 ms rather than Playwright's usual five
  // seconds, so that `eventually` soon gets to try again. The same pairing recurs below.
  await eventually(page, () => expect(status('Sent')).toBeVisible({ timeout: 300 }));
  await page.evaluate(() => testHook.back());
  await page.getByRole('tablist').getByText('History').click();
  // History shortens an address to its first and last four characters, joined by three dots and
  // followed by a bullet. Base58 has only letters and digits, so the slices need no escaping.
  const rows = shown(page, new RegExp(`^${newcomer.slice(0, 4)}\\.\\.\\.${newcomer.slice(-4)}\\s•`));
  await expect(rows).toHaveCount(1);
  // By now every pending record has gone.
  await page.clock.runFor(20_000);
  // Still one row: the pending record has gone without taking the landed transfer with it, and
  // without leaving a twin.
  await expect(rows).toHaveCount(1);
  await page.getByRole('tablist').getByText('Home').click();
  await expect(rows).toHaveCount(0);

  // An exchange would keep a second deposit that came without it.
  await openHistory(page);
  await rows.click();
  await expect(group(page, 'Message')).toContainText('Lunch');
  await press(page, 'Send again');
  await expect(field(page, 'Message (optional)')).toHaveValue('Lunch');
});

test('the whole balance leaves room for the fee, and a new account must get its rent', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  // 1000 lamports, less than an account that doesn't exist yet must hold to be kept by the
  // network.
  await compose(page, newcomer, '0.000001');
  await expect(dialog(page)).toContainText('Transaction amount is below minimum');
  await press(page, 'OK');
  await edit(page, 'Amount', '2');
  await press(page, 'Continue');
  // The amount typed is the whole balance, so the fee comes out of it: 2 - 0.000005 = 1.999995
  // SOL.
  await expect(shown(page, '1.999995 SOL')).toBeVisible();
  await confirmPayment(page);
  await expectHome(page);
  // Zero is a valid end for the sender: an account may be emptied entirely, but not left with a
  // remainder below the rent minimum.
  expect([me, newcomer].map((address) => chainOf(localnet).balance(address))).toEqual([0n, 2n * SOL - 5000n]);
});

test("a payment that can't succeed costs nothing, and who would keep too little sends a little less", async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const chain = chainOf(localnet);
  // Compared after the refusals below. An unchanged count together with an unchanged balance shows
  // that none of them reached the chain or cost a fee.
  const before = chain.landed.size;
  // The recipient is the address of a mint, not of a wallet. It has to be refused both for a token
  // and for SOL, which the empty string selects.
  for (const token of ['USDC', '']) {
    await compose(page, mints.usdc, '1', { token });
    await expect(dialog(page)).toContainText('Invalid address');
    await press(page, 'OK');
    await page.evaluate(() => testHook.back());
  }
  // 500 USDC against the 125 held. A link skips the form, so the refusal has to come at "Confirm".
  await openLink(page, `solana:${newcomer}?spl-token=${mints.usdc}&amount=500`);
  await press(page, 'Confirm');
  await expect(dialog(page)).toContainText('Insufficient token funds');
  await press(page, 'OK');
  await expectHome(page);
  expect([chain.landed.size, chain.balance(me)]).toEqual([before, 2n * SOL]);

  const { address } = solanaPeople.alice;
  const had = chain.balance(address);
  const least = chain.machine.minimumBalanceForRentExemption(0n);
  // 1.9997 of 2 SOL would leave 300,000 lamports, and 295,000 after the fee: neither zero nor the
  // rent minimum. The amount is therefore lowered until exactly `least` stays behind, as the final
  // balances confirm.
  await compose(page, address, '1.9997');
  await expect(shown(page, `${fromNano(2n * SOL - least - 5000n)} SOL`)).toBeVisible();
  await confirmPayment(page);
  await expectHome(page);
  expect([chain.balance(me), chain.balance(address)]).toEqual([least, had + 2n * SOL - least - 5000n]);
});

test('tokens that have just come can be sent, and what has just gone is refused without a fee until it is back', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const chain = chainOf(localnet);
  const { alice } = solanaPeople;
  // Read from the chain on each call, so that `expect.poll` sees it change. USDC has six decimals:
  // 5,000,000 units are 5 USDC.
  const tokens = () => readTokenAccount(chain.machine, tokenAccountOf(me, mints.usdc))?.amount;
  const ask = () => openLink(page, `solana:${alice.address}?spl-token=${mints.usdc}&amount=130`);
  // There were 125.
  chain.act(treasury, ...minting(me, mints.usdc, 10_000_000n));
  // With the 10 just minted there are 135, so 130 can be paid only if the wallet notices the new
  // tokens. 5 remain.
  await ask();
  await confirmPayment(page);
  await expectHome(page);
  await expect.poll(tokens).toBe(5_000_000n);
  await ask();
  await expect(shown(page, 'Insufficient token funds')).toBeVisible();
  // The button still works beside the warning, and pressing it must not send anything. The balance
  // below is short of one fee only, that of the first payment.
  await press(page, 'Confirm');
  await expect(dialog(page)).toContainText('Insufficient token funds');
  expect(chain.balance(me)).toBe(2n * SOL - 5000n);
  await press(page, 'OK');

  await ask();
  // Waiting for the button makes sure that the form has opened on the old balance of 5 before more
  // is minted. Minting earlier would not test the change under an open form.
  await expect(button(page, 'Confirm')).toBeEnabled();
  chain.act(treasury, ...minting(me, mints.usdc, 200_000_000n));
  await press(page, 'Confirm');
  await expect(group(page, 'Network fee')).toContainText('0.000005 SOL');
  await confirmPayment(page);
  await expectHome(page);
  // 5 + 200 - 130 = 75 USDC.
  await expect.poll(tokens).toBe(75_000_000n);
});

test.describe(() => {
  // This locale writes a decimal comma and groups thousands with a space. The link keeps its dot
  // all the same, since a payment request is written the same way everywhere.
  test.use({ locale: 'en-DE' });

  test("the fee has what the recipient's token account costs, and amounts are written as on this phone", async ({
    localnet,
    openPage,
  }) => {
    const page = await openHome(openPage);
    const chain = chainOf(localnet);
    chain.act(treasury, ...minting(me, mints.usdc, 5_000_000_000n));
    const account = tokenAccountOf(newcomer, mints.usdc);
    // The same payment twice. The first has to create the recipient's token account, so it costs
    // the 5000 lamports of the fee and 1,488,440 of rent, 1,493,440 in all. The second finds the
    // account there and costs the fee alone. Tokens add up: 1234.5, then 2469.
    for (const [fee, lamports, tokens] of [
      ['0,00149344 SOL', 1_493_440n, 1_234_500_000n],
      ['0,000005 SOL', 5000n, 2_469_000_000n],
    ] as const) {
      // Taken anew in each round, so the difference below is the cost of that round only.
      const before = chain.balance(me);
      await openLink(page, `solana:${newcomer}?spl-token=${mints.usdc}&amount=1234.5`);
      await expect(shown(page, '1 234,5 USDC')).toBeVisible();
      await expect(group(page, 'Network fee')).toContainText(fee);
      await confirmPayment(page);
      await expectHome(page);
      expect([before - chain.balance(me), readTokenAccount(chain.machine, account)?.amount]).toEqual([
        lamports,
        tokens,
      ]);
      // Settles the first payment before the second begins, because a transfer that is not
      // confirmed yet holds up the next one.
      await localnet.control.solanaSlots({ count: 40 });
      await eventually(page, () => expect(shown(page, 'Sent')).toBeVisible({ timeout: 300 }));
    }
  });
});

test('Solana Pay: a link is paid in its own units with its references, and a shop builds its bill', async ({
  localnet,
  openPage,
}) => {
  await localnet.control.hold({ path: '/solana/tokens', times: 1e6 });
  const page = await openHome(openPage);
  const chain = chainOf(localnet);
  const reference = payerNamed('order 17').address;
  // Ends inside the query, so that each case below can append its own parameters with `&`.
  const link = `solana:${solanaPeople.alice.address}?reference=${reference}&label=Kiosk`;

  // What the shop writes can't push the amount out of sight.
  await page.setViewportSize({ width: 320, height: 480 });
  // Some 550 characters of message fill the small screen. "Confirm" must not exist while the
  // amount is out of view; "Continue" stands in its place and brings the amount back first.
  await openLink(page, `${link}&amount=1.25&message=${'Thank you. '.repeat(50)}`);
  await expect(shown(page, '1.25 SOL')).not.toBeInViewport();
  await expect(group(page, 'Network fee')).toContainText('0.000005 SOL');
  await expect(button(page, 'Confirm')).toHaveCount(0);
  await press(page, 'Continue');
  await expect(button(page, 'Confirm')).toBeEnabled();
  await expect(shown(page, '1.25 SOL')).toBeInViewport();
  await page.evaluate(() => testHook.back());
  await page.setViewportSize({ width: 390, height: 844 });

  await openLink(page, `${link}&amount=3`);
  // 3 SOL are asked of 2, and the fee adds to the missing 1. With a fee of 0.000005 that makes
  // 1.000005, hence a fraction after "1.".
  await expect(shown(page, /^Insufficient SOL funds, need 1\.\d+ SOL more$/)).toBeVisible();
  await page.evaluate(() => testHook.back());

  // Five decimals are one too many for this mint: the same link with 1.0001 is accepted further
  // down. The amount is refused rather than rounded.
  await openLink(page, `${link}&spl-token=${airdroppedMint}&amount=1.00001`);
  await expect(shown(page, 'Invalid amount')).toBeVisible();
  // What is no token can't be paid, so no form opens for it.
  await openLink(page, `${link}&spl-token=${newcomer}`);
  await expect(shown(page, 'Invalid request')).toBeVisible();
  // Turns the address that was just refused into a mint with six decimals under the Token-2022
  // program. The link is now well formed, and the refusal changes from the request to the token.
  placeMint(chain.machine, newcomer, treasury.address, 6, TOKEN_2022_PROGRAM);
  await openLink(page, `${link}&spl-token=${newcomer}&amount=1`);
  await expect(shown(page, "This wallet can't send this token")).toBeVisible();
  await openLink(page, `${link}&spl-token=${airdroppedMint}&amount=1.0001`);
  // The question mark takes the place of the symbol while the requests to `/solana/tokens` are
  // held. Decimals come through all the same, so the amount is right.
  await expect(shown(page, '1.0001 ?')).toBeVisible();
  await page.evaluate(() => testHook.back());
  await expectHome(page);

  const inDollars = `${link}&spl-token=${mints.usdc}&amount=1.5`;
  await openLink(page, inDollars);
  await expect(shown(page, '1.5 USDC')).toBeVisible();
  await expect(shown(page, 'Kiosk')).toBeVisible();
  await expect(shown(page, /^This text comes from whoever requested/)).toBeVisible();
  await confirmPayment(page);
  await expectHome(page);
  const account = tokenAccountOf(me, mints.usdc);
  // The history is looked up by the reference, so this finds the payment only if the reference was
  // put into the transaction. The single entry shows 125 - 1.5 = 123.5 USDC left.
  expect(chain.historyOf(reference).map(({ after }) => after.get(account)?.token?.amount)).toEqual([123_500_000n]);

  // The very same link again. The user is warned and cancels, so the reference's history must not
  // grow here.
  await openLink(page, inDollars);
  await press(page, 'Confirm');
  await expect(dialog(page)).toContainText('You have paid exactly this before');
  await press(page, 'Cancel');
  await page.evaluate(() => testHook.back());

  // A link without an amount leaves that to the user. It has the shop's one reference, and is another bill.
  await openLink(page, link);
  // The recipient is already filled in from the link, so `fill` can't be used: only the amount is
  // left to enter.
  await press(page, 'Save');
  await edit(page, 'Amount', '0.2');
  await press(page, 'Continue');
  await expect(shown(page, 'Kiosk')).toBeVisible();
  await confirmPayment(page);
  await expectHome(page);
  expect(chain.historyOf(reference)).toHaveLength(2);

  // A shop that neither introduces itself nor describes its bill is named all the same.
  const bill = unsignedTransaction(me, chain.blockhash, [solTransfer(me, shop.address, shop.price)]);
  // Two answers for the two requests that Solana Pay makes of a shop: the first asks who it is and
  // gets an empty object, the second asks for the transaction and gets one without a message. With
  // no label to show, the host's name has to appear.
  for (const body of [{}, { transaction: getBase64EncodedWireTransaction(bill) }]) {
    await localnet.control.fault({ path: '/solana-shop/order', status: 200, body });
  }
  await openLink(page, 'solana:http://127.0.0.1:4400/solana-shop/order');
  await expect(shown(page, '127.0.0.1')).toBeVisible();
  await expect(shown(page, shop.label)).toHaveCount(0);
  await page.evaluate(() => testHook.back());
  await expectHome(page);

  // The delay keeps the loader on screen long enough to be seen, and leaves time for the second
  // tap to arrive while the first is still being served.
  await localnet.control.fault({ path: '/solana-shop/order', delay: 1500 });
  const order = 'solana:http://127.0.0.1:4400/solana-shop/order';
  await openLink(page, order);
  await expect(loader(page)).toBeVisible();
  // Whoever has to wait taps again, now and later. The bill is there once.
  await openLink(page, order);
  for (const text of [shop.label, '127.0.0.1', 'Two croissants and a coffee']) {
    await expect(shown(page, text)).toBeVisible();
  }
  await openLink(page, order);
  // Three openings of one link have led to one transfer screen. A second one on the stack could be
  // paid as well.
  expect(await stack(page)).toEqual(['Home', 'SolanaTransfer']);
  await confirmPayment(page);
  await expectHome(page);
  // Exactly one price: the unlabelled bill above was closed without being paid.
  expect(chain.balance(shop.address)).toBe(shop.price);
});

test('a shop takes what its bill was paid with, the first tokens that it ever got too, though the app ends at once', async ({
  localnet: { control },
  openPage,
}) => {
  const page = await openHome(openPage);
  // The shop's counter is a second page in the same browser context. It lives on when the app's
  // page is sent away, and so can tell whether the payment arrived by itself.
  const counter = await page.context().newPage();
  await counter.goto(`${appOrigin('service')}/solana-shop/orders/1`);
  for (const price of ['1 USDC', '0.05 SOL']) {
    await expect(counter.getByText(price, { exact: true })).toBeVisible();
    await expect(counter.getByText('Waiting for your payment')).toBeVisible();
    // The button's address wraps the payment link in its `link` parameter. The test unwraps it and
    // hands it to the app directly.
    const way = await counter.getByRole('link', { name: 'Pay in Quillon' }).getAttribute('href');
    await openLink(page, new URL(way!).searchParams.get('link')!);
    await expect(shown(page, price)).toBeVisible();
    // The poll below relies on the record starting afresh here. In the second round it would
    // otherwise be satisfied by the `sendTransaction` of the first.
    await control.requests();
    await confirmPayment(page);
    // The first transaction that leaves has to be the payment: the app may not live to send another.
    await expect.poll(async () => Object.keys(await control.requests())).toContain(`${PROVIDER}sendTransaction`);
    // Kept because leaving for the blank page ends the app at once. The counter has to say "Paid"
    // before the app is opened again, so nothing that runs after the restart can have helped.
    const address = page.url();
    await page.goto('about:blank');
    await expect(counter.getByText('Paid', { exact: true })).toBeVisible();

    await page.goto(address);
    await openHistory(page);
    await expect(
      historyList(page)
        .getByTestId('transfer')
        .filter({ hasText: `-${price}` }),
    ).toHaveText(/^Sent/);
    await counter.getByRole('link', { name: 'Next order' }).click();
  }
});

test('a page gets one answer for each request: the signature in Base64, or a refusal', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const chain = chainOf(localnet);
  const { alice } = solanaPeople;
  const before = chain.balance(alice.address);
  const answer = answerIn(page, 'Solana');
  // A function, since each payment brings a new signature. The chain gives it in Base58 and the
  // page expects the same bytes in Base64; index 0 is the latest transaction.
  const newest = () => toBase64(base58.decode(chain.historyOf(alice.address)[0]!.signature));
  await page.evaluate((url) => testHook.open('DAppWebView', { url, engine: 'ton-connect' }), appOrigin('page'));

  await pressOnSite(page, 'Send a message');
  await expect(shown(page, '0.1 SOL')).toBeVisible();
  await expect(group(page, 'To')).toContainText(alice.address);
  await page.evaluate(() => testHook.back());
  // Closing the request is an answer too: the page must get its refusal instead of waiting
  // forever.
  await expect(answer).toContainText('"code":300');

  // Closing while it is sent waits for the outcome.
  await localnet.control.lose({ path: `${PROVIDER}sendTransaction`, status: 502 });
  await localnet.control.hold({ path: `${PROVIDER}sendTransaction` });
  await pressOnSite(page, 'Send a message');
  await confirmPayment(page);
  await expect.poll(() => chain.balance(alice.address)).toBe(before + SOL / 10n);
  await page.evaluate(() => testHook.back());
  await eventually(page, () => expect(answer).toContainText(`"result":"${newest()}"`, { timeout: 300 }), 3000);
  await expect(dialog(page)).toContainText('Your transfer went through');
  await press(page, 'OK');

  await pressOnSite(page, 'Send a versioned transaction');
  // Twice the 5000 lamports of the plain message above.
  await expect(group(page, 'Network fee')).toContainText('0.00001 SOL');
  await confirmPayment(page);
  // 0.1 SOL from the first message and 0.2 from this one. The cancelled request has added nothing.
  await expect.poll(() => chain.balance(alice.address)).toBe(before + (3n * SOL) / 10n);
  await expect(answer).toContainText(`"result":"${newest()}"`);
  await expect.poll(() => stack(page)).toEqual(['Home', 'DAppWebView']);
});

test('a busy provider and a lost answer cost neither the payment nor a second one', async ({ localnet, openPage }) => {
  const page = await openHome(openPage);
  // The provider turns each attempt down, and the public node takes the payment but its answer is
  // lost. Neither reply tells of success, yet the user should see no error, and the recipient
  // should have 0.5 SOL rather than 1.
  await localnet.control.fault({ path: `${PROVIDER}sendTransaction`, status: 429, times: 1e6 });
  await localnet.control.lose({ path: `${PUBLIC}sendTransaction`, status: 502 });
  await openLink(page, `solana:${newcomer}?amount=0.5`);
  await confirmPayment(page);
  await eventually(page, async () => expect(await stack(page)).toEqual(['Home']));
  await expect(dialog(page)).toHaveCount(0);
  expect(chainOf(localnet).balance(newcomer)).toBe(SOL / 2n);
});

test('the form pays by the other node when the provider bars the wallet, or is silent from the payment on', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const { control } = localnet;
  await control.fault({ path: PROVIDER, status: 403, times: 1e6 });
  await compose(page, newcomer, '0.1');
  await eventually(page, () => expect(button(page, 'Confirm')).toBeVisible({ timeout: 300 }));
  await confirmPayment(page);
  await eventually(page, async () => expect(await stack(page)).toEqual(['Home']));
  expect(chainOf(localnet).balance(newcomer)).toBe(SOL / 10n);
  await eventually(page, () => expect(shown(page, 'Sent')).toBeVisible({ timeout: 300 }));

  // `times: 0` lifts a fault that was set for the same path. The provider has to work again here,
  // so that the second payment starts with it.
  await control.fault({ path: PROVIDER, times: 0 });
  await control.hold({ path: `${PROVIDER}sendTransaction` });
  // Here too the record has to start afresh, since the first payment may have left a
  // `sendTransaction` to the provider in it.
  await control.requests();
  await compose(page, newcomer, '0.1');
  await confirmPayment(page);
  await expect.poll(async () => Object.keys(await control.requests())).toContain(`${PROVIDER}sendTransaction`);
  // Silenced only once the payment has gone out to the provider: from then on the outcome can be
  // learnt from the public node alone.
  await control.hold({ path: PROVIDER, times: 1e6 });
  await eventually(page, async () => expect(await stack(page)).toEqual(['Home']));
  expect(chainOf(localnet).balance(newcomer)).toBe(SOL / 5n);
});

test("SOL, tokens and a page's request are paid while the maker's service knows nothing of Solana", async ({
  localnet,
  openPage,
}) => {
  // The trailing slash matters: this bars the service's own paths under `/solana/`, while the
  // nodes under `/solana-rpc/` go on answering.
  await localnet.control.fault({ path: '/solana/', status: 503, times: 1e6 });
  const page = await openHome(openPage);
  const { alice } = solanaPeople;
  const before = chainOf(localnet).balance(alice.address);
  await compose(page, alice.address, '0.1');
  await confirmPayment(page);
  await expectHome(page);
  expect(chainOf(localnet).balance(alice.address)).toBe(before + SOL / 10n);
  await eventually(page, () => expect(shown(page, 'Sent')).toBeVisible({ timeout: 300 }));

  await compose(page, alice.address, '125', { token: 'USDC' });
  await expect(shown(page, '125 USDC')).toBeVisible();
  await confirmPayment(page);
  await expectHome(page);
  // All 125 have gone. The account itself remains with a balance of zero; if it had been closed,
  // this would be undefined.
  expect(readTokenAccount(chainOf(localnet).machine, tokenAccountOf(me, mints.usdc))?.amount).toBe(0n);
  // The token payment has to be settled before the page asks for the next one, which would
  // otherwise be held up.
  await eventually(page, () => expect(shown(page, 'Sending')).toHaveCount(0, { timeout: 300 }));

  await page.evaluate((url) => testHook.open('DAppWebView', { url, engine: 'ton-connect' }), appOrigin('page'));
  await pressOnSite(page, 'Send a message');
  await confirmPayment(page);
  await expect.poll(() => chainOf(localnet).balance(alice.address)).toBe(before + SOL / 5n);
});

test('whoever waits for silent nodes reads why: for the balance, after "Continue", and after the PIN code', async ({
  localnet: { control, world },
  openPage,
}) => {
  // A large number keeps the nodes silent until further notice, and 0 lets them answer again.
  // Silence is not an error reply: requests just stay open.
  const silence = (times: number) => control.hold({ path: '/solana-rpc', times });
  // Set before the app opens, so that it has never read a balance when the form is filled in.
  await silence(1e6);
  const page = await openHome(openPage);
  const reads = (text: string) => eventually(page, () => expect(shown(page, text)).toBeVisible({ timeout: 300 }));
  // The button must stay busy while the reason is shown: the app is still trying, and has not
  // given up.
  const readsWhy = async () => {
    await expect(button(page, 'Continue')).toHaveAttribute('aria-busy', 'true');
    await reads('Check your internet connection');
  };
  // `fill` rather than `compose`, because "Continue" can't be pressed until the balance has been
  // read.
  await fill(page, newcomer, '0.1');
  await readsWhy();
  await silence(0);
  await eventually(page, () => expect(button(page, 'Continue')).toBeEnabled({ timeout: 300 }));

  await silence(1e6);
  await press(page, 'Continue');
  await readsWhy();
  await silence(0);
  await eventually(page, () => expect(button(page, 'Confirm')).toBeEnabled({ timeout: 300 }));

  await silence(1e6);
  await confirmPayment(page);
  // After the PIN code the wording differs: the payment may already be on its way, so a hint about
  // the connection alone would not be enough.
  await reads('Not confirmed yet');
  await silence(0);
  await eventually(page, async () => expect(await stack(page)).toEqual(['Home']));
  expect(solanaChain(world).balance(newcomer)).toBe(SOL / 10n);

  // Nor is a link paid before its fee has been read.
  await control.fault({ path: '/solana-rpc', status: 503, times: 1e6 });
  await openLink(page, `solana:${newcomer}?amount=0.1`);
  await expect(button(page, 'Confirm')).toBeDisabled();
  await reads('Network error, please try again later or contact support');
  await control.fault({ path: '/solana-rpc', times: 0 });
  // The form recovers by itself once the nodes answer. The link is not opened again.
  await eventually(page, () => expect(button(page, 'Confirm')).toBeEnabled({ timeout: 300 }));
  await expect(group(page, 'Network fee')).toContainText('0.000005 SOL');
});

/** The nodes take what is sent, and forget it. */
const forget = async ({ control }: Localnet) => {
  // A reply of 200 with a result looks like success, but the request never reaches the chain.
  // Balances stay as they were until the fault is lifted.
  for (const path of [PROVIDER, PUBLIC]) {
    await control.fault({ path: `${path}sendTransaction`, status: 200, body: { result: 'taken' }, times: 1e6 });
  }
};

test("a node's acceptance is no payment: nothing more is sent until it has failed, and then it says which", async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  await forget(localnet);
  await compose(page, newcomer, '0.5');
  await confirmPayment(page);
  await expectHome(page);
  await expect(shown(page, 'Sending')).toBeVisible();
  // The next one waits for its outcome, and says so.
  await openLink(page, `solana:${newcomer}?amount=0.1`);
  // A link keeps waiting with a note for the earlier transfer, whereas the form further down
  // refuses at once with a dialog.
  await press(page, 'Confirm');
  const note = shown(page, 'An earlier transfer is not confirmed yet');
  await eventually(page, () => expect(note).toBeVisible({ timeout: 300 }));
  await expect(dialog(page)).toHaveCount(0);
  await page.evaluate(() => testHook.back());
  await eventually(page, () => expect(dialog(page)).toContainText('Not confirmed yet', { timeout: 300 }));
  await press(page, 'OK');
  await compose(page, newcomer, '0.5');
  await press(page, 'Confirm');
  await expect(dialog(page)).toContainText('An earlier transfer is not confirmed yet');
  await press(page, 'OK');

  // A transaction is valid for 150 blocks after its blockhash. Past that it can no longer land, so
  // only now may the app call it failed and let the user pay again.
  await localnet.control.solanaSlots({ count: 150 });
  await eventually(page, () => expect(dialog(page)).toContainText('Failed to send transaction', { timeout: 300 }));
  // Several payments were attempted, so the message has to say which one failed.
  await expect(dialog(page)).toContainText(/0\.5 SOL to/);
  await press(page, 'OK');
  expect(chainOf(localnet).balance(newcomer)).toBe(0n);

  await localnet.control.fault({ path: '/solana-rpc', times: 0 });
  // The form of the refused attempt is still open and can now be confirmed as it stands. The
  // balance of 0.5 SOL below comes from this payment alone.
  await confirmPayment(page);
  await expectHome(page);
  await eventually(page, () => expect(shown(page, 'Sent')).toBeVisible({ timeout: 300 }));
  expect(chainOf(localnet).balance(newcomer)).toBe(SOL / 2n);
});

test('an app that ends right after "Confirm" still tells of the failure, until that is read', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  await forget(localnet);
  await openLink(page, `solana:${newcomer}?amount=0.5`);
  await confirmPayment(page);
  // Reloading before the transaction has left would end the app with nothing sent. Waiting for the
  // request fixes the moment: sent, but without an outcome.
  await expect.poll(async () => Object.keys(await localnet.control.requests())).toContain(`${PROVIDER}sendTransaction`);
  await page.reload();
  await expect(shown(page, 'Sending')).toBeVisible();

  await localnet.control.solanaSlots({ count: 150 });
  await eventually(page, () => expect(dialog(page)).toContainText(/0\.5 SOL to/, { timeout: 300 }));
  // The message was shown but not acknowledged, so it has to come back after a restart.
  await page.reload();
  await expect(dialog(page)).toContainText('Failed to send transaction');
  // Its row waits until the user can see it.
  await page.clock.runFor(60_000);
  await press(page, 'OK');
  await expect(shown(page, 'Timed out')).toBeVisible();
  // Counted from the moment the dialog was closed: the row outlasted the minute behind it and goes
  // only after it could be seen.
  await page.clock.runFor(20_000);
  await expect(shown(page, 'Timed out')).toHaveCount(0);
  // Once acknowledged, the failure must not be told again, neither at the start nor after a while.
  await page.reload();
  await expectHome(page);
  await page.clock.runFor(10_000);
  await expect(dialog(page)).toHaveCount(0);
  expect(chainOf(localnet).balance(newcomer)).toBe(0n);
});

test('a payment that landed before the app ended is not called failed by nodes that have deleted that time', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  const chain = chainOf(localnet);
  // With the statuses of both nodes and the transaction history failing, the app can't learn that
  // the payment landed, though the chain shows it.
  const statuses = [PROVIDER, PUBLIC].map((path) => `${path}getSignatureStatuses`);
  for (const path of [...statuses, '/transactions/v']) await localnet.control.fault({ path, status: 500, times: 1e6 });
  await openLink(page, `solana:${newcomer}?amount=0.5`);
  await confirmPayment(page);
  await expect.poll(() => chain.balance(newcomer)).toBe(SOL / 2n);

  // Moves far beyond the 150 blocks of the transaction's validity, then cuts both nodes' history
  // to the last 100 slots. The payment lies about 1000 slots back and is gone from them.
  await localnet.control.solanaSlots({ count: 1000 });
  for (const node of ['provider', 'public'] as const) {
    await localnet.control.solanaHistory({ node, firstSlot: chain.slot - 100 });
  }
  // The nodes answer again, but no longer know the signature. That would look like an expired
  // transaction, so the app has to say that the payment may have gone through, not that it failed.
  for (const path of statuses) await localnet.control.fault({ path, times: 0 });
  await page.reload();
  await eventually(page, () => expect(dialog(page)).toContainText('may have gone through', { timeout: 300 }));
  await expect(dialog(page)).toContainText(/0\.5 SOL to/);

  // The user is told to look there before they pay again.
  await press(page, 'OK');
  await page.clock.runFor(20_000);
  await openHistory(page);
  await expect(historyList(page)).toContainText(/Still not confirmed.*0\.5/);
  // The history service still has the transfer. Once it answers, the uncertain row has to give way
  // to the one that was sent.
  await localnet.control.fault({ path: '/transactions/v', times: 0 });
  await eventually(page, () => expect(historyList(page)).not.toContainText('Still not confirmed'));
  await expect(historyList(page)).toContainText(/Sent.*0\.5/);
});

test('without any answer the outcome is unknown, bars a second payment, and is told after a restart', async ({
  localnet,
  openPage,
}) => {
  const page = await openHome(openPage);
  // The payment lands, but its answer is lost and its status can't be asked for. This differs from
  // `forget`, where the nodes answer and nothing lands.
  for (const path of [PROVIDER, PUBLIC]) {
    await localnet.control.lose({ path: `${path}sendTransaction`, times: 1e6 });
    await localnet.control.fault({ path: `${path}getSignatureStatuses`, status: 500, times: 1e6 });
  }
  await openLink(page, `solana:${newcomer}?amount=0.5`);
  await confirmPayment(page);
  await eventually(page, () => expect(dialog(page)).toContainText('Not confirmed yet', { timeout: 300 }));
  await press(page, 'OK');
  await expectHome(page);

  await page.reload();
  // The pending payment is remembered across the restart. Otherwise the next attempt below would
  // go through and pay a second time.
  await expect(shown(page, 'Sending')).toBeVisible();
  await openLink(page, `solana:${newcomer}?amount=0.5`);
  await press(page, 'Confirm');
  await expect(dialog(page)).toContainText('An earlier transfer is not confirmed yet');
  await press(page, 'OK');

  // One node that answers is enough to settle the outcome; the provider's statuses go on failing.
  await localnet.control.fault({ path: `${PUBLIC}getSignatureStatuses`, times: 0 });
  await eventually(page, () => expect(shown(page, /went through\s0\.5 SOL to/)).toBeVisible({ timeout: 300 }));
  expect(chainOf(localnet).balance(newcomer)).toBe(SOL / 2n);
});

test("the published build words the node's refusal", async ({ localnet, page, openPage, openApp }) => {
  await fillDevice(openPage, { wallets: [{ phrase: samplePhrase }] });
  // It has an origin of its own.
  const device = await page.evaluate(() => ({ ...localStorage }));
  // Local storage belongs to one origin, so the wallet prepared in `openPage` has to be carried
  // over. An init script runs before the page's own code, so the app finds the wallet when it
  // starts.
  await page.addInitScript((device) => void Object.assign(localStorage, device), device);
  await openApp();
  await compose(page, newcomer, '1.5');
  await expect(shown(page, '1.5 SOL')).toBeVisible();
  // Spends 1 SOL and a fee behind the open form, which was filled in with 2 SOL at hand. It leaves
  // 0.999995 SOL. Earlier, the form itself would have noticed.
  chainOf(localnet).act(solanaPeople.me, solTransfer(me, shop.address, SOL));
  await confirmPayment(page);
  // 1.5 and the fee make 1.500005 SOL; less the 0.999995 that are left, 0.50001 are missing.
  await expect(dialog(page)).toContainText('Insufficient SOL funds, need 0.50001 SOL more');
  await press(page, 'OK');
  await expect(button(page, 'Continue')).toBeVisible();
});
