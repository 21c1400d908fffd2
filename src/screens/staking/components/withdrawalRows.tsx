import { t } from '@/i18n/t';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { roundedText } from '../data/amountText';
import { Countdown } from './Countdown';
import { StatusRow } from './StatusRow';

// A withdrawal of the pools that give shares: first it waits, then it is collected.

interface WithdrawalProps {
  /** In billionths. */
  amount: bigint;
  isDollar?: boolean;
}

/** `pendingUntil` is in Unix seconds. A second that has begun still counts. */
export const LiquidPendingWithdraw = ({ pendingUntil, ...row }: WithdrawalProps & { pendingUntil: number }) => (
  <StatusRow
    {...row}
    title={t('products.staking.withdrawStatus.pending')}
    note={<Countdown until={pendingUntil + 1} hidePrefix />}
    text={roundedText(row.amount, true)}
  />
);

/** Without its function the withdrawal has been asked for, and nothing can be pressed. */
export function LiquidReadyWithdraw(row: WithdrawalProps & { text?: string; onPress: (() => void) | undefined }) {
  const theme = useTheme();
  return (
    <StatusRow
      {...row}
      title={t('products.staking.withdrawStatus.ready')}
      titleColor={theme.accentGreen}
      note={t(row.onPress ? 'products.staking.withdraw' : 'products.staking.pending')}
    />
  );
}
