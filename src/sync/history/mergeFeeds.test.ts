/*
 * Checks how the rows of pending records and those of the settled history join into one list, for
 * the whole account, for one token and for Solana. Made-up transactions go in newest first,
 * together with records, and the tests compare the order, the status or the identity of the rows
 * that come out. A record takes the place of the entry it stands for, and a young one may hide
 * newer history as well. Some tests merge the same transactions twice, because a row that hasn't
 * changed must stay the very same object.
 */
import { expect, test, vi } from 'vitest';
import {
  friend,
  jettonWallet,
  madeUpBounced,
  madeUpContext,
  madeUpGasless,
  madeUpJettonTransfer,
  madeUpRecord,
  madeUpSolanaAddress,
  madeUpSolanaTransaction,
  madeUpTokenBody,
  madeUpTransaction,
  relay,
  transferOf,
} from '@/testing/madeUpHistory';
import { mimicOf, solanaMimicOf } from '@/testing/mimicOf';
import { Cell } from '@/ton/cell/Cell';
import type { PendingSolanaTransaction, PendingTransaction } from '../transfers/pendingRecords';
import type { FeedEntry } from './feeds';
import { mergeAccountFeed, mergeJettonFeed, mergeSolanaFeed } from './mergeFeeds';
import { findReturned } from './returned';
import type { StoredTransaction } from './transactionRecords';

const context = madeUpContext();
const nobody = () => false;
const entryOf = (data: StoredTransaction): FeedEntry => ({ type: 'ton', lt: data.lt, hash: data.hash, data });
/**
 * The ids of the rows begin with these lts, so the table below can name its rows 30, 20 and 10.
 */
const later = madeUpTransaction({ received: {}, lt: 30, time: 1001 });
const own = madeUpTransaction({ sent: [{}], lt: 20, time: 1000, seqno: 5 });
const older = madeUpTransaction({ sent: [{}], lt: 10, time: 900, seqno: 4 });

// Each case has a title, changes to the record, whether it is young, the middle entry and the ids
// expected. A record may stand for an entry despite another time: at 1120 it still replaces 20,
// which is from 1000, but 30 from 1001 stays, being older than the record. Once timed out it hides
// nothing, young or not, unless `mayLand` leaves open that 20 is its own.
test.each<[string, Partial<PendingTransaction>, boolean, StoredTransaction, string]>([
  ['a young record hides all from its second on', {}, true, own, 'pending 10'],
  ['an old one only its own entry', {}, false, own, 'pending 30 10'],
  ['on a clock that is ahead, before the outcome', { time: 1120 }, true, own, 'pending 30 10'],
  ['and after it', { time: 1120, status: 'sent', lt: 20n }, true, own, 'pending 30 10'],
  ['also without gas', { time: 1120 }, true, madeUpGasless({ lt: 20 }), 'pending 30 10'],
  [
    "another device's transfer shows as soon as the record has failed",
    { status: 'timed-out' },
    true,
    own,
    'pending 30 20 10',
  ],
  ['not while the record may be its own', { status: 'timed-out', mayLand: true }, true, own, 'pending 30 10'],
  [
    'what has landed stands by its time, and hides nothing else',
    { status: 'sent', lt: 20n },
    true,
    own,
    '30 pending 10',
  ],
  [
    'so does what the history alone shows',
    { status: 'timed-out', isPast: true, time: 950 },
    false,
    own,
    '30 20 pending 10',
  ],
])('%s', (_, changes, isYoung, entry, expected) => {
  const ton = [madeUpRecord(changes)];
  // `young` holds the same record objects as `ton`, not copies.
  const records = { ton, solana: [], young: isYoung ? ton : [] };
  const rows = mergeAccountFeed([later, entry, older].map(entryOf), context, records, nobody);
  // Only what stands before the first dash or underscore counts: "pending" for a record, the lt
  // for the history.
  expect(rows.map(({ id }) => id.split(/[-_]/)[0]).join(' ')).toBe(expected);
});

/**
 * Goes to the owner's jetton wallet, by which `heldJetton` finds the token.
 */
const tokens = { party: jettonWallet, body: transferOf(1_500_000n) };

