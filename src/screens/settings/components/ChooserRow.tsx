/*
 * Draws one radio row with a title, an optional subtitle and a selection mark. It holds no state:
 * the caller passes `selected` and has to change it in `onPress`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Press } from '@/ui/components/Press';
import { SelectionMark } from '@/ui/components/SelectionMark';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { ShrinkingRow } from './ShrinkingRow';

interface ChooserRowProps {
  title: string;
  subtitle?: string;
  selected: boolean;
  onPress: () => void;
  /** Fades under the finger, where others shrink. */
  fades?: boolean;
}

/** One of several choices, of which one holds. */
export function ChooserRow({ title, subtitle, selected, onPress, fades }: ChooserRowProps) {
  const theme = useTheme();
  const style = [styles.row, { backgroundColor: theme.surfaceOnElevation }];
  // Shared by both kinds of row, so they differ only in how they react to a press. `as const`
  // keeps `role` the literal "radio" instead of any string.
  const row = { role: 'radio', checked: selected, onPress, style } as const;
  const content = (
    <>
      <View style={styles.texts}>
        <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>{title}</Text>
        {subtitle ? <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{subtitle}</Text> : null}
      </View>
      <SelectionMark selected={selected} />
    </>
  );
  if (!fades) return <ShrinkingRow {...row}>{content}</ShrinkingRow>;
  return (
    <Press {...row} pressedStyle={styles.faded}>
      {content}
    </Press>
  );
}

/**
 * The texts take up the free width, which keeps the mark at the end of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 20, borderRadius: 20 },
  texts: { flex: 1 },
  faded: { opacity: 0.8 },
});
