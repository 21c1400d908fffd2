/*
 * Made-up transactions pass through the real formatting code, and the tests pin the rows, statuses
 * and message details that come out. The bodies and parties below are the building blocks, and
 * most cases spread `tokens` and change one thing in it. `rows` turns what `formatTransactions`
 * gives into short strings, so that a table can state amount, unit and counterparty at once. Tests
 * of failures also run `findReturned` over a history that lists the newest entry first, and hand
 * its result to `withOutcome`. Formatted rows are cached by the identity of entry and context, so
 * it matters where a test reuses an object and where it builds a new one.
 */
import { expect, test } from 'vitest';
import {
  friend,
  jettonMaster,
  jettonWallet,
  type MadeUpMessage,
  madeUpAddress,
  madeUpBounced,
  madeUpContext,
  madeUpGasless,
  madeUpTransaction,
  noticeOf,
  owner,
  relay,
  transferOf,
} from '@/testing/madeUpHistory';
import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { liquidBody, storeLiquidDeposit, storeLiquidWithdraw } from '@/ton/contracts/liquidPool';
import { OperationType } from '@/ton/messageBody';
import { getLiquidStakingAddress } from '../parties/knownPools';
import { extraCurrencyFromTransaction, formatTransaction, formatTransactions } from './formatTransactions';
import { prepareMessages } from './prepareMessages';
import { findReturned, withOutcome } from './returned';
import { type StoredTransaction, storedTransactionSchema } from './transactionRecords';
import { createUnifiedTonTransaction } from './unified';

const stranger = madeUpAddress(9);
/**
 * An order to the owner's own jetton wallet: 1,500,000 units for the friend, with 0.05 REZA
 * attached to pay for the way.
 */
const tokens = { party: jettonWallet, value: 50_000_000n, body: transferOf(1_500_000n) };
/**
 * `rest` is who gets the coins that the burn leaves over. It decides whether a second row can
 * appear, and for whom.
 */
const burnFor = (rest: Address) =>
  beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(2_000_000n).storeAddress(rest).endCell();
/**
 * Enough for the rest to get a row of its own; the 50,000,000 in `tokens` is not.
 */
const much = 300_000_000n;
const pool = getLiquidStakingAddress(false);
/**
 * The order names the friend as new owner, but the rows expect the stranger, the contract that got
 * the message and its coins.
 */
const nft = beginCell().storeUint(0x5fcc3d14, 32).storeUint(0, 64).storeAddress(friend).storeUint(0, 8).endCell();
/**
 * Begins like a transfer of tokens but ends 20 bits into a field of 64, so reading it as one fails
 * and only its coins can be shown.
 */
const cutOff = beginCell().storeUint(0x0f8a7ea5, 32).storeUint(0, 20).endCell();
/**
 * `isRefusal` compares the first 31 bits with 2 ** 31 - 1, and here all 32 are set. Such a message
 * is no order, so the row stays that of the 7 that came in, not of the 6 that left.
 */
const refused = beginCell().storeUint(0xffffffff, 32).endCell();
/**
 * The two lists are matched by position, so a new party needs its name at the same place. A
 * counterparty that isn't here prints as "undefined".
 */
const names = new Map(
  [friend, jettonWallet, stranger, jettonMaster, relay].map((one, index) => [
    `${one}`,
    ['friend', 'own', 'stranger', 'master', 'relay'][index],
  ]),
);

/**
 * Coins have no decimals of their own and print "-", as in "7/- REZA friend". The unit brings its
 * own blank, and "and 50000000" stands for coins that came along with tokens.
 */
const rows = (entry: StoredTransaction, context = madeUpContext()) =>
  formatTransactions([entry], context).map(
    ({ item, symbolText, jettonDecimals, isScam, coins, counterparty }) =>
      `${item.amount}/${jettonDecimals ?? '-'}${symbolText}${isScam ? ' SCAM' : ''}${coins ? ` and ${coins}` : ''} ${names.get(counterparty)}`,
  );

