/*
 * Draws the fee line of a confirmation: lamports as SOL, with their worth in the user's currency,
 * or two moving bars while the fee is undefined. A fee of 0 is a value and is drawn as one.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { usePrice } from '@/sync/prices/prices';
import { AnimatedSkeleton } from '@/ui/components/AnimatedSkeleton';
import { fiatAmountText } from '@/ui/format/fiat';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Row } from '@/ui/transfer/rows';
import { solText } from '../data/solText';

const SWEEP_MS = 3000;

/** All that a transaction costs, in lamports. Undefined while a part of it is unread. */
export function SolanaTransferFees({ fee }: { fee: bigint | undefined }) {
  const theme = useTheme();
  // SOL's own price gives only dollars here; the rates that turn them into the chosen currency are
  // taken from the TON price.
  const [ton, currency, sol] = usePrice();
  const label = t('txPreview.blockchainFee');
  const bar = [styles.bar, { backgroundColor: theme.divider }];
  return (
    <View style={styles.line}>
      {fee === undefined ? (
        <Row label={label}>
          <AnimatedSkeleton width={100} height={20} duration={SWEEP_MS} style={bar} />
          <AnimatedSkeleton width={60} height={16} duration={SWEEP_MS} style={bar} />
        </Row>
      ) : (
        <Row
          label={label}
          value={solText(fee)}
          detail={fiatAmountText(fee, { usd: sol.price.usd, rates: ton.price.rates }, currency)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: 4 },
  bar: { marginVertical: 2 },
});
