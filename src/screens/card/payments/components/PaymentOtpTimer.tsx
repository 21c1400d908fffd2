/*
 * Shows the time left for a held payment as two boxes of digits, or a label once it has run out.
 * The countdown hook supplies the seconds, and this code only splits and pads them.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { useCountdown } from '@/ui/components/useCountdown';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/**
 * It pads but never cuts, so 100 minutes would show three digits.
 */
const twoDigits = (count: number) => String(count).padStart(2, '0');

/** Minutes and seconds until a Unix time, in white. */
export function PaymentOtpTimer({ until }: { until: number }) {
  const theme = useTheme();
  const left = useCountdown(until);
  const text = [Typography.semiBold17_24, styles.digits, { color: theme.textUnchangeable }];
  // Zero swaps the digits for the label, which also drops the timer role.
  if (left === 0) {
    return (
      <Text style={[text, styles.box, { backgroundColor: theme.warning }]}>
        {t('products.nuvela.otpBanner.expired')}
      </Text>
    );
  }
  // With 125 seconds left, 125 / 60 rounds down to 2 and the remainder is 5, which reads 02:05.
  return (
    <View role="timer" style={styles.row}>
      <Text style={[text, styles.box]}>{twoDigits(Math.floor(left / 60))}</Text>
      <Text style={text}>:</Text>
      <Text style={[text, styles.box]}>{twoDigits(left % 60)}</Text>
    </View>
  );
}

/**
 * Digits of equal width keep the boxes from changing size at each tick.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  digits: { fontVariant: ['tabular-nums'] },
  box: {
    paddingHorizontal: 6,
    paddingVertical: 4,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: 'rgba(255, 255, 255, 0.16)',
  },
});
