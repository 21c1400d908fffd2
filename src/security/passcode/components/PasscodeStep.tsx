/*
 * Animates one dot of the code row by three shared values. `gather` blends between the dot's place
 * in the row (0) and its place on a circle (1), `rotation` turns that circle, and `scale` makes
 * the pop. Effects start the animations when the props change, and the animated style joins the
 * three into one transform.
 */
import { memo, useEffect } from 'react';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface PasscodeStepProps {
  dotSize: number;
  error: boolean;
  index: number;
  passLen: number;
  isLoading: boolean;
  totalSteps: number;
}

const margin = 11;
const orbitRadius = 25;
const { PI } = Math;

/** Where on the circle each dot joins in, so that none crosses another's way. */
const startAngles: Readonly<Record<number, readonly number[]>> = {
  4: [(-3 * PI) / 4, (3 * PI) / 4, PI / 4, -PI / 4],
  6: [(-2 * PI) / 3, PI, (2 * PI) / 3, PI / 3, 0, -PI / 3],
};

/** One digit's dot. It pops when its digit comes, and circles with the others while the code is looked at. */
export const PasscodeStep = memo(function PasscodeStep(props: PasscodeStepProps) {
  const { dotSize, error, index, passLen, isLoading, totalSteps } = props;
  const theme = useTheme();
  const scale = useSharedValue(1);
  const gather = useSharedValue(0);
  const rotation = useSharedValue(0);

  // Rotation is put back to 0 before it repeats without end, so a new round begins at the start
  // angles even if the last unwinding was cut short. When loading ends, the new timing replaces
  // the endless one and the dot returns to its row.
  useEffect(() => {
    if (isLoading) {
      gather.set(withTiming(1, { duration: 300 }));
      rotation.set(0);
      rotation.set(withRepeat(withTiming(2 * PI, { duration: 1200, easing: Easing.linear }), -1));
    } else {
      gather.set(withTiming(0, { duration: 400 }));
      rotation.set(withTiming(0, { duration: 400 }));
    }
  }, [gather, rotation, isLoading]);

  // With `passLen` 3 this is the dot at index 2. Deleting a digit makes the dot before it the
  // newest, so that one pops too.
  const isNewest = index === passLen - 1 && !error && !isLoading;
  useEffect(() => {
    const small = withTiming(1, { duration: 100 });
    scale.set(isNewest ? withSequence(withSpring(1.4, pop), small) : small);
  }, [scale, isNewest]);

  // With a dot of 10 and margins of 11, the dots stand 32 apart. The first of four lies at (0 -
  // 1.5) * 32 = -48.
  const fromMiddle = (index - (totalSteps - 1) / 2) * (dotSize + 2 * margin);
  // Lengths without a table entry spread evenly from the top of the circle.
  const startAngle = startAngles[totalSteps]?.[index] ?? -PI / 2 + (index * 2 * PI) / totalSteps;
  // The dot is laid out in its row, so its own offset has to be taken off. At `gather` 1 the first
  // of four moves by 25 * cos(-3π/4) + 48, about 30, which puts it about 18 left of the middle.
  const moves = useAnimatedStyle(() => {
    const part = gather.get();
    const angle = rotation.get() + startAngle;
    return {
      transform: [
        { translateX: part * (orbitRadius * Math.cos(angle) - fromMiddle) },
        { translateY: part * orbitRadius * Math.sin(angle) },
        { scale: scale.get() },
      ],
    };
  }, [gather, rotation, scale, startAngle, fromMiddle]);

  // While loading, every dot counts as filled; an error's red goes before both other colours.
  const isFilled = isLoading || index < passLen;
  const backgroundColor = error ? theme.accentRed : isFilled ? theme.accent : theme.textSecondary;
  return (
    <Animated.View
      style={[
        { width: dotSize, height: dotSize, marginHorizontal: margin, borderRadius: dotSize / 2, backgroundColor },
        colourChanges,
        moves,
      ]}
    />
  );
});

const pop = { mass: 1, damping: 10, stiffness: 100 };

const colourChanges = { transitionProperty: 'backgroundColor', transitionDuration: 200 } as const;
