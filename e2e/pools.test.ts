/*
 * Runs the app's staking code against a local chain and its service: nominator pools, the liquid
 * pool and the USDe vault. Messages go through `send`, which uses alice's wallet and lets blocks
 * pass, so a test can read the outcome right after it. Where both the chain and the service can
 * tell a result, the two have to agree. The tests share one localnet, which is reset and funded
 * anew before each of them, and a refusal left behind at the end fails the test.
 */
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import type { WalletAccount } from '@/core/appState/appState';
import { findStakes } from '@/screens/staking/data/findStakes';
import { fetchIndexedStatus, fetchStakingStatus } from '@/screens/staking/data/networkStatus';
import { fetchStakingNominator } from '@/screens/staking/data/nominatorInfo';
import { fetchStakingActive } from '@/screens/staking/data/positions';
import { fetchPoolApy, poolApyOf } from '@/screens/staking/data/yields';
import { tonClient } from '@/sync/chain/clients';
import { getLiquidStakingAddress, knownPoolsOf } from '@/sync/parties/knownPools';
import { ethenaConfig } from '@/sync/prices/usde';
import { fetchLiquidStakingStatus, readLiquidStatus } from '@/sync/staking/liquidPool';
import { fetchStakingMemberQueryFn } from '@/sync/staking/nominatorPool';
import { fetchLiquidUSDeStakingMember } from '@/sync/staking/usdeStake';
import { fetchWalletConfig } from '@/sync/staking/walletConfig';
import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import type { Sender } from '@/ton/client/provider.types';
import { toNano } from '@/ton/coins';
import {
  LiquidStakingPool,
  liquidBody,
  storeLiquidCollect,
  storeLiquidDeposit,
  storeLiquidWithdraw,
} from '@/ton/contracts/liquidPool';
import { createAddStakeCommand, createWithdrawStakeCell, NominatorPool } from '@/ton/contracts/nominatorPool';
import {
  createDepositLiquidUSDeStakingPayload,
  createUnstakeLiquidUSDeStakingPayload,
  createWithdrawLiquidUSDeStakingPayload,
  USDE_MESSAGE_VALUE,
} from '@/ton/contracts/usdeStaking';
import { internal } from '@/ton/tlb/message';
import { people, sampleWallets, sendFrom } from '../localnet/people';
import { poolAddress } from '../localnet/staking/books';
import { booksOf } from '../localnet/staking/pools';
import { type Localnet, startLocalnet } from '../localnet/start';
import { walletOf } from '../localnet/ton/jettons';
import { fetchFrom } from '../src/testing/fetchFrom';
import { refusals, stakeOf, tokensOf } from './support/stakes';

const mainnet = { isTestnet: false };
const client = tonClient(mainnet);
const owner = people.alice.wallet.address;
const address = owner.toString();
const stranger = people.boris.wallet.address;
const pool = poolAddress('mainnet', 'nominators1');
const liquid = getLiquidStakingAddress(false);
const { minter, tsMinter, vault } = ethenaConfig(false);
let localnet: Localnet;

beforeAll(async () => {
  // Port 0 lets the system choose a free port, and with a pace of 0 blocks come when a test asks
  // for them through `control`.
  localnet = await startLocalnet({ port: 0, pace: 0 });
  vi.stubGlobal('fetch', fetchFrom(localnet));
});
beforeEach(async () => {
  const { control } = localnet;
  await control.reset();
  await control.fund({ address, amount: `${toNano('1000')}` });
  await control.fund({ address, amount: '110000000', jetton: minter.toString() });
  await settle();
});
// A send that was refused without the test noticing is caught here. A test that provokes refusals
// has to reset the localnet before it ends, as the one with the spoilt messages does.
afterEach(async () => expect(await refusals(localnet)).toEqual([]));
afterAll(async () => {
  await localnet.close();
});

