/*
 * Turns the data cell of a liquid staking pool into a plain object. The root gives its own fields
 * first, then references for the balances, the minter and the proxies, and a fourth with the
 * pool's terms if there is one. Proxy entries go through a codec that accepts three lengths. Loads
 * move the slice on, so the order of the reads is the layout itself and can't be changed for
 * looks.
 */
import type { Address } from '../address';
import type { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import { type Codec, uint } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import type { PoolTerms } from './nominatorPool';

/** The stake that went to the validators through one of the pool's two proxies. */
export interface LiquidProxyState {
  /** Unix seconds. */
  proxyStakeAt: number;
  proxyStakeUntil: number;
  proxyStakeSent: bigint;
  proxyStoredQueryId: bigint;
  proxyStoredQueryOp: number;
  proxyStoredQueryStake: bigint;
  /** Seconds. */
  proxyStakeHeldFor: number;
  proxyStakeLockFinal: boolean;
}

/**
 * Fills in the fields that a shorter entry lacks, and stands in `getPoolStatus` for a proxy
 * without an entry. It is one shared object: copy it, as `load` does, before changing anything.
 */
export const EMPTY_PROXY_STATE: LiquidProxyState = {
  proxyStakeAt: 0,
  proxyStakeUntil: 0,
  proxyStakeSent: 0n,
  proxyStoredQueryId: 0n,
  proxyStoredQueryOp: 0,
  proxyStoredQueryStake: 0n,
  proxyStakeHeldFor: 0,
  proxyStakeLockFinal: false,
};

/** Older pools lack the last field, or the last two. */
export const ProxyDictionaryValue: Codec<LiquidProxyState> = {
  load(slice) {
    const state = {
      ...EMPTY_PROXY_STATE,
      proxyStakeAt: slice.loadUint(32),
      proxyStakeUntil: slice.loadUint(32),
      proxyStakeSent: slice.loadCoins(),
      proxyStoredQueryId: slice.loadUintBig(64),
      proxyStoredQueryOp: slice.loadUint(32),
      proxyStoredQueryStake: slice.loadCoins(),
    };
    // The bits that are left tell the layouts apart. With 33, both fields are read; with 32, only
    // the seconds, and the lock stays false; with none, both keep their defaults.
    if (slice.remainingBits >= 32) {
      state.proxyStakeHeldFor = slice.loadUint(32);
      state.proxyStakeLockFinal = slice.remainingBits > 0 && slice.loadBit();
    }
    slice.endParse();
    return state;
  },
  // Writes the longest layout whatever was read, so an entry that came without the last two fields
  // grows by 33 bits.
  store(state, builder) {
    builder
      .storeUint(state.proxyStakeAt, 32)
      .storeUint(state.proxyStakeUntil, 32)
      .storeCoins(state.proxyStakeSent)
      .storeUint(state.proxyStoredQueryId, 64)
      .storeUint(state.proxyStoredQueryOp, 32)
      .storeCoins(state.proxyStoredQueryStake)
      .storeUint(state.proxyStakeHeldFor, 32)
      .storeBit(state.proxyStakeLockFinal);
  },
};

interface Extras extends PoolTerms {
  enabled: boolean;
  upgradable: boolean;
  /** In hundredths of a percent. */
  poolFee: bigint;
}

/** The liquid pool's data cell. */
export interface LiquidStakingPoolState {
  owner: Address;
  controller: Address;
  lastElectionId: number;
  roundId: number;
  balances: { balance: bigint; balanceSent: bigint; balanceWithdraw: bigint; balancePendingWithdraw: bigint };
  minter: { totalSupply: bigint; content: Cell; walletCode: Cell };
  proxyZero: Address;
  proxyOne: Address;
  /** By the proxy's number, 0 or 1. */
  proxies: Map<number, LiquidProxyState>;
  /**
   * For a pool that stores no terms this is the shared standard object, not a copy, so a change to
   * it would show in other pools' states too.
   */
  extras: Extras;
}

/** What holds for a pool that stores none. The receipt's price is never stored. */
const standardExtras: Extras = {
  enabled: true,
  upgradable: true,
  minStake: 49_800_000_000n,
  depositFee: 100_000_000n,
  withdrawFee: 100_000_000n,
  poolFee: 1000n,
  receiptPrice: 100_000_000n,
};

export function loadLiquidPoolState(root: Slice): LiquidStakingPoolState {
  const head = {
    owner: root.loadAddress(),
    controller: root.loadAddress(),
    lastElectionId: root.loadUint(32),
    roundId: root.loadUint(32),
  };
  // Passes over an amount that the result leaves out. Only references are taken from the root
  // after this.
  root.loadCoins();
  const balances = root.loadRef().beginParse();
  const minter = root.loadRef().beginParse();
  const proxies = root.loadRef().beginParse().skip(8);
  return {
    ...head,
    balances: {
      balance: balances.loadCoins(),
      balanceSent: balances.loadCoins(),
      balanceWithdraw: balances.loadCoins(),
      balancePendingWithdraw: balances.loadCoins(),
    },
    minter: { totalSupply: minter.loadCoins(), content: minter.loadRef(), walletCode: minter.loadRef() },
    proxyZero: proxies.loadAddress(),
    proxyOne: proxies.loadAddress(),
    proxies: new Map(Dictionary.load(proxies, uint(1), ProxyDictionaryValue)),
    extras: root.remainingRefs > 0 ? loadExtras(root.loadRef().beginParse()) : standardExtras,
  };
}

/**
 * `receiptPrice` keeps its standard value, as no load replaces it. The pool's fee is stored like a
 * coin amount and so is a bigint: 1000n means 10 percent.
 */
const loadExtras = (slice: Slice): Extras => ({
  ...standardExtras,
  enabled: slice.loadBit(),
  upgradable: slice.loadBit(),
  minStake: slice.loadCoins(),
  depositFee: slice.loadCoins(),
  withdrawFee: slice.loadCoins(),
  poolFee: slice.loadCoins(),
});
