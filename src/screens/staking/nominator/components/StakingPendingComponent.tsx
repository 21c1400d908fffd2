/*
 * Shows the parts of a position that are in transit: a pending deposit, a pending withdrawal and a
 * sum ready to collect. The same card serves the pool's screen and home, where it takes the pool's
 * name as title and its pending rows lead to the pool. The ready row gets its texts and its press
 * from useReadyWithdrawal.
 */
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useKnownPools } from '@/sync/parties/knownPools';
import type { StakingPoolMember } from '@/sync/staking/nominatorPool';
import type { Address } from '@/ton/address';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { StatusCard, StatusRow } from '../../components/StatusRow';
import { useReadyWithdrawal } from '../data/useReadyWithdrawal';

interface StakingPendingProps {
  member: StakingPoolMember;
  isLedger?: boolean;
  /** Who gets what is ready. Absent on home, where that has a notice of its own. */
  owner?: Address;
  /** There it names its pool and leads to it. */
  isOnHome?: boolean;
}

/** What of a position waits for the cycle's end, or for its owner. */
export function StakingPendingComponent({ member, isLedger, owner, isOnHome }: StakingPendingProps) {
  const navigation = useTypedNavigation();
  const { pool, pendingDeposit, pendingWithdraw, withdraw } = member;
  const name = useKnownPools(useNetwork().isTestnet).get(pool)?.name;
  // Has to match the conditions of the rows below, or a card without rows would be drawn. A ready
  // sum without an owner doesn't count, and 0n is falsy, so empty parts drop out.
  if (!pendingDeposit && !pendingWithdraw && !(withdraw && owner)) return null;

  const openPool = () => navigation.navigateStakingPool({ pool }, { ledger: isLedger });
  // Shared by both pending rows. Off home there is no press, as the card already stands on the
  // pool's screen.
  const pending = { note: t('products.staking.pending'), onPress: isOnHome ? openPool : undefined };
  return (
    <StatusCard title={isOnHome ? name : undefined}>
      {pendingDeposit ? (
        <StatusRow title={t('products.staking.actions.deposit')} amount={pendingDeposit} {...pending} />
      ) : null}
      {pendingWithdraw ? (
        <StatusRow title={t('products.staking.actions.withdraw')} amount={pendingWithdraw} {...pending} />
      ) : null}
      {withdraw && owner ? <ReadyRow owner={owner} member={member} isLedger={isLedger} /> : null}
    </StatusCard>
  );
}

/**
 * A component of its own so that its hook runs just when there is an owner and a ready sum. A hook
 * can't be called behind a condition in the parent.
 */
function ReadyRow({ owner, member, isLedger }: StakingPendingProps & { owner: Address }) {
  const theme = useTheme();
  const ready = useReadyWithdrawal(owner, member, isLedger);
  // The note takes the accent colour when the row can be pressed. Otherwise noteColor is
  // undefined.
  return <StatusRow {...ready} noteColor={ready.onPress && theme.accent} amount={member.withdraw} />;
}