const settle = () => localnet.control.blocks({ count: 8 });
const newest = () => localnet.world.ton.mainnet.newest.seqno;
const walletFor = (master: Address) => walletOf(localnet.world.ton.mainnet, master, owner)!;

/** Through a real wallet. */
async function send(to: Address, value: bigint | string, body: Cell): Promise<void> {
  const message = internal({ to, value: typeof value === 'string' ? toNano(value) : value, bounce: true, body });
  sendFrom(localnet.world.ton.mainnet, people.alice, localnet.world.now(), message);
  await settle();
}

/**
 * The title of the stake that `findStakes` reports for the owner, or undefined when it reports
 * none. Errors pass through, so a failing pool doesn't look like an account without stakes.
 */
const obstacle = async () => (await findStakes({ address: owner } as WalletAccount, mainnet))?.title;
const stakeUsde = (amount: bigint, vaultAddress = vault) =>
  send(walletFor(minter), USDE_MESSAGE_VALUE, createDepositLiquidUSDeStakingPayload({ owner, amount, vaultAddress }));
const withShares = (build: typeof createUnstakeLiquidUSDeStakingPayload, amount: bigint) =>
  send(walletFor(tsMinter), USDE_MESSAGE_VALUE, build({ owner, amount, minterAddress: tsMinter }));

test.each(['mainnet', 'testnet'] as const)('the settings name the pools that %s has', (name) => {
  const testOnly = name === 'testnet';
  const { nominators, liquid } = booksOf(localnet.world, name);
  const known = [...knownPoolsOf(testOnly, ethenaConfig(testOnly))].map(([key, { name }]) => [key, name]);
  expect(known).toEqual([
    ...[...nominators, liquid].map(({ address, name }) => [address.toString({ testOnly }), name]),
    [ethenaConfig(testOnly).tsMinter.toString({ testOnly }), 'USDe Liquid'],
  ]);
});

test('a stake goes through a nominator pool, and chain and service tell the same', async () => {
  const expectPosition = async (amounts: object) => {
    // Amounts that aren't passed must be 0. The chain is asked about one pool and the service
    // about two, and the service must leave out the liquid pool, where nothing is staked.
    const expected = {
      pool: `${pool}`,
      balance: 0n,
      pendingDeposit: 0n,
      pendingWithdraw: 0n,
      withdraw: 0n,
      ...amounts,
    };
    expect(await fetchStakingMemberQueryFn(`${pool}`, owner, mainnet, newest())).toEqual(expected);
    expect(await fetchStakingActive(address, [`${pool}`, `${liquid}`], mainnet)).toEqual([expected]);
    expect(await obstacle()).toContain('Nominators 1');
  };
  const turn = async (control: 'endCycle' | 'startCycle') => {
    await localnet.control[control]({});
    await settle();
    const { locked } = await client.open(new NominatorPool(pool)).getStakingStatus();
    expect(locked).toBe(control === 'startCycle');
  };
  expect(await client.open(new NominatorPool(pool)).getParams()).toMatchObject({
    minStake: toNano('20'),
    depositFee: toNano('0.2'),
    withdrawFee: toNano('0.3'),
    receiptPrice: toNano('0.05'),
    poolFee: 1000n,
  });
  // 60.25 is the stake of 60 plus the deposit fee of 0.2 and the receipt price of 0.05 read above.
  await send(pool, '60.25', createAddStakeCommand());
  await expectPosition({ pendingDeposit: toNano('60') });
  await turn('endCycle');
  // A new cycle locks the pool with the 60 as balance. A withdrawal asked for now has to wait: 10
  // stay pending beside the full 60 until the cycle ends, which leaves 50 and 10 ready to take.
  await turn('startCycle');
  await send(pool, '0.35', createWithdrawStakeCell(toNano('10')));
  await expectPosition({ balance: toNano('60'), pendingWithdraw: toNano('10') });
  await turn('endCycle');
  await expectPosition({ balance: toNano('50'), withdraw: toNano('10') });
  // An amount of 0 asks for everything. The pool is unlocked here, so the 50 and the 10 leave at
  // once and no stake is left to name.
  await send(pool, '0.35', createWithdrawStakeCell(0n));
  expect(await obstacle()).toBeUndefined();
});

