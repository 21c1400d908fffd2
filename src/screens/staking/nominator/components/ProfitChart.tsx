/*
 * Draws a line over a grid, with a fading fill below it and a row of labels underneath. The width
 * isn't known before layout, so the first render works with 0 and onLayout then stores the real
 * one, which draws the chart again. The line's path also makes the fill, once it is led down to
 * the lower edge and closed.
 */
import { useId, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { type ChartPoint, curveThrough } from '../data/chart';

interface ProfitChartProps {
  /** Oldest first. */
  points: readonly ChartPoint[];
  /** From the left edge to the right. */
  labels: readonly string[];
  /** Draws the line pale. */
  isLoading: boolean;
}

const HEIGHT = 270;
/** Keeps the line's own width inside the picture. */
const EDGE = 2;

export function ProfitChart({ points, labels, isLoading }: ProfitChartProps) {
  const theme = useTheme();
  // The fill refers to its gradient by id, so each chart needs one of its own when several are
  // mounted.
  const fill = useId();
  const [outer, setOuter] = useState(0);
  // The viewBox adds the edge back on both sides, so its units match the layout: an outer width of
  // 300 leaves 296 for the curve. Before layout the difference would be -4, hence the floor of 0.
  const width = Math.max(outer - 2 * EDGE, 0);
  const curve = curveThrough(points, width, HEIGHT);
  // A line for each label, or as many as a week has.
  const length = labels.length > 1 ? labels.length : 7;
  // The lines stand at equal steps from edge to edge: seven over a width of 300 are 50 apart, and
  // the second is "M50 0v270". The length is at least 2, so the division is never by zero.
  const grid = Array.from({ length }, (_, index) => `M${(width * index) / (length - 1)} 0v${HEIGHT}`);
  // Colours the gradient too, so line and fill turn pale together.
  const color = isLoading ? theme.divider : theme.accent;
  return (
    <View testID="chart" onLayout={({ nativeEvent }) => setOuter(nativeEvent.layout.width)}>
      <Svg
        width="100%"
        height={HEIGHT + 2 * EDGE}
        viewBox={`${-EDGE} ${-EDGE} ${width + 2 * EDGE} ${HEIGHT + 2 * EDGE}`}
        fill="none"
        aria-hidden
      >
        <Defs>
          <LinearGradient id={fill} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={color} stopOpacity={0.1} />
            <Stop offset="1" stopColor={color} stopOpacity={0} />
          </LinearGradient>
        </Defs>
        <Path d={grid.join('')} stroke={theme.surfaceOnElevation} />
        <Path d={`${curve}V${HEIGHT}H0z`} fill={`url(#${fill})`} />
        <Path d={curve} stroke={color} strokeWidth={3} strokeLinecap="round" />
      </Svg>
      <View style={styles.labels}>
        {labels.map((label, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two labels may read the same.
          <Text key={index} numberOfLines={1} style={[styles.label, { color: theme.textSecondary }]}>
            {label}
          </Text>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  labels: { flexDirection: 'row', justifyContent: 'space-between', height: 16, marginTop: 8 },
  label: { flexShrink: 1, fontSize: 12, lineHeight: 16 },
});
