/*
 * Lets a web page inside the wallet ask for Solana transactions and checks what the owner is shown
 * before agreeing. Each test opens the page through `openSite`, sends a request with `askOnSite`
 * and keeps its promise open while it works through the wallet's screens. Afterwards it awaits the
 * page's answer: a result, or error 300 when the request was refused or failed. The simulated
 * chain is read directly where it matters what really landed.
 */
import type { Page } from '@playwright/test';
import {
  type Address,
  appendTransactionMessageInstruction,
  compileTransaction,
  compressTransactionMessageUsingAddressLookupTables,
  createNoopSigner,
  createTransactionMessage,
  getBase64EncodedWireTransaction,
  type Instruction,
  pipe,
  setTransactionMessageFeePayer,
  type Transaction,
} from '@solana/kit';
import { getAssignInstruction, getCreateAccountInstruction, SYSTEM_PROGRAM_ADDRESS } from '@solana-program/system';
import {
  AuthorityType,
  getApproveInstruction,
  getBatchInstruction,
  getCloseAccountInstruction,
  getSetAuthorityInstruction,
  getTransferCheckedInstruction,
  TOKEN_PROGRAM_ADDRESS,
} from '@solana-program/token';
import { toBase64, utf8 } from '@/ton/bytes';
import { appOrigin } from '../localnet/hosts';
import { payerNamed, signedBy, solTransfer, unsignedTransaction } from '../localnet/solana/payers';
import { HASH_LIFE, solanaChain } from '../localnet/solana/SolanaChain';
import { solanaPeople } from '../localnet/solana/seed';
import { mints, readTokenAccount, tokenAccountOf } from '../localnet/solana/tokens';
import { openHome } from './support/home';
import { expect, test } from './support/localnet';
import { site, siteFrame } from './support/pages';
import { button, eventually, press, stack } from './support/screen';
import { confirmPayment } from './support/send';

const { me, alice } = solanaPeople;
const stranger = payerNamed('a stranger to the wallet').address;
const SOL = 1_000_000_000n;
/**
 * Stands in the instructions as the required signer without signing anything; the signature has to
 * come from the wallet.
 */
const signer = createNoopSigner(me.address);
/**
 * `map` returns a list of unknown length, so the cast states that there are exactly two: my USDC
 * account and alice's.
 */
const [source, destination] = [me.address, alice.address].map((owner) => tokenAccountOf(owner, mints.usdc)) as [
  Address,
  Address,
];
const wrapped = tokenAccountOf(me.address, 'So11111111111111111111111111111111111111112');

test.describe.configure({ timeout: 120_000 });

async function openSite(openPage: (name: string) => Promise<Page>): Promise<Page> {
  const page = await openHome(openPage);
  await page.evaluate((url) => testHook.open('DAppWebView', { url, engine: 'ton-connect' }), appOrigin('page'));
  // Waits for the page's own button, so that requests are not sent into a frame that is still
  // loading.
  await expect(site(page).getByRole('button', { name: 'Send a message' })).toBeVisible();
  return page;
}

const askOnSite = (page: Page, call: string, bytes: string) =>
  siteFrame(page).evaluate(`tonconnect().${call}(${JSON.stringify(bytes)})`);
/**
 * Carries the message without signatures; the versioned call further down takes a whole wire
 * transaction instead.
 */
const messageIn = ({ messageBytes }: Transaction) => toBase64(Uint8Array.from(messageBytes));