test('only an account without a contract has no member; a failing pool is no empty one', async () => {
  // An address without a contract gives null, which means no stake. A contract that fails has to
  // throw instead, or a stake would seem to be gone.
  expect(await fetchStakingMemberQueryFn(`${poolAddress('mainnet', 'none')}`, owner, mainnet, newest())).toBeNull();
  await localnet.control.pool({ pool: 'nominators1', failing: true });
  await settle();
  await expect(fetchStakingMemberQueryFn(`${pool}`, owner, mainnet, newest())).rejects.toThrow('Exit code');
  await expect(obstacle()).rejects.toThrow('Exit code');
});

test("the liquid pool's wrapper deposits, withdraws and collects, and reads what the service says", async () => {
  const contract = client.open(LiquidStakingPool.createFromAddress(liquid));
  // Adapts `send` to the wrapper's interface, so `sendDeposit` and the others resolve after the
  // blocks have passed.
  const via: Sender = { address: owner, send: ({ to, value, body }) => send(to as Address, value, body as Cell) };
  await contract.sendDeposit(via, toNano('10.25'), toNano('10'), 0);
  await contract.sendWithdraw(via, toNano('0.3'), toNano('2'), 0);
  // A share is worth 1.25: the 10 deposited give 8 shares, and 2 asked back leave 6. Those 6 count
  // as 7.5 below.
  expect([tokensOf(localnet, liquid, owner), await obstacle()]).toEqual([toNano('6'), expect.stringMatching('Liquid')]);
  expect(await contract.getWalletAddress(owner)).toEqual(walletFor(liquid));
  expect(await contract.getTonBalance(toNano('6'))).toBe(toNano('7.5'));
  expect(await contract.getUnowned()).toBeGreaterThan(0n);

  const served = readLiquidStatus(await fetchLiquidStakingStatus(mainnet));
  // Builds a status whose round ends at the given second: start plus `validatorsElectedFor` less
  // `electorsStartBefore` is (seconds − 60 000 + 65 000 − 5 000) × 1000, the same moment in
  // milliseconds. With the served round end the chain must yield the served status, while an end
  // as old as 100 000 is moved on to a later one.
  const endingAt = (seconds: number) => ({
    startWorkTime: (seconds - 60_000) * 1000,
    electorsStartBefore: 5_000_000,
    validatorsElectedFor: 65_000_000,
  });
  expect(await contract.getPoolStatus(liquid, endingAt(served.extras.roundEnd), false)).toEqual(served);
  expect((await contract.getPoolStatus(liquid, endingAt(100_000), false)).extras.roundEnd).toBe(166_960);
  expect(await client.open(new LiquidStakingPool(poolAddress('mainnet', 'none'))).getState()).toBeNull();

  const collect = async () => {
    await localnet.control.nextRound({ count: 3 });
    await contract.sendCollect(via, toNano('0.3'), 0);
  };
  // Shares alone stop a deletion, and so does a request alone. Dust doesn't.
  await collect();
  expect(await obstacle()).toContain('Liquid');
  // The first collect settled the earlier request, so 6 shares alone held the stake. This leaves
  // 0.001 shares and a request, and after the next collect the 0.001 is dust that no longer
  // counts.
  await contract.sendWithdraw(via, toNano('0.3'), toNano('5.999'), 0);
  expect(await obstacle()).toContain('Liquid');
  await collect();
  expect(await obstacle()).toBeUndefined();
});

