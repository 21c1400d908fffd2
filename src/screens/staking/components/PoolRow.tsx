/*
 * Draws a pool as one pressable row, with its picture and name taken from the known pools and the
 * rest from the caller. Whether `isChosen` is given decides the row's manner: without it the row
 * is a button, while with it, even when false, it is a radio whose line may run to three lines.
 * The countdown pill is built once and placed by `end`: above the row when something stands at the
 * right, otherwise handed to the row as its marks.
 */
import { useIsFocused } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { logos } from '@/core/money/logos';
import { useNetwork } from '@/core/network';
import { useKnownPools } from '@/sync/parties/knownPools';
import { AssetRow } from '@/ui/assets/AssetRow';
import { Press } from '@/ui/components/Press';
import { WImage } from '@/ui/components/WImage';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Countdown } from './Countdown';

interface PoolRowProps {
  /** As the known pools are keyed. */
  pool: string;
  /** Under its name. */
  line: string;
  /** At the right. */
  end?: ReactNode;
  /** When its cycle ends. Absent for a row without a countdown. */
  stakeUntil?: number;
  /** Makes it one of several to choose from. */
  isChosen?: boolean;
  /** It stands on a card, not on the screen itself. */
  isInset?: boolean;
  onPress: () => void;
}

/** A pool of any kind: on home, in the list and in the selector. */
export function PoolRow({ pool, line, end, stakeUntil, isChosen, isInset, onPress }: PoolRowProps) {
  const theme = useTheme();
  // A pool that isn't among the known ones still gets a row, with the fallback picture and an
  // empty name.
  const known = useKnownPools(useNetwork().isTestnet).get(pool);
  // Compared with undefined, so that an end of 0 still makes a pill.
  const pill = stakeUntil === undefined ? null : <StakingPoolCountdown until={stakeUntil} isAbove={!!end} />;
  const surface = isChosen === undefined ? theme.surfaceOnBg : theme.surfaceOnElevation;
  return (
    <Press
      role={isChosen === undefined ? 'button' : 'radio'}
      checked={isChosen}
      onPress={onPress}
      style={[styles.card, !isInset && { backgroundColor: surface }]}
    >
      {end ? pill : null}
      <AssetRow
        theme={theme}
        icon={
          <WImage requireSource={known?.requireSource ?? logos.Img_Pool} width={46} height={46} borderRadius={23} />
        }
        name={known?.name ?? ''}
        keepsEnd
        marks={end ? null : pill}
        subtitle={
          <Text
            numberOfLines={isChosen === undefined ? 1 : 3}
            style={[Typography.regular15_20, { color: theme.textSecondary }]}
          >
            {line}
          </Text>
        }
        end={end}
        style={[styles.row, isInset && styles.inset]}
      />
    </Press>
  );
}

function StakingPoolCountdown({ until, isAbove }: { until: number; isAbove: boolean }) {
  const { border: backgroundColor, textPrimary: color } = useTheme();
  // True while another screen has the focus. The row can stay mounted then, so the countdown has
  // to be told.
  const isCovered = !useIsFocused();
  return (
    <View style={[styles.pill, isAbove ? styles.above : styles.beside, { backgroundColor }]}>
      <Countdown until={until} hidePrefix isCovered={isCovered} style={[Typography.regular13_18, { color }]} />
    </View>
  );
}

/**
 * In `above`, the margin of -16 draws the row up beneath the pill. The row's own padding takes 10
 * of that, so the pill reaches 6 into the height of its content, at the right edge.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 20, outlineOffset: -2 },
  row: { paddingVertical: 10, backgroundColor: 'transparent' },
  inset: { paddingHorizontal: 14 },
  pill: { paddingHorizontal: 8, paddingVertical: 1, borderRadius: 10 },
  above: { alignSelf: 'flex-end', marginTop: 14, marginRight: 14, marginBottom: -16 },
  beside: { marginLeft: 'auto' },
});
