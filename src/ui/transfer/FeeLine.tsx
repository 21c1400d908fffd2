/*
 * Shows a blockchain fee in two forms: a line of its own with an explanation button, and a plain
 * row among others. Both format the amount with feeText, but the line is handed its worth by the
 * caller, while the row works it out from the nanotons through a hook.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { AboutIconButton } from '../components/AboutIconButton';
import { type Fee, feeText } from '../format/amountTexts';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { useFiatText } from './amounts';
import { Row } from './rows';

/** The chain's fee under its title, and a button that explains it. `fee` is null while it isn't known. */
export function FeeLine({ fee, worth }: { fee: Fee | null; worth?: string }) {
  const theme = useTheme();
  // One text for three uses: the visible title, the label of the group and the title of the
  // explanation.
  const title = t('txPreview.blockchainFee');
  // While the fee is null, '...' holds its place. An empty worth adds nothing.
  return (
    <View style={styles.line}>
      <View role="group" aria-label={title} style={styles.texts}>
        <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{title}</Text>
        <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>
          {fee === null ? '...' : feeText(fee)}
          {worth ? <Text style={{ color: theme.textSecondary }}> {worth}</Text> : null}
        </Text>
      </View>
      <AboutIconButton
        title={title}
        description={t('txPreview.blockchainFeeDescription')}
        size={24}
        style={styles.about}
      />
    </View>
  );
}

/** A fee in nanotons, among other rows. */
export const FeeRow = ({ label, fee }: { label: string; fee: bigint }) => (
  <Row label={label} value={feeText(fee)} detail={useFiatText(fee)} />
);

/**
 * With `relative` and zero offsets the button takes its place in the row, beside the texts.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
  about: { position: 'relative', top: 0, left: 0 },
});