// Nothing in a bounce tells two equal transfers apart, so the newest one that is older than the
// bounce takes the failure: 30, not 20. The bounce itself adds a row on top, which makes five out
// of four.
test('of two equal transfers of tokens the one that came back has failed, in a row of its own', () => {
  const sent = [30, 20].map((lt) => madeUpTransaction({ lt, sent: [tokens] }));
  const batch = madeUpTransaction({ lt: 10, sent: [{}, { ...tokens, body: transferOf(7n) }] });
  const rowsOf = (...newer: StoredTransaction[]) =>
    mergeAccountFeed([...newer, ...sent, batch].map(entryOf), context, { ton: [], solana: [], young: [] }, nobody);
  const states = (rows: ReturnType<typeof rowsOf>) => rows.map(({ status }) => status).join(' ');

  const before = rowsOf();
  const after = rowsOf(madeUpBounced(40, tokens));
  expect([before, after].map(states)).toEqual([
    'success success success success',
    'success failed success success success',
  ]);
  // Only the bounce's row and the failed one are new objects. The other three must be those of the
  // first merge, or they would be drawn again for nothing.
  expect(after.map((row) => before.includes(row))).toEqual([false, false, true, true, true]);
  // The bounce is made afresh here, and still the failed row is the same object as before.
  expect(rowsOf(madeUpBounced(40, tokens))[1]).toBe(after[1]);
  // Three bounces, three failures: the two of 1,500,000 use up both 30 and 20, and the one of 7
  // finds its equal inside the batch, where the message beside it stays a success.
  expect(
    states(
      rowsOf(
        madeUpBounced(60, tokens),
        madeUpBounced(50, { ...tokens, body: transferOf(7n) }),
        madeUpBounced(40, tokens),
      ),
    ),
  ).toBe('success success success failed failed success failed');
});

test('a message that nobody knows costs a long history nothing', () => {
  // The spy still calls the real method and merely counts how many bodies are decoded.
  const read = vi.spyOn(Cell, 'fromBase64');
  // One transfer a day, going back a hundred days, none with the amount 7 that the bounce names.
  const sent = Array.from({ length: 100 }, (_, day) => madeUpTransaction({ sent: [tokens], time: -day * 86_400 }));
  findReturned([madeUpBounced(2, { ...tokens, body: transferOf(7n) }), ...sent]);
  expect(read.mock.calls.length).toBeLessThan(5);
});

// The body is that of a token transfer, but it goes straight to `friend` and not to a jetton
// wallet. Neither row may turn into a failure: the coins did leave, and they did come back.
test('REZA that came back have two rows, and both are true', () => {
  const order = { party: friend, body: transferOf(1n) };
  const entries = [madeUpBounced(2, order), madeUpTransaction({ sent: [order] })].map(entryOf);
  const rows = mergeAccountFeed(entries, context, { ton: [], solana: [], young: [] }, nobody);
  expect(rows.map(({ status }) => status)).toEqual(['success', 'success']);
});

test('a Solana record stands in for its signature, however old that is', () => {
  const record: PendingSolanaTransaction = {
    id: 'sig',
    time: 1000,
    status: 'pending',
    type: 'instructions',
    instructions: [],
  };
  // `as const` keeps the type at the literal 'solana', which the union of feed entries needs.
  const entries = ['sig', 'other'].map(
    (signature) => ({ type: 'solana', data: madeUpSolanaTransaction({ signature, timestamp: 950 }) }) as const,
  );
  const rows = mergeAccountFeed(
    [entryOf(later), ...entries],
    context,
    { ton: [], solana: [record], young: [record] },
    nobody,
  );
  // The entry "sig" gives way because the record has its id, though it is 50 seconds older.
  // "other", also from 950, lies before the record's 1000 and stays, while the young record hides
  // the TON entry from 1001.
  expect(rows.map(({ type, id }) => `${type} ${id}`)).toEqual(['pending sig', 'blockchain other']);
});

