/*
 * Wraps rows in one rounded, padded card in the theme's colour.
 */
import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTheme } from '../theme/ThemeProvider';

interface ItemGroupProps {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export const ItemGroup = memo(function ItemGroup({ style, children }: ItemGroupProps) {
  const theme = useTheme();
  return <View style={[styles.box, { backgroundColor: theme.surfaceOnElevation }, style]}>{children}</View>;
});

/**
 * Clipping keeps the rows' backgrounds within the round corners; it also cuts whatever a row draws
 * outside the card.
 */
const styles = StyleSheet.create({
  box: { borderRadius: 20, overflow: 'hidden', paddingHorizontal: 10, paddingVertical: 20 },
});
