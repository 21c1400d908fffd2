import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { StakingPoolMember } from '@/sync/staking/nominatorPool';
import { Address } from '@/ton/address';
import { useIsOnItsWay } from '../../data/usePoolTransfers';

/**
 * How an owner gets what a pool holds ready. `onPress` opens the form. It is absent while a message to the pool is under
 * way, since the pool would refuse a second one.
 */
export function useReadyWithdrawal(owner: Address, { pool, withdraw }: StakingPoolMember, isLedger?: boolean) {
  const { navigateStakingTransfer } = useTypedNavigation();
  const isOnItsWay = useIsOnItsWay(owner, Address.parse(pool));
  const form = { target: pool, amount: `${withdraw}`, action: 'withdraw_ready' } as const;
  return {
    title: t('products.staking.withdrawStatus.ready'),
    note: t(isOnItsWay ? 'products.staking.pending' : 'products.staking.withdrawStatus.withdrawNow'),
    onPress: isOnItsWay ? undefined : () => navigateStakingTransfer(form, { ledger: isLedger }),
  };
}
