/*
 * Draws bars in the shape of history rows, softly pulsing, while entries are awaited. The widths
 * are drawn by lot once for each mount, so the rows look uneven but don't jump on a later render.
 * The outer view fades in and the inner one pulses, which keeps their opacities apart.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { circle } from '@/ui/avatars/circle';
import { useEndlessMotion } from '@/ui/components/endlessMotion';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { TRANSACTION_AVATAR_SIZE } from '../../components/PartyAvatar';

/**
 * A day title is drawn where `title` isn't 0. The first row always has one; after it rows 3, 6 and
 * so on never do, as 3 + 0 isn't above 3. Rows with remainder 1 get one in a quarter of cases,
 * those with remainder 2 in half. About half of the `left` widths come out as exactly 50.
 */
const randomRows = () =>
  Array.from({ length: 20 }, (_, index) => ({
    index,
    title: index === 0 || Math.floor(Math.random() * 4) + (index % 3) > 3 ? 100 + Math.floor(Math.random() * 100) : 0,
    left: Math.max(Math.random() * 100, 50),
    right: Math.random() * 50,
  }));

/**
 * Both begins and ends the cycle, so that it repeats without a jump.
 */
const rest = { opacity: 1, transform: [{ scale: 1 }] };
const pulse = { from: rest, '50%': { opacity: 0.85, transform: [{ scale: 1.01 }] }, to: rest };

/** A history whose first page hasn't been answered. */
export function TransactionsSkeleton() {
  // Given the function itself, not its result, React doesn't draw new widths on later renders.
  const [rows] = useState(randomRows);
  const pulsing = useEndlessMotion(pulse, 1400);
  const shape = { backgroundColor: useTheme().textSecondary, opacity: 0.3 };
  const bar = (width: number, height: number) => <View style={[styles.bar, shape, { width, height }]} />;
  return (
    // Without a fading end: a browser begins that whenever another tab covers the list, and the bars then stand there twice.
    <Animated.View testID="history skeleton" entering={FadeIn} style={styles.frame}>
      <LoadingNote />
      <Animated.View role="progressbar" aria-label={t('common.loading')} style={pulsing}>
        {rows.map(({ index, title, left, right }) => (
          <View key={index}>
            {title ? <View style={styles.title}>{bar(title, 24)}</View> : null}
            <View style={styles.row}>
              <View style={[circle(TRANSACTION_AVATAR_SIZE), shape]} />
              <View style={styles.left}>
                {bar(left + 28, 24)}
                {bar(left + 56, 20)}
              </View>
              <View style={styles.right}>
                {bar(right + 32, 20)}
                {bar(right + 64, 18)}
              </View>
            </View>
          </View>
        ))}
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { paddingHorizontal: 16, overflow: 'hidden' },
  title: { paddingTop: 18, paddingBottom: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 11 },
  left: { flex: 1, gap: 4 },
  right: { alignItems: 'flex-end', gap: 6 },
  bar: { maxWidth: '100%', borderRadius: 8 },
});