test('USDe become shares, are locked, and come back', async () => {
  await stakeUsde(110_000_000n);
  expect(await obstacle()).toContain('USDe Liquid');
  // At 1.1 USDe a share, 110_000_000 units bought 100_000_000 shares. Unstaking all but 1000 of
  // them locks 99_999_000 × 1.1 = 109_998_900 units.
  await withShares(createUnstakeLiquidUSDeStakingPayload, 99_999_000n);
  const member = await fetchLiquidUSDeStakingMember(address, mainnet);
  expect(member).toMatchObject({ balance: 1000n, timeLocked: { balance: 109_998_900n } });
  expect(await obstacle()).toContain('USDe Liquid');
  // Ends the lock, without which the withdrawal is refused. The 1000 shares that remain are too
  // few to count as a stake.
  await localnet.control.unlock({ address, seconds: 0 });
  await withShares(createWithdrawLiquidUSDeStakingPayload, 109_998_900n);
  expect([tokensOf(localnet, minter, owner), await obstacle()]).toEqual([109_998_900n, undefined]);
});

test('the pools refuse whatever is spoilt', async () => {
  const ten = toNano('10');
  await localnet.control.stake({ address, pool: 'nominators1', amount: `${ten}` });
  await send(liquid, '10.25', liquidBody(storeLiquidDeposit(0, ten, owner)));
  // Leaves a request open at the liquid pool and one nanoton less than 8 shares, which the spoilt
  // messages below rely on. The USDe part ends with 11_000_000 units under lock and no shares.
  await send(liquid, '0.3', liquidBody(storeLiquidWithdraw(0, 1n, owner)));
  await stakeUsde(11_000_000n);
  await withShares(createUnstakeLiquidUSDeStakingPayload, 10_000_000n);
  // The spread copies the stake, so a later change to the same object can't slip into `before` as
  // well.
  const holdings = async () => [
    { ...stakeOf(localnet, owner) },
    tokensOf(localnet, liquid, owner),
    await fetchLiquidUSDeStakingMember(address, mainnet),
  ];
  const before = await holdings();

  // Several amounts miss their limit by as little as possible: 10.249999999 is a nanoton short of
  // 10.25, `ten + 1n` is one above the stake, and 8 shares are one nanoton more than are left. A
  // looser check in a contract would let them pass.
  const spoilt: [string, () => Promise<void>][] = [
    ['a nominator body at the liquid pool', () => send(liquid, '30.25', createAddStakeCommand())],
    ['a liquid body at a nominator pool', () => send(pool, '30.25', liquidBody(storeLiquidDeposit(0, ten, owner)))],
    ['no gas limit', () => send(pool, '30.25', createAddStakeCommand().part(0, 96, 0, 0))],
    ['another owner', () => send(liquid, '10.25', liquidBody(storeLiquidDeposit(0, ten, stranger)))],
    ['a nanoton too little', () => send(liquid, '10.249999999', liquidBody(storeLiquidDeposit(0, ten, owner)))],
    ['a nanoton too much', () => send(pool, '0.350000001', createWithdrawStakeCell(1n))],
    ['too much stake', () => send(pool, '0.35', createWithdrawStakeCell(ten + 1n))],
    ['too many shares', () => send(liquid, '0.3', liquidBody(storeLiquidWithdraw(0, toNano('8'), owner)))],
    ['an early collect', () => send(liquid, '0.3', liquidBody(storeLiquidCollect(0, owner)))],
    ['USDe under their lock', () => withShares(createWithdrawLiquidUSDeStakingPayload, 11_000_000n)],
    ['USDe to the minter', () => stakeUsde(1_000_000n, tsMinter)],
  ];
  // Refusals add up over the loop, so each message must bring exactly one more. The name in
  // `expect` tells which one slipped through.
  for (const [count, [name, sendIt]] of spoilt.entries()) {
    await sendIt();
    expect(await refusals(localnet), name).toHaveLength(count + 1);
  }
  expect(await holdings()).toEqual(before);
  // Clears the refusals provoked here, which `afterEach` would otherwise take for failures.
  await localnet.control.reset();
});

