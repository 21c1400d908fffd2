/*
 * Draws the frame that the cards in the list of pools share, leaving the rows to the caller.
 * `PoolsBlock` keeps `children` for the inner card and spreads its other props into the header, so
 * a new header prop needs no change there. The title is also the group's accessible label, which
 * ties the rows to it for screen readers.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface PoolsBlockProps {
  title: string;
  isBeta?: boolean;
  /**
   * Left out or empty, it takes up no line under the title.
   */
  description?: string;
  /** At the right of the title. */
  action?: ReactNode;
  children: ReactNode;
}

/** A card of the list of pools: its title, and its rows on an inner card. */
export function PoolsBlock({ children, ...header }: PoolsBlockProps) {
  const theme = useTheme();
  return (
    <View role="group" aria-label={header.title} style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}>
      <StakingPoolsHeader {...header} />
      <View style={[styles.rows, { backgroundColor: theme.backgroundPrimary }]}>{children}</View>
    </View>
  );
}

/**
 * The empty view between the badge and the action grows to fill the line, which pushes the action
 * to the right edge whether or not there is a badge.
 */
function StakingPoolsHeader({ title, isBeta, description, action }: Omit<PoolsBlockProps, 'children'>) {
  const theme = useTheme();
  return (
    <View style={styles.header}>
      <View style={styles.line}>
        <Text
          role="heading"
          aria-level={2}
          style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}
        >
          {title}
        </Text>
        {isBeta ? (
          <View style={[styles.beta, { backgroundColor: theme.accentBlue }]}>
            <Text style={[Typography.medium13_18, { color: theme.black }]}>Beta</Text>
          </View>
        ) : null}
        <View style={styles.space} />
        {action}
      </View>
      {description ? (
        <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>{description}</Text>
      ) : null}
    </View>
  );
}

/**
 * `flexShrink` on the title makes a long one wrap instead of pushing the badge and the action out
 * of the card.
 */
const styles = StyleSheet.create({
  card: { marginHorizontal: 16, marginBottom: 16, padding: 6, borderRadius: 20 },
  header: { gap: 2, paddingHorizontal: 14, paddingTop: 10, paddingBottom: 12 },
  // The action takes touches on some of the description.
  line: { flexDirection: 'row', alignItems: 'center', gap: 8, zIndex: 1 },
  title: { flexShrink: 1 },
  beta: { paddingHorizontal: 8, paddingVertical: 1, borderRadius: 10 },
  space: { flexGrow: 1 },
  rows: { borderRadius: 15 },
});
