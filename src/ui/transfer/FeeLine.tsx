import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { AboutIconButton } from '../components/AboutIconButton';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** The chain's fee under its title, and a button that explains it. */
export function FeeLine({ fee, worth }: { fee: string; worth?: string }) {
  const theme = useTheme();
  const title = t('txPreview.blockchainFee');
  return (
    <View style={styles.line}>
      <View role="group" aria-label={title} style={styles.texts}>
        <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{title}</Text>
        <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>
          {fee}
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

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
  about: { position: 'relative', top: 0, left: 0 },
});
