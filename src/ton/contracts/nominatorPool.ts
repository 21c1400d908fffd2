import type { Address } from '../address';
import { beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { Contract, ContractProvider } from '../client/provider.types';
import { OperationType } from '../messageBody';
import { ownerArgument } from './jetton';
import { getRandomQueryId } from './queryId';

const GAS_LIMIT = 100_000;

/** What one member has in a pool, in nanotons. */
export interface PoolPosition {
  /** Includes `pendingWithdraw` until the cycle ends. */
  balance: bigint;
  pendingDeposit: bigint;
  pendingWithdraw: bigint;
  /** Ready to be paid out. */
  withdraw: bigint;
}

/** What a pool asks, in nanotons. */
export interface PoolTerms {
  minStake: bigint;
  depositFee: bigint;
  withdrawFee: bigint;
  /** Goes with every message besides the fee, and comes back with the answer. */
  receiptPrice: bigint;
}

export interface StakingPoolParams extends PoolTerms {
  enabled: boolean;
  updatesEnabled: boolean;
  /** In hundredths of a percent. */
  poolFee: bigint;
}

export interface StakingPoolStatus {
  /** Unix seconds. */
  proxyStakeAt: number;
  proxyStakeUntil: number;
  proxyStakeSent: bigint;
  querySent: boolean;
  canUnlock: boolean;
  /** A cycle runs: deposits and withdrawals wait for its end. */
  locked: boolean;
  proxyStakeLockFinal: boolean;
}

const command = (operation: number) =>
  beginCell().storeUint(operation, 32).storeUint(getRandomQueryId(), 64).storeCoins(GAS_LIMIT);

/** The message's value is the deposit. */
export const createAddStakeCommand = (): Cell => command(OperationType.VeskarStakingDeposit).endCell();

/** An amount of 0 asks for the whole stake. */
export const createWithdrawStakeCell = (amount: bigint): Cell =>
  command(OperationType.VeskarStakingWithdraw).storeCoins(amount).endCell();

/** A pool that stakes its members' coins with validators, cycle by cycle. */
export class NominatorPool implements Contract {
  constructor(readonly address: Address) {}

  async getMember(provider: ContractProvider, member: Address): Promise<PoolPosition> {
    const { stack } = await provider.get('get_member', [ownerArgument(member)]);
    return {
      balance: stack.readBigNumber(),
      pendingDeposit: stack.readBigNumber(),
      pendingWithdraw: stack.readBigNumber(),
      withdraw: stack.readBigNumber(),
    };
  }

  async getParams(provider: ContractProvider): Promise<StakingPoolParams> {
    const { stack } = await provider.get('get_params', []);
    return {
      enabled: stack.readBoolean(),
      updatesEnabled: stack.readBoolean(),
      minStake: stack.readBigNumber(),
      depositFee: stack.readBigNumber(),
      withdrawFee: stack.readBigNumber(),
      poolFee: stack.readBigNumber(),
      receiptPrice: stack.readBigNumber(),
    };
  }

  async getStakingStatus(provider: ContractProvider): Promise<StakingPoolStatus> {
    const { stack } = await provider.get('get_staking_status', []);
    return {
      proxyStakeAt: stack.readNumber(),
      proxyStakeUntil: stack.readNumber(),
      proxyStakeSent: stack.readBigNumber(),
      querySent: stack.readBoolean(),
      canUnlock: stack.readBoolean(),
      locked: stack.readBoolean(),
      proxyStakeLockFinal: stack.readBoolean(),
    };
  }
}
