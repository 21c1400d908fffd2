/*
 * Checks what a past transfer turns into when it is sent again. The constants at the top build the
 * expected params, and three tables feed made-up pending records, confirmed transactions and
 * jetton transfers to the functions of `sendAgain`. An expected null means that the entry can't be
 * repeated. The second table puts one transaction through both the preview's function and the
 * sheet's, because the two differ over tokens.
 */
import { expect, test } from 'vitest';
import { formatTransaction } from '@/sync/history/formatTransactions';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import {
  friend,
  jettonMaster,
  jettonWallet,
  madeUpContext,
  madeUpJettonTransfer,
  madeUpRecord,
  madeUpTokenBody,
  madeUpTransaction,
  noticeOf,
  relay,
  transferOf,
} from '@/testing/madeUpHistory';
import { beginCell } from '@/ton/cell/Builder';
import { commentBody } from '@/ton/comment';
import {
  jettonTransferToParams,
  pendingTxToTransferParams,
  previewToTransferParams,
  repeatTonTransaction,
} from './sendAgain';

/**
 * The form with the bounce flag off. `${friend}` is the same address in its default form, so a
 * flag that gets lost on the way shows up as a different string.
 */
const target = friend.toString({ bounceable: false });
const plain = { type: 'simple', target, comment: null, asset: null, stateInit: null, callback: null };
/**
 * No row of the first table sets `amount`, so this figure has to match what `madeUpRecord` puts
 * in, whatever its sign.
 */
const coins = (comment: string | null = null) => ({ ...plain, amount: 1_500_000_000n, comment });
const jetton = { master: jettonMaster, wallet: jettonWallet };
/**
 * Base units are raised by nine zeros: 1_500_000n becomes 1_500_000_000_000_000n, and
 * `unknownDecimals` marks the scale as still to be looked up.
 */
const inUnits = (asset: object, amount: bigint, comment: string | null = null) => ({
  ...plain,
  asset,
  comment,
  amount: amount * 10n ** 9n,
  unknownDecimals: true,
});
const tokens = (comment?: string) => inUnits({ type: 'jetton', ...jetton }, 1_500_000n, comment);
const taler = (comment?: string) => inUnits({ type: 'extraCurrency', id: 100 }, 7n, comment);
/**
 * A body that is a call and not a comment. As the payload of a record it has to travel whole in an
 * order; as a forward payload it rules the repeat out.
 */
const cell = transferOf(1n);
const order = (message: object) => ({
  type: 'transfer',
  text: null,
  order: {
    type: 'order',
    messages: [{ amount: 1_500_000_000n, amountAll: false, stateInit: null, payload: cell, ...message }],
  },
});

// In the last two rows the flag depends on where the message goes. `friend` is the recipient
// itself, so the record's false holds; the jetton wallet is another address, so its message is
// bounceable whatever the record says.
test.each<[string, Partial<PendingTransaction>, object | null]>([
  ['a plain transfer', {}, coins()],
  ['one without a flag', { bounceable: undefined }, { ...coins(), target: `${friend}` }],
  ['a comment', { body: { type: 'comment', comment: 'Lunch' } }, coins('Lunch')],
  ['one that the send screen has written', { body: { type: 'payload', cell: commentBody('Lunch') } }, coins('Lunch')],
  ['tokens', { body: { ...madeUpTokenBody, bounceable: false, comment: 'Hi' } }, tokens('Hi')],
  ['an extra currency', { body: { type: 'comment', comment: 'Hi', extraCurrency: { 100: 7n } } }, taler('Hi')],
  ['two of them', { body: { type: 'extra-currency', extraCurrency: { 100: 7n, 101: 1n } } }, null],
  ['a body that it lacks', { body: null, isIncomplete: true }, null],
  ['a batch', { address: null, body: { type: 'batch' } }, null],
  [
    'a payload',
    { messageTarget: friend, body: { type: 'payload', cell, stateInit: cell, extraCurrency: { 100: 7n } } },
    order({ target, stateInit: cell, extraCurrency: { 100: 7n } }),
  ],
  [
    'an unknown jetton',
    { messageTarget: jettonWallet, body: { type: 'payload', cell } },
    order({ target: `${jettonWallet}` }),
  ],
])('the record of %s', (_, changes, expected) => {
  // `changes` is spread last so that a row can take the flag away with undefined. `toEqual` passes
  // over undefined properties, which lets an expected order leave out `extraCurrency`.
  expect(pendingTxToTransferParams(madeUpRecord({ bounceable: false, ...changes }), false)).toEqual(expected);
});

