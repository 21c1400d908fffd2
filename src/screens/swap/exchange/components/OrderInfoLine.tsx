/*
 * Lays out one label and its value on a line behind a small round icon, with a skeleton in place
 * of the value while it loads.
 */
import { StyleSheet, Text, View } from 'react-native';
import { AnimatedSkeleton } from '@/ui/components/AnimatedSkeleton';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface OrderInfoLineProps {
  icon: IconName;
  label: string;
  value: string;
  /**
   * Left out, it counts as loaded and `value` is shown.
   */
  isLoading?: boolean;
}

export function OrderInfoLine({ icon, label, value, isLoading }: OrderInfoLineProps) {
  const theme = useTheme();
  return (
    <View role="group" aria-label={label} style={styles.line}>
      <View style={[styles.badge, { backgroundColor: theme.surfaceOnElevation }]}>
        <Icon name={icon} size={14} color={theme.textSecondary} />
      </View>
      <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{label}</Text>
      {isLoading ? (
        <AnimatedSkeleton style={styles.skeleton} />
      ) : (
        <Text style={[Typography.regular15_20, styles.value, { color: theme.textPrimary }]}>{value}</Text>
      )}
    </View>
  );
}

/**
 * `flex: 1` with `minWidth: 0` lets a long value wrap within the line instead of pushing past its
 * edge. The skeleton has no text to align, so its automatic left margin moves it to the right,
 * where the value will stand.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  badge: { width: 20, height: 20, borderRadius: 10, marginRight: 8, alignItems: 'center', justifyContent: 'center' },
  value: { flex: 1, minWidth: 0, textAlign: 'right' },
  skeleton: { maxWidth: 140, marginLeft: 'auto' },
});
