/*
 * Draws the large sign of an order's state: a ring with the countdown in its middle while the
 * order is initial, and with an icon otherwise. The flags choose the colour, the icon and whether
 * an arc turns on the ring. With none of them set, a clock in the accent colour stands still.
 */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { fullTurn, useEndlessMotion } from '@/ui/components/endlessMotion';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { OrderState } from '../data/vocabulary';
import { OrderCountdown } from './OrderCountdown';

/**
 * The stroke lies half outside the radius: 45 + 1 = 46 just reaches the edge of the 92-wide
 * drawing, so nothing is cut off.
 */
const ring = { cx: 46, cy: 46, r: 45, strokeWidth: 2, fill: 'none' };
/**
 * About 70.7, a quarter of the circumference. One quarter drawn and three left blank fill the
 * circle once, so exactly one arc shows.
 */
const QUARTER = (Math.PI * ring.r) / 2;

/** A ring that turns while the order waits or runs, around the time left or the state's sign. */
export function OrderStatus({
  expiresAt,
  isInitial,
  isPending,
  isSuccess,
  isFailure,
}: OrderState & { expiresAt: string }) {
  const theme = useTheme();
  const turning = useEndlessMotion(fullTurn, 2000);
  const isRunning = isInitial || isPending;
  const color = isSuccess ? theme.accentGreen : isPending ? theme.warning : isFailure ? theme.accentRed : theme.accent;
  return (
    <View style={styles.box}>
      <Animated.View style={[StyleSheet.absoluteFill, isRunning && turning]} aria-hidden>
        <Svg width={92} height={92}>
          <Circle {...ring} stroke={theme.divider} strokeOpacity={0.5} />
          {isRunning ? (
            <Circle
              {...ring}
              stroke={color}
              strokeDasharray={[QUARTER, 3 * QUARTER]}
              strokeLinecap="round"
              transform="rotate(-90 46 46)"
            />
          ) : null}
        </Svg>
      </Animated.View>
      {isInitial ? (
        <OrderCountdown expiresAt={expiresAt} />
      ) : (
        <Icon
          name={isSuccess ? 'check' : isPending ? 'arrowDown' : isFailure ? 'close' : 'clock'}
          size={56}
          color={color}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { width: 92, height: 92, marginBottom: 8, alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
});
