import { StyleSheet } from 'react-native';
import { t } from '@/i18n/t';
import type { WireTransaction } from '@/solana/order';
import { usePrice } from '@/sync/prices/prices';
import { fromNano } from '@/ton/coins';
import { AnimatedSkeleton } from '@/ui/components/AnimatedSkeleton';
import { formatAmount } from '@/ui/format/currency';
import { fiatAmountText } from '@/ui/format/fiat';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Row, Rows } from '@/ui/transfer/rows';
import { useSolanaTransactionFees } from '../data/useSolanaTransactionFees';

const SWEEP_MS = 3000;

/** `transaction` is absent while it is being built. */
export function SolanaTransferFees({ transaction }: { transaction?: WireTransaction }) {
  const theme = useTheme();
  const fee = useSolanaTransactionFees(transaction);
  const [ton, currency, sol] = usePrice();
  const label = t('txPreview.blockchainFee');
  const bar = [styles.bar, { backgroundColor: theme.divider }];
  return (
    <Rows>
      {fee ? (
        <Row
          label={label}
          value={`${formatAmount(fromNano(fee))} SOL`}
          detail={fiatAmountText(fee, { usd: sol.price.usd, rates: ton.price.rates }, currency)}
        />
      ) : (
        <Row label={label}>
          <AnimatedSkeleton width={100} height={20} duration={SWEEP_MS} style={bar} />
          <AnimatedSkeleton width={60} height={16} duration={SWEEP_MS} style={bar} />
        </Row>
      )}
    </Rows>
  );
}

const styles = StyleSheet.create({
  bar: { marginVertical: 2 },
});
