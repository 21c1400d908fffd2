/*
 * Checks how a hardware wallet order is prepared for its summary: which orders are refused, when a
 * recipient counts as restricted and how a domain is attached. The orders are prepared against a
 * local network that is started once and shared by the tests. A refusal arrives as the resolved
 * value and not as a rejection, so the tests look for a `title` on the result.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { LedgerOrder } from '@/navigation/params/transfer';
import { forgetLastBlock, setLastBlock } from '@/sync/blocks/lastBlock';
import { fetchOnce, queryClient } from '@/sync/cache/queryClient';
import { type ChainConfig, chainConfigQuery } from '@/sync/chain/chainConfig';
import { fetchFrom } from '@/testing/fetchFrom';
import { dollarWallet } from '@/testing/onChain';
import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { JETTON_TRANSFER } from '@/ton/contracts/jettonTransfer';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { hardwareAccounts } from '../../../../../localnet/hardware/models';
import { people } from '../../../../../localnet/people';
import { type Localnet, startLocalnet } from '../../../../../localnet/start';
import { pendingRecordOf } from './pendingRecord';
import { type PreparedTransfer, prepareTransfer } from './prepareTransfer';

const network = { isTestnet: false };
const { address: me, publicKey } = hardwareAccounts.first.wallet;
const alice = people.alice.wallet.address;
let localnet: Localnet;
let config: ChainConfig;

// `fetch` is stubbed before the config is read, as that read already has to reach the local
// network.
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
  vi.stubGlobal('fetch', fetchFrom(localnet));
  setLastBlock(network, localnet.world.ton.mainnet.newest.seqno);
  config = await fetchOnce(chainConfigQuery(network));
}, 120_000);
// The stub, the last block and the query cache outlive a single test, so they are reset here. The
// network closes last, when nothing leads to it any more.
afterAll(async () => {
  vi.unstubAllGlobals();
  forgetLastBlock();
  queryClient.clear();
  await localnet.close();
});

function prepare(changes: Partial<LedgerOrder>) {
  const plain = { target: `${alice}`, amount: 7n, amountAll: false, payload: null, stateInit: null };
  return prepareTransfer(
    { addr: { acc: 0, address: `${me}`, publicKey }, network, order: { type: 'ledger', ...plain, ...changes } },
    { config, bounceableFormat: false, signal: new AbortController().signal },
  );
}

/**
 * `target` is the payer's own token wallet, so the person who gets the tokens appears only in the
 * payload.
 */
const dollars = (destination: Address, forwardPayload: Cell | null = null): Partial<LedgerOrder> => ({
  target: `${dollarWallet(localnet, me)}`,
  payload: {
    type: 'jetton-transfer',
    queryId: null,
    amount: 5n,
    destination,
    responseDestination: me,
    customPayload: null,
    forwardAmount: 1n,
    forwardPayload,
    knownJetton: null,
  },
});
const call = beginCell().storeUint(0x5eed, 32).endCell();
/**
 * Only the operation code of a token transfer, with none of the fields that must follow, so it is
 * recognised as tokens but can't be read.
 */
const cutOffTokens = beginCell().storeUint(JETTON_TRANSFER, 32).endCell();
const stateInit = beginCell().storeWritable(storeStateInit(people.alice.wallet.init)).endCell();

// The message itself goes to the payer's token wallet in both cases. The flag can differ only if
// the `destination` of the tokens is checked too.
test('tokens for a restricted recipient are restricted', async () => {
  expect(await prepare(dollars(people.restricted.wallet.address))).toHaveProperty('message.restricted', true);
  expect(await prepare(dollars(alice))).toHaveProperty('message.restricted', false);
});

// These orders need nothing from `localnet`, so they can be plain objects, built before it starts.
// They fail at different points: 64,000 characters are too large before any remote read, while
// `validUntil: 1`, one second into Unix time, is only found to be over once the time of the last
// block is known. The user gets the same title for all of them.
test.each<[string, Partial<LedgerOrder>]>([
  ['a state that is none', { stateInit: beginCell().storeBit(1).endCell() }],
  ["tokens that can't be shown", { payload: { type: 'unsafe', message: cutOffTokens } }],
  ['a time that is up', { validUntil: 1 }],
  ['more than a node takes', { payload: { type: 'comment', text: 'a'.repeat(64_000) } }],
])('an order with %s is refused', async (_, changes) => {
  expect(await prepare(changes)).toHaveProperty('title', 'Invalid transaction');
});

// The target is `alice` in both orders, so only the name that still leads there is accepted. It
// must then be found on the address of the message.
test('a name that has changed hands since it was typed is refused', async () => {
  expect(await prepare({ domain: 'boris.ton' })).toHaveProperty('title', 'Invalid domain');
  expect(await prepare({ domain: 'alice.ton' })).toHaveProperty('message.addr.domain', 'alice.ton');
});

test.each<[string, () => Partial<LedgerOrder>, object]>([
  ['the whole balance', () => ({ amount: 0n, amountAll: true }), { amount: -100n, body: null, isIncomplete: false }],
  [
    'tokens with a comment',
    () => dollars(alice, commentBody('Hi')),
    { amount: -7n, address: alice, body: { type: 'token', amount: 5n, comment: 'Hi' }, isIncomplete: false },
  ],
  ['tokens with a call', () => dollars(alice, call), { body: { type: 'token' }, isIncomplete: true }],
  ['a call', () => ({ payload: { type: 'unsafe', message: call } }), { body: null, isIncomplete: true }],
  ['a state', () => ({ stateInit }), { isIncomplete: true }],
])('the pending record of %s', async (_, changes, record) => {
  expect(pendingRecordOf((await prepare(changes())) as PreparedTransfer, 100n)).toMatchObject(record);
});
