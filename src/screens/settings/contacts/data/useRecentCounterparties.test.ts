/*
 * Checks whom the history offers as contacts, by formatting made-up transactions and passing the
 * rows to partiesOf, without rendering the hook. Most cases mix parties that must be left out with
 * a plain payment to the friend, so an empty answer can't pass for a right one. The formatting
 * context and the spam context have to agree on the list of jettons, as they do in the hook.
 */
import { expect, onTestFinished, test } from 'vitest';
import { expectDeposit, forgetMarks } from '@/sync/exchange/marks';
import { formatTransactions } from '@/sync/history/formatTransactions';
import {
  friend,
  jettonWallet,
  madeUpAddress,
  madeUpBounced,
  madeUpContext,
  madeUpGasless,
  madeUpTransaction,
  noticeOf,
  owner,
  transferOf,
} from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { beginCell } from '@/ton/cell/Builder';
import { commentBody } from '@/ton/comment';
import { OperationType } from '@/ton/messageBody';
import { partiesOf } from './useRecentCounterparties';

/**
 * Serves both filters in partiesOf, the one for spam and the one for payees. Its jettons are those
 * that the rows are formatted with.
 */
const spamContext = {
  knownWallets: new Map(),
  trusted: new Set<string>(),
  isDenyAddress: () => false,
  spamWallets: [],
  spamMinAmount: 50_000_000n,
  isTestnet: false,
  jettons: madeUpContext().jettons,
};

// The greeting carries a value of 1n, far below the spamMinAmount of 50,000,000n, so its sender
// stays out in both runs.
test('nobody is suggested as a contact because a stranger’s tokens name them, or for a message that came as spam', () => {
  const named = madeUpAddress(9);
  const entries = [
    madeUpTransaction({ received: { party: jettonWallet, body: noticeOf(1n, named) } }),
    madeUpTransaction({ received: { party: madeUpAddress(8), body: noticeOf(1n, named) } }),
    madeUpTransaction({ received: { party: madeUpAddress(7), value: 1n, body: commentBody('Hello') } }),
    madeUpGasless(),
    madeUpTransaction({ sent: [{}] }),
  ];
  // Runs the same entries twice, with only the verification of the tokens changed. Addresses are
  // compared as strings.
  const suggested = (isVerified: boolean) =>
    partiesOf(formatTransactions(entries, madeUpContext({ isVerified })), spamContext).map(String);
  expect(suggested(false)).toEqual([`${friend}`]);
  // The order counts too: the named party comes first because its transaction stands before the
  // payment to the friend.
  expect(suggested(true)).toEqual([`${named}`, `${friend}`]);
});

test('nor is the contract that may keep what a payment in tokens leaves over', () => {
  // The coins go to the jetton wallet while the transfer in the body goes to the friend. Only the
  // friend may come out, even though the tokens aren't verified.
  const sent = [{ party: jettonWallet, value: 10n ** 9n, body: transferOf(1n) }];
  const rows = formatTransactions([madeUpTransaction({ sent })], madeUpContext({ isVerified: false }));
  expect(partiesOf(rows, spamContext)).toEqual([friend]);
});

test('nor is a contract of tokens, which keeps the coins of whoever pays it', () => {
  const excesses = beginCell().storeUint(OperationType.JettonExcesses, 32).storeUint(0, 64).endCell();
  const burn = beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(5n).storeAddress(null).endCell();
  const entries = [
    ...[burn, noticeOf(5n), undefined].map((body) => madeUpTransaction({ sent: [{ party: jettonWallet, body }] })),
    // The recipient's jetton wallet gives back what is left over.
    madeUpTransaction({ received: { party: madeUpAddress(9), body: excesses } }),
    madeUpTransaction({ sent: [{}] }),
  ];
  expect(partiesOf(formatTransactions(entries, madeUpContext()), spamContext)).toEqual([friend]);
  // No list names an NFT, and that of tokens may lack what is burnt or came back.
  const order = { party: jettonWallet, body: burn };
  // Left open as a builder; the rest of the body is added where the transaction is made.
  const nft = beginCell().storeUint(0x5fcc3d14, 32).storeUint(0, 64).storeAddress(friend).storeAddress(owner);
  const unlisted = [
    madeUpTransaction({ sent: [order] }),
    madeUpBounced(2, order),
    madeUpTransaction({
      sent: [{ party: madeUpAddress(8), body: nft.storeBit(0).storeCoins(1n).storeBit(0).endCell() }],
    }),
    madeUpTransaction({ sent: [{}] }),
  ];
  // Emptied here and again in the spam context below, since formatting and filtering each take
  // their own list. With one left filled, the case would no longer show what happens to unlisted
  // tokens.
  const context = { ...madeUpContext(), jettons: {} };
  expect(partiesOf(formatTransactions(unlisted, context), { ...spamContext, jettons: {} })).toEqual([friend]);
});

test('nor is the address that an exchange gave for a single deposit', () => {
  // The mark outlives the test that makes it. Registering the cleanup before making it clears it
  // even when the expectation fails.
  onTestFinished(() => forgetMarks([`${owner}`]));
  const deposit = madeUpAddress(9);
  expectDeposit(madeUpOrder({ payinAddress: `${deposit}` }), { wallet: `${owner}`, isTestnet: false });
  const entries = [madeUpTransaction({ sent: [{ party: deposit }] }), madeUpTransaction({ sent: [{}] })];
  expect(partiesOf(formatTransactions(entries, madeUpContext()), spamContext)).toEqual([friend]);
});
