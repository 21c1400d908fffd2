import { NotificationFeedbackType, notificationAsync } from 'expo-haptics';
import { useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';

/** Shakes the head at something wrong: the style for what shakes, and the start of it. */
export function useShake() {
  const x = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: x.get() }] }), [x]);
  const shake = () => {
    x.set(withSequence(...[-10, 10, -10, 0].map((to) => withTiming(to, { duration: 30 }))));
    notificationAsync(NotificationFeedbackType.Error).catch(() => {});
  };
  return [style, shake] as const;
}
