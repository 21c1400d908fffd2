import { BlurView } from 'expo-blur';
import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, FadeOut } from 'react-native-reanimated';
import { FullWindowOverlay } from 'react-native-screens';
import { isIos, isWeb } from '@/platform/os';
import { AppMark } from '@/ui/drawings/AppMark';
import { coverDialogs } from '@/ui/feedback/dialogs';
import { observable, useObservable } from '@/ui/feedback/observable';
import { useTheme } from '@/ui/theme/ThemeProvider';

const AppBlurContext = createContext<ReturnType<typeof createAppBlur> | null>(null);

export function useAppBlur() {
  const handle = use(AppBlurContext);
  if (!handle) throw new Error('No AppBlur found');
  const { shown, ...operations } = handle;
  return { ...operations, blur: useObservable(shown) };
}

/** Hides the app from the system's task switcher, every screen and dialog of it. */
export function AppBlurContextProvider({ children }: { children: ReactNode }) {
  const [handle] = useState(createAppBlur);
  const isUp = useObservable(handle.shown);
  useEffect(() => (isUp ? coverDialogs() : undefined), [isUp]);

  const curtain = isUp ? <Curtain /> : null;
  return (
    <AppBlurContext value={handle}>
      {children}
      {/* Screens that an iPhone presents as modal lie outside the app's own view. */}
      {isIos ? <FullWindowOverlay>{curtain}</FullWindowOverlay> : curtain}
    </AppBlurContext>
  );
}

function createAppBlur() {
  const shown = observable(false);
  let isAuthInProgress = false;
  return {
    shown,
    getBlur: shown.get,
    /** On iOS it doesn't come up during an authentication, whose prompt it would cover. */
    setBlur(on: boolean) {
      if (on && isAuthInProgress && isIos) return;
      shown.set(on);
    },
    /** Whoever sets the mark clears it, also when its screen goes away first. */
    setAuthInProgress(on: boolean) {
      isAuthInProgress = on;
      return on;
    },
  };
}

const fadeOut = FadeOut.duration(350).easing(Easing.bezier(0.23, 1, 0.32, 1));

/** The blur alone leaves large figures legible, and Android's is none. */
const veil = isIos || isWeb ? 0.97 : 1;

function Curtain() {
  const theme = useTheme();
  return (
    <Animated.View testID="blur" exiting={fadeOut} style={[StyleSheet.absoluteFill, styles.middle]}>
      <View style={[StyleSheet.absoluteFill, { backgroundColor: theme.backgroundPrimary, opacity: veil }]} />
      <BlurView intensity={30} tint={theme.style} style={StyleSheet.absoluteFill} />
      <AppMark />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  middle: { alignItems: 'center', justifyContent: 'center' },
});
