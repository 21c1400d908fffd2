/*
 * Checks which actions the sheets offer for made-up transactions and jetton transfers, and in what
 * order. Two helpers build a sheet from a record, a party and a context, each starting from an
 * unknown party and plain settings that a case can override. The table compares only the actions;
 * later tests also look at texts, addresses and links.
 */
import { expect, onTestFinished, test } from 'vitest';
import { forgetMarks, markAsPaid } from '@/sync/exchange/marks';
import { formatTransaction } from '@/sync/history/formatTransactions';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import {
  friend,
  jettonMaster,
  jettonWallet,
  madeUpContext,
  madeUpGasless,
  madeUpJettonTransfer,
  madeUpTransaction,
  owner,
  transferOf,
} from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { commentBody } from '@/ton/comment';
import { jettonSheet, type SheetContext, type SheetEntry, tonSheet } from './sheets';

/**
 * Two spellings of one account. A contact may be saved under either, so the tests keep them apart.
 */
const [bounceable, plain] = [friend.toString(), friend.toString({ bounceable: false })];
const stranger = { friendly: bounceable, shown: bounceable, contact: null, known: undefined };
const usual: SheetContext = {
  owner,
  ledger: false,
  contacts: {},
  knownWallets: new Map(),
  trusted: new Set(),
  isDenyAddress: () => false,
  spamWallets: [],
  spamMinAmount: 10_000_000n,
  isTestnet: false,
  jettons: madeUpContext().jettons,
};
/**
 * One object overrides both the party and the context, as it is spread into each: `contact`
 * matters to the party, `contacts` to the context.
 */
type Around = Partial<SheetContext & Parameters<typeof tonSheet>[1]>;

const ton = (made: Parameters<typeof madeUpTransaction>[0], around: Around = {}) =>
  tonSheet(
    formatTransaction(madeUpTransaction(made), madeUpContext()),
    { ...stranger, ...around },
    { ...usual, ...around },
  );
const addresses = { master: jettonMaster, wallet: jettonWallet, isVerified: true };
const jetton = (changes: Partial<JettonTransfer>, around: Around = {}) =>
  jettonSheet(madeUpJettonTransfer(changes), { ...stranger, ...around }, addresses, { ...usual, ...around });

const hello = commentBody('Hello');
/**
 * In nanotons: 1,000,000 is 0.001 TON, below the `spamMinAmount` of 0.01 TON in `usual`. With a
 * comment such an incoming payment counts as spam. `sent: [dust.received]` uses the same sum in
 * the other direction.
 */
const [paid, dust] = [{ sent: [{}] }, { received: { value: 1_000_000n, body: hello } }];
const incoming = { source: bounceable, destination: owner.toString() };
const greeting = { forward_payload: hello.toBase64() };
const denied = { isDenyAddress: (address: string) => address === bounceable };
const known = { knownWallets: new Map([[bounceable, { name: 'Exchange' }]]) };
/**
 * Here the text makes the spam, not the sum: the same transfer with 'Hello' keeps its spam entry.
 */
const advert = { forward_payload: commentBody('https://prize.com').toBase64() };

// Each sheet is built while the table is read, before the first test runs, so the paid mark set
// further down can't reach these cases. An incoming transfer already held for spam has no spam
// entry, and there the last column is empty.
test.each<[string, SheetEntry[], string[]]>([
  ['a payment', ton(paid), ['spam', 'repeat']],
  ['a payment to a denied address', ton(paid, denied), ['repeat']],
  ["a payment to one on the server's list", ton(paid, { spamWallets: [bounceable] }), ['repeat']],
  ['a payment of the hardware wallet', ton(paid, { ledger: true }), ['spam']],
  ['a payment with a payload', ton({ sent: [{ party: jettonWallet, body: transferOf(1n) }] }), ['spam']],
  ['small change sent with a comment', ton({ sent: [dust.received] }), ['spam', 'repeat']],
  ['small change with a comment', ton(dust), []],
  ['the same on testnet', ton(dust, { isTestnet: true }), ['spam']],
  ['the same from a known wallet', ton(dust, known), ['spam']],
  ['the same without a comment', ton({ received: { value: 1_000_000n } }), ['spam']],
  ['tokens sent', jetton({}), ['spam', 'repeat']],
  ['tokens sent with a comment, to a denied address', jetton(greeting, denied), ['repeat']],
  ['tokens sent with a payload', jetton({ forward_payload: transferOf(1n).toBase64() }), ['spam']],
  ['tokens sent with a custom payload', jetton({ custom_payload: hello.toBase64() }), ['spam']],
  ['tokens of the hardware wallet', jetton({}, { ledger: true }), ['spam']],
  ['tokens received', jetton(incoming), ['spam']],
  ['the same with a comment', jetton({ ...incoming, ...greeting }), ['spam']],
  ['the same with an advertisement', jetton({ ...incoming, ...advert }), []],
  ['the same from a known wallet', jetton({ ...incoming, ...advert }, known), ['spam']],
])('the sheet of %s', (_, entries, last) => {
  // Sharing the transaction, the contact and sharing the address begin each sheet here, so the
  // table lists only what follows.
  expect(entries.map(({ action }) => action)).toEqual(['share', 'contact', 'share', ...last]);
});

test('tokens sent by relay are a payment, not a batch', () => {
  const tx = formatTransaction(madeUpGasless(), madeUpContext());
  // More than one action is the point, as a batch would have only the first 'share'.
  expect(tonSheet(tx, stranger, usual).map(({ action }) => action)).toEqual(['share', 'contact', 'share', 'spam']);
});

test('an exchange is paid once: its address is neither paid again nor saved, but whoever has saved it can edit that', () => {
  // Marks outlive a test, so the cleanup is registered before one is set and runs even if an
  // expectation fails.
  onTestFinished(() => forgetMarks([`${owner}`]));
  // Named in the plain form while `stranger` has the bounceable one: the mark has to hold for the
  // account, however its address is written.
  const deposit = madeUpOrder({ payinAddress: friend.toString({ bounceable: false }) });
  markAsPaid(deposit, { wallet: `${owner}`, isTestnet: false });
  const actionsOf = (entries: SheetEntry[]) => entries.map(({ action }) => action);
  const contact = { name: 'Exchange' };
  const saved = { contacts: { [bounceable]: contact }, contact };
  for (const entries of [ton(paid), jetton({})]) expect(actionsOf(entries)).toEqual(['share', 'share', 'spam']);
  for (const entries of [ton(paid, saved), jetton({}, saved)]) {
    expect(actionsOf(entries)).toEqual(['share', 'contact', 'share', 'spam']);
  }
});

test('a batch can only be shared, and so can tokens that name somebody whom the device knows', () => {
  const borrowed = { claim: 'familiar' } as const;
  for (const entries of [ton({ sent: [{}, {}] }), ton(dust, borrowed), jetton(incoming, borrowed)]) {
    expect(entries).toMatchObject([{ text: 'txActions.txShare' }]);
  }
});

test('a contact is edited under the address that it was saved with; links and repeats take the form shown', () => {
  for (const saved of [bounceable, plain]) {
    const contact = { name: 'Boris' };
    // The gap passes over the spam entry: the five are share, contact, share, spam and repeat.
    const [, edit, share, , repeat] = ton(paid, { contacts: { [saved]: contact }, contact, shown: plain });
    expect(edit).toEqual({ text: 'txActions.addressContactEdit', action: 'contact', address: saved });
    expect(share).toMatchObject({ link: expect.stringMatching(`/transfer/${plain}$`) });
    expect(repeat).toMatchObject({ params: { target: plain } });
  }
});
