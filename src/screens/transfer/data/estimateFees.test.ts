/*
 * Estimates the fees of transfers and then signs and runs the same transfers on a local chain, to
 * compare the estimate with what the wallet really lost. One rig with one chain and clock serves
 * the whole run, and the chain's configuration is read once before the tests. A test takes a
 * freshly funded wallet, reads its state, builds a draft from it and hands that to `send`, which
 * reports what left the wallet. Clock steps matter, since storage is charged by the second. The
 * last test builds transfers without touching the chain.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { forgetLastBlock, setLastBlock } from '@/sync/blocks/lastBlock';
import { type ChainConfig, fetchConfigQueryFn } from '@/sync/chain/chainConfig';
import { mainnet, openPaymentRig, type PaymentRig, personOf } from '@/testing/paymentRig';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { toNano } from '@/ton/coins';
import { commentBody, readComment } from '@/ton/comment';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { WalletVersions } from '@/ton/wallets/versions';
import { asShown } from '@/ton/wallets/walletState';
import { type Person, people } from '../../../../localnet/people';
import { jettonTransfer } from '../../../../localnet/ton/jettons';
import { buildTransfer, type DraftMessage, isTooLarge, type TransferDraft, transferTimeout } from './buildTransfer';
import { estimateFees, keepingTheRest, largestAmount } from './estimateFees';
import { fetchWalletState } from './fetchWalletState';

let rig: PaymentRig;
let config: ChainConfig;
/**
 * Counts on through both wallet versions, so that no two wallets get the same name.
 */
let wallets = 0;

beforeAll(async () => {
  rig = await openPaymentRig();
  // The last block is shared module state. It is set just for the configuration query and
  // forgotten right after, so that the tests don't start with it.
  setLastBlock(mainnet, rig.chain.newest.seqno);
  config = await fetchConfigQueryFn(rig.client, false)();
  forgetLastBlock();
});
afterAll(() => rig.close());

const friend = new Address(0, new Uint8Array(32).fill(1));
const message = (changes: Partial<DraftMessage> = {}): DraftMessage => ({
  target: friend.toString(),
  amount: 1_000_000n,
  amountAll: false,
  payload: null,
  stateInit: null,
  bounce: false,
  ...changes,
});
/**
 * The repeated text is longer than needed and is cut to the exact length. Its letters are ASCII,
 * so characters count as bytes: 5 gives "Lunch".
 */
const commented = (bytes: number) => [message({ payload: commentBody('Lunch, '.repeat(bytes).slice(0, bytes)) })];
/**
 * Each comment is its message's index, which makes the messages differ and lets a test see their
 * order.
 */
const several = (count: number) => Array.from({ length: count }, (_, i) => message({ payload: commentBody(`${i}`) }));
const tokens = jettonTransfer({ wallet: friend, from: friend, to: friend, amount: 10_000_000n, comment: 'Lunch' }).body;
const stateInit = beginCell().storeWritable(storeStateInit(people.alice.wallet.init)).endCell();

const now = () => rig.localnet.world.now();
const stateOf = ({ wallet }: Person) => fetchWalletState(rig.client, rig.chain.newest.seqno, wallet.address);

/** Signs now and has it run so many seconds later. Gives what the wallet lost beside what its messages carry. */
async function send(from: Person, draft: Omit<TransferDraft, 'wallet'>, lateBy = 0) {
  // Read before the clock moves, so its balance still holds the storage fee that the transaction
  // will take.
  const state = await stateOf(from);
  const signing = { seqno: state.seqno, timeout: transferTimeout(now()), secretKey: from.keys.secretKey };
  const { external } = buildTransfer({ ...draft, wallet: from.wallet }, signing);
  // Moves time between signing and running: the timeout stays as signed while storage goes on
  // growing.
  await rig.control.clock({ advance: lateBy });
  rig.chain.send(external);
  rig.chain.makeBlock();
  const { outMessages } = rig.historyOf(from.wallet.address)[0]!;
  const values = outMessages.map(({ info }) => (info.type === 'internal' ? info.value.coins : 0n));
  const carried = values.reduce((sum, value) => sum + value, 0n);
  // With 10_000_000_000 before, 9_996_000_000 after and 1_000_000 carried, 3_000_000 was charged.
  return { outMessages, carried, charged: state.balance - rig.chain.account(from.wallet.address).balance - carried };
}

