/*
 * Draws the button that a page asks for, from an observable kept outside the component. The layer
 * subscribes to it and mounts the button while it is visible, so showing and hiding run the entry
 * and exit animations. Colours from the page come first, and the theme fills the gaps.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeInDown, FadeOutDown, useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { isAndroid } from '@/platform/os';
import { Press } from '@/ui/components/Press';
import { Spinner } from '@/ui/components/Spinner';
import { type Observable, useObservable } from '@/ui/feedback/observable';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { MainButtonState } from '../data/messages/mainButton';

interface MainButtonLayerProps {
  state: Observable<MainButtonState>;
  /** What has to stay free below it. */
  bottom: number;
}

/** Holds a page's button over the bottom of the view. */
export function MainButtonLayer({ state, bottom }: MainButtonLayerProps) {
  // The subscription sits in the layer, which stays mounted. The exit animation needs a parent
  // that outlives the button.
  const button = useObservable(state);
  return (
    <View style={[styles.layer, { bottom }]}>
      {button.isVisible ? (
        <Animated.View entering={FadeInDown} exiting={FadeOutDown.duration(100)} style={styles.place}>
          <DappMainButton {...button} />
        </Animated.View>
      ) : null}
    </View>
  );
}

/**
 * The rest of the state, the page's colours among it, is gathered in one object.
 */
function DappMainButton({ text = '', isActive, isProgressVisible, onPress, ...colors }: MainButtonState) {
  const theme = useTheme();
  const [isPressed, setPressed] = useState(false);
  const textColor = colors.textColor ?? theme.surfaceOnBg;
  // May stay undefined for an inactive button without a colour of its own.
  const own = isActive ? (colors.color ?? theme.accent) : colors.disabledColor;
  // Progress overrides the page's colour. An active red button turns to the theme's surface while
  // it waits and back to red afterwards; an inactive one without a disabled colour gets that
  // surface too.
  const background = (!isProgressVisible && own) || theme.surfaceOnElevation;
  // A change of colour fades from the old value instead of jumping.
  const fill = useAnimatedStyle(() => ({ backgroundColor: withTiming(background) }));
  const ink = useAnimatedStyle(() => ({ color: withTiming(textColor) }));
  // Progress is tested before the press. The text becomes invisible but stays laid out under the
  // spinner.
  const opacity = isProgressVisible ? 0 : isPressed ? 0.55 : 1;

  return (
    <Press
      role="button"
      disabled={!isActive}
      onPress={onPress}
      onPressIn={() => setPressed(true)}
      onPressOut={() => setPressed(false)}
      pressedStyle={styles.pressed}
      style={styles.round}
    >
      <Animated.View style={[styles.round, styles.box, fill]}>
        <Animated.Text numberOfLines={1} style={[styles.title, { opacity }, ink]}>
          {text}
        </Animated.Text>
        {isProgressVisible ? <Spinner size="small" color={textColor} style={StyleSheet.absoluteFill} /> : null}
      </Animated.View>
    </Press>
  );
}

/**
 * The layer spans the full width, so it must not catch touches itself: those beside the button
 * reach the page.
 */
const styles = StyleSheet.create({
  layer: { position: 'absolute', left: 0, right: 0, pointerEvents: 'box-none' },
  place: { marginHorizontal: 16, marginBottom: isAndroid ? 16 : 0 },
  round: { borderRadius: 14 },
  pressed: { opacity: 0.55 },
  box: { height: 54, minWidth: 64, paddingHorizontal: 16, justifyContent: 'center' },
  title: { fontSize: 17, fontWeight: '600', textAlign: 'center', top: isAndroid ? -1 : 0 },
});
