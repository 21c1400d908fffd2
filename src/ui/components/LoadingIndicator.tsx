/*
 * Shows that something is loading, with either a spinner or a looping animation.
 */
import { memo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { sandClock } from '../animations/sandClock';
import { useTheme } from '../theme/ThemeProvider';
import { LottieAnimView } from './LottieAnimView';
import { Spinner } from './Spinner';

interface LoadingIndicatorProps {
  /** The platform's spinner in place of the large drawing. */
  simple?: boolean;
  /**
   * For the spinner only; the large drawing isn't given it.
   */
  color?: string;
  style?: StyleProp<ViewStyle>;
}

export const LoadingIndicator = memo(function LoadingIndicator({ simple, color, style }: LoadingIndicatorProps) {
  const theme = useTheme();
  if (simple) return <Spinner color={color ?? theme.accent} style={style} />;
  // `style` goes on a wrapper, so the drawing inside keeps its 140 by 140.
  return (
    <View style={style}>
      <LottieAnimView source={sandClock} style={{ width: 140, height: 140 }} autoPlay loop />
    </View>
  );
});
