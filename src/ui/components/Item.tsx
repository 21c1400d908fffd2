/*
 * Draws a row 44 high with a title and an optional value at its end. Whether it has a handler
 * decides both its element and the title's default colour.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';
import { Press } from './Press';

interface ItemProps {
  title: string;
  hint?: string;
  /** Without it the row only shows its value. */
  onPress?: () => void;
  /**
   * Wins over both defaults: the accent for a row that can be pressed, the primary text colour for
   * one that can't.
   */
  textColor?: string;
  backgroundColor?: string;
}

export const Item = memo(function Item({ title, hint, onPress, textColor, backgroundColor }: ItemProps) {
  const theme = useTheme();
  const style = [styles.row, { backgroundColor: backgroundColor ?? theme.surfaceOnBg }];
  const content = (
    <>
      <Text style={[styles.title, { color: textColor ?? (onPress ? theme.accent : theme.textPrimary) }]}>{title}</Text>
      {hint ? <Text style={[styles.hint, { color: theme.textSecondary }]}>{hint}</Text> : null}
    </>
  );
  // A plain view, so that a row with nothing to do isn't presented as a button.
  if (!onPress) return <View style={style}>{content}</View>;
  return (
    <Press role="button" onPress={onPress} pressedStyle={{ backgroundColor: theme.backgroundPrimary }} style={style}>
      {content}
    </Press>
  );
});

/**
 * The negative offset draws the focus outline inside the row, where a clipping parent can't cut it
 * off.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', height: 44, paddingHorizontal: 16, outlineOffset: -2 },
  title: { flexGrow: 1, flexShrink: 1, fontSize: 18, lineHeight: 24 },
  hint: { marginLeft: 8, fontSize: 17, lineHeight: 24 },
});
