/*
 * Signs requests with a test device behind the Ledger client, wraps each signed body with
 * `buildLedgerTransfer` and runs it on a local chain, then compares what left the wallet with what
 * was ordered and estimated. The tests share one rig, one device and one wallet, whose seqno and
 * balance move on with each transfer, so the state is read afresh before a request is built. The
 * wallet has to be funded before the first of them, and the chain config that the estimates use is
 * fetched once.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createLedgerClient } from '@/ledger/createLedgerClient';
import type { LedgerTransfer } from '@/ledger/LedgerClient.types';
import { pathFromAccountNumber } from '@/ledger/path';
import { type LedgerOrderPayload, resolveLedgerPayload } from '@/ledger/payload';
import { transferRequest } from '@/ledger/transferRequest';
import { forgetLastBlock, setLastBlock } from '@/sync/blocks/lastBlock';
import { type ChainConfig, fetchConfigQueryFn } from '@/sync/chain/chainConfig';
import { mainnet, openPaymentRig, type PaymentRig, personOf } from '@/testing/paymentRig';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { WalletVersions } from '@/ton/wallets/versions';
import { TestDevice } from '../../../../localnet/hardware/device';
import { hardwareAccounts, models } from '../../../../localnet/hardware/models';
import { buildLedgerTransfer, keepingTheRest } from './buildLedgerTransfer';
import { estimateFees } from './estimateFees';
import { fetchWalletState } from './fetchWalletState';

// The client, through the test device, onto the wallet's real contract. The first transfer deploys it.
const { wallet, keys } = hardwareAccounts.first;
const signer = { path: pathFromAccountNumber(0, false), publicKey: keys.publicKey };
const device = new TestDevice(models.nano.phrase);
const client = createLedgerClient(async (command) => device.exchange(command));
let rig: PaymentRig;
let config: ChainConfig;

beforeAll(async () => {
  rig = await openPaymentRig();
  // Stands only while the config beneath is fetched; it is forgotten right after, so the tests
  // don't run with it.
  setLastBlock(mainnet, rig.chain.newest.seqno);
  config = await fetchConfigQueryFn(rig.client, false)();
  forgetLastBlock();
  await rig.control.fund({ address: `${wallet.address}`, amount: `${toNano('100')}` });
  await rig.control.blocks();
}, 60_000);
afterAll(() => rig.close());

const friend = new Address(0, new Uint8Array(32).fill(1));
const newcomer = personOf('newcomer', WalletVersions.v4R2).wallet;
const stateInit = beginCell().storeWritable(storeStateInit(newcomer.init)).endCell();
const comment = (length: number) => ({ payload: { type: 'comment', text: 'a'.repeat(length) } }) as const;
/**
 * Near the limits of its fields: the query id needs all 64 bits, and 2^120 - 1 is the most that a
 * coin amount can hold. `forwardAmount` sets the size of the request: 1n takes one byte and 256n
 * two, which moves it from 255 bytes to 256.
 */
const tokens: LedgerOrderPayload = {
  type: 'jetton-transfer',
  queryId: 2n ** 63n,
  amount: 2n ** 120n - 1n,
  destination: friend,
  responseDestination: wallet.address,
  customPayload: Cell.EMPTY,
  forwardAmount: 1n,
  forwardPayload: commentBody('привет'),
  knownJetton: null,
};

const stateNow = () => fetchWalletState(rig.client, rig.chain.newest.seqno, wallet.address);

function requestOf(seqno: number, changes: Partial<LedgerTransfer>): LedgerTransfer {
  // Counted from the localnet's clock, which the chain goes by, and not from the machine's.
  const timeout = rig.localnet.world.now() + 300;
  return { to: friend, amount: toNano('1'), bounce: false, sendMode: 3, seqno, timeout, ...changes };
}

async function send(request: LedgerTransfer): Promise<void> {
  // The device signs first, and its body goes in as the third argument; without it the transfer
  // would be one for estimates. The block is made at once, so the history and the balance can be
  // read as soon as this resolves.
  rig.chain.send(buildLedgerTransfer(wallet, request, await client.signTransaction(signer, request)).external);
  rig.chain.makeBlock();
}

