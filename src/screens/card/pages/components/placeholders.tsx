/*
 * Grey outlines of the card pages, shown while the real ones load. Each placeholder builds its
 * page from Shape blocks, with Bar and Entry as ready groups of them, and wraps them in Pulse,
 * which moves a whole group at once. The colours come from the theme unless a block is given its
 * own, as on the account's dark header. Where `showClose` is heeded, it blanks the bar's left
 * circle for the loader's button, and the longer lists drop their last block for the panel.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { useTheme } from '@/ui/theme/ThemeProvider';

export interface PlaceholderProps {
  /** The loader's own button lies where the left circle was, and the panel needs room below. */
  showClose: boolean;
}

/** Of the shapes on the account's dark header. */
export const ON_HEADER = '#1c1c1e';

/** Where a skeleton's bar begins. That of an account or a card sits higher on an iPhone. */
export function useBarTop(isRaised: boolean): number {
  const { top } = useSafeAreaInsets();
  // With an inset of 59, a raised bar on an iPhone begins at 51, and any other at 59. NuvelaLoader
  // places its button by the same function, so the two stay aligned.
  return isRaised && isIos ? top - 8 : top;
}

export function AccountPlaceholder({ showClose }: PlaceholderProps) {
  const dark = { backgroundColor: useTheme().backgroundUnchangeable };
  // The strip behind the status bar stands outside Pulse, so that it keeps still while the header
  // below it swells.
  return (
    <>
      <View style={[dark, { height: useBarTop(true) }]} />
      <Pulse style={[styles.header, dark]}>
        <Bar showClose={showClose} color={ON_HEADER} hasMenu />
        <Shape color={ON_HEADER} style={styles.amount} />
        <Shape height={96} style={styles.actions} />
      </Pulse>
    </>
  );
}

/**
 * It has no bar to blank and no list to shorten, so it takes no props, though the loader passes
 * `showClose` to it as well.
 */
export function CardPlaceholder() {
  return (
    <View style={{ paddingTop: useBarTop(true) }}>
      <Pulse style={styles.carousel}>
        <Shape style={[styles.neighbour, styles.before]} />
        <Shape height={184} style={styles.card} />
        <Shape style={[styles.neighbour, styles.next]} />
      </Pulse>
      <Pulse style={styles.sides}>
        <Shape height={96} top={38} />
      </Pulse>
    </View>
  );
}

export function TransactionsPlaceholder({ showClose }: PlaceholderProps) {
  // The bar stays at the normal inset here. The loader raises its button for the account and card
  // skeletons alone, so both places must change together.
  return (
    <Pulse style={[styles.sides, { paddingTop: useBarTop(false) }]}>
      <Bar showClose={showClose} />
      <Shape height={120} top={16} />
      <Shape width={118} height={32} top={22} />
      <Entry width={132} top={12} />
      {showClose ? null : <Entry width={144} top={32} />}
    </Pulse>
  );
}

export function SettingsPlaceholder({ showClose }: PlaceholderProps) {
  return (
    <Pulse style={[styles.sides, { paddingTop: useBarTop(false) }]}>
      <Bar showClose={showClose} />
      <Shape height={ASSET_ITEM_HEIGHT} top={16} />
      {showClose ? null : <Shape height={316} top={16} />}
    </Pulse>
  );
}

export function ExchangesPlaceholder() {
  // The faintness needs a view of its own: in the dark theme Pulse animates opacity, which would
  // override a value on the same view. Nested, the two multiply, down to 0.8 × 0.75 = 0.6.
  return (
    <View style={styles.faint}>
      <Pulse style={styles.sides}>
        <Shape height={64} top={16} />
        <Shape height={84} top={16} />
        <Shape height={84} top={16} />
        <Shape height={84} top={16} />
      </Pulse>
    </View>
  );
}

const pulses = {
  light: { from: { transform: [{ scale: 1 }] }, to: { transform: [{ scale: 1.01 }] } },
  dark: { from: { opacity: 1, transform: [{ scale: 1 }] }, to: { opacity: 0.75, transform: [{ scale: 1.01 }] } },
};

/**
 * One iteration goes one way, so 14 of them make seven swings there and back in 14 × 500 ms = 7 s.
 * An even count ends at `from`, so the shapes don't jump when the motion stops.
 */
const sevenTimes = {
  animationDuration: 500,
  animationIterationCount: 14,
  animationDirection: 'alternate',
  animationTimingFunction: 'ease',
} as const;

function Pulse({ style, children }: { style: StyleProp<ViewStyle>; children: ReactNode }) {
  const motion = { ...sevenTimes, animationName: pulses[useTheme().style] };
  // With reduced motion the same blocks are drawn without moving.
  return <Animated.View style={[style, useReducedMotion() ? null : motion]}>{children}</Animated.View>;
}

interface ShapeProps {
  width?: number;
  height?: number;
  top?: number;
  color?: string;
  style?: StyleProp<ViewStyle>;
}

function Shape({ width, height, top, color, style }: ShapeProps) {
  const { surfaceOnBg } = useTheme();
  // `style` comes last and so wins over the single props. Without a width, a block fills its
  // column.
  return (
    <View style={[styles.shape, { width, height, marginTop: top, backgroundColor: color ?? surfaceOnBg }, style]} />
  );
}

function Bar({ showClose, color, hasMenu }: PlaceholderProps & { color?: string; hasMenu?: boolean }) {
  // Circles that aren't wanted turn transparent instead of leaving: `space-between` needs all
  // three children to keep the title in the middle.
  return (
    <View style={styles.bar}>
      <Shape width={32} height={32} color={showClose ? 'transparent' : color} />
      <Shape width={132} height={28} color={color} />
      <Shape width={32} height={32} color={hasMenu ? color : 'transparent'} />
    </View>
  );
}

function Entry({ width, top }: { width: number; top: number }) {
  return (
    <View style={[styles.entry, { marginTop: top }]}>
      <Shape width={46} height={46} style={styles.avatar} />
      <Shape width={width} height={32} />
    </View>
  );
}

/**
 * The account's header is 44 + 78 + 28 + 24 + 96 - 48 = 222 high, so the actions hang 48 out of
 * it, half their height, and the header's bottom margin of 48 keeps that room free. In the
 * carousel the card begins 32 + 26 - 9 = 49 from either edge, with the neighbours running off the
 * screen by 9.
 */
const styles = StyleSheet.create({
  shape: { borderRadius: 20 },
  sides: { paddingHorizontal: 16 },
  faint: { opacity: 0.8 },
  bar: { height: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  header: { paddingHorizontal: 16, marginBottom: 48, borderBottomLeftRadius: 20, borderBottomRightRadius: 20 },
  amount: { width: 78, height: 28, marginTop: 78, alignSelf: 'center' },
  actions: { marginTop: 24, marginBottom: -48 },
  carousel: { marginTop: 68, flexDirection: 'row', alignItems: 'center', gap: 26, marginHorizontal: -9 },
  card: { flex: 1 },
  neighbour: { width: 32, height: 152, borderRadius: 0 },
  before: { borderTopRightRadius: 18, borderBottomRightRadius: 18 },
  next: { borderTopLeftRadius: 18, borderBottomLeftRadius: 18 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  avatar: { borderRadius: 23 },
});
