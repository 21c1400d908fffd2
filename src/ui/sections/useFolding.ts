import { useEffect } from 'react';
import type { ViewStyle } from 'react-native';
import { Easing, type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { isWeb } from '@/platform/os';

const fold = { duration: 300, easing: Easing.bezier(0.25, 0.1, 0.25, 1) };

/**
 * The one number that moves every part of a section: 0 folded, 1 unfolded. It follows `collapsed` from where it stands.
 */
export function useFolding(collapsed: boolean, start: 0 | 1): SharedValue<number> {
  const progress = useSharedValue<number>(start);
  useEffect(() => {
    progress.set(withTiming(collapsed ? 0 : 1, fold));
  }, [collapsed, progress]);
  return progress;
}

/** Where a measure stands on its way from the folded to the unfolded section. */
export function between(progress: number, folded: number, unfolded: number): number {
  'worklet';
  return folded + (unfolded - folded) * progress;
}

/**
 * Takes what nobody sees out of the reach of the keyboard and of screen readers too. A browser keeps it laid out
 * meanwhile, so that it is there at once when the section unfolds.
 */
export function unseen(isUnseen: boolean): ViewStyle {
  'worklet';
  if (isWeb) return { visibility: isUnseen ? 'hidden' : 'visible' } as ViewStyle;
  return { display: isUnseen ? 'none' : 'flex' };
}
