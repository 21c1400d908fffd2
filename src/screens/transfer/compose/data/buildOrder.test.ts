/*
 * Covers the step from the send screen's draft to an order, for ordinary and for hardware wallets.
 * Most cases start from one complete draft and change a few fields, so a difference in the result
 * can be traced to that change. They check when no order is made, how coins, extra currencies and
 * jettons are laid out, how gas is summed, and what is dropped once the recipient changes.
 */
import { expect, test } from 'vitest';
import type { JettonViewModel } from '@/sync/jettons/useJetton';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { buildLedgerOrder, buildOrder, type OrderDraft, paramsFor } from './buildOrder';
import type { SentAsset } from './sentAsset';

const [sender, recipient, wallet] = [1, 2, 3].map((byte) => new Address(0, new Uint8Array(32).fill(byte)));
/**
 * Deliberately not the default spelling, so a target that was parsed and printed again would fail
 * the comparisons below.
 */
const target = recipient!.toString({ bounceable: false });
const [payload, stateInit] = [commentBody('payload'), commentBody('state')];

/**
 * Against a balance of 100, the draft's default amount of 5 is a part and 100 is the whole.
 */
const held = { symbol: 'X', decimals: 9, balance: 100n };
const ton: SentAsset = { ...held, type: 'ton' };
const extra: SentAsset = { ...held, type: 'extraCurrency', id: 7 };
/**
 * The cast is enough because the builder reads just `wallet` and `master` from the record, and
 * `master` may stay undefined here.
 */
const jetton: SentAsset = { ...held, type: 'jetton', jetton: { wallet } as JettonViewModel, isSCAM: false };

/**
 * Complete as it stands: with no changes it gives an order of 5 nanotons.
 */
const draft = (changes: Partial<OrderDraft>): OrderDraft => ({
  sender: sender!,
  testOnly: false,
  target,
  asset: ton,
  validAmount: 5n,
  commentString: '',
  jettonPayload: null,
  params: {},
  ...changes,
});
/**
 * The assertions make a case fail with an exception if no order comes back.
 */
const messageOf = (changes: Partial<OrderDraft>, fee: bigint | null = null) =>
  buildOrder(draft(changes), fee)!.messages[0]!;

// Each row breaks one condition. An amount of 2 to the power of 120 is one more than the coins
// field of a jetton transfer can hold; writing the cell throws, and the builder turns that into
// null.
test.each<[string, Partial<OrderDraft>]>([
  ['no amount', { validAmount: null }],
  ['a name for a target', { target: 'alice.ton' }],
  ['a raw address', { target: recipient!.toRawString() }],
  ['a missing memo', { requireMemo: true }],
  ['a memo of blanks', { requireMemo: true, commentString: ' \n' }],
  ['a memo that a body displaces', { requireMemo: true, commentString: '42', params: { payload: Cell.EMPTY } }],
  ['a token whose record is not there', { asset: null }],
  ['an unread balance', { asset: { ...ton, balance: undefined } }],
  ['more tokens than a message can name', { asset: jetton, validAmount: 2n ** 120n }],
])('%s gives no order', (_, changes) => expect(buildOrder(draft(changes), null)).toBeNull());

// The third column lists just the fields that differ from a plain payment. For the whole balance
// the amount becomes 0 with `amountAll` set, while an exact bill of the same size keeps its 100.
test.each<[string, Partial<OrderDraft>, object]>([
  ['an amount', {}, {}],
  ['a memo', { requireMemo: true, commentString: '42' }, { payload: commentBody('42') }],
  ['a memo in the body', { requireMemo: true, params: { payload } }, { payload }],
  ['the whole balance', { validAmount: 100n }, { amount: 0n, amountAll: true }],
  ['a bill as large as the balance', { validAmount: 100n, isExact: true }, { amount: 100n }],
  [
    "the route's body in place of a comment",
    { commentString: 'x', params: { payload, stateInit } },
    { payload, stateInit },
  ],
  ['all of an extra currency', { asset: extra, validAmount: 100n }, { amount: 0n, extraCurrency: { 7: 100n } }],
])('%s goes to the target as it was written', (_, changes, differences) => {
  // An empty comment gives a null payload, not an empty comment cell.
  const plain = { target, amount: 5n, amountAll: false, payload: null, stateInit: null };
  expect(messageOf(changes)).toEqual({ ...plain, ...differences });
});

test("what a link made for its recipient doesn't go to another one", () => {
  // The link spells its recipient differently from `target`. The payload must survive all the
  // same, because `paramsFor` compares accounts and not text.
  const params = { target: `${recipient}`, payload, stateInit, feeAmount: 70n, forwardAmount: 30n, validUntil: 9 };
  // `requireMemo` is on for both recipients. The payload reads as a comment and so serves as the
  // memo, until it is dropped for another address.
  const orderTo = (target: string, commentString = '') =>
    buildOrder(draft({ target, commentString, requireMemo: true, params: paramsFor(target, params) }), null);
  expect(orderTo(target)?.messages[0]).toMatchObject({ payload, stateInit });
  // The memo was for the other exchange.
  expect(orderTo(`${wallet}`)).toBeNull();
  // A typed comment makes up for the dropped payload. The time limit is not tied to the recipient,
  // so it stays.
  expect(orderTo(`${wallet}`, '42')).toMatchObject({
    messages: [{ payload: commentBody('42'), stateInit: null }],
    validUntil: 9,
  });
});

