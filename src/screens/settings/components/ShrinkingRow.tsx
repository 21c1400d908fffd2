/*
 * Wraps a `Press` around an animated view: the handlers from `useAnimatedPressedInOut` sit on the
 * outer part, and the style they drive sits on the inner one.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { Press, type PressProps } from '@/ui/components/Press';
import { useAnimatedPressedInOut } from '@/ui/components/useAnimatedPressedInOut';

interface ShrinkingRowProps extends Pick<PressProps, 'role' | 'checked' | 'onPress' | 'children'> {
  style?: StyleProp<ViewStyle>;
}

/** A row that gives way a little under the finger. */
export function ShrinkingRow({ style, children, ...press }: ShrinkingRowProps) {
  const { animatedStyle, onPressIn, onPressOut } = useAnimatedPressedInOut();
  // Later styles win: `style` may override the row's layout, and the animation overrides both.
  return (
    <Press {...press} onPressIn={onPressIn} onPressOut={onPressOut} pressedStyle={null} style={focusRing}>
      <Animated.View style={[row, style, animatedStyle]}>{children}</Animated.View>
    </Press>
  );
}

/**
 * The negative offset draws the outline inside the row's edge, where a clipping parent can't cut
 * it off.
 */
const focusRing = { borderRadius: 20, outlineOffset: -2 };
const row = { flexDirection: 'row', alignItems: 'center', gap: 12 } as const;