test.each([false, true])("the chain's status is the indexer's, with isTestnet %s", async (isTestnet) => {
  const network = { isTestnet };
  const indexed = await fetchIndexedStatus(network);
  expect(indexed.validators.length).toBeGreaterThan(0);
  // The indexer's good answer is fetched before this fault. From here on `/status` returns a body
  // that lacks most fields, so the same status has to come from the chain.
  await localnet.control.fault({ path: '/status', status: 200, body: { status: { data: { startWorkTime: 1 } } } });
  await localnet.control.requests();
  expect(await fetchStakingStatus(tonClient(network), network)).toEqual(indexed);
  expect(Object.keys(await localnet.control.requests()).filter((path) => path.startsWith('/net/'))).toHaveLength(6);
  expect(poolApyOf(await fetchPoolApy(`${pool}`), indexed)).toBe(2.42891);
});

describe("what a server says that doesn't fit", () => {
  const answer = (path: string, body: unknown, status = 200) => localnet.control.fault({ path, status, body });

  test('is dropped alone where it names a pool', async () => {
    // The same position stands under a key that is no address and under the pool's. The first is
    // dropped and the second kept, with its amounts turned into bigints. A broken amount under a
    // real pool fails the whole read, since dropping it would hide a stake.
    const position = { balance: '0', pendingDeposit: '2', pendingWithdraw: '0', withdraw: '0' };
    await answer('/staking/member/info', { nonsense: position, [pool.toRawString()]: position });
    expect(await fetchStakingActive(address, [], mainnet)).toMatchObject([{ pool: `${pool}`, pendingDeposit: 2n }]);
    await answer('/staking/member/info', { [pool.toRawString()]: { ...position, balance: 'many' } });
    await expect(fetchStakingActive(address, [], mainnet)).rejects.toThrow('Invalid');
    await answer('/config/', { pools: ['nonsense', pool.toRawString()], recommended: '' });
    expect(await fetchWalletConfig(address, mainnet)).toEqual({ pools: [`${pool}`], recommended: undefined });
  });

  test('fails the read of a rate: without one, a stake would be worth 0', async () => {
    await answer('/staking/mainnet/pool/liquid/info', null);
    await expect(fetchLiquidStakingStatus(mainnet)).rejects.toThrow('Invalid');
  });

  test('fails the read of a USDe stake, while null is an answer', async () => {
    expect(await fetchLiquidUSDeStakingMember(address, mainnet)).toBeNull();
    for (const spoilt of [{ balance: '1.5' }, { owner: 'nobody' }]) {
      await answer('/usde/staking', { balance: '1', owner: address, minter: address, ...spoilt });
      await expect(fetchLiquidUSDeStakingMember(address, mainnet)).rejects.toThrow('Invalid');
    }
  });

  test("fails the read of a member's history", async () => {
    const nominator = sampleWallets.v4R2.wallet.address;
    const read = () => fetchStakingNominator({ pool: poolAddress('mainnet', 'nominators2'), nominator, ...mainnet });
    const times = (await read()).profits.map(({ time }) => Date.parse(time));
    // `toSorted` compares against a copy. Sorting `times` in place would change both sides and
    // prove nothing.
    expect([times.length, times]).toEqual([30, times.toSorted((a, b) => a - b)]);

    const totals = { profitAmount: '0', totalDepositAmount: '0', totalWithdrawAmount: '0', withdraws: [], profits: [] };
    for (const spoilt of [{ time: 'yesterday' }, { amount: 1 }, { trigger: 'whim' }]) {
      const deposits = [{ amount: '1', time: '2026-01-01T00:00:00Z', trigger: 'comment', ...spoilt }];
      await answer('/indexer', { nominator: { ...totals, deposits } });
      await expect(read()).rejects.toThrow('Invalid staking nominator info');
    }
    await answer('/indexer', {}, 503);
    await expect(read()).rejects.toThrow('Failed to fetch staking nominator info');
  });
});
