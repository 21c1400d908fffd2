import type { ReactNode, Ref } from 'react';
import {
  type HostInstance,
  type KeyDownEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { captureError } from '@/core/log';
import { isWeb } from '@/platform/os';
import { useTheme } from '../theme/ThemeProvider';
import { type TouchSlop, useTouchArea } from './touchArea';

export type PressRole = 'button' | 'link' | 'checkbox' | 'switch' | 'radio' | 'tab' | 'menuitem';

export interface PressProps
  extends Pick<
    PressableProps,
    | 'onPressIn'
    | 'onPressOut'
    | 'onLongPress'
    | 'onFocus'
    | 'onBlur'
    | 'delayLongPress'
    | 'onLayout'
    | 'accessibilityActions'
    | 'onAccessibilityAction'
    | 'android_ripple'
    | 'testID'
  > {
  /** What a screen reader calls it, and which keys press it. */
  role: PressRole;
  /** The name of a control that has no text of its own, or whose text alone says too little. */
  label?: string;
  onPress?: () => void;
  disabled?: boolean;
  /** Ignores presses like a disabled control, but keeps the keyboard's focus and says that it is at work. */
  busy?: boolean;
  checked?: boolean;
  selected?: boolean;
  expanded?: boolean;
  /** For what has neighbours. Without it, a control takes touches on a finger's size at least. */
  hitSlop?: TouchSlop;
  style?: StyleProp<ViewStyle>;
  /** Laid over `style` while pressed; half opacity when absent. */
  pressedStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
  ref?: Ref<HostInstance>;
}

/** Everything that can be pressed: role, name and states for screen readers, keyboard and focus ring, press feedback. */
export function Press({
  role,
  label,
  onPress,
  onLongPress,
  disabled = false,
  busy = false,
  checked,
  selected,
  expanded,
  hitSlop,
  onLayout,
  style,
  pressedStyle = styles.pressed,
  children,
  ...rest
}: PressProps) {
  const theme = useTheme();
  const { touchStyle, ...touchArea } = useTouchArea(hitSlop, onLayout);
  const press = onPress && !busy ? () => carryOut(onPress) : undefined;

  return (
    <Pressable
      {...rest}
      {...touchArea}
      {...(isWeb && spaceKey(role, disabled, press))}
      role={role}
      aria-label={label}
      aria-busy={busy || undefined}
      aria-checked={checked}
      aria-selected={selected}
      aria-expanded={expanded}
      disabled={disabled}
      onPress={press}
      onLongPress={busy ? undefined : onLongPress}
      style={({ pressed }) => [
        styles.focusRing,
        { outlineColor: theme.accent },
        touchStyle,
        style,
        pressed && !busy && !disabled && pressedStyle,
      ]}
    >
      {children}
    </Pressable>
  );
}

/** On phones, unlike in a browser, what leaves a press as an error ends the app: it may only be that the device is full. */
function carryOut(action: () => void): void {
  try {
    action();
  } catch (error) {
    if (isWeb) throw error;
    captureError(error, 'press');
  }
}

/** The browser toolkit presses buttons alone with the space bar. */
function spaceKey(role: PressRole, disabled: boolean, press?: () => void) {
  if (role === 'button' || role === 'menuitem' || role === 'link') return undefined;
  return {
    onKeyDown: (event: KeyDownEvent) => {
      if (event.nativeEvent.key !== ' ') return;
      event.preventDefault();
      if (!disabled) press?.();
    },
  };
}

const styles = StyleSheet.create({
  // The browser gives the ring its width, and only while the keyboard is in use.
  focusRing: { outlineOffset: 2 },
  pressed: { opacity: 0.5 },
});
