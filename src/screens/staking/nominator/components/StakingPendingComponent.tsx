import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKnownPools } from '@/sync/parties/knownPools';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { StatusCard, StatusRow } from '../../components/StatusRow';
import type { StakingPoolMember } from '../../data/nominatorPool';
import { openReadyForm } from '../data/openReadyForm';

interface StakingPendingProps {
  member: StakingPoolMember;
  isLedger?: boolean;
  /** There it names its pool and leads to it. What is ready has a notice of its own. */
  isOnHome?: boolean;
}

/** What of a position waits for the cycle's end, or for its owner. */
export function StakingPendingComponent({ member, isLedger, isOnHome }: StakingPendingProps) {
  const theme = useTheme();
  const navigation = useTypedNavigation();
  const { pool, pendingDeposit, pendingWithdraw, withdraw } = member;
  const name = useKnownPools(useNetwork().isTestnet).get(pool)?.name;
  const isReady = !!withdraw && !isOnHome;
  if (!pendingDeposit && !pendingWithdraw && !isReady) return null;

  const openPool = () => navigation.navigateStakingPool({ pool, backToHome: false }, { ledger: isLedger });
  const pending = { note: t('products.staking.pending'), onPress: isOnHome ? openPool : undefined };
  return (
    <StatusCard title={isOnHome ? name : undefined}>
      {pendingDeposit ? (
        <StatusRow title={t('products.staking.actions.deposit')} amount={pendingDeposit} {...pending} />
      ) : null}
      {pendingWithdraw ? (
        <StatusRow title={t('products.staking.actions.withdraw')} amount={pendingWithdraw} {...pending} />
      ) : null}
      {isReady ? (
        <StatusRow
          title={t('products.staking.withdrawStatus.ready')}
          note={t('products.staking.withdrawStatus.withdrawNow')}
          noteColor={theme.accent}
          amount={withdraw}
          onPress={() => openReadyForm(navigation, member, isLedger)}
        />
      ) : null}
    </StatusCard>
  );
}
