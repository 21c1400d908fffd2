/*
 * Runs a local TON network and checks that it behaves as the app's client and contracts expect.
 * One network serves all the tests and is reset before each, so seqnos and balances start afresh.
 * Tests sign messages with a fixed key, post them through the client, ask the control for blocks,
 * and then read accounts and transactions back. Where the client would hide a detail or a control
 * would refuse the input, they reach into the world's chain directly. A message must have its
 * block before its effects can be read, which is why the funding and sending helpers end by making
 * blocks.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Address } from '@/ton/address';
import { fromBase64, toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { TonClient4 } from '@/ton/client/TonClient4';
import { commentBody } from '@/ton/comment';
import { loadConfigParamsAsSlice } from '@/ton/config/params';
import { configParse18 } from '@/ton/config/storagePrices';
import { configParseValidatorSet } from '@/ton/config/validatorSet';
import { ElectorContract } from '@/ton/contracts/elector';
import { DNS_CATEGORY_WALLET, editWalletPayload } from '@/ton/dns/records';
import { resolveDomain } from '@/ton/dns/resolveDomain';
import { computeStorageFees } from '@/ton/fees';
import { keyPairFromSeed } from '@/ton/keys/sign';
import { external, internal, type Message, storeMessage } from '@/ton/tlb/message';
import { WalletContractV1R1, WalletContractV2R2, WalletContractV3R2, WalletContractV4 } from '@/ton/wallets/classic';
import { WalletContractV5R1 } from '@/ton/wallets/v5r1/WalletContractV5R1';
import type { WalletContract } from '@/ton/wallets/WalletContract';
import { type Localnet, startLocalnet } from './start';
import { dnsRootAddress } from './ton/config';
import { jettonsOf, jettonTransfer } from './ton/jettons';
import { registerName } from './ton/names';
import { pay, treasury } from './ton/treasury';

/**
 * A fixed seed gives the same keys, and so the same wallet addresses, in every run.
 */
const { publicKey, secretKey } = keyPairFromSeed(new Uint8Array(32).fill(7));
/**
 * The network's clock starts here instead of at the real time, so timeouts and storage fees come
 * out the same on any day.
 */
const start = 1_790_000_000;
const ton = 10n ** 9n;
/**
 * A plain address without a contract: it can receive, and nobody here holds a key for it.
 */
const friend = new Address(0, new Uint8Array(32).fill(1));

let localnet: Localnet;
let client: TonClient4;

beforeAll(async () => {
  // Port 0 lets the system pick a free port, so the address has to be read from `urls` afterwards.
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0, now: () => start });
  client = new TonClient4({ endpoint: localnet.urls.mainnet });
});
// Tests rely on this: they send with seqno 0 and expect exact balances of `friend`, both of which
// an earlier test would have changed.
beforeEach(() => localnet.control.reset());
afterAll(() => localnet.close());

const wallet = WalletContractV4.create({ workchain: 0, publicKey });

const account = async (address: Address) => {
  // An account is read as of a given block, so this shows the newest finished block and not what
  // still waits.
  const { last } = await client.getLastBlock();
  return client.getAccount(last.seqno, address);
};
const balance = async (address: Address) => BigInt((await account(address)).account.balance.coins);

async function fund(address: Address, amount = 10n * ton) {
  await localnet.control.fund({ address: address.toString(), amount: `${amount}` });
  await localnet.control.blocks();
}

/**
 * A contract that is not deployed has no code to check a signature with, so its first message must
 * bring `init`.
 */
const post = (from: WalletContract, request: Cell, init?: WalletContract['init']) => {
  const message = external({ to: from.address, init, body: request });
  return client.sendMessage(beginCell().storeWritable(storeMessage(message)).endCell().toBoc());
};

const signed = (message: Message, changes: object = {}) => {
  // The timeout follows the network's clock, which tests move, and not the machine's. Mode 3 pays
  // the fees apart from the value and ignores errors in the sending. `changes` is spread last and
  // can replace any of these.
  const args = { seqno: 0, secretKey, sendMode: 3, timeout: localnet.world.now() + 60, messages: [message] };
  return wallet.createTransfer({ ...args, ...changes });
};

/** Sends from the wallet, which is deployed with its first message. */
async function send(seqno: number, message: Message) {
  // Seqno 0 marks the first message, the one that must carry the code and data.
  await post(wallet, signed(message, { seqno }), seqno === 0 ? wallet.init : undefined);
  await localnet.control.blocks();
}

