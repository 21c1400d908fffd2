/*
 * Draws one pressable row: a title that fills the width, with an optional icon after it. The
 * caller picks the accessibility role, so the same row serves a sheet and a menu, and it holds no
 * state of its own.
 */
import { StyleSheet, Text } from 'react-native';
import { Press, type PressRole } from '../components/Press';
import { Icon } from '../icons/Icon';
import type { IconName } from '../icons/paths';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

interface ChoiceRowProps {
  role: PressRole;
  title: string;
  icon?: IconName;
  isDestructive?: boolean;
  onPress: () => void;
}

/** One choice of a sheet or a menu. */
export function ChoiceRow({ role, title, icon, isDestructive, onPress }: ChoiceRowProps) {
  const theme = useTheme();
  // Title and icon share this one colour, so a destructive row turns red as a whole.
  const color = isDestructive ? theme.accentRed : theme.textPrimary;
  return (
    <Press
      role={role}
      onPress={onPress}
      pressedStyle={{ backgroundColor: theme.surfaceOnElevation }}
      style={styles.row}
    >
      <Text style={[Typography.regular17_24, styles.title, { color }]}>{title}</Text>
      {icon ? <Icon name={icon} color={color} size={20} /> : null}
    </Press>
  );
}

/**
 * The negative `outlineOffset` draws the focus outline inside the row, where a clipping parent
 * can't cut it off.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 20,
    paddingVertical: 12,
    outlineOffset: -3,
  },
  title: { flex: 1 },
});
