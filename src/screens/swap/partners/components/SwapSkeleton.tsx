/*
 * Lays a pulsing placeholder over a page and takes it away in two timed steps once `loaded` turns
 * true. The phase goes from shown through fading to hidden, and one effect sets the timer for each
 * next step. The opacity follows the phase, so the fade is a style transition that lasts as long
 * as the timer that ends it. No step leads back from hidden: a later loading does not bring the
 * cover back.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';
import { after } from '@/core/calls/after';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { useEndlessMotion } from '@/ui/components/endlessMotion';
import { HeaderRow } from '@/ui/components/HeaderRow';
import { WithDelay } from '@/ui/components/WithDelay';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import type { Theme } from '@/ui/theme/palettes';

const LINGER_MS = 400;
const FADE_MS = 150;
const easing = cubicBezier(0.42, 0, 1, 1);
const growth = { from: { transform: [{ scale: 1 }] }, to: { transform: [{ scale: 1.03 }] } };

/** Covers the swap page in the shape of its form, until that has loaded for the first time. */
export function SwapSkeleton({ theme, loaded }: { theme: Theme; loaded: boolean }) {
  const { goBack } = useTypedNavigation();
  // `loaded` counts here at mounting alone: a page that has loaded by then gets no cover, not even
  // for a moment.
  const [phase, setPhase] = useState<'shown' | 'fading' | 'hidden'>(loaded ? 'hidden' : 'shown');
  useEffect(() => {
    // The cover stays opaque for 400 ms after loading and then fades for 150, so it is gone about
    // 550 ms after `loaded` turns true.
    if (phase === 'shown' && loaded) return after(LINGER_MS, () => setPhase('fading'));
    // Hiding at once would cut the transition short, as nothing would be left to fade.
    if (phase === 'fading') return after(FADE_MS, () => setPhase('hidden'));
  }, [phase, loaded]);
  const motion = useEndlessMotion(growth, 450);
  // This return must stay below the hooks, which have to run in the same order at each render.
  if (phase === 'hidden') return null;

  // Without a motion the styles get a falsy entry, which they skip. Alternating lets the shapes
  // shrink back from 1.03 instead of jumping to 1.
  const pulse = motion && ({ ...motion, animationDirection: 'alternate', animationTimingFunction: easing } as const);
  const shape = { backgroundColor: theme.surfaceOnElevation };
  return (
    <Animated.View
      testID="swap-skeleton"
      style={[
        styles.cover,
        { backgroundColor: isIos ? theme.elevation : theme.backgroundPrimary, opacity: phase === 'shown' ? 1 : 0 },
        { transitionProperty: 'opacity', transitionDuration: FADE_MS, transitionTimingFunction: easing },
      ]}
    >
      <Animated.View style={[styles.header, pulse]}>
        <View style={[styles.button, shape]} />
        <View style={[styles.title, shape]} />
        <View style={styles.button} />
      </Animated.View>
      <Animated.View style={[styles.card, shape, pulse]} />
      <Animated.View style={[styles.disc, { backgroundColor: theme.accent }, pulse]} />
      <Animated.View style={[styles.card, shape, pulse]} />
      <View style={styles.note}>
        <LoadingNote />
      </View>
      <WithDelay delay={3000}>
        <HeaderRow onClosePressed={goBack} closeButtonStyle={styles.close} style={styles.closeRow} />
      </WithDelay>
    </Animated.View>
  );
}

/**
 * The disc is 36 high, but its margins of -9 leave it 18 in the column, so it overlaps each card
 * by 9. Its `zIndex` keeps it above the second card, which is drawn later.
 */
const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, paddingHorizontal: 16, paddingTop: isIos ? 0 : 16 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: isIos ? 44 : 58,
    marginTop: 16,
    marginBottom: 18,
    paddingHorizontal: 6,
  },
  button: { width: 32, height: 32, borderRadius: 16 },
  title: { width: 112, height: 28, borderRadius: 20 },
  card: { height: 186, marginHorizontal: 4, borderRadius: 20 },
  disc: { zIndex: 1, alignSelf: 'center', width: 36, height: 36, marginVertical: -9, borderRadius: 18 },
  note: { marginTop: 24 },
  // The button takes the header's empty place.
  closeRow: { position: 'absolute', top: isIos ? 2 : 25, left: 0 },
  close: { marginRight: 22 },
});