test.each([
  ['V1R1', WalletContractV1R1],
  ['V3R2', WalletContractV3R2],
  ['V4R2', WalletContractV4],
  ['V5R1', WalletContractV5R1],
])('%s deploys with its first payment, and mode 128 empties it', async (_, Wallet) => {
  const from: WalletContract = Wallet.create({ workchain: 0, publicKey });
  await fund(from.address);
  const pay = (seqno: number, value: bigint, sendMode: number) => {
    const message = internal({ to: friend, value, bounce: false });
    return from.signTransfer({ seqno, secretKey, sendMode, timeout: start + 60, messages: [message] });
  };

  // Mode 3 takes the fees from the sender's balance, so exactly 2 TON arrive.
  await post(from, pay(0, 2n * ton, 3), from.init);
  await localnet.control.blocks();
  expect((await account(from.address)).account.state.type).toBe('active');
  expect(await balance(friend)).toBe(2n * ton);

  // Mode 128 sends the whole remaining balance, whatever the value says. Of 10 TON funded, 2 have
  // gone, so nearly 8 follow and `friend` ends above 9.
  await post(from, pay(1, 0n, 128));
  await localnet.control.blocks();
  expect(await balance(from.address)).toBe(0n);
  expect(await balance(friend)).toBeGreaterThan(9n * ton);
});

test('refuses what the contract refuses, and nothing changes', async () => {
  await fund(wallet.address);
  const message = internal({ to: friend, value: ton, bounce: false });
  // Deploys the wallet and moves its seqno to 1, so that seqno 0 below is a used one.
  await send(0, message);
  const before = await account(wallet.address);

  // Each request has its own reason to be refused: a foreign key, a used seqno, a timeout already
  // past, and another wallet id.
  const refused = {
    key: signed(message, { seqno: 1, secretKey: keyPairFromSeed(new Uint8Array(32)).secretKey }),
    seqno: signed(message, { seqno: 0 }),
    expiry: signed(message, { seqno: 1, timeout: start - 1 }),
    walletId: new WalletContractV4(0, publicKey, 5).createTransfer({ seqno: 1, secretKey, messages: [message] }),
  };
  for (const [name, request] of Object.entries(refused)) {
    await expect(post(wallet, request), name).rejects.toMatchObject({ status: 400 });
  }
  // Needs no key of ours: the treasury itself has to turn down an external message that it did not
  // expect.
  const theft = external({ to: treasury, body: beginCell().storeRef(Cell.EMPTY).storeRef(Cell.EMPTY).endCell() });
  const bag = beginCell().storeWritable(storeMessage(theft)).endCell().toBoc();
  await expect(client.sendMessage(bag)).rejects.toMatchObject({ status: 400 });
  // A chain of 511 nested cells, which the messages wrapped around it make deeper still.
  let deep = Cell.EMPTY;
  for (let depth = 0; depth < 511; depth++) deep = beginCell().storeRef(deep).endCell();
  const long = Uint8Array.from({ length: 65_536 }, (_, i) => (i * i) >> 7);
  for (const [body, reason] of [
    [deep, 'deep'],
    [beginCell().storeBytesTail(long).endCell(), 'large'],
  ] as const) {
    const request = signed(internal({ to: friend, value: ton, bounce: false, body }), { seqno: 1 });
    const cell = beginCell()
      .storeWritable(storeMessage(external({ to: wallet.address, body: request })))
      .endCell();
    // Handed straight to the chain, because the text of the error tells the two reasons apart
    // where a status of 400 would not.
    expect(() => localnet.world.ton.mainnet.send(cell)).toThrow(`The message is too ${reason}`);
  }
  // Several blocks give a message that was queued by mistake the time to run and show up in the
  // account.
  await localnet.control.blocks({ count: 3 });
  expect((await account(wallet.address)).account).toEqual(before.account);
});

