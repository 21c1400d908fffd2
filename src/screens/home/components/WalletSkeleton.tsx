/*
 * Draws a pulsing outline of home: card, row of buttons and three blocks. Three nested boxes share
 * the work: the outer one fades in and out, the middle one holds the paleness, and the inner one
 * carries the pulse. The pulse is driven by one shared value that starts when the skeleton mounts.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  FadeIn,
  FadeOut,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { ACTION_ROW_HEIGHT } from '@/ui/assets/cardLayout';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { usePulsatingStyle } from '@/ui/components/usePulsatingStyle';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** How far the skeleton reaches above the screen, so that its pulse shows no edge. */
const ABOVE = 100;
/**
 * Top of the button row, counted from the box's own top edge. As that edge lies 100 above the
 * screen, the row begins 130 plus one item's height below the screen's top.
 */
const ACTIONS_TOP = 230 + ASSET_ITEM_HEIGHT;

/** Home while nothing is known of the wallet yet. */
export function WalletSkeleton() {
  const theme = useTheme();
  const progress = useSharedValue(0);
  const isStill = useReducedMotion();
  useEffect(() => {
    // Runs from 0 to 1 in 700 ms, then back, without end. With reduced motion it stays at 0 and
    // the shapes hold still.
    if (!isStill) progress.set(withRepeat(withTiming(1, { duration: 700, easing: Easing.linear }), -1, true));
  }, [progress, isStill]);

  const pulse = usePulsatingStyle(progress);

  const shape = { backgroundColor: theme.surfaceOnDark };
  // Shared by the rows and the button bar; the bar lists its own style after it, so its height and
  // margin win.
  const block = [styles.block, { backgroundColor: theme.surfaceOnBg }];
  return (
    <Animated.View
      entering={FadeIn}
      exiting={FadeOut}
      role="progressbar"
      aria-label={t('common.loading')}
      style={styles.place}
    >
      <View style={styles.pale}>
        <Animated.View style={[styles.page, { backgroundColor: theme.backgroundPrimary }, pulse]}>
          <View style={[styles.card, { backgroundColor: theme.backgroundUnchangeable }]}>
            <View style={styles.header}>
              <View style={[styles.avatar, shape]} />
              <View style={[styles.name, shape]} />
            </View>
            <View style={[styles.amount, shape]} />
          </View>
          <View style={[block, styles.actions]} />
          <View style={styles.rows}>
            <View style={block} />
            <View style={block} />
            <View style={block} />
          </View>
        </Animated.View>
      </View>
    </Animated.View>
  );
}

/**
 * The card reaches half a button row below ACTIONS_TOP and the row is pulled up by the same half:
 * were it 80 high, the card would end at ACTIONS_TOP + 40 and the row start at ACTIONS_TOP. Inside
 * the card the avatar ends at 120 + 48 = 168, and the amount fills 224 to 262.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', top: -ABOVE, left: 0, right: 0, bottom: 0 },
  // Not on the box that fades: the fade would end at full opacity.
  pale: { flex: 1, opacity: 0.7 },
  page: { flex: 1, overflow: 'hidden' },
  card: {
    height: ACTIONS_TOP + ACTION_ROW_HEIGHT / 2,
    borderBottomStartRadius: 20,
    borderBottomEndRadius: 20,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: 10, marginTop: ABOVE + 20, marginHorizontal: 16 },
  avatar: { width: 48, height: 48, borderRadius: 24 },
  name: { width: 96, height: 20, borderRadius: 10 },
  amount: { alignSelf: 'center', width: 160, height: 38, marginTop: 56, borderRadius: 12 },
  block: { height: ASSET_ITEM_HEIGHT, marginHorizontal: 16, borderRadius: 20 },
  actions: { height: ACTION_ROW_HEIGHT, marginTop: -ACTION_ROW_HEIGHT / 2 },
  rows: { marginTop: 24, gap: 16 },
});
