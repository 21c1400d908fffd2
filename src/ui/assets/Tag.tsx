/*
 * Draws a short text in a small rounded chip with a muted background.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { Theme } from '../theme/palettes';
import { Typography } from '../theme/typography';

/** A chip after a name. */
export function Tag({ tag, theme }: { tag: string; theme: Theme }) {
  return (
    <View style={[styles.chip, { backgroundColor: theme.divider }]}>
      <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{tag}</Text>
    </View>
  );
}

/**
 * The chip brings its own left margin, so a name without a tag has no gap after it.
 */
const styles = StyleSheet.create({
  chip: { marginLeft: 6, paddingHorizontal: 6, paddingVertical: 1, borderRadius: 10 },
});
