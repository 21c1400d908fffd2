/*
 * Draws a placeholder block and moves a band of light across it without end. The block clips its
 * content, and the band is a gradient strip that slides from left to right inside it. When
 * `useEndlessMotion` gives no motion, the plain block remains.
 */
import { memo, useId } from 'react';
import { type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { useTheme } from '../theme/ThemeProvider';
import { useEndlessMotion } from './endlessMotion';

interface AnimatedSkeletonProps {
  /** Fills its parent when absent. */
  width?: number;
  height?: number;
  /** Of one sweep, in milliseconds. */
  duration?: number;
  style?: StyleProp<ViewStyle>;
}

/** A shimmering block in place of a value that is being loaded. */
export const AnimatedSkeleton = memo(function AnimatedSkeleton(props: AnimatedSkeletonProps) {
  const { width, height = 20, duration = 1500, style } = props;
  const theme = useTheme();
  const isDark = theme.style === 'dark';
  // The strip is as wide as the window, not the block. At 390 it travels from -390 to 390, so at
  // both ends it lies outside a block that is no wider than the window, and the restart can't be
  // seen. It also gives blocks of different widths the same speed.
  const window = useWindowDimensions().width;
  const sweep = useEndlessMotion(
    { from: { transform: [{ translateX: -window }] }, to: { transform: [{ translateX: window }] } },
    duration,
  );

  return (
    <View
      style={[
        styles.block,
        { width, height, backgroundColor: isDark ? theme.surfaceOnElevation : theme.divider },
        width === undefined && styles.wide,
        style,
      ]}
      aria-hidden
    >
      {sweep ? (
        <Animated.View style={[styles.strip, { width: window }, sweep]}>
          <Highlight edge={isDark ? 0 : 1} color={theme.divider} opacity={isDark ? 0.1 : 0.6} />
        </Animated.View>
      ) : null}
    </View>
  );
});

interface HighlightProps {
  color: string;
  /**
   * Opacity of the gradient at both ends. In the light theme it is 1 in the block's own colour, so
   * the strip's ends blend in; in the dark theme it is 0 and the block shows through.
   */
  edge: number;
  opacity: number;
}

function Highlight({ color, edge, opacity }: HighlightProps) {
  // On the web, gradient ids are shared by the whole page, so each skeleton needs its own or it
  // could take another's colours.
  const id = useId();
  return (
    <Svg width="100%" height="100%">
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="1" y2="0">
          <Stop offset="0" stopColor={color} stopOpacity={edge} />
          <Stop offset="0.5" stopColor="white" stopOpacity={opacity} />
          <Stop offset="1" stopColor={color} stopOpacity={edge} />
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}

const styles = StyleSheet.create({
  block: { borderRadius: 10, overflow: 'hidden' },
  wide: { width: '100%', flexShrink: 1 },
  strip: { position: 'absolute', top: 0, bottom: 0, left: 0 },
});
