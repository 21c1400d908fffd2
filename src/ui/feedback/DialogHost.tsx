/*
 * Subscribes to the shared dialog list and draws every entry in an overlay of its own, fading it
 * in and out. It never changes the list itself: closing goes through the entry's `onDismiss`, and
 * the entry leaves the list when the code that opened it removes it. The separate count in
 * `covers` hides all dialogs except those marked `overLock`.
 */
import { useEffect } from 'react';
import { KeyboardAvoidingView, StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { Press } from '../components/Press';
import { useTheme } from '../theme/ThemeProvider';
import { covers, type Dialog, dialogFade, dialogs } from './dialogs';
import { Overlay } from './Overlay';
import { useObservable } from './observable';

/** Draws alerts, sheets and menus above every screen. Stands once in the app, inside the theme. */
export function DialogHost() {
  // A count and not a flag, so dialogs return only when the last cover has been lifted.
  const isCovered = useObservable(covers) > 0;
  return useObservable(dialogs).map((dialog) => (
    <DialogLayer key={dialog.key} dialog={dialog} isHidden={isCovered && !dialog.overLock} />
  ));
}

function DialogLayer({ dialog, isHidden }: { dialog: Dialog; isHidden: boolean }) {
  const { label, view, onDismiss, dims = true, isClosing } = dialog;
  const theme = useTheme();
  const opacity = useSharedValue(0);
  useEffect(() => {
    // Lasts as long as `close` in `dialogs` waits before it removes the entry. A longer fade here
    // would be cut off, and a shorter one would leave an invisible layer for a moment.
    opacity.set(withTiming(isClosing ? 0 : 1, { duration: dialogFade }));
  }, [isClosing, opacity]);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  const dimmed = dims && { backgroundColor: theme.overlay };

  return (
    <Overlay label={label} onBack={onDismiss} isHidden={isHidden}>
      <Animated.View style={[styles.fill, dimmed, fade, isClosing && styles.untouchable]}>
        <KeyboardAvoidingView behavior="padding" style={[styles.fill, styles.view]}>
          {view}
        </KeyboardAvoidingView>
        {/* Below the dialog, but behind it in the order of focus. */}
        {onDismiss ? (
          <Press
            role="button"
            label={t('common.close')}
            onPress={onDismiss}
            pressedStyle={null}
            style={styles.outside}
          />
        ) : null}
      </Animated.View>
    </Overlay>
  );
}

/**
 * `box-none` lets a press beside the dialog's view fall through to the close button, which fills
 * the layer underneath. `zIndex` is needed because that button comes later in the tree and would
 * otherwise lie on top.
 */
const styles = StyleSheet.create({
  fill: { width: '100%', height: '100%' },
  outside: { ...StyleSheet.absoluteFill, outlineOffset: -4 },
  view: { zIndex: 1, pointerEvents: 'box-none' },
  untouchable: { pointerEvents: 'none' },
});
