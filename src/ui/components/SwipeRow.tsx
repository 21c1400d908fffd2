import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type HostInstance, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { t } from '@/i18n/t';
import { isWeb } from '@/platform/os';
import { useTheme } from '../theme/ThemeProvider';
import { Press, type PressProps } from './Press';

interface SwipeFrameProps {
  /** What stands behind the row, at its right end. */
  icon: ReactNode;
  /** Behind the icon; the accent when absent. */
  color?: string;
  /** The name of what it does. */
  label: string;
  onAction: () => void;
  /** Of the container: corners belong here. */
  style?: StyleProp<ViewStyle>;
  /** The action is a rounded button, a little apart from the row. */
  isApart?: boolean;
  /** So much of the row's top scrolls sideways by itself, and begins no swipe. */
  scrollingTop?: number;
  /** The row. It covers the action, so it needs a background. */
  children: ReactNode;
}

type SwipeRowProps = Omit<SwipeFrameProps, 'scrollingTop'> &
  Pick<PressProps, 'role' | 'checked' | 'onPress' | 'onLongPress' | 'onPressIn' | 'onPressOut' | 'pressedStyle'>;

const ACTION_WIDTH = 84;
const settle = { duration: 200 };

/** Has phones' screen readers offer a swipe's action with a button of the row. */
export const offerAction = (label: string, onAction: () => void) => ({
  accessibilityActions: [{ name: 'swipe', label }],
  onAccessibilityAction: onAction,
});

/** A `SwipeFrame` around a row that is one button. */
export function SwipeRow({ icon, color, label, onAction, style, isApart, children, ...press }: SwipeRowProps) {
  return (
    <SwipeFrame icon={icon} color={color} label={label} onAction={onAction} style={style} isApart={isApart}>
      <Press {...press} {...offerAction(label, onAction)}>
        {children}
      </Press>
    </SwipeFrame>
  );
}

/**
 * A row with buttons of its own, which gives way to an action when it is swiped to the left. Lists scroll on under such a
 * touch. In a browser the action follows the row for the keyboard, and shows itself then.
 */
export function SwipeFrame(props: SwipeFrameProps) {
  const { icon, color, label, onAction, style, isApart, scrollingTop = 0, children } = props;
  const theme = useTheme();
  const [isOpen, setOpen] = useState(false);
  // Most rows are never swiped. The icon is there before the row has moved far enough to show it.
  const [hasIcon, setHasIcon] = useState(false);
  /** 0, or less while the row stands aside. */
  const x = useSharedValue(0);
  const from = useSharedValue(0);

  const close = () => {
    setOpen(false);
    x.set(withTiming(0, settle));
  };

  const pan = usePanGesture({
    // A closed row has nothing to show on its left, so it leaves that way to others.
    activeOffsetX: isOpen ? [-10, 10] : -10,
    failOffsetY: [-10, 10],
    hitSlop: { top: isOpen ? 0 : -scrollingTop },
    onActivate: () => {
      from.set(x.get());
      scheduleOnRN(setHasIcon, true);
    },
    onUpdate: ({ translationX }) => {
      x.set(Math.min(0, Math.max(-ACTION_WIDTH, from.get() + translationX)));
    },
    onDeactivate: ({ velocityX }) => {
      const opens = x.get() + velocityX / 10 < -ACTION_WIDTH / 2;
      x.set(withTiming(opens ? -ACTION_WIDTH : 0, settle));
      scheduleOnRN(setOpen, opens);
    },
    // @ts-expect-error The types hide this option. Without it, a browser wouldn't scroll under a touch on the row.
    touchAction: 'pan-y',
  });

  const rowStyle = useAnimatedStyle(() => ({ transform: [{ translateX: x.get() }] }), [x]);
  // Still within reach of a browser's keyboard, but not of phones' screen readers.
  const actionStyle = useAnimatedStyle(() => ({ opacity: x.get() === 0 ? 0 : 1 }), [x]);

  // In a browser, the end of a drag with the mouse is a click too.
  const row = useRef<HostInstance>(null);
  useEffect(() => {
    if (!isWeb) return;
    const element = row.current as unknown as HTMLElement;
    const dropWhileAside = (event: MouseEvent) => x.get() !== 0 && event.stopPropagation();
    element.addEventListener('click', dropWhileAside, true);
    return () => element.removeEventListener('click', dropWhileAside, true);
  }, [x]);

  return (
    <GestureDetector gesture={pan}>
      <View style={[styles.box, style]}>
        <Animated.View
          ref={row}
          // Phones end a press that becomes a swipe; in a browser the row has to take the touch over.
          onMoveShouldSetResponder={isWeb ? () => x.get() !== 0 : undefined}
          // A pressed row is half clear, and the action would show through it.
          style={[styles.row, { backgroundColor: theme.backgroundPrimary }, rowStyle]}
        >
          {children}
        </Animated.View>
        <Animated.View
          style={[styles.action, isApart && styles.apart, { backgroundColor: color ?? theme.accent }, actionStyle]}
        >
          <Press
            role="button"
            label={label}
            style={styles.press}
            onFocus={() => {
              setHasIcon(true);
              x.set(withTiming(-ACTION_WIDTH, settle));
            }}
            onBlur={close}
            onPress={() => {
              close();
              onAction();
            }}
          >
            {hasIcon ? icon : null}
          </Press>
        </Animated.View>
        {isOpen ? <Press role="button" label={t('common.close')} onPress={close} style={styles.rest} /> : null}
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  action: { position: 'absolute', top: 0, bottom: 0, right: 0, width: ACTION_WIDTH },
  apart: { width: ACTION_WIDTH - 10, borderRadius: 20 },
  row: { zIndex: 1 },
  rest: { position: 'absolute', top: 0, bottom: 0, left: 0, right: ACTION_WIDTH, zIndex: 1 },
  press: { flex: 1, alignItems: 'center', justifyContent: 'center', outlineOffset: -4 },
});
