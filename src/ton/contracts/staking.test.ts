/*
 * Pins the exact bits of the staking message bodies and checks how the liquid pool's stored state
 * is read. The table compares each built body with hexadecimal text made from shared pieces such
 * as the owner's address. The later tests build cells field by field and read them back, with the
 * optional parts present and absent.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { Address } from '../address';
import { toHex } from '../bytes';
import { type Builder, beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { toNano } from '../coins';
import { uint } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import {
  createWithdrawUnowned,
  liquidBody,
  storeDeploy,
  storeLiquidCollect,
  storeLiquidDeposit,
  storeLiquidWithdraw,
} from './liquidPool';
import { loadLiquidPoolState, ProxyDictionaryValue } from './liquidPoolState';
import { createAddStakeCommand, createWithdrawStakeCell } from './nominatorPool';
import {
  createDepositLiquidUSDeStakingPayload,
  createUnstakeLiquidUSDeStakingPayload,
  createWithdrawLiquidUSDeStakingPayload,
} from './usdeStaking';

const owner = new Address(0, new Uint8Array(32).fill(0xff));
const zero = new Address(0, new Uint8Array(32));
const ten = toNano('10');

// Worked out by hand. An address has 267 bits, so whatever follows one is shifted.
const none = '0000000000000000';
/**
 * With Math.random fixed at 0.5, the query id is floor(0.5 × (2^53 − 1)) = 2^52 − 1, hence the
 * thirteen f digits. The coins after it are 100000 = 0x0186a0, led by their length of 3 bytes.
 */
const drawn = '000fffffffffffff 30186a0';
/**
 * Three header bits and eight zero bits of workchain come before the 256 one bits, which gives 801
 * and then f digits. The last three one bits share the e with a zero bit that belongs to whatever
 * follows.
 */
const ownerHex = `801${'f'.repeat(63)}e`;
/**
 * Query id 69 is 0x45, and 1000000 units are 0f4240 in 3 bytes. The second address starts on the
 * last bit of a digit, so the forwarded 100000000, 405f5e100 with its length, appears one bit to
 * the left as 80bebc200.
 */
const dollar = `0000000000000045 30f4240 8${'0'.repeat(65)}1003${'f'.repeat(63)}c80bebc200`;
const usde = { owner, amount: 1_000_000n, vaultAddress: zero, minterAddress: zero };

test.each<[string, () => Cell, number, string]>([
  ['add stake', createAddStakeCommand, 124, `7bcd1fef ${drawn}`],
  ['withdraw stake', () => createWithdrawStakeCell(ten), 168, `da803efd ${drawn} 502540be400`],
  ['withdraw the whole stake', () => createWithdrawStakeCell(0n), 128, `da803efd ${drawn} 0`],
  [
    'liquid deposit',
    () => liquidBody(storeLiquidDeposit(0, ten, owner)),
    411,
    `7bcd1fef ${none} 502540be400 ${ownerHex}0`,
  ],
  [
    'liquid withdraw',
    () => liquidBody(storeLiquidWithdraw(0, ten, owner)),
    407,
    `da803efd ${none} 502540be400 ${ownerHex}`,
  ],
  ['collect', () => liquidBody(storeLiquidCollect(0, owner)), 363, `4a10e022 ${none} ${ownerHex}`],
  ['withdraw unowned', () => createWithdrawUnowned(7, 1n), 108, '251d6a98 0000000000000007 101'],
  ['deploy', () => liquidBody(storeDeploy(7, 1n)), 108, '0822d8ae 0000000000000007 101'],
  ['USDe deposit', () => createDepositLiquidUSDeStakingPayload(usde), 696, `0f8a7ea5 ${dollar}`],
  ['USDe unstake', () => createUnstakeLiquidUSDeStakingPayload(usde), 696, `0f8a7ea5 ${dollar}`],
  ['USDe withdraw', () => createWithdrawLiquidUSDeStakingPayload(usde), 696, `d750cec9 ${dollar}`],
])('the body of %s', (_, build, bits, hex) => {
  const random = vi.spyOn(Math, 'random').mockReturnValue(0.5);
  onTestFinished(() => random.mockRestore());
  const body = build();
  // The bytes are padded at the end, so just the digits that hold written bits are compared: 363
  // bits come as 46 bytes or 92 digits, of which 91 count.
  const written = toHex(body.beginParse().loadBits(body.bitLength)).slice(0, Math.ceil(bits / 4));
  expect([body.bitLength, body.refs, written]).toEqual([bits, [], hex.replaceAll(' ', '')]);
});

