import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { useCountdown } from '@/ui/components/useCountdown';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { payableUntil } from '../data/orders';

/** Minutes and seconds, and from one hour up the hours. Days are never shown. */
function clockText(seconds: number): string {
  const hours = Math.floor(seconds / 3600) % 24;
  const parts = [...(hours > 0 ? [hours] : []), Math.floor(seconds / 60) % 60, seconds % 60];
  return parts.map((part) => `${part}`.padStart(2, '0')).join(':');
}

/** The time that is left to pay an order. Each second draws this text alone. */
export function OrderCountdown({ expiresAt, style }: { expiresAt: string; style?: StyleProp<TextStyle> }) {
  const theme = useTheme();
  const seconds = useCountdown(payableUntil(expiresAt));
  return (
    <Text role="timer" style={[Typography.semiBold17_24, styles.text, { color: theme.textPrimary }, style]}>
      {clockText(seconds)}
    </Text>
  );
}

const styles = StyleSheet.create({ text: { textAlign: 'center', fontVariant: ['tabular-nums'] } });
