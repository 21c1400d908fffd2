/** Pools are friendly addresses. */
export interface StakingPoolParams {
  pool: string;
}

export interface StakingTransferParams {
  target: string;
  /** Nanotons as decimal text. */
  amount?: string;
  action: 'top_up' | 'withdraw' | 'withdraw_ready';
}

export interface LiquidStakingTransferParams {
  action: 'top_up' | 'withdraw';
  /** Nanotons as decimal text. */
  amount?: string;
}

export interface LiquidUSDeStakingTransferParams {
  action: 'deposit' | 'unstake';
  /** Decimal text in the token that is given. */
  amount?: string;
}

export interface StakingCalculatorParams {
  target: string;
}

export interface StakingPoolSelectorParams {
  current?: string;
  callback: (pool: string) => void;
}

export interface PoolParams {
  pool: string;
}
