/*
 * Draws a tick box with its text, where a tap on either one toggles it. The tick changes at once
 * in local state, and `onToggle` then tells the caller the new value. A plain string makes the
 * whole row one control, while other content gets a separate box whose spoken label is gathered by
 * `plainText`.
 */
import { isValidElement, memo, type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { Press } from './Press';

interface CheckBoxProps {
  checked: boolean;
  /** A text, or text elements with links of their own. */
  text: ReactNode;
  onToggle: (checked: boolean) => void;
  /** A longer text shrinks. */
  numberOfLines?: number;
  style?: StyleProp<ViewStyle>;
}

/** Keeps its own state, and takes over `checked` whenever that changes. */
export const CheckBox = memo(function CheckBox(props: CheckBoxProps) {
  const { checked, text, onToggle, numberOfLines, style } = props;
  const theme = useTheme();
  const [isChecked, setChecked] = useState(checked);
  // The last `checked` that was taken over, kept so that a change by the caller can be told from
  // the user's own tap.
  const [given, setGiven] = useState(checked);
  // Setting state during render makes React render again before anything is shown, so no stale
  // tick appears. If the user ticks the box and the caller keeps passing false, `given` is still
  // equal to `checked` and the tick stays; only a changed prop overrides it.
  if (given !== checked) {
    setGiven(checked);
    setChecked(checked);
  }

  const toggle = () => {
    setChecked(!isChecked);
    onToggle(!isChecked);
  };

  const box = (
    <View style={[styles.box, isChecked ? { backgroundColor: theme.accent } : styles.empty]}>
      {isChecked ? <Icon name="check" size={20} color={theme.white} /> : null}
    </View>
  );
  // Without `numberOfLines` the text wraps at full size and doesn't shrink.
  const textProps = {
    numberOfLines,
    adjustsFontSizeToFit: numberOfLines !== undefined,
    style: [Typography.regular15_20, styles.text, { color: theme.textPrimary }],
  };

  if (typeof text === 'string') {
    return (
      <Press
        role="checkbox"
        checked={isChecked}
        onPress={toggle}
        pressedStyle={styles.pressed}
        style={[styles.row, style]}
      >
        {box}
        <Text {...textProps}>{text}</Text>
      </Press>
    );
  }
  // Links inside a checkbox could be neither heard nor reached, so they stand beside it.
  return (
    <View style={[styles.row, style]}>
      <Press
        role="checkbox"
        label={plainText(text)}
        checked={isChecked}
        onPress={toggle}
        hitSlop={{ top: 12, left: 12, bottom: 12, right: 16 }}
        pressedStyle={styles.pressed}
        style={styles.ring}
      >
        {box}
      </Press>
      <Text onPress={toggle} suppressHighlighting {...textProps}>
        {text}
      </Text>
    </View>
  );
});

function plainText(node: ReactNode): string {
  if (typeof node === 'string' || typeof node === 'number') return String(node);
  if (Array.isArray(node)) return node.map(plainText).join('');
  return isValidElement<{ children?: ReactNode }>(node) ? plainText(node.props.children) : '';
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  box: { width: 24, height: 24, borderRadius: 4, alignItems: 'center', justifyContent: 'center' },
  empty: { borderWidth: 2, borderColor: '#CBCBCB' },
  ring: { borderRadius: 4 },
  text: { flexShrink: 1, marginLeft: 16 },
  pressed: { opacity: 0.3 },
});
