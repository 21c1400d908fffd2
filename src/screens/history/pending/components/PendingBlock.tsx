/*
 * Frames the transfers under way: one component sets a heading above whatever it is given, the
 * other wraps the rows in a rounded group. The group goes inside the block as its children, and
 * when those are null the heading goes with them.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { FadeInDown, LayoutAnimationConfig } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { Places } from '@/ui/sections/Places';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** The title above transfers that are under way, while there are any. Title and rows come and go as one. */
export function PendingBlock({ children }: { children: ReactNode }) {
  const theme = useTheme();
  // The block fades in as a whole, so skipEntering holds back the rows' own entrance while it
  // mounts. A row added to a standing block still fades in by itself.
  return (
    <Places entering={FadeInDown} gap={24}>
      {children ? (
        <View style={styles.block}>
          <Text role="heading" aria-level={2} style={[Typography.semiBold20_28, { color: theme.textPrimary }]}>
            {t('wallet.pendingTransactions')}
          </Text>
          <LayoutAnimationConfig skipEntering>{children}</LayoutAnimationConfig>
        </View>
      ) : null}
    </Places>
  );
}

interface PendingGroupProps {
  /**
   * Fills the group with the card colour. Otherwise it has no fill, and the screen behind shows
   * through.
   */
  isOnCard: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Holds their rows. */
export function PendingGroup({ isOnCard, style, children }: PendingGroupProps) {
  const theme = useTheme();
  return (
    <View style={[styles.group, isOnCard && { backgroundColor: theme.surfaceOnBg }, style]}>
      <Places>{children}</Places>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { paddingHorizontal: 16, gap: 8 },
  group: { borderRadius: 20, overflow: 'hidden' },
});
