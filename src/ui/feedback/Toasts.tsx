/*
 * Gives each screen its own stack of toasts and draws it in a layer over the screen's children. A
 * call on the toaster from context changes the stack's observable, and the layer renders the
 * entries anew. A second observable, shared by the layers of all providers, counts the places
 * where a payment is in sight and decides whether toasts let presses through or catch them.
 */
import { createContext, type ReactNode, use, useEffect, useRef, useState } from 'react';
import { AccessibilityInfo, type HostInstance, StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';
import { useKeyboardOverlap } from '../components/useKeyboardOverlap';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { floating } from './floating';
import { observable, useObservable } from './observable';
import { createToastStack, type Toaster, type ToastProps } from './toastStack';

const ToasterContext = createContext<Toaster | null>(null);

export function useToaster(): Toaster {
  const toaster = use(ToasterContext);
  if (!toaster) throw new Error('useToast must be used within a ToastProvider');
  return toaster;
}

/**
 * A count, because several components may be paying at once. With two of them it is 2; when one
 * ends it is 1, and toasts stay firm until it is back at 0.
 */
const paying = observable(0);

/**
 * Presses go through toasts, but not while something in sight can be paid or signed: whoever presses a toast means no
 * button beneath it.
 */
export function useFirmToasts(isPaying: boolean): void {
  // The cleanup runs when `isPaying` turns false and also on unmount, so every increment is
  // matched by one decrement. While `isPaying` is false the effect returns early and has nothing
  // to undo.
  useEffect(() => {
    if (!isPaying) return;
    paying.set(paying.get() + 1);
    return () => paying.set(paying.get() - 1);
  }, [isPaying]);
}

/** Shows the toasts of one screen above it. They go with it. */
export function ToastProvider({ children }: { children: ReactNode }) {
  // Created once per mounted provider, so the toaster in context stays the same while toasts come
  // and go.
  const [{ stack, toaster }] = useState(createToastStack);
  // Hands `clear` to React as the cleanup; it isn't called until the provider unmounts.
  useEffect(() => toaster.clear, [toaster]);
  return (
    <ToasterContext value={toaster}>
      {children}
      <ToastLayer stack={stack} />
    </ToasterContext>
  );
}

function ToastLayer({ stack }: Pick<ReturnType<typeof createToastStack>, 'stack'>) {
  const { entries, marginBottom } = useObservable(stack);
  const isFirm = useObservable(paying) > 0;
  const insets = useSafeAreaInsets();
  const layer = useRef<HostInstance>(null);
  const keyboard = useKeyboardOverlap(layer);
  // `??` lets a `marginBottom` of 0 count as a real value. With no margin set, a bottom inset of
  // 34 and no keyboard, the padding is 0 + 34 + 32 = 66. The keyboard's overlap is added in either
  // case, so toasts stay above it.
  const place = { paddingBottom: keyboard + (marginBottom ?? insets.bottom + 32) };
  return (
    <View ref={layer} testID="toasts" aria-live="polite" style={[styles.layer, isFirm && styles.firm, place]}>
      {entries.map(({ key, toast }) => (
        <Toast key={key} {...toast} />
      ))}
    </View>
  );
}

function Toast({ message, type }: ToastProps) {
  const theme = useTheme();
  // Needs an entry for every toast type, since the lookup below has no fallback. `as const` keeps
  // the icon names as literals, which `Icon` can then check.
  const looks = {
    warning: { backgroundColor: theme.border, color: theme.textSecondary, iconColor: theme.warning, icon: 'warning' },
    default: { backgroundColor: theme.black, color: theme.white, iconColor: theme.white, icon: 'check' },
    error: { backgroundColor: theme.accentRed, color: theme.white, iconColor: theme.white, icon: 'close' },
    success: { backgroundColor: theme.accentGreen, color: theme.white, iconColor: theme.white, icon: 'check' },
  } as const;
  const { backgroundColor, color, iconColor, icon } = looks[type];

  // Runs on mounting and again if the message changes, so a toast that is given another text is
  // announced anew.
  useEffect(() => {
    // The other platforms read out what appears in a live region.
    if (isIos) AccessibilityInfo.announceForAccessibility(message);
  }, [message]);

  return (
    <Animated.View entering={FadeIn} exiting={FadeOut} style={[styles.toast, floating(theme), { backgroundColor }]}>
      <Icon name={icon} color={iconColor} />
      <Text style={[styles.message, { color }]}>{message}</Text>
    </Animated.View>
  );
}

/**
 * `column-reverse` puts the first entry at the bottom and stacks later ones above it. `firm` comes
 * after `layer` in the style list and so overrides its `pointerEvents`: the toasts then catch
 * presses, while the empty area around them still lets them through.
 */
const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    flexDirection: 'column-reverse',
    alignItems: 'center',
    paddingHorizontal: 16,
    pointerEvents: 'none',
  },
  firm: { pointerEvents: 'box-none' },
  toast: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 44,
    marginTop: 8,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderRadius: 16,
  },
  message: { flexShrink: 1, fontSize: 15, lineHeight: 20 },
});
