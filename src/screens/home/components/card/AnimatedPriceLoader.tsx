/*
 * Draws a clipped, rounded placeholder with a slanted band of light running across it endlessly;
 * the caller's style comes last, so it can set the height or override the box.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';
import { useEndlessMotion } from '@/ui/components/endlessMotion';
import { useTheme } from '@/ui/theme/ThemeProvider';

/**
 * The bar rests at left 160 / 2 - 80 / 2 = 40, so the sweep carries its left edge from -120 to
 * 200. Both ends lie outside the box, which hides the jump back.
 */
const WIDTH = 160;
const BAR_WIDTH = 80;

// Each sweep takes 2000 ms and is followed by a rest of 100.
const sweep = {
  from: { transform: [{ translateX: -WIDTH }, { rotate: '20deg' }] },
  '95.24%': { transform: [{ translateX: WIDTH }, { rotate: '20deg' }] },
  to: { transform: [{ translateX: WIDTH }, { rotate: '20deg' }] },
};

/** Stands over an amount that isn't known yet. */
export function AnimatedPriceLoader({ style }: { style?: StyleProp<ViewStyle> }) {
  const theme = useTheme();
  // 95.24% of 2100 ms is the 2000 ms of travel.
  const motion = useEndlessMotion(sweep, 2100);
  return (
    <View style={[styles.box, { backgroundColor: theme.surfaceOnDark }, style]} role="progressbar">
      <Animated.View
        style={[styles.bar, motion && { ...motion, animationTimingFunction: cubicBezier(0.8, 0.6, 0.4, 0.1) }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { width: WIDTH, borderRadius: 12, overflow: 'hidden' },
  bar: {
    position: 'absolute',
    top: -20,
    bottom: -20,
    left: WIDTH / 2 - BAR_WIDTH / 2,
    width: BAR_WIDTH,
    backgroundImage: 'linear-gradient(90deg, rgba(255, 255, 255, 0), rgba(255, 255, 255, 0.3), rgba(255, 255, 255, 0))',
  },
});
