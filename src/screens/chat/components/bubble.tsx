/*
 * The parts of a message: a row that puts it on the left for the bot or on the right for the user,
 * a coloured body, and a time. The row limits the width and the body fills it as far as its
 * content needs, so both must be given the same `isBot` and `isWide`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInDown, FadeOutDown, LinearTransition } from 'react-native-reanimated';
import { isWeb } from '@/platform/os';
import { formatTime } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

export const pressed = { opacity: 0.7 };

interface SideProps {
  isBot: boolean;
  /** Takes all the width that a message may have, whatever it holds. */
  isWide?: boolean;
  children: ReactNode;
}

/** A message's place in the list. */
export function BubbleRow({ isBot, isWide, children }: SideProps) {
  return (
    // A browser would stretch the letters of a growing answer.
    <Animated.View entering={FadeInDown} exiting={FadeOutDown} layout={isWeb ? undefined : LinearTransition}>
      <View style={[styles.row, isBot ? styles.left : styles.right, isWide && styles.wide]}>{children}</View>
    </Animated.View>
  );
}

export function BubbleBody({ isBot, isWide, children }: SideProps) {
  const theme = useTheme();
  // Applied after `styles.body`, so the corner at the speaker's side shrinks from 16 to 4 while
  // the other three stay round.
  const side = isBot
    ? { backgroundColor: theme.surfaceOnElevation, borderBottomLeftRadius: 4 }
    : { backgroundColor: theme.accent, borderBottomRightRadius: 4 };
  return <View style={[styles.body, side, isWide && styles.stretched]}>{children}</View>;
}

/** Empty for what is no time. */
export function BubbleTime({ ms }: { ms: number }) {
  // Takes milliseconds, whereas `formatTime` is given seconds.
  const color = useTheme().textSecondary;
  return <Text style={[Typography.regular13_18, { color }]}>{formatTime(ms / 1000)}</Text>;
}

/**
 * A wide message needs two styles: `wide` fixes the row at 80%, and `stretched` overrides the
 * row's `alignItems`, which would otherwise shrink the body to its content.
 */
const styles = StyleSheet.create({
  row: { maxWidth: '80%', marginVertical: 4, marginHorizontal: 16, gap: 2 },
  left: { alignSelf: 'flex-start', alignItems: 'flex-start' },
  right: { alignSelf: 'flex-end', alignItems: 'flex-end' },
  wide: { width: '80%' },
  stretched: { alignSelf: 'stretch' },
  body: {
    maxWidth: '100%',
    minWidth: 36,
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 16,
  },
});
