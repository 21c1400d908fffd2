/*
 * Draws a pressable row: the texts take the free width and the picture keeps its fixed square.
 * Colours come from the theme, and the caller's `style` is merged last, so it can override the
 * card's own values.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface ProductBannerProps {
  title: string;
  /**
   * Undefined or empty, it leaves out the whole second text, so no gap remains under the title.
   */
  subtitle?: string;
  /** A square of `ILLUSTRATION_SIZE`. */
  illustration?: ReactNode;
  /** The illustration stands on the left. */
  reverse?: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  /**
   * Applied to the picture's frame only together with `reverse`.
   */
  illustrationStyle?: StyleProp<ViewStyle>;
}

/**
 * Fills the card's minimum height exactly: 74 plus twice the padding of 16 is 106. Change the
 * three together.
 */
export const ILLUSTRATION_SIZE = 74;

/** A plain card that offers one thing. */
export function ProductBanner(props: ProductBannerProps) {
  const { title, subtitle, illustration, reverse, onPress, style, illustrationStyle } = props;
  const theme = useTheme();
  return (
    <Press
      role="button"
      onPress={onPress}
      style={[styles.card, reverse && styles.reversed, { backgroundColor: theme.surfaceOnBg }, style]}
    >
      <View style={styles.texts}>
        <Text numberOfLines={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
          {title}
        </Text>
        {subtitle ? (
          <Text numberOfLines={2} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      {illustration ? <View style={[styles.picture, reverse && illustrationStyle]}>{illustration}</View> : null}
    </Press>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 16, minHeight: 106, padding: 16, borderRadius: 20 },
  reversed: { flexDirection: 'row-reverse' },
  texts: { flex: 1, gap: 2 },
  picture: { width: ILLUSTRATION_SIZE, height: ILLUSTRATION_SIZE, borderRadius: 16, overflow: 'hidden' },
});