test("a token's list has one row for a transfer, none for the relay, and keeps equal ones from before and from another phone", () => {
  const entries = [
    { transaction_lt: '31', trace_id: 'later' },
    { transaction_lt: '22', destination: `${relay}` },
    { transaction_lt: '21' },
    { transaction_lt: '11', trace_id: 'earlier' },
  ]
    .map(madeUpJettonTransfer)
    .map((data) => ({ lt: data.transaction_lt, hash: data.transaction_hash, data }));
  // Gives a record's status or an entry's lt, so that one array shows both the order and the
  // origin of the rows.
  const shown = (...records: PendingTransaction[]) =>
    mergeJettonFeed(entries, context, { records, young: [] }, nobody).map((row) =>
      row.type === 'pending' ? row.status : row.data.transaction_lt,
    );
  // One record takes one trace: 21 goes, and the equal 31 stays as somebody else's doing. 22 is
  // missing in all three results, since it goes to the relay.
  expect(shown(madeUpRecord({ body: madeUpTokenBody, status: 'sent', lt: 20n }))).toEqual(['sent', '31', '11']);
  const both = [20n, 21n].map((lt) => madeUpRecord({ body: madeUpTokenBody, status: 'sent', lt }));
  // With a second record both newer transfers are spoken for, and 11, older than either record, is
  // left.
  expect(shown(...both)).toEqual(['sent', 'sent', '11']);
  expect(shown()).toEqual(['31', '21', '11']);
});

test("a token's list has what the wallet failed to send, and nothing that its contract refused", () => {
  // All three are aborted. Only the first, 9, goes from the owner to somebody else; 8 names
  // another source, and 7 names the owner as destination, so `isStaged` drops both.
  const entries = [{}, { source: `${friend}`, destination: context.owner }, { destination: context.owner }]
    .map((changes, at) => madeUpJettonTransfer({ transaction_lt: `${9 - at}`, transaction_aborted: true, ...changes }))
    .map((data) => ({ lt: data.transaction_lt, hash: data.transaction_hash, data }));
  const rows = mergeJettonFeed(entries, context, { records: [], young: [] }, nobody);
  expect(rows.map(({ status, data }) => [status, 'transaction_lt' in data && data.transaction_lt])).toEqual([
    ['failed', '9'],
  ]);
});

test('a row with an impostor is marked, and keeps its object', () => {
  const isThief = (key: string) => key === `${mimicOf(friend)}`;
  const dust = madeUpTransaction({ received: { party: mimicOf(friend), value: 1n }, lt: 40 });
  const rowsOf = () => mergeAccountFeed([dust, own].map(entryOf), context, { ton: [], solana: [], young: [] }, isThief);
  const rows = rowsOf();
  // An unmarked row has no such field at all, rather than a false one.
  expect(rows.map(({ data }) => 'isImpostor' in data)).toEqual([true, false]);
  // Entries and marking function are new in each call, so the row can only be the same if it is
  // kept by the transaction.
  expect(rowsOf()[0]).toBe(rows[0]);

  const transfers = [{ source: `${mimicOf(friend)}`, destination: context.owner }, {}]
    .map((changes, at) => madeUpJettonTransfer({ transaction_lt: `${9 - at}`, ...changes }))
    .map((data) => ({ lt: data.transaction_lt, hash: data.transaction_hash, data }));
  const inTokens = mergeJettonFeed(transfers, context, { records: [], young: [] }, isThief);
  expect(inTokens.map(({ data }) => 'isImpostor' in data)).toEqual([true, false]);
});

test('on Solana, whoever is paid by the same transaction as an impostor is none', () => {
  // This `friend` is a Solana address and shadows the imported one.
  const [me, friend] = [1, 2].map(madeUpSolanaAddress) as [string, string];
  const thief = solanaMimicOf(friend);
  const nativeTransfers = [friend, thief].map((to) => ({ fromUserAccount: me, toUserAccount: to, amount: 1 }));
  const entries = [madeUpSolanaTransaction({ feePayer: me, nativeTransfers })];
  const feed = () =>
    mergeSolanaFeed(entries, { ...context, owner: me }, { records: [], young: [] }, (key) => key === thief);
  const [row] = feed();
  // `toMatchObject` compares arrays in full, so this also proves that the friend isn't listed.
  expect(row!.data).toMatchObject({ impostors: [thief] });
  expect(feed()[0]).toBe(row);
});
