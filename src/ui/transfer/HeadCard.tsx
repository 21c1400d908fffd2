/*
 * Draws the head of a transfer: an avatar over a coloured band, a title, and the amounts passed in
 * as children. The amounts are meant to be built from the two smaller components here, one for a
 * sum with its scam warning and one for its worth in fiat. Signs are put in front of the text as
 * given and are never derived from the amount.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ItemGroup } from '../components/ItemGroup';
import { PerfText } from '../components/PerfText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { useFiatText } from './amounts';
import { ScamMark } from './rows';

/**
 * The band behind the avatar takes its height from this too, so a change here moves its lower
 * edge.
 */
export const HEAD_AVATAR_SIZE = 68;

interface HeadCardProps {
  avatar: ReactNode;
  title: string;
  /** 1 where the screen has no other title. */
  level?: 1 | 2;
  /** Below the title. */
  subtitle?: ReactNode;
  /** The amounts. */
  children: ReactNode;
}

/** The first card of a transfer, before it is signed and afterwards. */
export function HeadCard({ avatar, title, level = 2, subtitle, children }: HeadCardProps) {
  const theme = useTheme();
  // The band comes before the avatar so that it is painted behind it, and being absolute it takes
  // no room in the column.
  return (
    <ItemGroup style={styles.group}>
      <View style={[styles.band, { backgroundColor: theme.divider }]} />
      {avatar}
      <Text
        role="heading"
        aria-level={level}
        numberOfLines={1}
        style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}
      >
        {title}
      </Text>
      {subtitle}
      <View style={styles.amounts}>{children}</View>
    </ItemGroup>
  );
}

export type Sign = '+' | '-';

interface HeadAmountProps {
  sign?: Sign;
  color?: string;
  /** One of many. */
  isSmall?: boolean;
  /** The warning stays in sight, however long the rest is. */
  isScam?: boolean;
  children: ReactNode;
}

/**
 * A scam amount ignores `color` and is drawn in the primary text colour, its mark included.
 */
export function HeadAmount({ sign, color, isSmall, isScam, children }: HeadAmountProps) {
  const theme = useTheme();
  const type = isSmall ? Typography.semiBold17_24 : Typography.semiBold27_32;
  // Green says that money came.
  const text = [type, { color: (!isScam && color) || theme.textPrimary }];
  // Only the amount gives way. It shrinks to 0.4 of its size at the least, 27 to 10.8, and is then
  // cut to one line, while the mark keeps its full width.
  return (
    <View style={styles.line}>
      <PerfText numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.4} style={[text, styles.shrinks]}>
        {sign}
        {children}
      </PerfText>
      {isScam ? (
        <Text style={[text, styles.stays]}>
          <ScamMark />
        </Text>
      ) : null}
    </View>
  );
}

/** What so many nanotons are worth. Nothing until the price is known. */
export function HeadWorth({ sign, amount }: { sign?: Sign; amount: bigint }) {
  const theme = useTheme();
  // The hook has to run before the early return, so that React meets the same hooks in every
  // render.
  const fiat = useFiatText(amount);
  if (!fiat) return null;
  return (
    <Text style={[Typography.regular17_24, styles.worth, { color: theme.textSecondary }]}>
      {sign}
      {fiat}
    </Text>
  );
}

/**
 * The band is 20 + 68 / 2 = 54 high.
 */
const styles = StyleSheet.create({
  group: { alignItems: 'center', paddingHorizontal: 20 },
  band: { position: 'absolute', top: 0, left: 0, right: 0, height: 20 + HEAD_AVATAR_SIZE / 2 },
  title: { maxWidth: '100%', marginTop: 8 },
  amounts: { alignSelf: 'stretch', marginTop: 12, gap: 2 },
  line: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center' },
  shrinks: { flexShrink: 1 },
  stays: { flexShrink: 0 },
  worth: { textAlign: 'center' },
});
