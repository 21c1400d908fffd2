import type { Address } from '../address';
import { type Builder, beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { Contract, ContractInit, ContractProvider, Sender } from '../client/provider.types';
import { readComment } from '../comment';
import { OperationType } from '../messageBody';
import { ownerArgument } from './jetton';
import { EMPTY_PROXY_STATE, type LiquidStakingPoolState, loadLiquidPoolState } from './liquidPoolState';
import type { PoolTerms } from './nominatorPool';

const COLLECT = 0x4a10e022;
const WITHDRAW_UNOWNED = 0x251d6a98;
const DEPLOY = 0x0822d8ae;
const PAY_FEES_SEPARATELY = 1;

/** In seconds. */
export const liquidRoundLength = (isTestnet: boolean): number => (isTestnet ? 7200 : 66_960);

export interface LiquidStakingStatus {
  /** Shares for one coin, in billionths. */
  rateDeposit: bigint;
  /** Coins for one share, in billionths. */
  rateWithdraw: bigint;
  roundId: number;
  extras: PoolTerms & {
    address: Address;
    enabled: boolean;
    upgradable: boolean;
    /** In hundredths of a percent. */
    poolFee: number;
    /** Unix seconds. */
    roundEnd: number;
    proxyZeroStakeUntil: number;
    proxyOneStakeUntil: number;
  };
  balances: {
    minterSupply: bigint;
    totalBalance: bigint;
    totalSent: bigint;
    totalPendingWithdraw: bigint;
    totalBalanceWithdraw: bigint;
  };
}

/** Of the network's validators, in milliseconds. */
export interface ValidationTimes {
  startWorkTime: number;
  electorsStartBefore: number;
  validatorsElectedFor: number;
}

type QueryId = bigint | number;

const begin = (builder: Builder, operation: number, queryId: QueryId) =>
  builder.storeUint(operation, 32).storeUint(queryId, 64);

/** Has the code of a nominator pool's deposit, but not its fields. */
export const storeLiquidDeposit =
  (queryId: QueryId, amount: bigint, owner: Address | null, extra = 0n) =>
  (builder: Builder) =>
    begin(builder, OperationType.VeskarStakingDeposit, queryId)
      .storeCoins(amount)
      .storeAddress(owner)
      .storeCoins(extra);

/** `amount` in shares. */
export const storeLiquidWithdraw = (queryId: QueryId, amount: bigint, owner: Address | null) => (builder: Builder) =>
  begin(builder, OperationType.VeskarStakingWithdraw, queryId).storeCoins(amount).storeAddress(owner);

/** Has all of the owner's withdrawals paid that are ready. */
export const storeLiquidCollect = (queryId: QueryId, owner: Address | null) => (builder: Builder) =>
  begin(builder, COLLECT, queryId).storeAddress(owner);

export const storeWithdrawUnowned = (queryId: QueryId, amount: bigint) => (builder: Builder) =>
  begin(builder, WITHDRAW_UNOWNED, queryId).storeCoins(amount);

export const storeDeploy = (queryId: QueryId, amount: bigint) => (builder: Builder) =>
  begin(builder, DEPLOY, queryId).storeCoins(amount);

/** The cell that one of the writers above fills. */
export const liquidBody = (store: (builder: Builder) => void): Cell => beginCell().storeWritable(store).endCell();

export const createWithdrawUnowned = (queryId: QueryId, amount: bigint): Cell =>
  liquidBody(storeWithdrawUnowned(queryId, amount));

/** `amount` in shares; null for all that the sender holds. */
export interface LiquidWithdrawal {
  kind: 'liquidWithdrawal';
  amount: bigint | null;
}

/** What a body has the pool take from its sender. Null for one that takes no shares. Raises for one that is cut off. */
export function readLiquidWithdrawal(body: Cell): LiquidWithdrawal | null {
  if (readComment(body) === 'Withdraw') return { kind: 'liquidWithdrawal', amount: null };
  if (body.isExotic || body.bitLength < 32) return null;
  const slice = body.beginParse();
  const isWithdrawal = slice.loadUint(32) === OperationType.VeskarStakingWithdraw;
  return isWithdrawal ? { kind: 'liquidWithdrawal', amount: slice.skip(64).loadCoins() } : null;
}

/**
 * Whom a message to the pool names: the shares, the request or the coins are this owner's, whoever sends it. Null for one
 * that names nobody, and raises for one that is cut off.
 */
export function readLiquidOwner(body: Cell): Address | null {
  if (body.isExotic || body.bitLength < 32) return null;
  const slice = body.beginParse();
  const operation = slice.loadUint(32);
  const hasAmount =
    operation === OperationType.VeskarStakingDeposit || operation === OperationType.VeskarStakingWithdraw;
  if (!hasAmount && operation !== COLLECT) return null;
  slice.skip(64);
  if (hasAmount) slice.loadCoins();
  return slice.loadMaybeAddress();
}

const send = (provider: ContractProvider, via: Sender, value: bigint, store: (builder: Builder) => void) =>
  provider.internal(via, { value, sendMode: PAY_FEES_SEPARATELY, body: liquidBody(store) });

/** A pool that gives shares for coins. It is also the master of their jetton. */
export class LiquidStakingPool implements Contract {
  static createFromAddress(address: Address): LiquidStakingPool {
    return new LiquidStakingPool(address);
  }

  constructor(
    readonly address: Address,
    readonly init?: ContractInit,
  ) {}

  sendDeposit(provider: ContractProvider, via: Sender, value: bigint, amount: bigint, queryId: QueryId): Promise<void> {
    return send(provider, via, value, storeLiquidDeposit(queryId, amount, via.address ?? null));
  }

  sendWithdraw(
    provider: ContractProvider,
    via: Sender,
    value: bigint,
    amount: bigint,
    queryId: QueryId,
  ): Promise<void> {
    return send(provider, via, value, storeLiquidWithdraw(queryId, amount, via.address ?? null));
  }

  sendCollect(provider: ContractProvider, via: Sender, value: bigint, queryId: QueryId): Promise<void> {
    return send(provider, via, value, storeLiquidCollect(queryId, via.address ?? null));
  }

  /** Null for an account without a contract. */
  async getState(provider: ContractProvider): Promise<{ data: LiquidStakingPoolState; balance: bigint } | null> {
    const { state, balance } = await provider.getState();
    if (state.type !== 'active' || !state.data) return null;
    return { data: loadLiquidPoolState(Cell.fromBoc(state.data).beginParse()), balance };
  }

  async getPoolStatus(
    provider: ContractProvider,
    address: Address,
    { startWorkTime, electorsStartBefore, validatorsElectedFor }: ValidationTimes,
    isTestnet: boolean,
  ): Promise<LiquidStakingStatus> {
    const { stack } = await provider.get('get_pool_status', []);
    const proxies = (await this.getState(provider))?.data.proxies;
    const stakeUntil = (proxy: number) => (proxies?.get(proxy) ?? EMPTY_PROXY_STATE).proxyStakeUntil;
    const electionsStart = (startWorkTime - electorsStartBefore + validatorsElectedFor) / 1000;
    return {
      rateDeposit: stack.readBigNumber(),
      rateWithdraw: stack.readBigNumber(),
      roundId: stack.readNumber(),
      extras: {
        enabled: stack.readBoolean(),
        upgradable: stack.readBoolean(),
        minStake: stack.readBigNumber(),
        depositFee: stack.readBigNumber(),
        withdrawFee: stack.readBigNumber(),
        receiptPrice: stack.readBigNumber(),
        poolFee: stack.readNumber(),
        address,
        roundEnd: electionsStart + (electionsStart * 1000 < Date.now() ? liquidRoundLength(isTestnet) : 0),
        proxyZeroStakeUntil: stakeUntil(0),
        proxyOneStakeUntil: stakeUntil(1),
      },
      balances: {
        minterSupply: stack.readBigNumber(),
        totalBalance: stack.readBigNumber(),
        totalSent: stack.readBigNumber(),
        totalPendingWithdraw: stack.readBigNumber(),
        totalBalanceWithdraw: stack.readBigNumber(),
      },
    };
  }

  /** What so many shares are worth, in nanotons. */
  async getTonBalance(provider: ContractProvider, value: bigint): Promise<bigint> {
    return (await provider.get('get_ton_balance', [{ type: 'int', value }])).stack.readBigNumber();
  }

  async getUnowned(provider: ContractProvider): Promise<bigint> {
    return (await provider.get('get_unowned', [])).stack.readBigNumber();
  }

  /** Where the owner's shares lie. */
  async getWalletAddress(provider: ContractProvider, owner: Address): Promise<Address> {
    return (await provider.get('get_wallet_address', [ownerArgument(owner)])).stack.readAddress();
  }
}