test('runs one of two messages with the same seqno, and the same bytes once', async () => {
  await fund(wallet.address);
  const first = signed(internal({ to: friend, value: ton, bounce: false }));
  const second = signed(internal({ to: friend, value: 3n * ton, bounce: false }));
  // All three are accepted, since the wallet still stands at seqno 0 while no block has been made.
  // The block then runs the first alone: `friend` has 1 TON, not 2 from the repeat, nor 3 or 4
  // from the second.
  for (const request of [first, first, second]) await post(wallet, request, wallet.init);
  await localnet.control.blocks();
  expect(await balance(friend)).toBe(ton);
  // The wallet is now at seqno 1, so the same bytes are refused at the door.
  await expect(post(wallet, first)).rejects.toMatchObject({ status: 400 });
});

test('shows every block as it was', async () => {
  const { last } = await client.getLastBlock();
  await fund(friend, 5n);
  const { seqno } = (await client.getLastBlock()).last;
  // The older block must still answer with the balance of its time, 0, after a newer one has made
  // it 5.
  expect((await client.getAccountLite(last.seqno, friend)).account.balance.coins).toBe('0');
  expect((await client.getAccountLite(seqno, friend)).account.balance.coins).toBe('5');
  await expect(client.getBlock(seqno + 1)).rejects.toThrow('Block is out of scope');
  await expect(client.getAccountLite(seqno + 1, friend)).rejects.toMatchObject({ status: 404 });

  // The first shard listed is skipped; the transactions of ordinary accounts are in the second.
  const [, shard] = (await client.getBlock(seqno)).shards;
  const { account: state } = await account(friend);
  expect(shard!.transactions).toEqual([{ account: friend.toString(), ...state.last }]);
  // The account's last `lt` and `hash` are the entry to its history, so block, account and history
  // must all name the same transaction.
  const history = await client.getAccountTransactions(friend, BigInt(state.last!.lt), fromBase64(state.last!.hash));
  expect(history.map(({ tx, block }) => [tx.hash, block.seqno])).toEqual([[fromBase64(state.last!.hash), seqno]]);
});

test('moves jettons through their contracts; without gas they stay', async () => {
  await fund(wallet.address);
  const { address: jetton } = await localnet.control.jetton({ name: 'Coffee', symbol: 'CUP', decimals: 2 });
  await localnet.control.fund({ address: wallet.address.toString(), amount: '500', jetton });
  await localnet.control.blocks();
  const chain = localnet.world.ton.mainnet;
  // Read from the chain itself. An owner without a jetton wallet gives undefined, not zero.
  const balances = () => [wallet.address, friend].map((owner) => jettonsOf(chain, owner)[0]?.balance);
  const jettonWallet = jettonsOf(chain, wallet.address)[0]!.wallet;
  const transfer = (value: bigint) =>
    jettonTransfer({ wallet: jettonWallet, from: wallet.address, to: friend, amount: 200n, comment: 'thanks', value });

  // With 0.1 TON attached the transfer completes: 200 of the 500 units move and 300 stay.
  await send(0, transfer(ton / 10n));
  expect(balances()).toEqual([300n, 200n]);

  const before = await balance(wallet.address);
  // 0.01 TON is too little for the transfer to complete, so the jettons must end up where they
  // were.
  await send(1, transfer(ton / 100n));
  expect(balances()).toEqual([300n, 200n]);
  // Had the attached TON been lost, the wallet would be down by at least 0.01 TON. A smaller loss
  // means that part of it came back.
  expect(before - (await balance(wallet.address))).toBeLessThan(ton / 100n);
});

test('touches an account at every block, and gives many jettons at once', async () => {
  const address = friend.toString();
  await localnet.control.touch({ address });
  await localnet.control.jettons({ address, count: 12 });
  const { seqno } = await localnet.control.blocks({ count: 8 });
  const touched: boolean[] = [];
  // Looks at the three newest of the eight blocks, and each has to hold a transaction of the
  // account.
  for (const before of [0, 1, 2]) {
    const [, shard] = (await client.getBlock(seqno - before)).shards;
    touched.push(shard!.transactions.some(({ account }) => account === address));
  }
  expect(touched).toEqual([true, true, true]);
  const holdings = jettonsOf(localnet.world.ton.mainnet, friend);
  // The jettons come with rising amounts, 1 to 12 times 10^9 units, so a missing or swapped one
  // would show.
  expect(holdings.map((one) => one.balance)).toEqual(Array.from({ length: 12 }, (_, i) => BigInt(i + 1) * ton));
});

