/*
 * Draws a tinted card with a warning icon, a fixed translated heading and the caller's message.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { Card } from '@/ui/components/Card';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Warns of a step that can't be taken back. */
export function AttentionCard({ message }: { message: string }) {
  // The icon and the heading share the red; the message keeps the normal text colour.
  const { accentRed: color, textPrimary } = useTheme();
  return (
    <Card style={styles.card}>
      <View style={styles.title}>
        <Icon name="warning" color={color} />
        <Text role="heading" aria-level={2} style={[Typography.semiBold17_24, { color }]}>
          {t('common.attention')}
        </Text>
      </View>
      <Text style={[Typography.regular15_20, { color: textPrimary }]}>{message}</Text>
    </Card>
  );
}

/**
 * The tint is one tenth opaque and the same in each theme, so what lies behind shows through.
 */
const styles = StyleSheet.create({
  card: { gap: 8, backgroundColor: 'rgba(255, 65, 92, 0.1)' },
  title: { flexDirection: 'row', alignItems: 'center', gap: 13 },
});
