import { hideAsync } from 'expo-splash-screen';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { isIos, isWeb } from '@/platform/os';
import { AppMark } from '@/ui/drawings/AppMark';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface SplashProps {
  hide: boolean;
}

/**
 * Covers everything until the first screen and the stored answers are there. Android's own picture does that alone; a
 * browser has none.
 */
export const Splash = isIos ? FadingSplash : NativeSplash;

const hideNative = () => {
  setTimeout(hideAsync, 100);
};

function NativeSplash({ hide }: SplashProps) {
  const theme = useTheme();
  useEffect(() => {
    if (hide) hideNative();
  }, [hide]);
  return isWeb && !hide ? <View style={[styles.cover, { backgroundColor: theme.backgroundPrimary }]} /> : null;
}

function FadingSplash({ hide }: SplashProps) {
  const theme = useTheme();
  const [isVisible, setIsVisible] = useState(true);
  const opacity = useSharedValue(1);
  useEffect(() => {
    if (!hide) return;
    const remove = () => setIsVisible(false);
    // The first, invisible step makes sure that this picture is on screen before the system's goes.
    opacity.value = withTiming(0.99, { duration: 100 }, (isDrawn) => {
      if (!isDrawn) return;
      scheduleOnRN(hideNative);
      opacity.value = withTiming(0, { duration: 350 }, (isGone) => {
        if (isGone) scheduleOnRN(remove);
      });
    });
  }, [hide, opacity]);

  const fading = useAnimatedStyle(() => ({ opacity: opacity.value }));
  if (!isVisible) return null;
  return (
    <Animated.View style={[styles.cover, { backgroundColor: theme.backgroundPrimary }, fading]}>
      <AppMark />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
});