// Expected rows stand in the order of the messages, and what a message leaves over follows
// directly after it. Where tokens can't be tied to a jetton that the context knows, the row falls
// back to the coins: the forged notice of 10 ** 12 tokens shows just the 1 nanoton that came with
// it.
test.each<[string, Parameters<typeof madeUpTransaction>[0], string[]]>([
  ['a payment', { sent: [{ value: 7n }] }, ['7/- REZA friend']],
  ['tokens', { sent: [tokens] }, ['1500000/6 BEAN friend']],
  [
    'a notice, and what came with it',
    { received: { ...tokens, body: noticeOf(3n) } },
    ['3/6 BEAN and 50000000 friend'],
  ],
  ['a burn', { sent: [{ ...tokens, body: burnFor(owner) }] }, ['2000000/6 BEAN own']],
  ['a burn that leaves small change', { sent: [{ ...tokens, body: burnFor(stranger) }] }, ['2000000/6 BEAN own']],
  [
    'a burn that leaves more',
    { sent: [{ ...tokens, value: much, body: burnFor(stranger) }] },
    ['2000000/6 BEAN own', '300000000/- REZA stranger'],
  ],
  [
    'tokens that leave coins to nobody',
    { sent: [{ ...tokens, value: much, body: transferOf(1_500_000n, friend, undefined, null) }] },
    ['1500000/6 BEAN friend', '300000000/- REZA master'],
  ],
  [
    'a stake that a pool books for somebody else',
    { sent: [{ party: pool, body: liquidBody(storeLiquidDeposit(0, 5n, stranger)) }] },
    ['1000000000/- REZA stranger'],
  ],
  ['an unknown jetton', { sent: [{ ...tokens, party: stranger }] }, ['50000000/- REZA stranger']],
  ['tokens that their master is to send', { sent: [{ ...tokens, party: jettonMaster }] }, ['50000000/- REZA master']],
  ['a forged notice', { received: { party: stranger, value: 1n, body: noticeOf(10n ** 12n) } }, ['1/- REZA stranger']],
  ['a cut-off body', { sent: [{ ...tokens, body: cutOff }] }, ['50000000/- REZA own']],
  [
    'a batch',
    { sent: [{ value: 7n }, tokens, { ...tokens, body: burnFor(stranger) }, { ...tokens, body: cutOff }] },
    ['7/- REZA friend', '1500000/6 BEAN friend', '2000000/6 BEAN own', '50000000/- REZA own'],
  ],
  ['an NFT', { sent: [{ ...tokens, party: stranger, body: nft }] }, ['50000000/- REZA stranger']],
  [
    'an NFT, whose coins count where tokens leave little over',
    {
      sent: [
        { party: stranger, value: much, body: nft },
        { ...tokens, body: transferOf(1_500_000n, friend, undefined, stranger) },
      ],
    },
    ['300000000/- REZA stranger', '1500000/6 BEAN friend', '50000000/- REZA stranger'],
  ],
  [
    'a batch in which a stranger is told to send tokens on',
    { sent: [{ value: 7n }, { ...tokens, party: stranger }] },
    ['7/- REZA friend', '50000000/- REZA stranger'],
  ],
  [
    'a single order that came by another',
    { received: { party: stranger, body: cutOff }, sent: [tokens] },
    ['1500000/6 BEAN friend'],
  ],
  ['a refused payment', { received: { value: 7n }, sent: [{ value: 6n, body: refused }] }, ['7/- REZA friend']],
])('the rows of %s', (_, transaction, expected) => {
  expect(rows(madeUpTransaction(transaction))).toEqual(expected);
});

