import { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

/** Dims and grows an element slightly as `progress` goes from 0 to 1. */
export const usePulsatingStyle = (progress: SharedValue<number>) =>
  useAnimatedStyle(() => {
    const part = Math.min(1, Math.max(0, progress.get()));
    return { opacity: 1 - 0.15 * part, transform: [{ scale: 1 + 0.005 * part }] };
  }, [progress]);
