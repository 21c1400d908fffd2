import { createContext, type ReactNode, type RefObject, use, useEffect, useRef, useState } from 'react';
import { AccessibilityInfo, type HostInstance, StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { floating } from './floating';
import { useObservable } from './observable';
import { createToastStack, type Toaster, type ToastProps } from './toastStack';

const ToasterContext = createContext<Toaster | null>(null);
const StackContext = createContext<RefObject<HostInstance | null>>({ current: null });

export function useToaster(): Toaster {
  const toaster = use(ToasterContext);
  if (!toaster) throw new Error('useToast must be used within a ToastProvider');
  return toaster;
}

/**
 * Says whether a toast lies at this height of the window. Presses go through toasts, and whoever presses one means no
 * button: what spends money at once must ask.
 */
export function useIsUnderToast(): (pageY: number) => boolean {
  const toasts = use(StackContext);
  return (pageY) => {
    const place = toasts.current?.getBoundingClientRect();
    return !!place && place.top <= pageY && pageY < place.bottom;
  };
}

/** Shows the toasts of one screen above it. They go with it. */
export function ToastProvider({ children }: { children: ReactNode }) {
  const [{ stack, toaster }] = useState(createToastStack);
  const toasts = useRef<HostInstance>(null);
  useEffect(() => toaster.clear, [toaster]);
  return (
    <ToasterContext value={toaster}>
      <StackContext value={toasts}>{children}</StackContext>
      <ToastLayer stack={stack} toasts={toasts} />
    </ToasterContext>
  );
}

interface ToastLayerProps extends Pick<ReturnType<typeof createToastStack>, 'stack'> {
  toasts: RefObject<HostInstance | null>;
}

function ToastLayer({ stack, toasts }: ToastLayerProps) {
  const { entries, marginBottom } = useObservable(stack);
  const insets = useSafeAreaInsets();
  return (
    <View aria-live="polite" style={[styles.layer, { bottom: marginBottom ?? insets.bottom + 32 }]}>
      <View ref={toasts} style={styles.stack}>
        {entries.map(({ key, toast }) => (
          <Toast key={key} {...toast} />
        ))}
      </View>
    </View>
  );
}

function Toast({ message, type }: ToastProps) {
  const theme = useTheme();
  const looks = {
    warning: { backgroundColor: theme.border, color: theme.textSecondary, iconColor: theme.warning, icon: 'warning' },
    default: { backgroundColor: theme.black, color: theme.white, iconColor: theme.white, icon: 'check' },
    error: { backgroundColor: theme.accentRed, color: theme.white, iconColor: theme.white, icon: 'close' },
    success: { backgroundColor: theme.accentGreen, color: theme.white, iconColor: theme.white, icon: 'check' },
  } as const;
  const { backgroundColor, color, iconColor, icon } = looks[type];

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

const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    justifyContent: 'flex-end',
    paddingHorizontal: 16,
    pointerEvents: 'none',
  },
  stack: { flexDirection: 'column-reverse', alignItems: 'center' },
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