test('tokens that nobody knows prove no sender, even where the entry names no REZA', () => {
  const entry = madeUpTransaction({ received: { party: stranger, body: noticeOf(5n) } });
  // Without the second item `format` has no coins to fall back to and must keep the tokens. The
  // counterparty is then the friend, whom the notice names, and not the stranger who sent it;
  // hence `isClaimed`.
  const alone = { ...entry, operation: { ...entry.operation, items: entry.operation.items.slice(0, 1) } };
  expect(formatTransactions([alone], madeUpContext())).toMatchObject([{ counterparty: `${friend}`, isClaimed: true }]);
});

test("the row of a withdrawal names the pool's shares beside the coins", () => {
  const context = madeUpContext();
  // The pool is looked up under its own address, so its shares count as a known jetton only with
  // this entry.
  const jettons = { [`${pool}`]: context.jettons[`${jettonMaster}`]! };
  const rowsOf = (body: Cell) =>
    formatTransactions([madeUpTransaction({ sent: [{ party: pool, value: 3n, body }] })], { ...context, jettons });
  // The 5 shares are read from the body, and the 3 nanotons are the value of the message itself.
  expect(rowsOf(liquidBody(storeLiquidWithdraw(0, 5n, owner)))).toMatchObject([
    {
      item: { kind: 'token', amount: 5n },
      coins: 3n,
      counterparty: `${pool}`,
      operation: { op: { res: 'known.withdrawLiquid' } },
    },
  ]);
  // How many were all is written nowhere.
  expect(rowsOf(commentBody('Withdraw'))).toMatchObject([{ item: { kind: 'ton', amount: 3n } }]);
});

test.each([
  [0, '1500000 BEAN'],
  [6, '1.5 BEAN'],
  [18, '0.0000000000015 BEAN'],
])('tokens with %i decimals', (decimals, text) => {
  // Zero decimals must survive as zero: only a missing number is replaced by 9.
  const context = madeUpContext({ decimals, isScam: true });
  expect(rows(madeUpTransaction({ sent: [tokens] }), context)).toEqual([`1500000/${decimals} BEAN SCAM friend`]);
  // Only the prepared message scales the amount: 1,500,000 units make 1.5 with 6 decimals. The row
  // above keeps the raw units and leaves scaling to whoever draws it.
  expect(prepareMessages(madeUpGasless().outMessages, context)[0]?.amountString).toBe(text);
});

test("the coins that a stranger's token may keep have a row of their own, which fails with the tokens", () => {
  const sent = [{ ...tokens, value: 100_000_000_000n, extraCurrency: { 100: '5' } }];
  const entry = madeUpTransaction({ sent });
  expect(rows(entry)).toEqual(['1500000/6 BEAN friend']);

  const context = madeUpContext({ isVerified: false });
  // The same entry gives another result because the context is a new one: rows of tokens are
  // cached for each context.
  expect(rows(entry, context)).toEqual(['1500000/6 BEAN friend', '100000000000/- REZA own']);
  const both = formatTransactions([entry], context);
  // Both rows share logical time and hash, so these alone can't tell them apart in a list.
  expect(new Set(both.map((row) => createUnifiedTonTransaction(row).id)).size).toBe(2);
  // The extra currency belongs to the message, and counting it in both rows would double it. The
  // row of the rest therefore gives null.
  expect(both.map(extraCurrencyFromTransaction)).toEqual([{ 100: 5n }, null]);
  const returned = findReturned([madeUpBounced(2, tokens), entry]);
  expect(both.map((row) => withOutcome(row, returned).status)).toEqual(['failed', 'failed']);
  // One message was sent, yet it has two receivers. That makes it a batch, and the whole names no
  // single message.
  expect(formatTransaction(entry, context)).toMatchObject({ isBatch: true, message: undefined });
});

