import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { FadeInDown, FadeOutUp } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** The title above transfers that are under way. */
export function PendingBlock({ children }: { children: ReactNode }) {
  const theme = useTheme();
  return (
    <View style={styles.block}>
      <Animated.Text
        role="heading"
        entering={FadeInDown}
        exiting={FadeOutUp}
        style={[Typography.semiBold20_28, { color: theme.textPrimary }]}
      >
        {t('wallet.pendingTransactions')}
      </Animated.Text>
      {children}
    </View>
  );
}

interface PendingGroupProps {
  isOnCard: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Holds their rows. */
export function PendingGroup({ isOnCard, style, children }: PendingGroupProps) {
  const theme = useTheme();
  return <View style={[styles.group, isOnCard && { backgroundColor: theme.surfaceOnBg }, style]}>{children}</View>;
}

const styles = StyleSheet.create({
  block: { paddingHorizontal: 16, gap: 8 },
  group: { borderRadius: 20, overflow: 'hidden' },
});