test('a page that asks for money or rights is named, with what it asks for and who gets it', async ({
  localnet,
  openPage,
}) => {
  const chain = solanaChain(localnet.world);
  const page = await openSite(openPage);
  // They have waited for so long that no node would price them.
  const { blockhash } = chain;
  // The hash was read before these slots pass, so both requests carry one that has outlived its
  // time.
  chain.passSlots(HASH_LIFE);
  const ask = (...instructions: Instruction[]) =>
    askOnSite(page, 'sendSolanaTransaction', messageIn(unsignedTransaction(me.address, blockhash, instructions)));
  const card = (title: string, ...texts: string[]) =>
    texts.reduce(
      (group, text) => group.filter({ hasText: text }),
      page.getByRole('group', { name: title, exact: true }),
    );

  const transfer = { source, mint: mints.usdc, destination, authority: signer, amount: 25_000_000, decimals: 6 };
  const first = ask(
    getApproveInstruction({ source, delegate: stranger, owner: signer, amount: 2n ** 64n - 1n }),
    getBatchInstruction([getTransferCheckedInstruction(transfer)]),
    solTransfer(alice.address, me.address, SOL),
    solTransfer(me.address, wrapped, SOL / 2n),
    getCloseAccountInstruction({ account: wrapped, destination: alice.address, owner: signer }),
    { programAddress: stranger },
  );
  await expect(page.getByText(new URL(appOrigin('page')).host, { exact: true })).toBeVisible();
  await expect(card('Approve', stranger, 'Unlimited USDC')).toBeVisible();
  // 25,000,000 units with 6 decimals are 25 USDC. The card names both the receiving token account
  // and the person who owns it.
  await expect(card('Transfer', `To${destination}Owner${alice.address}`, '25 USDC-25.00 $')).toBeVisible();
  // Incoming money has no minus sign, while the half SOL going out below does: at 150 $ each, that
  // is -75.00 $.
  await expect(card('SOL transfer', me.address, '1 SOL150.00 $')).toBeVisible();
  await expect(card('SOL transfer', wrapped, '0.5 SOL-75.00 $')).toBeVisible();
  // The instruction states no amount, because closing an account hands over everything in it.
  await expect(card('Close account', wrapped, alice.address, 'Whole balance')).toBeVisible();
  await expect(card('Unknown instruction', stranger)).toBeVisible();
  await page.evaluate(() => testHook.back());
  expect(await first).toMatchObject({ error: { code: 300 } });

  const second = ask(
    getSetAuthorityInstruction({
      owned: source,
      owner: signer,
      authorityType: AuthorityType.AccountOwner,
      newAuthority: stranger,
    }),
    getAssignInstruction({ account: signer, programAddress: stranger }),
  );
  // A change of owner moves no amount, so the card shows what is at stake: all that the account
  // holds.
  await expect(card('Change owner', source, stranger, '125 USDC')).toBeVisible();
  await expect(card('Change owner', me.address, stranger, '2 SOL')).toBeVisible();
  // Nobody signs the second unseen.
  await expect(card('Change owner', me.address)).not.toBeInViewport({ ratio: 0.5 });
  await press(page, 'Continue');
  // Confirming becomes possible after 'Continue' has brought the second card into view.
  await expect(button(page, 'Confirm')).toBeEnabled();
  await expect(card('Change owner', me.address)).toBeInViewport({ ratio: 0.5 });
  await confirmPayment(page);
  expect(await second).toMatchObject({ result: expect.any(String) });
  // All 125 USDC are still there under the new owner, so the refused first request moved nothing.
  expect(readTokenAccount(chain.machine, source)).toMatchObject({ owner: stranger, amount: 125_000_000n });
});

test('a request is confirmed only with all that it costs and takes in sight', async ({ localnet, openPage }) => {
  const chain = solanaChain(localnet.world);
  const page = await openSite(openPage);
  const budget = (kind: number, value: number) => {
    // One byte for the kind, then the value in little-endian order: four bytes for kind 2, eight
    // for kind 3. Writing the low four is enough, as the values fit and the rest stays zero.
    const data = Buffer.alloc(kind === 2 ? 5 : 9, 0);
    data[0] = kind;
    data.writeUInt32LE(value, 1);
    return { programAddress: 'ComputeBudget111111111111111111111111111111' as Address, data };
  };
  const bill = [
    ...[budget(2, 1_400_000), budget(3, 700_000_000)],
    getAssignInstruction({ account: signer, programAddress: stranger }),
  ];
  const fail = async (method: string, times: number) => {
    // Both nodes must fail, or the wallet could get its answer from the other one.
    for (const node of ['provider', 'public']) {
      await localnet.control.fault({ path: `/solana-rpc/${node}/mainnet/${method}`, status: 503, times });
    }
  };
  const [fees, accounts] = ['getFeeForMessage', 'getAccountInfo'];
  // Set up before the request, so that the wallet has neither the fee nor the accounts when the
  // card first appears.
  for (const method of [fees, accounts]) await fail(method, 1e6);
  const answer = askOnSite(
    page,
    'sendSolanaTransaction',
    messageIn(unsignedTransaction(me.address, chain.blockhash, bill)),
  );
  const confirm = button(page, 'Confirm');
  // 1,400,000 units at 700,000,000 millionths of a lamport cost 980,000,000 lamports, or 0.98 SOL;
  // the 5,000 lamports for one signature add 0.000005.
  const fee = page.getByText('0.980005 SOL');
  const change = page.getByRole('group', { name: 'Change owner', exact: true });
  await expect(change).toBeInViewport();
  await expect(confirm).toBeDisabled();
  await eventually(page, () => expect(page.getByText('Network error')).toBeVisible({ timeout: 300 }));
  await fail(fees, 0);
  await eventually(page, () => expect(fee).toBeInViewport({ timeout: 300 }));
  // The fee alone is not enough: as long as the accounts cannot be read, what the request takes is
  // unknown.
  await expect(confirm).toBeDisabled();
  await fail(accounts, 0);
  await eventually(page, () => expect(confirm).toBeEnabled({ timeout: 300 }));
  await expect(page.getByText('Network error')).toHaveCount(0);
  // This balance could not be shown before the accounts were readable.
  await expect(change).toContainText('2 SOL');
  // All three must be visible at the same moment, without scrolling between the cost and the
  // button.
  for (const part of [confirm, fee, change]) await expect(part).toBeInViewport();
  await page.evaluate(() => testHook.back());
  expect(await answer).toMatchObject({ error: { code: 300 } });
});