const value = 1_500_000_000n;
const tokenBody = transferOf(1_500_000n, friend, 'Hi');
/**
 * One message comes in from the relay and two go out to the jetton wallet: the tokens for `friend`
 * and 1n for the relay. The preview repeats the first, while the sheet wants exactly one outgoing
 * message.
 */
const byRelay = {
  received: { party: relay },
  sent: [tokenBody, transferOf(1n, relay)].map((body) => ({ party: jettonWallet, body })),
};
const burn = beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(1n).storeAddress(friend).endCell();

// A row without a fourth column expects the same from the sheet as from the preview. An explicit
// null stays null, since a default parameter replaces undefined alone.
test.each<[string, Parameters<typeof madeUpTransaction>[0], object | null, (object | null)?]>([
  ['a comment', { sent: [{ value, body: commentBody('Lunch') }] }, coins('Lunch')],
  ['an extra currency', { sent: [{ extraCurrency: { 100: '7' } }] }, taler()],
  ['two of them', { sent: [{ extraCurrency: { 100: '7', 101: '1' } }] }, null],
  ['several messages', { sent: [{}, {}] }, null],
  ['several messages of tokens', { sent: [{ party: jettonWallet, body: tokenBody }, {}] }, null],
  ['no message', {}, null],
  ['an incoming payment', { received: {} }, null],
  ['incoming tokens', { received: { party: jettonWallet, body: noticeOf(1n) } }, null],
  ['an unknown jetton', { sent: [{ body: tokenBody }] }, null],
  ['tokens', { sent: [{ party: jettonWallet, body: tokenBody }] }, tokens('Hi'), null],
  ['tokens and a call', { sent: [{ party: jettonWallet, body: transferOf(1n, friend, cell) }] }, null],
  ['tokens and coins', { sent: [{ party: jettonWallet, body: transferOf(1n, friend, 'Hi', friend) }] }, null],
  ['tokens sent by relay', byRelay, tokens('Hi'), null],
  ['burnt tokens', { sent: [{ party: jettonWallet, body: burn }] }, null],
])('a transaction with %s, in its preview and its sheet', (_, entry, inPreview, inSheet = inPreview) => {
  // The 18 decimals must leave no trace in the params: token amounts are still multiplied by 10^9.
  const transaction = formatTransaction(madeUpTransaction(entry), madeUpContext({ decimals: 18 }));
  expect(previewToTransferParams(transaction, target)).toEqual(inPreview);
  expect(repeatTonTransaction(transaction, target)).toEqual(inSheet);
});

// The sign of the amount is dropped. An empty cell is neither a call nor a comment, so the tokens
// go without one; a payload that can't be read counts as a call and gives null.
test.each([
  [{ amount: '-1500000' }, tokens()],
  [{ forward_payload: commentBody('Hi').toBase64() }, tokens('Hi')],
  [{ forward_payload: beginCell().endCell().toBase64() }, tokens()],
  [{ forward_payload: cell.toBase64() }, null],
  [{ forward_payload: 'rubbish' }, null],
])('the repeat of a jetton transfer with %j', (changes, expected) => {
  expect(jettonTransferToParams(madeUpJettonTransfer(changes), target, jetton)).toEqual(expected);
});
