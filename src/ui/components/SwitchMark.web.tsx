/*
 * Draws a switch out of two plain views. `value` picks the track's colour and the knob's shift,
 * and a CSS transition on the transform makes the knob slide. Neither view handles a press or
 * takes the focus.
 */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useTheme } from '../theme/ThemeProvider';
import type { SwitchMarkProps } from './SwitchMark';

/** Drawn: the browser toolkit's switch is a control of its own, which the keyboard would stop at once more. */
export function SwitchMark({ value, disabled }: SwitchMarkProps) {
  const theme = useTheme();
  return (
    <View
      style={[
        styles.track,
        { backgroundColor: value ? theme.accentDisabled : theme.divider },
        disabled && styles.disabled,
      ]}
    >
      <Animated.View style={[styles.knob, slide, { transform: [{ translateX: value ? 20 : 0 }] }]} />
    </View>
  );
}

const slide = { transitionProperty: 'transform', transitionDuration: 150 } as const;

/**
 * The knob's shift of 20 follows from these sizes: 51 less 2 of padding at either end and 27 of
 * knob. A change to one has to reach the shift too.
 */
const styles = StyleSheet.create({
  track: { width: 51, height: 31, borderRadius: 16, padding: 2 },
  disabled: { opacity: 0.6 },
  knob: {
    width: 27,
    height: 27,
    borderRadius: 14,
    backgroundColor: 'white',
    boxShadow: '0 1px 3px rgba(0, 0, 0, 0.25)',
  },
});
