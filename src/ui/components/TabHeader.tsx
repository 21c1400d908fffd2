/*
 * Draws the title row of a tab: one line of text in the middle, and an optional element laid over
 * the right end. The row starts below the top inset, which is a margin, so its background doesn't
 * reach up behind the status bar.
 */
import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { useStatusBarOnFocus } from './useStatusBarOnFocus';

interface TabHeaderProps {
  title: string;
  rightAction?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/**
 * `memo` compares props by identity, so a `rightAction` or `style` built anew by the parent draws
 * the header again.
 */
export const TabHeader = memo(function TabHeader({ title, rightAction, style }: TabHeaderProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  useStatusBarOnFocus();
  return (
    <View style={[styles.row, { marginTop: insets.top, backgroundColor: theme.backgroundPrimary }, style]}>
      <Text
        role="heading"
        numberOfLines={1}
        style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}
      >
        {title}
      </Text>
      {rightAction ? <View style={styles.right}>{rightAction}</View> : null}
    </View>
  );
});

/**
 * `right` is out of the flow, so the title stays centred whatever the action's width.
 */
const styles = StyleSheet.create({
  row: { height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { textAlign: 'center' },
  right: { position: 'absolute', right: 16, top: 0, bottom: 0, justifyContent: 'center' },
});
