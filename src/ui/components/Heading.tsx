/*
 * Sets a centred title with an optional text under it, both coloured by the theme.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { centredText } from '../theme/centredText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

interface HeadingProps {
  title: string;
  text?: string;
  /** 2 below a title. */
  level?: 1 | 2;
  style?: StyleProp<ViewStyle>;
}

/** What a screen is about, in large letters, and a sentence or two more. */
export function Heading({ title, text, level = 1, style }: HeadingProps) {
  const theme = useTheme();
  return (
    <View style={[styles.box, style]}>
      <Text
        role="heading"
        aria-level={level}
        style={[Typography.semiBold32_38, styles.text, { color: theme.textPrimary }]}
      >
        {title}
      </Text>
      {text ? <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>{text}</Text> : null}
    </View>
  );
}

/**
 * The gap lies between children, so a title without a text has no space left under it.
 */
const styles = StyleSheet.create({
  box: { gap: 12 },
  text: centredText,
});
