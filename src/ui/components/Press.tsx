import type { ReactNode, Ref } from 'react';
import {
  type HostInstance,
  type KeyDownEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { isWeb } from '@/platform/os';
import { useTheme } from '../theme/ThemeProvider';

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
  /** Widens the touch area, in the browser too. */
  hitSlop?: number | { top?: number; left?: number; bottom?: number; right?: number };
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
  style,
  pressedStyle = styles.pressed,
  children,
  ...rest
}: PressProps) {
  const theme = useTheme();
  const press = onPress && !busy ? () => onPress() : undefined;

  return (
    <Pressable
      {...rest}
      {...(isWeb ? spaceKey(role, disabled, press) : { hitSlop })}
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
        style,
        pressed && !busy && !disabled && pressedStyle,
      ]}
    >
      {isWeb && hitSlop ? <View style={[styles.slop, slopInsets(hitSlop)]} /> : null}
      {children}
    </Pressable>
  );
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

function slopInsets(slop: NonNullable<PressProps['hitSlop']>) {
  const {
    top = 0,
    left = 0,
    bottom = 0,
    right = 0,
  } = typeof slop === 'number' ? { top: slop, left: slop, bottom: slop, right: slop } : slop;
  return { top: -top, left: -left, bottom: -bottom, right: -right };
}

const styles = StyleSheet.create({
  // The browser gives the ring its width, and only while the keyboard is in use.
  focusRing: { outlineOffset: 2 },
  pressed: { opacity: 0.5 },
  slop: { position: 'absolute' },
});
