/*
 * Provides the building blocks of the developer screens: a rounded card, and a row for a title
 * with its value.
 */
import { StyleSheet, Text, View, type ViewProps } from 'react-native';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** A card of rows. */
export function Group({ style, ...props }: ViewProps) {
  const backgroundColor = useTheme().border;
  // The caller's style comes last and wins over the card's own, background included.
  return <View style={[styles.group, { backgroundColor }, style]} {...props} />;
}

/** A row that only shows its value, all of it. */
export function Fact({ title, value }: { title: string; value: string | number | undefined }) {
  // An undefined value leaves the right side blank while the title stays.
  const theme = useTheme();
  return (
    <View role="group" aria-label={title} style={styles.fact}>
      <Text style={[Typography.regular17_24, { color: theme.textPrimary }]}>{title}</Text>
      <Text style={[Typography.regular17_24, styles.value, { color: theme.textSecondary }]}>{value}</Text>
    </View>
  );
}

/**
 * The value takes the remaining width and may shrink below its content, so long text wraps instead
 * of pushing the title away.
 */
const styles = StyleSheet.create({
  group: { borderRadius: 14 },
  fact: { flexDirection: 'row', gap: 12, paddingHorizontal: 20, paddingVertical: 14 },
  value: { flex: 1, minWidth: 0, textAlign: 'right' },
});
