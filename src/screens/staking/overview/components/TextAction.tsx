/*
 * Draws a pressable text in the accent colour, wrapping to two lines at most before it is cut off.
 */
import { StyleSheet, Text } from 'react-native';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** At the right end of a title. */
export function TextAction({ title, onPress }: { title: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Press role="button" onPress={onPress} style={styles.press}>
      <Text numberOfLines={2} style={[Typography.medium15_20, styles.text, { color: theme.accent }]}>
        {title}
      </Text>
    </Press>
  );
}

/**
 * The width limit leaves more than half of the line to the title beside it.
 */
const styles = StyleSheet.create({ press: { maxWidth: '45%' }, text: { textAlign: 'right' } });
