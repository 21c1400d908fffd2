import { memo, useEffect } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, {
  Easing,
  useAnimatedProps,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { fullTurn, useEndlessMotion } from './endlessMotion';

interface CircularProgressProps {
  /** The circle's diameter. */
  size: number;
  strokeWidth?: number;
  color?: string;
  /** The part of the outline that is drawn, from 0 to 1. */
  progress?: number;
  /** Draws and erases the outline for ever, unless `progress` says how much of it there is. */
  reverse?: boolean;
  infiniteRotate?: boolean;
  /** Colour of a full circle underneath. */
  backdropColor?: string;
  style?: StyleProp<ViewStyle>;
}

// A circle's outline begins at its right, and the part that is drawn ends there.
const clockwiseFromTop = { transform: [{ rotate: '-90deg' }, { scaleY: -1 }] };

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

export const ReAnimatedCircularProgress = memo(function ReAnimatedCircularProgress(props: CircularProgressProps) {
  const { size, strokeWidth, color = '#82CD47', progress, reverse, infiniteRotate, backdropColor, style } = props;
  const canvas = size + (strokeWidth || 2);
  const centre = (size + (strokeWidth || 1.5)) / 2;
  const length = Math.PI * size;

  // The dash covers the whole outline. Moved by its length either way, it is out of sight.
  const offset = useSharedValue(progress === undefined ? 1 : progress - 1);
  const sweeps = reverse && !infiniteRotate && progress === undefined;
  const isCalm = useReducedMotion();
  useEffect(() => {
    if (progress !== undefined) {
      offset.set(withSpring(progress - 1, { duration: 500 }));
    } else if (sweeps && isCalm) {
      offset.set(-0.25);
    } else if (sweeps) {
      offset.set(withRepeat(withTiming(0, { duration: 2000, easing: Easing.bezier(0.25, 1, 0.5, 1) }), -1, true));
    }
  }, [offset, progress, sweeps, isCalm]);
  const arcProps = useAnimatedProps(() => ({ strokeDashoffset: length * offset.get() }), [length, offset]);

  const turning = useEndlessMotion(fullTurn, 1500);
  const outline = { cx: centre, cy: centre, r: size / 2, strokeWidth: strokeWidth ?? 1.5, fill: 'none' };

  return (
    <Animated.View
      style={[
        { width: canvas + 2, height: canvas + 2, alignItems: 'center', justifyContent: 'center' },
        infiniteRotate && turning,
        style,
      ]}
      aria-hidden
    >
      <Svg width={canvas} height={canvas} style={clockwiseFromTop}>
        {backdropColor ? <Circle {...outline} stroke={backdropColor} /> : null}
        <AnimatedCircle
          {...outline}
          stroke={color}
          strokeLinecap="round"
          strokeDasharray={length}
          animatedProps={arcProps}
        />
      </Svg>
    </Animated.View>
  );
});
