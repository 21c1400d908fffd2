import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

/** Lets an element shrink slightly while the pressable around it is pressed. */
export function useAnimatedPressedInOut() {
  const scale = useSharedValue(1);
  const animatedStyle = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }), [scale]);
  return {
    animatedStyle,
    onPressIn: () => scale.set(withTiming(0.99, { duration: 100 })),
    onPressOut: () => scale.set(withTiming(1, { duration: 100 })),
  };
}