// The order counts: the first case runs at seqno 0 and so carries the wallet's code, and the last
// one empties the wallet. Cases marked `isBlind` are those that the device signs only with blind
// signing on; for comments the border lies between 120 and 121 bytes.
test.each<[string, Partial<LedgerTransfer>, { isBlind?: boolean; bytes?: number }?]>([
  ['no body', {}],
  ['a comment of 120 bytes', comment(120)],
  ['a comment of 121 bytes', comment(121), { isBlind: true }],
  ['a comment in several cells', comment(400), { isBlind: true }],
  ['tokens', { payload: { ...tokens, queryId: null, amount: 5n, customPayload: null } }],
  ['an empty cell', { payload: { type: 'unsafe', message: Cell.EMPTY } }, { isBlind: true }],
  ['a state', { to: newcomer.address, stateInit }],
  ['amount 0', { amount: 0n }],
  ['a target in the masterchain', { to: new Address(-1, friend.hash), ...comment(5) }],
  ['a request of one full chunk', { payload: tokens }, { bytes: 255 }],
  ['a request of one byte more', { payload: { ...tokens, forwardAmount: 256n } }, { bytes: 256 }],
  ['the whole balance', { amount: 0n, sendMode: 128, ...comment(5) }],
])('%s leaves as it was ordered, for the estimated fee', async (_, changes, { isBlind = false, bytes } = {}) => {
  const now = rig.localnet.world.now();
  const state = await stateNow();
  const request = requestOf(state.seqno, changes);
  if (bytes) expect(transferRequest(request)).toHaveLength(bytes);

  device.blindSigning = false;
  // A refusal posts nothing and uses up no seqno, so the same request can be signed again below.
  if (isBlind) await expect(client.signTransaction(signer, request)).rejects.toMatchObject({ statusCode: 0xbd00 });
  // Stays off for the other cases, which proves that the device takes them without blind signing.
  device.blindSigning = isBlind;
  await send(request);

  // Built without the signed body, as an estimate is before the device is asked. State and time
  // are those from before the sending, since the balance afterwards already lacks the fee.
  const fee = estimateFees(config, buildLedgerTransfer(wallet, request), state, now);
  // Mode 128 ignores the amount of 0 and sends what the fee leaves: of a balance of 50 with a fee
  // of 1, 49 arrive and nothing stays.
  const coins = request.sendMode === 128 ? state.balance - fee : request.amount;
  const [message, ...others] = rig.historyOf(wallet.address)[0]!.outMessages;
  expect(others).toEqual([]);
  expect(message!.info).toMatchObject({ dest: request.to, value: { coins }, bounce: false });
  expect(message!.body.equals(request.payload ? resolveLedgerPayload(request.payload) : Cell.EMPTY)).toBe(true);
  expect(message!.init?.code?.hash()).toEqual(request.stateInit ? newcomer.init.code.hash() : undefined);
  // Exact to the last unit, so an estimate that is off by one fails here.
  expect(rig.chain.account(wallet.address).balance).toBe(state.balance - coins - fee);
});

test('the whole balance leaves without the extra currencies', async () => {
  await rig.control.fund({ address: `${wallet.address}`, amount: `${toNano('2')}` });
  await rig.control.fund({ address: `${wallet.address}`, amount: '500', currency: 100 });
  await rig.control.blocks();
  const state = await stateNow();
  // `keepingTheRest` turns mode 128 into the usual mode with a fixed amount, because the state
  // holds an extra currency.
  await send(keepingTheRest({ wallet, config }, requestOf(state.seqno, { amount: 0n, sendMode: 128 }), state));
  const left = await stateNow();
  expect(left.holdsMore).toBe(true);
  // Not exactly 0: the fee was reckoned up to the timeout, 300 seconds ahead, while the transfer
  // runs sooner and pays less for storage.
  expect(left.balance).toBeLessThan(1000n);
});
