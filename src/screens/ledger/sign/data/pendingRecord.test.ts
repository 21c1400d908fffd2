/*
 * Checks what history shows of a transfer signed on a hardware wallet before the chain has it. A
 * case is a set of changes to a plain order; `recordOf` loads that order against a local network,
 * as the confirm code does, and turns the result into a record with a balance of 100. Only the
 * fields that a case names are compared. The cases share one network, one stubbed `fetch` and one
 * chain config, all set up before the first case runs.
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
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { hardwareAccounts } from '../../../../../localnet/hardware/models';
import { people } from '../../../../../localnet/people';
import { type Localnet, startLocalnet } from '../../../../../localnet/start';
import { ledgerRequest } from '../../../transfer/confirm/data/ledgerRequest';
import type { LoadedTransfer } from '../../../transfer/confirm/data/loadedTransfer';
import { loadTransfer } from '../../../transfer/confirm/data/loadTransfer';
import { pendingRecordOf } from './pendingRecord';

const network = { isTestnet: false };
const { address: me, publicKey } = hardwareAccounts.first.wallet;
const [alice, boris] = [people.alice.wallet.address, people.boris.wallet.address];
let localnet: Localnet;
let config: ChainConfig;

// The order counts: `fetch` must lead to the local network before the config is read through it,
// and the last block is taken from the network that has just started. Starting may be slow, so the
// hook gets two minutes.
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
  vi.stubGlobal('fetch', fetchFrom(localnet));
  setLastBlock(network, localnet.world.ton.mainnet.newest.seqno);
  config = await fetchOnce(chainConfigQuery(network));
}, 120_000);
afterAll(async () => {
  forgetLastBlock();
  queryClient.clear();
  await localnet.close();
});

/**
 * Later spreads win, so a case overrides just what it names and otherwise sends 7 nanotons to
 * `alice`. The cast takes it that loading succeeded, so a case here must be an order that is not
 * refused.
 */
async function recordOf(changes: Partial<LedgerOrder>) {
  const plain = { target: `${alice}`, amount: 7n, amountAll: false, payload: null, stateInit: null };
  const order: LedgerOrder = { type: 'ledger', ...plain, ...changes };
  const transfer = await loadTransfer(ledgerRequest({ acc: 0, address: `${me}`, publicKey }, network, order), {
    config,
    relay: null,
    bounceableFormat: false,
    signal: new AbortController().signal,
  });
  return pendingRecordOf(order, transfer as LoadedTransfer, 100n);
}

/**
 * The message goes to the payer's own token wallet, while `destination` is who gets the 5 tokens.
 * The 7 of the plain order stays the amount in coins, hence -7 in the record. Reads `localnet`, so
 * it can only be called once that has started.
 */
const dollars = (
  destination: Address,
  forwardPayload: Cell | null = null,
  forwardAmount = 1n,
): Partial<LedgerOrder> => ({
  target: `${dollarWallet(localnet, me)}`,
  payload: {
    type: 'jetton-transfer',
    queryId: null,
    amount: 5n,
    destination,
    responseDestination: me,
    customPayload: null,
    forwardAmount,
    forwardPayload,
    knownJetton: null,
  },
});
const call = beginCell().storeUint(0x5eed, 32).endCell();
/**
 * The same 5 tokens for `alice`, but as a ready-made cell. The record must still name them, since
 * it takes tokens from the loaded transfer and not from the way the order is written.
 */
const dollarsLeftToNobody = jettonTransferBody({
  queryId: 0n,
  amount: 5n,
  destination: alice,
  responseDestination: null,
  customPayload: null,
  forwardTonAmount: 1n,
  forwardPayload: null,
});
/**
 * Sent to the address in `target`, yet the record must name `boris`, the new owner inside the
 * body.
 */
const nftTransfer = beginCell()
  .storeUint(0x5fcc3d14, 32)
  .storeUint(0, 64)
  .storeAddress(boris)
  .storeAddress(me)
  .storeUint(0, 8)
  .endCell();
const stateInit = beginCell().storeWritable(storeStateInit(people.alice.wallet.init)).endCell();

// Changes are functions because the table is built before `localnet` exists. With a body, a record
// is incomplete when the tokens carry more than a plain transfer, such as a call or 50,000,000
// forwarded coins. Without a body, any payload makes it so: "a call" is incomplete, "the whole
// balance" is not. A state does so in either case.
test.each<[string, () => Partial<LedgerOrder>, object]>([
  ['the whole balance', () => ({ amount: 0n, amountAll: true }), { amount: -100n, body: null, isIncomplete: false }],
  [
    'tokens with a comment',
    () => dollars(alice, commentBody('Hi')),
    { amount: -7n, address: alice, body: { type: 'token', amount: 5n, comment: 'Hi' }, isIncomplete: false },
  ],
  ['tokens with a call', () => dollars(alice, call), { body: { type: 'token' }, isIncomplete: true }],
  [
    'tokens that take coins along',
    () => ({ ...dollars(alice, null, 50_000_000n), amount: 60_000_000n }),
    { body: { type: 'token', coins: 50_000_000n }, isIncomplete: true },
  ],
  ['a call', () => ({ payload: { type: 'unsafe', message: call } }), { body: null, isIncomplete: true }],
  [
    'tokens that the device only shows as a hash',
    () => ({ ...dollars(alice), payload: { type: 'unsafe', message: dollarsLeftToNobody } }),
    { address: alice, body: { type: 'token', amount: 5n, target: alice }, isIncomplete: false },
  ],
  [
    'an NFT',
    () => ({ target: `${alice}`, payload: { type: 'unsafe', message: nftTransfer } }),
    { address: boris, body: { type: 'token', amount: 1n, coins: 0n, target: boris }, isIncomplete: true },
  ],
  ['a state', () => ({ stateInit }), { isIncomplete: true }],
])('the pending record of %s', async (_, changes, record) => {
  expect(await recordOf(changes())).toMatchObject(record);
});