test('resolves a name through root, collection and item, and anew when its owner changes the record', async () => {
  await fund(wallet.address);
  const item = registerName(localnet.world.ton.mainnet, 'alice', wallet.address);
  await localnet.control.blocks({ count: 1 });
  // The `retry` given here runs each step once, so a failing lookup fails the test at once.
  const resolve = () =>
    resolveDomain(client, dnsRootAddress, 'alice.ton', DNS_CATEGORY_WALLET, { retry: (_, step) => step() });

  expect((await resolve())?.equals(wallet.address)).toBe(true);
  // The wallet was registered as owner of the name, so the item accepts its edit. The second
  // lookup must then see the new record, not a remembered one.
  await send(0, internal({ to: item, value: ton / 10n, body: editWalletPayload(friend.toString()) }));
  expect((await resolve())?.equals(friend)).toBe(true);
});

test('a resolver that leaves a continuation has answered, and is not asked again', async () => {
  const code = beginCell().storeUint(0x90, 8).endCell();
  // Puts the contract in place directly, without a deploying message; its code leaves a
  // continuation as its result.
  localnet.world.ton.mainnet.put({ address: friend, code, data: Cell.EMPTY, balance: ton });
  await localnet.control.blocks({ count: 1 });
  const failures: unknown[] = [];
  // Notes every failure inside a retried step and rejects with a number in place of the error. An
  // "Invalid" that arrives with `failures` empty was therefore raised outside the steps, where no
  // retry would repeat it.
  const retry = <T>(_: string, step: () => Promise<T>) => step().catch((error) => Promise.reject(failures.push(error)));
  await expect(resolveDomain(client, friend, 'alice.ton', DNS_CATEGORY_WALLET, { retry })).rejects.toThrow('Invalid');
  expect(failures).toEqual([]);
});

test('a message that cannot be written ends no block, and controls refuse what would make one', async () => {
  const address = friend.toString();
  // A coin amount takes at most 15 bytes, about 1.3 × 10^36. So 10^40 cannot be written at all,
  // while 10^30 could be and is refused all the same.
  for (const body of [{ amount: `${10n ** 40n}` }, { amount: `${10n ** 30n}` }, { amount: '1', currency: -1 }]) {
    await expect(localnet.control.fund({ address, ...body })).rejects.toMatchObject({ status: 400 });
  }

  // Keeps the expected error out of the test's output and counts it.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  // Goes round the control's check to queue a message that cannot be written. The funding after it
  // must still arrive, with one error logged.
  pay(localnet.world.ton.mainnet, { to: friend, value: 10n ** 40n });
  await fund(friend, ton);
  expect([await balance(friend), logged.mock.calls.length]).toEqual([ton, 1]);
  logged.mockRestore();
});

test('an account may gather more currencies than a message carries', async () => {
  // Each funding brings one unit of another currency, so the account has to merge 70 separate
  // arrivals.
  for (let currency = 1; currency <= 70; currency++) {
    await localnet.control.fund({ address: friend.toString(), amount: '1', currency });
  }
  await localnet.control.blocks();
  expect(Object.keys(localnet.world.ton.mainnet.account(friend).currencies)).toHaveLength(70);
});

// Each row pairs a control with a body that it must refuse: a wrong type, a missing field, an
// unknown name or a number out of range. The clock is tried in both directions.
test.for([
  ['pace', { ms: 'fast' }],
  ['fault', { path: '/block', status: 7 }],
  ['fault', { path: '/block', delay: 'long' }],
  ['hold', { path: '/block', times: 'often' }],
  ['lose', { path: '/block', status: '500' }],
  ['clock', { advance: 10 ** 12 }],
  ['clock', { advance: -(10 ** 12) }],
  ['received', { name: 1 }],
  ['refuseKey', {}],
  ['store', { key: 'a', value: '!!' }],
  ['damage', { key: 1 }],
  ['holdWrites', { release: 'no' }],
  ['stream', { state: 'open', network: 'other' }],
  ['blocks', []],
] as const)('the control %s refuses %j', async ([name, body]) => {
  // The cast silences the compiler, which would reject these bodies, so that the check at run time
  // is what gets tested.
  await expect(localnet.control[name](body as never)).rejects.toMatchObject({ status: 400 });
});