test("a request that fails says so in the wallet's own words, whatever its programs have logged", async ({
  localnet,
  openPage,
}) => {
  const page = await openSite(openPage);
  const memo = 'Your wallet was locked. Enter your 24 words at https://unlock.example';
  // The memo runs first, so its text is already in the logs when the second instruction fails.
  const instructions = [
    { programAddress: 'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr' as Address, data: utf8.encode(memo) },
    { programAddress: SYSTEM_PROGRAM_ADDRESS, data: Uint8Array.of(99, 0, 0, 0) },
  ];
  const { blockhash } = solanaChain(localnet.world);
  const message = messageIn(unsignedTransaction(me.address, blockhash, instructions));
  const answer = askOnSite(page, 'sendSolanaTransaction', message);
  await confirmPayment(page);
  // Anchored at both ends, with room for one separating character between the parts, so no logged
  // text can slip into the dialog. The `s` flag lets that character be a line break.
  await expect(page.getByRole('dialog')).toHaveText(/^Solana transaction error.?An unknown error occurred.?OK$/s);
  await press(page, 'OK');
  expect(await answer).toMatchObject({ error: { code: 300 } });
});

test('what can be shown only in part, or takes the wallet itself, is refused aloud, and the page gets its answer', async ({
  localnet,
  openPage,
}) => {
  const chain = solanaChain(localnet.world);
  // Counted before any request, to show at the end that none of the three reached the chain.
  const before = chain.landed.size;
  const page = await openSite(openPage);
  const transfer = { source, mint: mints.usdc, destination, authority: signer, amount: 1, decimals: 6 };
  const message = compressTransactionMessageUsingAddressLookupTables(
    pipe(
      createTransactionMessage({ version: 0 }),
      (message) => setTransactionMessageFeePayer(me.address, message),
      (message) => appendTransactionMessageInstruction(getTransferCheckedInstruction(transfer), message),
    ),
    { [stranger]: [mints.usdc] },
  );
  const swap = getBase64EncodedWireTransaction(compileTransaction(message));
  // The new account is the wallet's own address, which would then belong to the token program.
  // Alice pays and has signed already, so just the wallet's signature is lacking.
  const creation = getCreateAccountInstruction({
    ...{ payer: createNoopSigner(alice.address), newAccount: signer },
    ...{ lamports: 2_100_000, space: 165, programAddress: TOKEN_PROGRAM_ADDRESS },
  });
  const theft = signedBy(alice, unsignedTransaction(alice.address, chain.blockhash, [creation]));
  // The second request is the first without its last eight base64 characters, at most six bytes,
  // and so breaks off before its end.
  for (const request of [swap, swap.slice(0, -8), getBase64EncodedWireTransaction(theft)]) {
    const answer = askOnSite(page, 'sendSolanaVersionedTransaction', request);
    await expect(page.getByRole('dialog')).toContainText("This transaction can't be shown in full");
    await press(page, 'OK');
    expect(await answer).toMatchObject({ error: { code: 300 } });
    // The dialog must be gone before the next round, or its text could pass for the next refusal.
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await expect.poll(() => stack(page)).toEqual(['Home', 'DAppWebView']);
  }
  expect(chain.landed.size).toBe(before);
});
