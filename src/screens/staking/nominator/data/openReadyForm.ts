import type { TypedNavigation } from '@/navigation/typedNavigation';
import type { StakingPoolMember } from '../../data/nominatorPool';

/** Opens the form that collects what a pool holds ready. */
export const openReadyForm = (navigation: TypedNavigation, { pool, withdraw }: StakingPoolMember, ledger?: boolean) =>
  navigation.navigateStakingTransfer({ target: pool, amount: `${withdraw}`, action: 'withdraw_ready' }, { ledger });
