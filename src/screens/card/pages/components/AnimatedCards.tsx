/*
 * Draws two cards that circle a rectangle from opposite corners, for as long as the component is
 * mounted. The corner list is turned into percentage keyframes once, at load, and the second card
 * gets them with the sign reversed. Both run for the same `ROUND_MS`, which keeps them opposite
 * each other.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useEndlessMotion } from '@/ui/components/endlessMotion';
import { useTheme } from '@/ui/theme/ThemeProvider';

const REST_MS = 800;
const STEP_MS = 1200;
/**
 * The last corner repeats the first, so the loop closes without a jump. Five entries make four
 * sides, and a round of 4800 ms.
 */
const corners = [
  [0, 0],
  [96, 0],
  [96, 62],
  [0, 62],
  [0, 0],
] as const;
const ROUND_MS = STEP_MS * (corners.length - 1);

/** Round the rectangle, with a rest in each corner and half a turn on each side. */
function round(sign: 1 | -1) {
  // At the last corner the turn is 180 * 4 = 720 degrees, which looks the same as the 0 it
  // restarts from.
  const frames = corners.flatMap(([x, y], step) => {
    const frame = {
      transform: [{ translateX: sign * x }, { translateY: sign * y }, { rotate: `${sign * 180 * step}deg` }],
    };
    // The same frame at two times is the rest. Corner 1 holds from 1200 to 2000 ms, 25.00% to
    // 41.67%, and the move to corner 2 takes the 400 ms left. The last corner's rest would end at
    // 5600 ms, past the round, and is dropped.
    const times = [step * STEP_MS, step * STEP_MS + REST_MS].filter((time) => time <= ROUND_MS);
    return times.map((time) => [`${((100 * time) / ROUND_MS).toFixed(2)}%`, frame] as const);
  });
  return Object.fromEntries(frames);
}
const [firstRound, secondRound] = [round(1), round(-1)];

/** Two cards that chase each other, in the middle of their parent. The children stand below them. */
export function AnimatedCards({ children }: { children?: ReactNode }) {
  const colour = { backgroundColor: useTheme().divider };
  const first = useEndlessMotion(firstRound, ROUND_MS);
  const second = useEndlessMotion(secondRound, ROUND_MS);
  return (
    <Animated.View entering={FadeIn} style={styles.middle}>
      <View style={styles.box}>
        <Animated.View style={[styles.card, styles.first, colour, first]} />
        <Animated.View style={[styles.card, styles.second, colour, second]} />
      </View>
      {children}
    </Animated.View>
  );
}

/**
 * The box is 244 wide and a card 148, so the 96 of a sideways step takes a card to the other edge.
 */
const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 48, padding: 16 },
  box: { width: 244, height: 160 },
  card: { position: 'absolute', width: 148, height: 96, borderRadius: 12, opacity: 0.5 },
  first: { top: 0, left: 0 },
  second: { bottom: 0, right: 0 },
});
