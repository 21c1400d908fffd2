import { BlurView } from 'expo-blur';
import { createContext, Fragment, type ReactNode, use, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, FadeOut } from 'react-native-reanimated';
import { FullWindowOverlay } from 'react-native-screens';
import { captureError } from '@/core/log';
import { isIos, isWeb } from '@/platform/os';
import { toggleSecureScreen } from '@/platform/screenCapture';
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
  // Android draws nothing of ours once the app is away: its curtain is there only when the app comes back.
  useEffect(() => {
    if (!isUp) return;
    const secure = (on: boolean) =>
      toggleSecureScreen(on, 'blur').catch((error) => captureError(error, 'blur:secureScreen'));
    secure(true);
    return () => void secure(false);
  }, [isUp]);

  // Screens that an iPhone presents as modal lie outside the app's own view. An overlay comes over those that are open when
  // it is made, and even an empty one keeps the screen reader out of the app.
  const Layer = isIos ? FullWindowOverlay : Fragment;
  return (
    <AppBlurContext value={handle}>
      {children}
      {isUp ? (
        <Layer>
          <Curtain />
        </Layer>
      ) : null}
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
