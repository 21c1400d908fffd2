/*
 * Draws a bottom sheet that asks for confirmation before an order is closed. One shared value
 * holds the sheet's distance from its resting place, and the slide-in, the drag and the snap back
 * all write to it, so they move the same transform. The confirm button reports through `onClose`,
 * while the area above the sheet, a long enough drag and the back key report through `onDismiss`.
 * The sheet never hides itself: the parent has to unmount it, and the fade-out plays then.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import Animated, { FadeIn, FadeOut, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { RoundButton } from '@/ui/components/RoundButton';
import { TapShield } from '@/ui/components/TapShield';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { usePageBackKey } from '../../../webview/data/usePageBackKey';

interface OrderCloseModalProps {
  /** The user agrees to close the order. The signal aborts if they withdraw that, or leave. */
  onClose: (withdrawn: AbortSignal) => void;
  /**
   * Only shows progress. The ways to dismiss the sheet keep working meanwhile, so the user can
   * still withdraw.
   */
  isClosing: boolean;
  onSupport: () => Promise<void>;
  onDismiss: () => void;
}

const slide = { duration: 220 };
/** A drag that would end so far down dismisses the sheet. */
const DISMISSING_DRAG = 120;

/** Asks before an order is closed. It lies inside its screen: a dialog would cover the toast of its own failure. */
export function OrderCloseModal({ onClose, isClosing, onSupport, onDismiss }: OrderCloseModalProps) {
  const theme = useTheme();
  // Taken here and not handed down from the screen, so that it ends with the sheet: dismissing it
  // aborts the signal even though the screen stays.
  const leaving = useLeavingSignal();
  const { bottom } = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  // On a small phone the longer languages would push the question over the top edge.
  const [titleType, textType] =
    height < 700
      ? [Typography.semiBold24_30, Typography.regular15_20]
      : [Typography.semiBold32_38, Typography.regular17_24];
  // Starts one window height down, so the sheet is out of sight until the effect slides it to 0.
  const y = useSharedValue(height);
  useEffect(() => y.set(withTiming(0, slide)), [y]);
  const position = useAnimatedStyle(() => ({ transform: [{ translateY: y.get() }] }), [y]);

  // The pan takes over only after 10 points downwards, so a slightly unsteady tap still reaches
  // the buttons.
  const pan = usePanGesture({
    activeOffsetY: 10,
    onUpdate: ({ translationY }) => {
      // Without the lower bound an upward drag would lift the sheet off the bottom edge.
      y.set(Math.max(0, translationY));
    },
    onDeactivate: ({ velocityY }) => {
      // The velocity is in points per second, so a tenth of it is the way of another 100 ms. From
      // 60, a flick at 700 gives 130 and dismisses; at 500 it gives 110 and the sheet slides back.
      // The gesture callback runs on the UI thread, so `onDismiss` has to be scheduled on the
      // JavaScript one.
      if (y.get() + velocityY / 10 > DISMISSING_DRAG) scheduleOnRN(onDismiss);
      else y.set(withTiming(0, slide));
    },
  });
  usePageBackKey(() => {
    onDismiss();
    // Marks the key as handled, so that it takes away the sheet and not the screen beneath.
    return true;
  });

  const backgroundColor = theme.style === 'light' ? theme.backgroundPrimary : theme.surfaceOnBg;
  return (
    <Animated.View entering={FadeIn} exiting={FadeOut} style={[styles.layer, { backgroundColor: theme.overlay }]}>
      <Press role="button" label={t('common.cancel')} onPress={onDismiss} pressedStyle={null} style={styles.outside} />
      <GestureDetector gesture={pan}>
        <Animated.View
          role="dialog"
          aria-label={t('order.orderCloseTitle')}
          style={[styles.sheet, { backgroundColor, paddingBottom: bottom + 16 }, position]}
        >
          <View style={[styles.handle, { backgroundColor: theme.divider }]} />
          <Text role="heading" style={[titleType, { color: theme.textPrimary }]}>
            {t('order.orderCloseTitle')}
          </Text>
          <Text style={[textType, styles.description, { color: theme.textSecondary }]}>
            {t('order.orderCloseDescription')}
          </Text>
          {isClosing ? <LoadingNote /> : null}
          <RoundButton title={t('order.orderCloseConfirm')} loading={isClosing} onPress={() => onClose(leaving())} />
          <RoundButton title={t('order.contactSupport')} display="secondary" action={onSupport} />
        </Animated.View>
      </GestureDetector>
      <TapShield ms={500} />
    </Animated.View>
  );
}

/**
 * `outside` fills what the sheet leaves free, so its press area ends where the sheet begins.
 * `overflow` clips the sheet while it is still moved below the layer.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, overflow: 'hidden', justifyContent: 'flex-end' },
  outside: { flex: 1, outlineOffset: -4 },
  sheet: { gap: 16, paddingHorizontal: 24, paddingTop: 8, borderTopLeftRadius: 32, borderTopRightRadius: 32 },
  handle: { alignSelf: 'center', width: 36, height: 4, borderRadius: 2 },
  description: { marginBottom: 8 },
});
