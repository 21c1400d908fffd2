/*
 * Draws a row with an icon and a title at the start and a switch mark at the end, all inside one
 * pressable. The owner holds the value and passes it down again after a change.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { isAndroid } from '@/platform/os';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { LeftIcon, type LeftIconProps } from './LeftIcon';
import { Press } from './Press';
import { SwitchMark } from './SwitchMark';

interface ItemSwitchProps extends LeftIconProps {
  title: string;
  value: boolean;
  /**
   * Gets the opposite of the `value` last drawn. If the owner doesn't pass that back, the switch
   * stays as it was.
   */
  onChange: (value: boolean) => void;
  /**
   * Goes to both the pressable and the mark. The row as a whole is dimmed only on Android.
   */
  disabled?: boolean;
  titleStyle?: StyleProp<TextStyle>;
  style?: StyleProp<ViewStyle>;
}

/** A row that is one switch, wherever it is pressed. It shows `value` and changes nothing by itself. */
export const ItemSwitch = memo(function ItemSwitch(props: ItemSwitchProps) {
  const { title, value, onChange, disabled, leftIcon, leftIconComponent, titleStyle, style } = props;
  const theme = useTheme();
  return (
    <Press
      role="switch"
      checked={value}
      disabled={disabled}
      onPress={() => onChange(!value)}
      pressedStyle={null}
      style={[styles.row, disabled && isAndroid && styles.disabled, style]}
    >
      <View style={styles.left}>
        <LeftIcon leftIcon={leftIcon} leftIconComponent={leftIconComponent} />
        <Text style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }, titleStyle]}>{title}</Text>
      </View>
      <SwitchMark value={value} disabled={disabled} />
    </Press>
  );
});

/**
 * The padding leaves 32 of the minimum height for content, so a 24 high icon fits, and a taller
 * title makes the row grow. The title may shrink and wrap, which keeps the mark in the row.
 */
const styles = StyleSheet.create({
  row: {
    flexGrow: 1,
    minHeight: 72,
    padding: 20,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    outlineOffset: -2,
    borderRadius: 20,
  },
  disabled: { opacity: 0.8 },
  left: { flexShrink: 1, flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1, marginRight: 4 },
});
