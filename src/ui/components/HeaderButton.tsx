/*
 * Puts the header's icons on a 32 by 32 circle in the theme's colour and makes that circle the
 * button. The caller gives the icon, the name and the handler.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';
import { Press } from './Press';

interface HeaderButtonProps {
  label: string;
  onPress: () => void;
  /**
   * Applied last, so it can override the circle's size and colour.
   */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** The circle behind the icons of a screen's header. */
export function HeaderButton({ label, onPress, style, children }: HeaderButtonProps) {
  const theme = useTheme();
  return (
    <Press
      role="button"
      label={label}
      onPress={onPress}
      style={[styles.circle, { backgroundColor: theme.surfaceOnElevation }, style]}
    >
      {children}
    </Press>
  );
}

const styles = StyleSheet.create({
  circle: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
});
