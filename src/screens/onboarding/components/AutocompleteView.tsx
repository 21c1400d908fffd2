/*
 * Draws a bar of up to three suggested words and hands the pressed one to `onSelected`. The list's
 * order decides the place and the look of each word, and the bar holds no state, so the parent has
 * to supply a new list as the typing goes on.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { leavesFocusAlone } from '@/ui/components/fieldFocus';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface AutocompleteViewProps {
  /** The best first: it stands in the middle, the next two left and right of it. */
  suggestions?: readonly string[];
  onSelected: (word: string) => void;
}

/**
 * The memo spares a redraw only while the parent passes the same array and the same callback; a
 * list built anew on each render defeats it.
 */
export const AutocompleteView = memo(function AutocompleteView({
  suggestions = [],
  onSelected,
}: AutocompleteViewProps) {
  const theme = useTheme();
  // The list ['able', 'about', 'above'] is drawn as about, able, above. A fourth word and later
  // ones are dropped.
  const [first, second, third] = suggestions;
  // An empty list removes the bar altogether, so it takes up no height.
  if (!first) return null;
  return (
    <View
      style={[styles.bar, { backgroundColor: theme.surfaceOnElevation, borderColor: theme.divider }]}
      {...leavesFocusAlone}
    >
      <Suggestion word={second} onSelected={onSelected} />
      <View style={[styles.divider, { backgroundColor: theme.divider }]} />
      <Suggestion word={first} onSelected={onSelected} isBest />
      <View style={[styles.divider, { backgroundColor: theme.divider }]} />
      <Suggestion word={third} onSelected={onSelected} />
    </View>
  );
});

interface SuggestionProps {
  word: string | undefined;
  onSelected: (word: string) => void;
  isBest?: boolean;
}

function Suggestion({ word, onSelected, isBest }: SuggestionProps) {
  const theme = useTheme();
  // The blank cell keeps its share of the width: with a single suggestion, the best word still
  // stands in the middle and not at the edge.
  if (!word) return <View style={styles.cell} />;
  return (
    <Press role="button" onPress={() => onSelected(word)} style={styles.cell}>
      <View style={[styles.word, isBest && { backgroundColor: theme.divider }]}>
        <Text
          numberOfLines={1}
          style={[isBest ? Typography.semiBold17_24 : Typography.regular17_24, { color: theme.textPrimary }]}
        >
          {word}
        </Text>
      </View>
    </Press>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', height: 50, borderTopWidth: StyleSheet.hairlineWidth },
  cell: { flex: 1, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center', padding: 6 },
  word: { flex: 1, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center', borderRadius: 12 },
  divider: { width: StyleSheet.hairlineWidth, height: 24 },
});
