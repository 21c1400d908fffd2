/*
 * Builds message bodies by hand, has `parseBody` read them and checks what `resolveOperation`
 * makes of them on testnet. The table names only what a body adds to `plain`, the answer for a
 * message of which nothing more can be told. Two further tests cover the liquid pool, whose
 * address comes from the shared `settings`, and bodies that end too early.
 */
import { expect, it, onTestFinished } from 'vitest';
import { settings } from '@/core/settings';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { OperationType as Op, parseBody } from '@/ton/messageBody';
import { resolveOperation } from './resolveOperation';

const account = new Address(0, new Uint8Array(32).fill(1));
const party = new Address(0, new Uint8Array(32).fill(2));
const ton = { kind: 'ton', amount: '7' };
const plain = { address: account.toString({ testOnly: true }), items: [ton] };
/**
 * The order counts, as `toEqual` compares lists item by item: the token has to stand before the
 * TON.
 */
const token = { address: party.toString({ testOnly: true }), items: [{ kind: 'token', amount: '5' }, ton] };

const resolve = (cell: Cell) => resolveOperation({ account, amount: 7n, body: parseBody(cell) }, true);
/**
 * Each of `coins` is appended in turn, so their order has to be that of the operation's fields.
 */
const op = (code: number, ...coins: bigint[]) =>
  coins.reduce((builder, value) => builder.storeCoins(value), beginCell().storeUint(code, 32).storeUint(9, 64));
/**
 * Ends before the forward payload, which the callers add: a 0 bit with the payload in the same
 * cell, or a 1 bit with a reference, which is just what `storeMaybeRef` writes.
 */
const transfer = () => op(Op.JettonTransfer, 5n).storeAddress(party).storeAddress(null).storeBit(false).storeCoins(1n);
const notification = (sender: Address | null) => op(Op.JettonTransferNotification, 5n).storeAddress(sender);
/**
 * The stake is the second amount: 1_500_000_000n nanotons read as '1.5', and 0n in its place means
 * all.
 */
const withdraw = op(Op.VeskarStakingWithdraw, 1n, 1_500_000_000n).endCell();
/**
 * The limit of 0n gets no slot in the expected text, since `formatSupportedBody` keeps only limits
 * above zero.
 */
const limits = op(Op.NuvelaAccountLimitsChange, 1n, 0n, 2_000_000_000n).endCell();
const sent = { ...token, op: { res: 'tx.tokenTransfer' } };

// The long comment has 300 letters of two bytes each, more than the 127 bytes that one cell holds,
// so it has to be put together from several.
it.each([
  ['nothing', Cell.EMPTY, {}],
  ['an empty comment', commentBody(''), {}],
  ['a long comment', commentBody('я'.repeat(300)), { comment: 'я'.repeat(300) }],
  ['an unknown operation', op(Op.LiquidUSDeStakingWithdraw).endCell(), {}],
  ['an exotic cell', beginCell().storeUint(2, 8).storeUint(0, 256).endCell('library'), {}],
  ['tokens', transfer().endCell(), sent],
  ['tokens with a comment', transfer().storeMaybeRef(commentBody('Hi')).endCell(), { ...sent, comment: 'Hi' }],
  [
    'tokens with a comment in the same cell',
    transfer().storeBit(false).storeUint(0, 32).storeStringTail('Hi').endCell(),
    { ...sent, comment: 'Hi' },
  ],
  ['tokens with a call', transfer().storeMaybeRef(withdraw).endCell(), { ...sent, hasCall: true }],
  [
    'received tokens',
    notification(party).storeMaybeRef(commentBody('Hi')).endCell(),
    { ...token, comment: 'Hi', op: { res: 'known.tokenReceived' } },
  ],
  ['an airdrop', notification(null).endCell(), { items: token.items, op: { res: 'common.airdrop' } }],
  ['change', op(Op.JettonExcesses).endCell(), { op: { res: 'known.cashback' } }],
  ['a deposit', op(Op.VeskarStakingDeposit, 1n).endCell(), { op: { res: 'known.deposit' } }],
  ['an accepted deposit', op(Op.VeskarStakingDepositResponse).endCell(), { op: { res: 'known.depositOk' } }],
  ['a withdrawal', withdraw, { op: { res: 'known.withdraw', options: { coins: '1.5' } } }],
  ['a withdrawal of all', op(Op.VeskarStakingWithdraw, 1n, 0n).endCell(), { op: { res: 'known.withdrawAll' } }],
  ['a delayed withdrawal', op(Op.VeskarStakingWithdrawDelayed).endCell(), {}],
  [
    'a top-up',
    op(Op.NuvelaAccountTopUp, 10n ** 9n).endCell(),
    { op: { res: 'known.nuvela.accountTopUp', options: { amount: '1' } } },
  ],
  [
    'limits',
    limits,
    { op: { res: 'known.nuvela.accountLimitsChange', options: { onetime: '0.000000001', monthly: '2' } } },
  ],
])('describes %s', (_, cell, expected) => {
  // A row with `{}` demands the bare `plain`: even a `comment` of '' would fail it.
  expect(resolve(cell)).toEqual({ ...plain, ...expected });
});

it('names a withdrawal from the liquid pool of that network', () => {
  const before = { ...settings };
  onTestFinished(() => void Object.assign(settings, before));
  // The mainnet pool alone must not count, because `resolve` asks for testnet.
  Object.assign(settings, { LIQUID_POOL_ADDRESS: account.toString() });
  expect(resolve(withdraw).op?.res).toBe('known.withdraw');
  Object.assign(settings, { TESTNET_LIQUID_POOL_ADDRESS: account.toString() });
  // The whole `op` is compared, since the text for the liquid pool has no slot for coins.
  expect(resolve(withdraw).op).toEqual({ res: 'known.withdrawLiquid' });
});

it('takes a body that is cut off anywhere for an opaque payload', () => {
  for (const whole of [transfer().endCell(), notification(party).endCell(), withdraw, limits]) {
    // Starts at 32 bits, where the operation code is whole. `withdraw` has 32 + 64 + 12 + 36 = 144
    // bits, so it is tried with 32 to 143.
    for (let bits = 32; bits < whole.bitLength; bits++) {
      const cell = whole.part(0, bits, 0, 0);
      expect(parseBody(cell)).toEqual({ type: 'payload', cell });
      expect(resolve(cell)).toEqual(plain);
    }
  }
  // The bit announces a payload in a reference, and there is none.
  expect(resolve(transfer().storeBit(true).endCell())).toEqual(plain);
});