describe.each([WalletVersions.v4R2, WalletVersions.v5R1])('%s', (version) => {
  // Funds a wallet with 10 coins. Unless `isUsed` is false, it sends one message first, so that
  // the tested transfer isn't the one that deploys the wallet.
  async function newWallet({ isUsed = true, hasExtra = false } = {}): Promise<Person> {
    const person = personOf(`wallet ${wallets++}`, version);
    const address = person.wallet.address.toString();
    await rig.control.fund({ address, amount: `${toNano('10')}` });
    if (hasExtra) await rig.control.fund({ address, amount: '500', currency: 100 });
    // The funds have to be in a block before `send` reads the balance.
    await rig.control.blocks();
    if (isUsed) await send(person, { messages: [message()] });
    return person;
  }

  type Case = [string, DraftMessage[], { isUsed?: boolean; hasExtra?: boolean; idle?: number }?];
  const cases: Case[] = [
    ['a plain transfer', [message()]],
    ['a first transfer', [message()], { isUsed: false }],
    // From 37 to some 70 bytes a comment fits into the message until the chain writes the sender into it.
    ...[5, 36, 37, 72, 80, 100, 1000].map((bytes): Case => [`a comment of ${bytes} bytes`, commented(bytes)]),
    ['a token', [message({ payload: tokens })]],
    ['a deployment', [message({ stateInit })]],
    ['a deployment with a comment', [message({ stateInit, payload: commentBody('x'.repeat(50)) })]],
    ['an extra currency', [message({ amount: 0n, extraCurrency: { 100: 5n } })], { hasExtra: true }],
    ['the whole balance', [message({ amount: 0n, amountAll: true, payload: commentBody('x'.repeat(38)) })]],
    ['4 equal messages', [message(), message(), message(), message()]],
    ...(version === WalletVersions.v5R1 ? [4, 5, 255] : [4]).map(
      (count): Case => [`${count} messages`, several(count)],
    ),
    ['a masterchain recipient', [message({ target: `-1:${'2'.repeat(64)}`, payload: commentBody('x'.repeat(200)) })]],
    ['a wallet idle for a year', [message()], { idle: 365 * 86_400 }],
  ];

  test.each(cases)('the estimate of %s is what the chain charges', async (_, messages, options) => {
    const from = await newWallet(options);
    // Lets storage fall due before the state is read, for a minute unless the case names a longer
    // time.
    await rig.control.clock({ advance: options?.idle ?? 60 });
    const state = await stateOf(from);
    // The estimate uses the same time at which `send` runs the transfer, with no delay. The
    // comparison is exact to the nanoton, so a clock step between the two would break it by the
    // storage of those seconds.
    const estimate = estimateFees(config, buildTransfer({ wallet: from.wallet, messages }, state), state, now());

    const { charged, outMessages } = await send(from, { messages });
    expect(estimate).toBe(charged);
    // They leave in the order of the draft.
    const comments = messages.map(({ payload }) => payload && readComment(payload));
    // A message without a payload is expected as null, which is also what reading its empty body
    // has to give.
    expect(outMessages.map(({ body }) => readComment(body))).toEqual(comments);
  });

  // The amount is worked out for the timeout, so it must arrive at once and also 299 seconds
  // later, when more storage is due. Two nanotons more are too much by then.
  test.each([
    [0n, 0, true],
    [0n, 299, true],
    [2n, 299, false],
  ])('the largest amount and %i more, %i seconds late: arrives is %s', async (more, lateBy, arrives) => {
    const from = await newWallet();
    const draft = { wallet: from.wallet, messages: [message()] };
    const amount = largestAmount(config, draft, await stateOf(from), transferTimeout(now())) + more;
    const { carried } = await send(from, { messages: [message({ amount })] }, lateBy);
    // A message that the wallet can't pay for doesn't leave it, so nothing is summed up and
    // `carried` is 0n.
    expect(carried).toBe(arrives ? amount : 0n);
  });

  test('sending all leaves an extra currency behind, and next to nothing else', async () => {
    const from = await newWallet({ hasExtra: true });
    const draft = { wallet: from.wallet, messages: [message({ amount: 0n, amountAll: true })] };
    // Because the wallet holds another currency, the draft comes back with a fixed amount and
    // `amountAll` off. Sent as it was, it would take the currency along.
    await send(from, keepingTheRest(config, draft, await stateOf(from), transferTimeout(now())));
    const { balance, currencies } = rig.chain.account(from.wallet.address);
    expect(currencies).toEqual({ 100: 500n });
    // The fees were reckoned up to the timeout but the transfer runs now, so the storage for the
    // time between stays behind.
    expect(balance).toBeLessThan(200n);
  });

  test('sending all leaves behind what has come since it was shown', async () => {
    const from = await newWallet();
    const shown = (await stateOf(from)).balance;
    await rig.control.fund({ address: `${from.wallet.address}`, amount: `${toNano('5')}` });
    await rig.control.blocks();
    const draft = { wallet: from.wallet, messages: [message({ amount: 0n, amountAll: true })] };
    const state = await stateOf(from);
    // `asShown` puts the earlier balance in the place of the current one. About 10 coins were
    // shown and 5 came later, so about 10 are sent and the 5 stay.
    await send(from, keepingTheRest(config, draft, asShown(state, shown), transferTimeout(now())));
    // What is left over once the later coins are taken off. Below zero, the transfer would have
    // spent some of them.
    const beyond = rig.chain.account(from.wallet.address).balance - (state.balance - shown);
    expect(beyond).toBeGreaterThanOrEqual(0n);
    expect(beyond).toBeLessThan(200n);
  });
});

test('what no node takes is known before signing', () => {
  const { wallet } = personOf('large', WalletVersions.v5R1);
  const tooLarge = (messages: DraftMessage[]) => isTooLarge(buildTransfer({ wallet, messages }, { seqno: 1 }));
  // The filler differs from message to message, because equal cells are stored once in a bag of
  // cells and would keep the request small.
  const long = several(255).map((_, i) => message({ payload: commentBody(`${i}`.padEnd(200, `${i} `)) }));
  expect([several(255), long, commented(60_000), commented(66_000)].map(tooLarge)).toEqual([false, true, false, true]);
  // This wallet takes 1 to 255 messages. None, or 256, raises instead of being reported as too
  // large.
  expect(() => tooLarge([])).toThrow();
  expect(() => tooLarge(several(256))).toThrow();
});