test('as a whole, a payment with several receivers has failed once nothing of it has arrived', () => {
  const burnt = { ...tokens, value: much, body: burnFor(stranger) };
  const outcomeOf = (...sent: MadeUpMessage[]) => {
    const entry = madeUpTransaction({ sent });
    return withOutcome(formatTransaction(entry, madeUpContext()), findReturned([madeUpBounced(2, sent[0]!), entry]));
  };
  // Both receivers depend on one message, so its return undoes everything.
  expect(outcomeOf(burnt)).toMatchObject({ isBatch: true, status: 'failed' });
  // The 7 nanotons did arrive, so the whole stands although the tokens came back.
  expect(outcomeOf(tokens, { value: 7n })).toMatchObject({ isBatch: true, status: 'success' });
});

test('an order that had too little gas fails alone, whether or not something came back', () => {
  const poor = { ...tokens, value: 4_900_000n };
  const before = madeUpTransaction({ lt: 1, sent: [tokens] });
  const after = madeUpTransaction({ lt: 2, sent: [poor] });
  const failed = (...newestFirst: StoredTransaction[]) => [...findReturned(newestFirst).keys()];
  // Nothing came back here: the 4,900,000 attached is enough to tell that the order failed.
  expect(failed(after, before)).toEqual(['2']);
  expect(failed(madeUpBounced(3, { ...poor, value: 1_770_800n }), after, before)).toEqual(['2']);
  // 40,000,000 is more than the poor order carried, so it can't be what that one returned and is
  // put down to the older order.
  expect(failed(madeUpBounced(3, { ...tokens, value: 40_000_000n }), after, before)).toEqual(['2', '1']);

  // Both came back, in either order.
  const twins = madeUpTransaction({ lt: 2, sent: [tokens, poor] });
  // Each amount fits one of the twins: 40,000,000 the first, 1,770,800 the poor one. The older
  // order must stay out of it, whichever bounce is read first.
  const back = [40_000_000n, 1_770_800n].map((value, index) => madeUpBounced(3 + index, { ...tokens, value }));
  for (const bounced of [back, back.toReversed()]) {
    expect([...findReturned([...bounced, twins, before])]).toEqual([['2', [0, 1]]]);
  }

  const [message] = after.outMessages;
  const unread = { ...message!, info: { type: 'internal', dest: `${jettonWallet}`, value: '' } } as const;
  expect(failed({ ...after, outMessages: [unread] })).toEqual([]);
});

test("the relay's fee has no row, and stays among the messages", () => {
  const gasless = madeUpGasless();
  expect(rows(gasless)).toEqual(['1500000/6 BEAN friend']);
  expect(prepareMessages(gasless.outMessages, madeUpContext()).map(({ type }) => type)).toEqual(['message', 'relayed']);
  // Without a known relay the fee is a transfer like any other and gets its row.
  expect(rows(gasless, { ...madeUpContext(), relay: null })).toHaveLength(2);
  // What no relay has delivered pays none.
  const claimed = { value: 200_000_000n, body: transferOf(1n, relay) };
  // The owner sent these himself, so tokens for the relay are not taken for its fee. Through the
  // stranger they are mere coins, through the own wallet 1 unit of BEAN.
  const sent = [stranger, jettonWallet].map((party) => ({ ...claimed, party }));
  expect(rows(madeUpTransaction({ sent }))).toEqual(['200000000/- REZA stranger', '1/6 BEAN relay']);
});

test.each<[string, MadeUpMessage, object]>([
  ['a burn', { body: burnFor(owner) }, { tokens: 2_000_000n, amount: null, gas: { amount: 50_000_000n } }],
  ['much gas', { value: 200_000_001n }, { gas: { unusual: true } }],
  [
    'a comment',
    { body: commentBody('A long enough text to pass for an amount') },
    { amountString: '0.05 REZA', gas: null },
  ],
  ['nothing', { value: 0n, body: cutOff }, { amountString: '', amount: 0n }],
])('a message with %s to the own jetton wallet', (_, message, expected) => {
  const { outMessages } = madeUpTransaction({ sent: [{}, { ...tokens, ...message }] });
  // A body that can't be read drops its message from the result. The other keeps index 1, its
  // place in `outMessages`, by which `extraCurrencyFromTransaction` finds it again.
  outMessages[0]!.body = 'no cells';
  expect(prepareMessages(outMessages, madeUpContext())).toMatchObject([{ index: 1, ...expected }]);
});

