import { useEffect } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

/** How far a field's label has risen from the field (0) to above its text (1), and the room that the text makes for it. */
export function useFloatingLabel(hasLabel: boolean, hasText: boolean) {
  const progress = useSharedValue(hasLabel && hasText ? 1 : 0);
  useEffect(() => {
    progress.set(hasLabel ? withTiming(hasText ? 1 : 0, { duration: 100 }) : 0);
  }, [progress, hasLabel, hasText]);

  const aboveStyle = useAnimatedStyle(() => ({ height: 10 * progress.get() }), [progress]);
  const lineStyle = useAnimatedStyle(() => ({ marginBottom: -4 * progress.get() }), [progress]);
  return { progress, aboveStyle, lineStyle };
}

interface FloatingLabelProps {
  text: string;
  progress: SharedValue<number>;
  /** For text of several lines: the label lies on the first. */
  isAtTop?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

/** Silent: the text field itself has the label as its name. */
export function FloatingLabel({ text, progress, isAtTop = false, style, textStyle }: FloatingLabelProps) {
  const theme = useTheme();
  const width = useSharedValue(1);
  const height = useSharedValue(0);

  // Scales about a point on the left edge, two heights above the middle: the label rises and keeps its beginning. At four
  // fifths of its size it has room for more text.
  const labelStyle = useAnimatedStyle(() => {
    const risen = progress.get();
    const x = (risen * width.get()) / 2;
    const y = risen * 2 * height.get();
    return {
      // Until it has been measured a risen label would stand beside its place.
      width: risen > 0.5 ? '125%' : '100%',
      opacity: risen > 0 && height.get() === 0 ? 0 : interpolate(risen, [0, 0.5, 1], [1, 0.1, 1]),
      transform: [
        { translateX: -x },
        { translateY: -y },
        { scale: 1 - 0.2 * risen },
        { translateX: x },
        { translateY: y },
      ],
    };
  }, [progress, width, height]);

  return (
    <View style={[styles.layer, isAtTop ? null : styles.centred, style]} aria-hidden>
      <Animated.View
        style={labelStyle}
        onLayout={({ nativeEvent }) => {
          width.set(nativeEvent.layout.width);
          height.set(nativeEvent.layout.height);
        }}
      >
        <Text numberOfLines={1} style={[Typography.regular17_24, { color: theme.textSecondary }, textStyle]}>
          {text}
        </Text>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  centred: { justifyContent: 'center' },
});
