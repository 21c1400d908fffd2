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

export function LiquidReadyWithdraw(row: WithdrawalProps & { text?: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <StatusRow
      {...row}
      title={t('products.staking.withdrawStatus.ready')}
      titleColor={theme.accentGreen}
      note={t('products.staking.withdraw')}
    />
  );
}
