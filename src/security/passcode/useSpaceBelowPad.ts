import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** For a pad that has the whole screen. A small phone has no room to give away. */
export function useSpaceBelowPad(): number {
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  return bottom || (height < 700 ? 16 : 120);
}
