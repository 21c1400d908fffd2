/*
 * Draws a pill-shaped, pressable label. The press-in and press-out events from `Press` go to
 * `useAnimatedPressedInOut`, whose style is laid on the inner view, while `Press` itself keeps the
 * touch handling, the role and the focus ring.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { centredLine } from '../theme/centredLine';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { Press } from './Press';
import { useAnimatedPressedInOut } from './useAnimatedPressedInOut';

interface PressableChipProps {
  text: string;
  onPress?: () => void;
  /** For one chip of several, of which one is chosen. */
  selected?: boolean;
  /**
   * Goes to the inner view, not to `Press`, and sits before the animated style, which wins where
   * both set the same key.
   */
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

export const PressableChip = memo(function PressableChip(props: PressableChipProps) {
  const { text, onPress, selected, style, textStyle } = props;
  const theme = useTheme();
  const { animatedStyle, onPressIn, onPressOut } = useAnimatedPressedInOut();
  // `selected={false}` still makes a tab, one that isn't chosen; only leaving it out makes a plain
  // button.
  return (
    <Press
      role={selected === undefined ? 'button' : 'tab'}
      selected={selected}
      onPress={onPress}
      onPressIn={onPressIn}
      onPressOut={onPressOut}
      hitSlop={4}
      style={styles.ring}
    >
      <Animated.View style={[styles.chip, style, animatedStyle]}>
        <Text style={[Typography.medium15_20, centredLine, styles.text, { color: theme.textPrimary }, textStyle]}>
          {text}
        </Text>
      </Animated.View>
    </Press>
  );
});

const styles = StyleSheet.create({
  ring: { borderRadius: 100 },
  chip: {
    height: 32,
    paddingHorizontal: 16,
    paddingVertical: 6,
    borderRadius: 100,
    alignItems: 'center',
    justifyContent: 'center',
  },
  text: { textAlign: 'center' },
});
