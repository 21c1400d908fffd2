/*
 * Turns a staking action into a translated title: both ways in share one, `withdraw` and `unstake`
 * another, and a key outside the table, which the type forbids, gets the general one.
 */
import { t } from '@/i18n/t';

const titles = {
  top_up: 'products.staking.transfer.topUpTitle',
  deposit: 'products.staking.transfer.topUpTitle',
  withdraw: 'products.staking.transfer.withdrawStakeTitle',
  unstake: 'products.staking.transfer.withdrawStakeTitle',
  withdraw_ready: 'products.staking.transfer.confirmWithdrawReady',
} as const;

export type StakingAction = keyof typeof titles;

export const actionTitle = (action: StakingAction): string => t(titles[action] ?? 'products.staking.title');
