import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { fromNano } from '@/ton/coins';
import { AboutIconButton } from '@/ui/components/AboutIconButton';
import { formatAmount, NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { SectionCard } from './SectionCard';

interface FeesProps {
  /** In nanotons. */
  estimation: bigint;
  estimationPrice?: string;
}

export function SimpleTransferFees({ estimation, estimationPrice }: FeesProps) {
  const theme = useTheme();
  const title = t('txPreview.blockchainFee');
  return (
    <SectionCard style={styles.card}>
      <View style={styles.texts}>
        <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{title}</Text>
        <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>
          {`${formatAmount(fromNano(estimation))} ${NATIVE_DISPLAY_SYMBOL}`}
          {estimationPrice ? <Text style={{ color: theme.textSecondary }}>{` (${estimationPrice})`}</Text> : null}
        </Text>
      </View>
      <AboutIconButton
        title={title}
        description={t('txPreview.blockchainFeeDescription')}
        size={24}
        style={styles.about}
      />
    </SectionCard>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
  about: { position: 'relative', top: 0, left: 0 },
});
