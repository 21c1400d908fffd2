import { memo, useEffect, useEffectEvent, useRef } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, {
  Easing,
  useAnimatedProps,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';

interface CircularProgressProps {
  /** Where the arc ends up, from 0 to 100. A later change is shown at once. */
  progress: number;
  /** Where it starts when first shown. Negative: it doesn't move. */
  animateFromValue: number;
  /** In milliseconds. */
  duration: number;
  /** Outer diameter. */
  size: number;
  /** Thickness of the ring. */
  width: number;
  color: string;
  /** Of the track under the arc. */
  backgroundColor?: string;
  /** The arc turns this colour as it grows. */
  fullColor?: string;
  /** Fills the inside. */
  containerColor?: string;
  loop?: boolean;
  /** Not for a loop. */
  onAnimationComplete?: (finished: boolean) => void;
  style?: StyleProp<ViewStyle>;
}

const easeOutQuart = Easing.bezier(0.25, 1, 0.5, 1);
const AnimatedCircle = Animated.createAnimatedComponent(Circle);

/** A ring that fills clockwise, from its right. */
export const CircularProgress = memo(function CircularProgress(props: CircularProgressProps) {
  const { progress, animateFromValue, duration, size, width, color, fullColor, loop, style } = props;
  const { backgroundColor = 'none', containerColor = 'none', onAnimationComplete } = props;
  const isCalm = useReducedMotion();
  const value = useSharedValue(animateFromValue < 0 ? progress : animateFromValue);

  const isShown = useRef(false);
  const moveTo = useEffectEvent((target: number) => {
    const timing = { duration, easing: easeOutQuart };
    const onEnd = (finished = false) => {
      'worklet';
      if (onAnimationComplete) scheduleOnRN(onAnimationComplete, finished);
    };
    if (isShown.current || animateFromValue < 0) value.set(target);
    // A full ring would look finished.
    else if (loop && isCalm) value.set(target * 0.75);
    else value.set(loop ? withRepeat(withTiming(target, timing), -1) : withTiming(target, timing, onEnd));
    isShown.current = true;
  });
  useEffect(() => moveTo(progress), [progress]);

  const r = (size - width) / 2;
  const length = 2 * Math.PI * r;
  const ring = { cx: size / 2, cy: size / 2, r, strokeWidth: width, fill: 'none' };
  const arc = useAnimatedProps(() => ({ strokeDashoffset: length * (1 - value.get() / 100) }), [length, value]);
  const fullArc = useAnimatedProps(
    () => ({ strokeDashoffset: length * (1 - value.get() / 100), strokeOpacity: value.get() / 100 }),
    [length, value],
  );

  return (
    <Svg width={size} height={size} style={style} aria-hidden>
      <Circle {...ring} stroke={backgroundColor} fill={containerColor} />
      <AnimatedCircle {...ring} stroke={color} strokeDasharray={length} animatedProps={arc} />
      {fullColor ? (
        <AnimatedCircle {...ring} stroke={fullColor} strokeDasharray={length} animatedProps={fullArc} />
      ) : null}
    </Svg>
  );
});
