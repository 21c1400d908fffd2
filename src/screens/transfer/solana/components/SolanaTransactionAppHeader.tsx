import { StyleSheet, Text, View } from 'react-native';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import type { SolanaRequestingApp } from '@/solana/order';
import { ItemGroup } from '@/ui/components/ItemGroup';
import { WImage } from '@/ui/components/WImage';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Who asks. The app's own words are cut short: they must not push what is signed out of sight. */
export function SolanaTransactionAppHeader({ app: { label, image, domain, message } }: { app: SolanaRequestingApp }) {
  const theme = useTheme();
  const isStranger = !!domain && domain !== settings.NUVELA_SOLANA_HOST && domain !== settings.NUVELA_STAGE_SOLANA_HOST;
  if (!label && !image && !isStranger && !message) return null;
  return (
    <ItemGroup style={styles.card}>
      {label || image ? (
        <View style={styles.line}>
          {image ? <WImage src={image} width={24} height={24} borderRadius={12} /> : null}
          <Text numberOfLines={2} style={[Typography.semiBold17_24, styles.label, { color: theme.textPrimary }]}>
            {label}
          </Text>
        </View>
      ) : null}
      {isStranger ? (
        <Text style={[Typography.regular15_20, { color: theme.textPrimary }]}>
          {t('transfer.requestsToSign', { app: domain })}
        </Text>
      ) : null}
      {message ? (
        <Text numberOfLines={3} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
          {message}
        </Text>
      ) : null}
    </ItemGroup>
  );
}

const styles = StyleSheet.create({
  card: { paddingHorizontal: 20, gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  label: { flex: 1, minWidth: 0 },
});
