/*
 * Draws a button from a size, a set of colours and an optional icon, title and subtitle, and
 * blocks it while work runs. A press calls `onPress`, or else hands `action` to `run` from
 * `useAction`, whose running flag comes back as the busy state. While the button looks busy, its
 * contents turn transparent and a spinner, with `loadingStatus` if given, lies over them.
 */
import { Image } from 'expo-image';
import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { isIos, isWeb } from '@/platform/os';
import type { Picture } from '@/platform/picture';
import { useTheme } from '../theme/ThemeProvider';
import { Press } from './Press';
import { type RoundButtonDisplay, roundButtonDisplays } from './roundButtonDisplays';
import { Spinner } from './Spinner';
import { useAction } from './useAction';

interface RoundButtonProps {
  title?: string;
  subtitle?: string;
  size?: keyof typeof sizes;
  display?: RoundButtonDisplay;
  disabled?: boolean;
  /** Keeps the colours of `display` while disabled. */
  overrideDisabledDisplay?: boolean;
  /** Wins over `action`. */
  onPress?: () => void;
  /** The button is busy until it has ended. */
  action?: () => Promise<unknown>;
  /** Whether the button looks busy, in place of what it knows itself. */
  loading?: boolean;
  /** Shown beside the spinner. */
  loadingStatus?: string;
  icon?: ReactNode;
  /**
   * May be given together with `icon`; the image is then drawn first.
   */
  iconImage?: Picture;
  style?: StyleProp<ViewStyle>;
}

// `top` moves the title to where the platform's font looks centred.
const sizes = {
  large: { height: 56, fontSize: 17, hitSlop: 0, top: { ios: 0, android: -1 } },
  normal: { height: 32, fontSize: 16, hitSlop: 8, top: { ios: 1, android: -2 } },
  small: { height: 24, fontSize: 14, hitSlop: 12, top: { ios: -1, android: -1 } },
};

export const RoundButton = memo(function RoundButton(props: RoundButtonProps) {
  const { title, subtitle, size = 'large', display = 'default', disabled, overrideDisabledDisplay } = props;
  const { onPress, action, loading, loadingStatus, icon, iconImage, style } = props;
  const theme = useTheme();
  const [isRunning, run] = useAction();

  // An explicit `loading={false}` hides the spinner even while the action runs, since `??` falls
  // back to `isRunning` only when `loading` is absent. `Press` is given `looksBusy || isRunning`,
  // so a second press stays blocked all the same.
  const looksBusy = loading ?? isRunning;
  // `height` counts the border of 1 on both edges, so the content gets 2 less: 56 becomes 54. A
  // title without a subtitle may take two lines only where `height` exceeds 2 * 25, which holds
  // for `large`; 32 and 24 leave one line.
  const { height, fontSize, hitSlop, top } = sizes[size];
  // With the override, the colours and the title's opacity stay as when enabled, but `Press` still
  // gets `disabled`.
  const isDimmed = disabled && !overrideDisabledDisplay;
  const colors = roundButtonDisplays(theme)[isDimmed ? 'disabled' : display];
  // What is hidden while busy keeps its place, so that the button keeps its width.
  const opacity = (dimmed?: boolean) => (looksBusy ? 0 : dimmed ? 0.6 : 1);

  // With neither `onPress` nor `action`, `Press` gets no handler at all. `run` is wrapped in an
  // arrow function so that the action starts on the press, not during rendering.
  return (
    <Press
      role="button"
      disabled={disabled}
      busy={looksBusy || isRunning}
      onPress={onPress ?? (action && (() => run(action)))}
      hitSlop={hitSlop}
      pressedStyle={styles.pressed}
      style={[styles.box, { backgroundColor: colors.backgroundColor, borderColor: colors.borderColor }, style]}
    >
      <View style={[styles.content, { height: height - 2 }]}>
        {iconImage ? <Image source={iconImage} style={[styles.image, { opacity: opacity() }]} /> : null}
        {icon ? <View style={[styles.icon, { opacity: opacity() }]}>{icon}</View> : null}
        <View style={styles.titles}>
          {title ? (
            <Text
              numberOfLines={height > 2 * styles.title.lineHeight && !subtitle ? 2 : 1}
              style={[
                styles.title,
                { color: colors.textColor, fontSize, opacity: opacity(isDimmed) },
                { top: isWeb ? 0 : isIos ? top.ios : top.android },
              ]}
            >
              {title}
            </Text>
          ) : null}
          {subtitle ? (
            <Text numberOfLines={1} style={[styles.subtitle, { color: colors.textColor, opacity: opacity(disabled) }]}>
              {subtitle}
            </Text>
          ) : null}
        </View>
        {looksBusy ? (
          <View style={[styles.busy, disabled && !loadingStatus && styles.dimmed]}>
            {loadingStatus ? (
              <Text numberOfLines={1} style={[styles.status, { color: colors.textColor }]}>
                {loadingStatus}
              </Text>
            ) : null}
            <Spinner size="small" color={colors.textColor} aria-hidden />
          </View>
        ) : null}
      </View>
    </Press>
  );
});

/**
 * `busy` fills `content` without taking part in its layout, so a long `loadingStatus` is cut to
 * one line instead of widening the button.
 */
const styles = StyleSheet.create({
  box: { borderWidth: 1, borderRadius: 16 },
  pressed: { opacity: 0.55 },
  content: {
    minWidth: 64,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  image: { width: 20, height: 20, marginRight: 10 },
  icon: { marginRight: 10 },
  titles: { flexShrink: 1, alignItems: 'center' },
  title: { fontWeight: '600', lineHeight: 25, letterSpacing: -0.45, textAlign: 'center', includeFontPadding: false },
  subtitle: { fontSize: 14, fontWeight: '400' },
  busy: {
    ...StyleSheet.absoluteFill,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  dimmed: { opacity: 0.6 },
  status: { flexShrink: 1, marginRight: 8, fontSize: 16, fontWeight: '400' },
});
