/*
 * Stacks a note, a title, a subtitle and a drawing in the middle of a page. The texts come ready
 * from the parent, and the window's size alone decides how large a drawing is asked for.
 */
import { memo } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { YieldingScene } from '@/ui/drawings/Scene';
import type { SceneName } from '@/ui/drawings/scenes';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

export interface SlideProps {
  upperNote: string;
  title: string;
  subtitle: string;
  illustration: SceneName;
}

/** One page of the welcome. */
export const Slide = memo(function Slide({ upperNote, title, subtitle, illustration }: SlideProps) {
  const theme = useTheme();
  const { width, height } = useWindowDimensions();
  // Above a height of 800 the drawing follows the width: 390 by 844 gives 390 - 64 = 326. At 800
  // or below it is 248, whatever the width, to leave the texts room.
  return (
    <View style={styles.page}>
      <Text style={[Typography.semiBold17_24, styles.text, { color: theme.textSecondary }]}>{upperNote}</Text>
      <Text role="heading" aria-level={2} style={[Typography.semiBold32_38, styles.text, { color: theme.textPrimary }]}>
        {title}
      </Text>
      <Text style={[Typography.regular17_24, styles.text, styles.subtitle, { color: theme.textSecondary }]}>
        {subtitle}
      </Text>
      <YieldingScene name={illustration} size={height > 800 ? width - 64 : 248} />
    </View>
  );
});

/**
 * The subtitle's minimum height keeps a short text from pulling the drawing up, so pages with
 * subtitles of different length line up better.
 */
const styles = StyleSheet.create({
  page: { flexGrow: 1, justifyContent: 'center', paddingHorizontal: 16, gap: 8 },
  text: centredText,
  subtitle: { minHeight: 72, marginBottom: 8 },
});