test('rows keep their objects, and those of tokens follow the hints', () => {
  const entries = [madeUpTransaction({ sent: [{}] }), madeUpTransaction({ sent: [tokens] })];
  // One object for both calls below: the row of tokens is kept under the context's identity, so an
  // equal copy would give new rows.
  const early = { ...madeUpContext(), jettons: {} };
  const before = formatTransactions(entries, early);
  expect(formatTransactions(entries, early).every((row, index) => row === before[index])).toBe(true);
  const [plain, token] = formatTransactions(entries, madeUpContext());
  // A plain payment depends on no jetton, so its row outlives the change of context. That of the
  // tokens is made anew once the hints know them.
  expect(plain).toBe(before[0]);
  expect([before[1]?.symbolText, token?.symbolText]).toEqual([' REZA', ' BEAN']);
});

test('extra currencies are added up, and each message of a batch has its own', () => {
  const sent: MadeUpMessage[] = [{ extraCurrency: { 100: '5' } }, { extraCurrency: { 100: '2', 7: '1' } }];
  expect(extraCurrencyFromTransaction({ base: madeUpTransaction({ sent }) })).toEqual({ 100: 7n, 7: 1n });
  expect(extraCurrencyFromTransaction({ base: madeUpTransaction({ received: sent[0] }) })).toEqual({ 100: 5n });
  // Null means that no message could carry any; the empty object below means that one could and
  // had none.
  expect(extraCurrencyFromTransaction({ base: madeUpTransaction({}) })).toBeNull();
  const batch = formatTransactions([madeUpTransaction({ sent: [{}, ...sent] })], madeUpContext());
  // Each row counts only the message at its own index, so 5 and 2 stay apart here instead of
  // adding up to 7.
  expect(batch.map(extraCurrencyFromTransaction)).toEqual([{}, { 100: 5n }, { 100: 2n, 7: 1n }]);
});

test('tokens sent by relay are one payment, also in the preview; those that were burnt are named so', () => {
  const whole = (entry: StoredTransaction) => formatTransaction(entry, madeUpContext());
  // Two messages went out, but the relay's fee doesn't count, so the whole takes amount and
  // receiver from the one that is left.
  expect(whole(madeUpGasless())).toMatchObject({ item: { amount: 1_500_000n }, counterparty: `${friend}` });
  expect(whole(madeUpTransaction({ sent: [tokens, {}] })).message).toBeUndefined();
  expect(whole(madeUpTransaction({ sent: [{ ...tokens, body: burnFor(owner) }] })).operation.op?.res).toBe(
    'known.burn',
  );
});

test('what a pool pays out is no request', () => {
  const body = beginCell().storeUint(OperationType.VeskarStakingWithdrawResponse, 32).endCell();
  const [paidOut] = formatTransactions([madeUpTransaction({ received: { body } })], madeUpContext());
  // `operationOf` renames a full withdrawal that comes in, since coins received are the answer and
  // not the request.
  expect(paidOut?.operation.op?.res).toBe('known.withdrawCompleted');
});

test('the service picks no text but those of operations', () => {
  const entry = madeUpTransaction({ sent: [{}] });
  const opOf = (res: string) =>
    storedTransactionSchema.parse({ ...entry, operation: { ...entry.operation, op: { res } } }).operation.op?.res;
  // A name that isn't accepted is dropped while the entry still parses. "constructor" is there
  // because plain objects inherit it, so a careless lookup in a table of texts would find it.
  expect(['known.cashback', 'tx.received', 'constructor'].map(opOf)).toEqual(['known.cashback', undefined, undefined]);
});
