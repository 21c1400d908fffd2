/*
 * Draws a small pill with the word SPAM, its background and text both taken from the theme's
 * inverted colours.
 */
import { StyleSheet, Text, View } from 'react-native';
import { centredLine } from '../theme/centredLine';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** The same word in every language. */
export function SpamLabel() {
  const theme = useTheme();
  return (
    <View style={[styles.pill, { backgroundColor: theme.backgroundPrimaryInverted }]}>
      <Text style={[Typography.medium10_12, centredLine, { color: theme.textPrimaryInverted }]}>SPAM</Text>
    </View>
  );
}

/**
 * The radius is far more than half the height of 15, so the ends are fully round.
 */
const styles = StyleSheet.create({
  pill: { height: 15, borderRadius: 100, paddingHorizontal: 5, marginLeft: 10, justifyContent: 'center' },
});
