/*
 * Lays out a recovery phrase as two numbered columns of twelve words, read downwards, and holds
 * the display awake while mounted. The words come from splitting the one string, so their numbers
 * depend on its blanks.
 */
import { memo, useEffect } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { keepAwake } from '@/platform/keepAwake';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface MnemonicsViewProps {
  /** The words, joined by single blanks. */
  mnemonics: string;
  style?: StyleProp<ViewStyle>;
}

/** The words to write down. The display stays lit meanwhile. */
export const MnemonicsView = memo(function MnemonicsView({ mnemonics, style }: MnemonicsViewProps) {
  const theme = useTheme();
  // What `keepAwake` returns serves as the effect's cleanup, so the hold ends when the view goes.
  useEffect(() => keepAwake('MnemonicsView'), []);
  // Two blanks in a row would yield an empty word and push the number of each later one up by one.
  const words = mnemonics.split(' ');
  // Each column starts at `first`: in the second, index 0 shows 12 + 0 + 1 = 13. Words past the
  // 24th are not drawn.
  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnBg }, style]}>
      {[0, 12].map((first) => (
        <View key={first} role="list" style={styles.column}>
          {words.slice(first, first + 12).map((word, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a word can come twice, and its place is what counts.
            <View key={index} role="listitem" style={styles.row}>
              <Text style={[Typography.regular15_20, styles.number, { color: theme.textSecondary }]}>
                {first + index + 1}
              </Text>
              <Text numberOfLines={1} style={[Typography.medium17_24, styles.word, { color: theme.textPrimary }]}>
                {word}
              </Text>
            </View>
          ))}
        </View>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  card: { flexDirection: 'row', gap: 16, padding: 20, borderRadius: 20 },
  column: { flex: 1, gap: 12 },
  row: { flexDirection: 'row', alignItems: 'baseline', gap: 12 },
  number: { width: 22, textAlign: 'right', fontVariant: ['tabular-nums'] },
  word: { flexShrink: 1 },
});