test('an order keeps the name, the app and the time limit', () => {
  const params = { app: { title: 'Shop', domain: 'shop.test', url: 'https://shop.test' }, validUntil: 99 };
  expect(buildOrder(draft({ domain: 'alice.ton', params }), null)).toMatchObject({ domain: 'alice.ton', ...params });
});

test('a jetton goes through its wallet, with the claim of a mintless one', () => {
  // The claim arrives as base64 text, and the builder decodes it into cells.
  const jettonPayload = { customPayload: payload.toBase64(), stateInit: stateInit.toBase64() };
  // The amount equals the balance, yet `amountAll` must be false: the message carries TON for gas,
  // and the tokens are counted in its body.
  const message = messageOf({ asset: jetton, validAmount: 100n, commentString: 'Hi', jettonPayload, testOnly: true });
  // The message goes to the sender's jetton wallet; the recipient appears only inside the body, as
  // `destination`.
  expect(message).toMatchObject({ target: wallet!.toString({ testOnly: true }), amountAll: false });
  // The two cells are taken out so that they can be compared by hash below.
  const { customPayload, forwardPayload, ...fields } = readJettonTransfer(message.payload!)!;
  expect(fields).toEqual({
    queryId: 0n,
    amount: 100n,
    destination: recipient,
    responseDestination: sender,
    forwardTonAmount: 1n,
  });
  const hashes = [message.stateInit, customPayload, forwardPayload].map((cell) => cell?.hash());
  expect(hashes).toEqual([stateInit, payload, commentBody('Hi')].map((cell) => cell.hash()));
});

// Without a fee from the route, the gas is 0.05 plus the estimate, or plus 0.1 before there is
// one: 0.15 and 0.054. A claim doubles the first part, which gives 0.2. Coins for the recipient
// come on top: 0.2 + 0.054 = 0.254. A fee from the route replaces the whole sum, so 0.3 stays 0.3,
// and a fee of 0 counts as none.
test.each<[string, Partial<OrderDraft>, string | null, string]>([
  ['before the first estimate', {}, null, '0.15'],
  ['with an estimate', {}, '0.004', '0.054'],
  ['with a claim', { jettonPayload: { customPayload: payload.toBase64() } }, null, '0.2'],
  ['with nothing to claim', { jettonPayload: { customPayload: null, stateInit: null } }, null, '0.15'],
  ['with coins for the recipient', { params: { forwardAmount: toNano('0.2') } }, '0.004', '0.254'],
  ['with fields that were left empty', { params: { feeAmount: 0n, forwardAmount: 0n } }, '0.004', '0.054'],
  ['as the route says', { params: { feeAmount: toNano('0.3'), forwardAmount: 1n } }, '0.004', '0.3'],
])('the gas of a jetton %s', (_, changes, fee, gas) =>
  expect(messageOf({ asset: jetton, ...changes }, fee ? toNano(fee) : null).amount).toBe(toNano(gas)),
);

test("a hardware order keeps what the route asks for, and the sender's own excess", () => {
  const params = { payload, stateInit, feeAmount: 70n, forwardAmount: 30n, validUntil: 9 };
  // The asset is TON and 100 is the whole balance, so the hardware order also has a zero amount
  // with `amountAll`.
  expect(buildLedgerOrder(draft({ params, validAmount: 100n }), null)).toMatchObject({
    target,
    amount: 0n,
    amountAll: true,
    stateInit,
    payload: { type: 'unsafe', message: payload },
  });
  // The 70 from the route is the message's amount as it stands, with the 30 to forward not added.
  // The 5 inside the payload are tokens.
  expect(buildLedgerOrder(draft({ params, asset: jetton }), null)).toMatchObject({
    target: `${wallet}`,
    amount: 70n,
    validUntil: 9,
    payload: {
      amount: 5n,
      destination: recipient,
      responseDestination: sender,
      forwardAmount: 30n,
      forwardPayload: payload,
    },
  });
});

test.each<[string, Partial<OrderDraft>]>([
  ['an extra currency', { asset: extra }],
  ['a jetton with a custom payload', { asset: jetton, jettonPayload: { customPayload: 'te6ccgEBAQEAAgAAAA==' } }],
  [
    'a jetton whose wallet is still to be deployed',
    { asset: jetton, jettonPayload: { stateInit: 'te6ccgEBAQEAAgAAAA==' } },
  ],
])('no hardware order sends %s as something else', (_, changes) => {
  // Proves that the draft is complete, so the null below comes from the limits of the hardware
  // wallet and not from a missing field.
  expect(buildOrder(draft(changes), null)).not.toBeNull();
  expect(buildLedgerOrder(draft(changes), null)).toBeNull();
});
