/*
 * A rounded, padded box in the theme's raised surface colour.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';

export function SectionCard({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  const theme = useTheme();
  // The caller's style comes last, so it can override the padding, the corners and even the
  // background.
  return <View style={[styles.card, { backgroundColor: theme.surfaceOnElevation }, style]}>{children}</View>;
}

const styles = StyleSheet.create({ card: { borderRadius: 20, padding: 20 } });