const sixFields = () =>
  beginCell().storeUint(1, 32).storeUint(2, 32).storeCoins(3).storeUint(4, 64).storeUint(5, 32).storeCoins(6);
const proxy = {
  proxyStakeAt: 1,
  proxyStakeUntil: 2,
  proxyStakeSent: 3n,
  proxyStoredQueryId: 4n,
  proxyStoredQueryOp: 5,
  proxyStoredQueryStake: 6n,
  proxyStakeHeldFor: 7,
  proxyStakeLockFinal: true,
};

describe("a proxy's value", () => {
  const read = (builder: Builder) => ProxyDictionaryValue.load(builder.endCell().beginParse());

  test('may lack its last fields', () => {
    expect(read(sixFields())).toEqual({ ...proxy, proxyStakeHeldFor: 0, proxyStakeLockFinal: false });
    expect(read(sixFields().storeUint(7, 32))).toEqual({ ...proxy, proxyStakeLockFinal: false });
    expect(read(sixFields().storeUint(7, 32).storeBit(1))).toEqual(proxy);
  });

  test('has nothing left over', () => {
    // After the six fields may come nothing, 32 bits or 33. One and 31 bits are too few for the
    // next field, and 34 leave one over.
    for (const bits of [1, 31, 34]) expect(() => read(sixFields().storeUint(0, bits))).toThrow();
    expect(() => read(sixFields().storeUint(0, 33).storeRef(Cell.EMPTY))).toThrow();
  });
});

test("the liquid pool's data cell, with its extras and without", () => {
  const coins = (...amounts: number[]) => amounts.reduce((to, amount) => to.storeCoins(amount), beginCell());
  const proxies = new Dictionary(uint(1), ProxyDictionaryValue).set(1, proxy);
  const proxiesCell = beginCell().storeUint(0xab, 8).storeAddress(zero).storeAddress(owner);
  proxies.store(proxiesCell);
  const code = coins(9).endCell();
  // Stays an open builder: read() ends it anew on each call, so that a fourth reference can be
  // added below and the data read again.
  const root = beginCell()
    .storeAddress(owner)
    .storeAddress(zero)
    .storeUint(11, 32)
    .storeUint(12, 32)
    .storeCoins(13)
    .storeRef(coins(1, 2, 3, 4).endCell())
    .storeRef(coins(5).storeRef(Cell.EMPTY).storeRef(code).endCell())
    .storeRef(proxiesCell.endCell());
  const read = () => loadLiquidPoolState(root.endCell().beginParse());
  const tenth = toNano('0.1');
  const fees = { depositFee: tenth, withdrawFee: tenth, receiptPrice: tenth, poolFee: 1000n };

  expect(read()).toEqual({
    owner,
    controller: zero,
    lastElectionId: 11,
    roundId: 12,
    balances: { balance: 1n, balanceSent: 2n, balanceWithdraw: 3n, balancePendingWithdraw: 4n },
    minter: { totalSupply: 5n, content: Cell.EMPTY, walletCode: code },
    proxyZero: zero,
    proxyOne: owner,
    proxies: new Map([[1, proxy]]),
    extras: { enabled: true, upgradable: true, minStake: toNano('49.8'), ...fees },
  });

  // The two bits are enabled = 1 and upgradable = 0. The cell has no receipt price, so 0.1 is
  // still expected for it.
  root.storeRef(
    beginCell()
      .storeUint(0b10, 2)
      .storeBuilder(coins(6, 7, 8, 9))
      .endCell(),
  );
  const stored = { enabled: true, upgradable: false, minStake: 6n, depositFee: 7n, withdrawFee: 8n, poolFee: 9n };
  expect(read().extras).toEqual({ ...stored, receiptPrice: tenth });
});
