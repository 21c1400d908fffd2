/*
 * Feeds made-up histories to holdsDeposit and checks whether it finds the order's deposit in them.
 * The TON cases are lists of stored transactions, newest first, that vary the time, the recipient
 * and what came back; the Solana cases vary the sender and whether the transaction failed.
 */
import { expect, test } from 'vitest';
import type { FeedEntry } from '@/sync/history/feeds';
import type { SolanaTransaction, StoredTransaction } from '@/sync/history/transactionRecords';
import {
  jettonWallet,
  madeUpBounced,
  madeUpSolanaTransaction,
  madeUpTransaction,
  owner,
  transferOf,
} from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { holdsDeposit } from './findDeposit';

/**
 * In seconds this is 1000, the default time of sent. A payment in that very second still counts,
 * and one at 999 is too early.
 */
const order = madeUpOrder({ createdAt: new Date(1_000_000).toISOString() });
const mine = { wallet: `${owner}`, isTestnet: false };
const entryOf = (data: StoredTransaction): FeedEntry => ({ type: 'ton', lt: data.lt, hash: data.hash, data });
const coins = {};
/**
 * The message itself goes to a jetton wallet. Whom it pays stands in the body, which recipientOf
 * has to read.
 */
const tokens = { party: jettonWallet, body: transferOf(40_000_000n) };
const sent = (message: object, time = 1000, lt = 1) => madeUpTransaction({ sent: [message], time, lt });

test.each<[string, StoredTransaction[], boolean]>([
  ['coins', [sent(coins)], true],
  ['tokens', [sent(tokens)], true],
  ['what was sent before there was an order', [sent(coins, 999)], false],
  ['a payment to somebody else', [sent({ party: owner })], false],
  ['coins that came back', [madeUpBounced(2, coins), sent(coins)], false],
  ['tokens that came back', [madeUpBounced(2, tokens), sent(tokens)], false],
  ['two tries, of which one came back', [madeUpBounced(3, tokens), sent(tokens, 1000, 2), sent(tokens)], true],
])('%s', (_, newestFirst, isPaid) => {
  expect(holdsDeposit(newestFirst.map(entryOf), order, mine)).toBe(isPaid);
});

const onSolana = { ...order, payinAddress: 'Deposit' };

test.each<[string, string, Partial<SolanaTransaction>, boolean]>([
  ['a payment', 'Me', {}, true],
  ['one that failed', 'Me', { transactionError: {} }, false],
  ['one of somebody else, who pays the wallet too', 'Stranger', {}, false],
])('on Solana, %s', (_, fromUserAccount, changes, isPaid) => {
  // The second transfer reaches Me whoever sends it, so a stranger's transaction concerns the
  // wallet too, yet holds no outgoing movement of its own.
  const nativeTransfers = ['Deposit', 'Me'].map((toUserAccount) => ({ fromUserAccount, toUserAccount, amount: 1 }));
  const data = madeUpSolanaTransaction({ feePayer: fromUserAccount, nativeTransfers, ...changes });
  expect(holdsDeposit([{ type: 'solana', data }], onSolana, { ...mine, solanaAddress: 'Me' })).toBe(isPaid);
});