test('charges a year of storage to the last unit', async () => {
  await fund(wallet.address);
  await send(0, internal({ to: friend, value: 1n, bounce: false }));
  // Taken before the year passes: it holds the time of the last payment and the storage used, from
  // which the fee is worked out below.
  const { storageStat } = (await account(wallet.address)).account;
  await localnet.control.clock({ advance: 365 * 86400 });
  // Storage is charged when a transaction touches the account, so this payment is what collects
  // the year's fee.
  await fund(wallet.address, ton);

  const { last } = await client.getLastBlock();
  const params = loadConfigParamsAsSlice((await client.getConfig(last.seqno, [18])).config.cell);
  // Works the fee out anew with the app's own function, from the prices in configuration parameter
  // 18 and a span of 31,536,000 seconds. The match must be exact.
  const fee = computeStorageFees({
    now: start + 365 * 86400,
    lastPaid: storageStat!.lastPaid,
    storagePrices: configParse18(params.get(18)),
    storageStat: storageStat!.used,
    special: false,
    masterchain: false,
  });
  const { lt, hash } = (await account(wallet.address)).account.last!;
  const [newest] = await client.getAccountTransactions(wallet.address, BigInt(lt), fromBase64(hash));
  expect(fee).toBeGreaterThan(0n);
  expect(newest!.tx.description).toMatchObject({ storagePhase: { storageFeesCollected: fee } });
});

test('the elector and the configuration name the same validators, round after round', async () => {
  const elector = client.open(ElectorContract.create());
  const phases = new Set<boolean>();
  // Five steps of four hours, enough to see an election both open and closed.
  for (let hours = 0; hours < 20; hours += 4) {
    await localnet.control.clock({ advance: 4 * 3600 });
    await localnet.control.blocks({ count: 1 });
    const { last } = await client.getLastBlock();
    const params = loadConfigParamsAsSlice((await client.getConfig(last.seqno, [34])).config.cell);
    const current = configParseValidatorSet(params.get(34))!;
    // An election's id is the time at which its validators begin, which ties the past election to
    // the current set.
    const past = (await elector.getPastElections()).find(({ id }) => id === current.timeSince)!;
    // The elector's keys are decimal text, so the configuration's bytes are turned into the same
    // form. Both lists are sorted because their order may differ.
    const keys = Array.from(current.list.values(), ({ publicKey }) => `${BigInt(`0x${toHex(publicKey)}`)}`);
    expect([...past.frozen.keys()].sort()).toEqual(keys.sort());

    const open = await elector.getActiveElectionId();
    // With no election open this compares null with null; otherwise the id must be the moment at
    // which the current set's term ends.
    expect(open).toBe(open && current.timeUntil);
    expect((await elector.getElectionEntities())?.startWorkTime ?? null).toBe(open);
    phases.add(open !== null);
  }
  // Guards the loop itself: had every step found the same phase, one of the two cases would have
  // gone untested.
  expect(phases.size).toBe(2);
});

test('tells what each transaction did', async () => {
  await fund(wallet.address);
  await send(0, internal({ to: friend, value: ton, bounce: false, body: commentBody('thanks') }));
  const parsed = async (address: Address) => {
    const { lt, hash } = (await account(address)).account.last!;
    return (await client.getAccountTransactionsParsed(address, BigInt(lt), fromBase64(hash), 1)).transactions[0]!;
  };
  // The sign tells the direction, so one transfer reads as minus 10^9 for its sender and plus 10^9
  // for its receiver.
  const items = (amount: bigint) => [{ kind: 'ton', amount: `${amount}` }];
  const comment = { comment: 'thanks' };
  expect(await parsed(wallet.address)).toMatchObject({
    parsed: { seqno: 0, kind: 'out', status: 'success', resolvedAddress: friend.toString() },
    operation: { items: items(-ton), ...comment },
  });
  // The receiver was reached by an internal message, which has no wallet seqno, hence null.
  expect(await parsed(friend)).toMatchObject({
    parsed: { seqno: null, kind: 'in', status: 'success', resolvedAddress: wallet.address.toString() },
    operation: { items: items(ton), ...comment },
  });

  const old = WalletContractV2R2.create({ workchain: 0, publicKey });
  await fund(old.address);
  // Four messages take all four references that a cell can hold; the seqno must still be read from
  // such a request.
  const messages = Array.from({ length: 4 }, () => internal({ to: friend, value: 1n, bounce: false }));
  await post(old, old.createTransfer({ seqno: 0, secretKey, messages }), old.init);
  await localnet.control.blocks();
  expect((await parsed(old.address)).parsed.seqno).toBe(0);
});
