/*
 * Two signs of waiting, both driven by keyframes handed to `useEndlessMotion`: a row of three dots
 * that light up in turn, and a single dot that swells and fades. Both are announced to screen
 * readers as a progress bar.
 */
import { StyleSheet, View } from 'react-native';
import Animated, { type CSSAnimationKeyframes, cubicBezier } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { useEndlessMotion } from '@/ui/components/endlessMotion';
import { useTheme } from '@/ui/theme/ThemeProvider';

/**
 * It starts and ends at the same opacity, so the repeat shows no jump.
 */
const glow: CSSAnimationKeyframes = { from: { opacity: 0.3 }, '50%': { opacity: 1 }, to: { opacity: 0.3 } };

/** Three dots inside an answer that is being thought of. */
export function MessageLoader() {
  const backgroundColor = useTheme().textPrimary;
  // With 1200 ms a round and delays of 0, 200 and 400, the dots first peak at 600, 800 and 1000
  // ms. Without a motion they rest at the opacity of 0.3 from the styles.
  const motion = useEndlessMotion(glow, 1200);
  return (
    <View role="progressbar" aria-label={t('common.loading')} style={styles.loader}>
      {[0, 200, 400].map((animationDelay) => (
        <Animated.View
          key={animationDelay}
          style={[styles.dot, { backgroundColor }, motion && { ...motion, animationDelay }]}
        />
      ))}
    </View>
  );
}

/**
 * Shared by the first and the last keyframe, so that one round runs into the next.
 */
const small = { opacity: 0.3, transform: [{ scale: 1 }] };
// The curves are the quadratic ones, out and in.
const pulse: CSSAnimationKeyframes = {
  from: { ...small, animationTimingFunction: cubicBezier(0.5, 1, 0.89, 1) },
  '50%': { opacity: 1, transform: [{ scale: 1.2 }], animationTimingFunction: cubicBezier(0.11, 0, 0.5, 0) },
  to: small,
};

/** Stands for an answer that hasn't begun. */
export function PulsingDot({ color = '#007AFF', size = 8 }: { color?: string; size?: number }) {
  const motion = useEndlessMotion(pulse, 1600);
  const circle = { width: size, height: size, borderRadius: size / 2, backgroundColor: color };
  return <Animated.View role="progressbar" aria-label={t('common.loading')} style={[circle, motion]} />;
}

const styles = StyleSheet.create({
  loader: { flexDirection: 'row', padding: 4 },
  dot: { width: 4, height: 4, marginHorizontal: 2, borderRadius: 2, opacity: 0.3 },
});
