/*
 * Draws the PIN pad around an entry object that holds the typed digits outside React. Keys from
 * the on-screen keyboard and from `useTypedKeys` run through one handler into `pad.press`, which
 * also gets the code's length and the owner's `onEntered`. What the entry publishes, the digits,
 * the error and the loading state, comes back through `useObservable` and redraws the dots and
 * messages. The pad itself never judges a code: the owner does, by raising an error.
 */
import { ImpactFeedbackStyle, impactAsync } from 'expo-haptics';
import { memo, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { type StyleProp, StyleSheet, Text, useWindowDimensions, View, type ViewStyle } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { after } from '@/core/calls/after';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { useShake } from '@/ui/components/useShake';
import { useObservable } from '@/ui/feedback/observable';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { getOwnerCheck, type OwnerCheck } from '../keys/deviceEncryption';
import type { PasscodeLength } from '../keys/keyPlace';
import { LeftKeyIcon } from './components/LeftKeyIcon';
import { PasscodeKeyboard } from './components/PasscodeKeyboard';
import { PasscodeSteps } from './components/PasscodeSteps';
import { createPasscodeEntry, PasscodeKey } from './passcodeEntry';
import { useTypedKeys } from './useTypedKeys';

/**
 * Three of the callbacks also decide what is shown: without `onRetryBiometrics`,
 * `onPasscodeLengthChange` or `onLogoutAndReset` the matching control is left out.
 */
export interface PasscodeInputProps {
  title?: string;
  /** Of the title: 1 where the screen has no other. */
  level?: 1 | 2;
  /**
   * Left out where height is short: below 500, or below 600 when the reset is offered too.
   */
  description?: string;
  style?: StyleProp<ViewStyle>;
  /** How many digits a code has; 6 when absent. */
  passcodeLength?: PasscodeLength;
  /** Takes every complete code. An error that it raises marks the code as wrong. */
  onEntered: (passcode: string) => Promise<void>;
  /** Puts the device's biometrics on the left key, if it has any. */
  onRetryBiometrics?: () => void;
  /** Runs once, half a second after the pad is first shown. */
  onMount?: () => void;
  /** Offers the other length. */
  onPasscodeLengthChange?: (length: PasscodeLength) => void;
  /** Offers to log out and reset. */
  onLogoutAndReset?: () => void;
  /** Moves the dots in a circle, and takes no key, while `onEntered` runs. */
  withLoader?: boolean;
}

/** The app's one PIN pad. It fills its container, and counts no attempts: its owner does. */
export const PasscodeInput = memo(function PasscodeInput({
  title,
  level = 2,
  description,
  style,
  passcodeLength = 6,
  onEntered,
  onRetryBiometrics,
  onMount,
  onPasscodeLengthChange,
  onLogoutAndReset,
  withLoader,
}: PasscodeInputProps) {
  const theme = useTheme();
  const { height } = useWindowDimensions();
  // The app has but a part of the screen.
  const isLow = height < 500;
  // The reset needs room under the dots. At a height of 550 the pad is crowded with it, and laid
  // out as usual without it.
  const isCrowded = height < 600 && onLogoutAndReset !== undefined;
  // The state keeps one entry for the life of the pad. An entry made at each render would lose the
  // digits typed so far.
  const [pad] = useState(() => createPasscodeEntry());
  const { digits, hasError, isLoading } = useObservable(pad.entry);
  const encryption = useEncryptionOnce(onRetryBiometrics !== undefined);
  const [shakes, shake] = useShake();
  // Runs when `hasError` changes, so a second wrong code shakes the dots again once the error has
  // been taken back in between.
  useEffect(() => {
    if (hasError) shake();
  }, [hasError, shake]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a code of the other length starts anew.
  useLayoutEffect(pad.clear, [pad, passcodeLength]);

  // The timer starts once, yet calls the `onMount` of the latest render. `after` gives back its
  // own stop, so a pad that goes within the half second never calls it.
  const mounted = useEffectEvent(() => onMount?.());
  useEffect(() => after(500, () => mounted()), []);

  const onKeyPress = (key: PasscodeKey) => {
    // A device that can't vibrate must still take the key, so a failure here is dropped.
    impactAsync(ImpactFeedbackStyle.Light).catch(() => {});
    // The left key never reaches the entry. Other keys bring the current length and `onEntered`
    // with them, so the entry holds no callback from an older render.
    if (key === PasscodeKey.LeftActionKey) onRetryBiometrics?.();
    else pad.press(key, { passcodeLength, onEntered, withLoader });
  };
  const typedInto = useTypedKeys(onKeyPress);

  // There are two lengths, and the offer names the one not in use: 4 while the code has 6 digits,
  // else 6.
  const otherLength = passcodeLength === 6 ? 4 : 6;
  // The error and the offer of the other length share one place under the dots, and the error
  // wins. Both are positioned absolutely, so the dots don't jump when one replaces the other. The
  // left key stays empty until the device has named its check, and also when that is `none`.
  return (
    <View ref={typedInto} style={[styles.pad, style]}>
      <View style={[styles.half, styles.upper, isCrowded && styles.toKeys]}>
        {title ? (
          <Text
            role="heading"
            aria-level={level}
            style={[Typography.semiBold32_38, styles.centred, { color: theme.textPrimary }]}
          >
            {title}
          </Text>
        ) : null}
        {description && !isLow && !isCrowded ? (
          <Animated.Text
            entering={FadeIn}
            exiting={FadeOut}
            style={[Typography.regular15_20, styles.centred, styles.description, { color: theme.textSecondary }]}
          >
            {description}
          </Animated.Text>
        ) : null}
        <Animated.View style={[styles.steps, shakes]}>
          <PasscodeSteps
            title={title}
            passcodeLength={passcodeLength}
            state={{ passLen: digits.length, error: hasError }}
            isLoading={isLoading}
          />
          {hasError ? (
            <Animated.Text
              entering={FadeIn}
              exiting={FadeOut}
              role="alert"
              style={[Typography.regular15_20, styles.centred, styles.underSteps, { color: theme.accentRed }]}
            >
              {t('security.passcodeSettings.error')}
            </Animated.Text>
          ) : onPasscodeLengthChange ? (
            <Animated.View entering={FadeIn} exiting={FadeOut} style={styles.underSteps}>
              <Press role="button" onPress={() => onPasscodeLengthChange(otherLength)}>
                <Text style={[Typography.medium15_20, styles.centred, { color: theme.accent }]}>
                  {t('security.passcodeSettings.changeLength', { length: otherLength })}
                </Text>
              </Press>
            </Animated.View>
          ) : null}
          {onLogoutAndReset ? (
            <Animated.View entering={FadeIn} exiting={FadeOut} style={isCrowded ? styles.resetInRow : styles.reset}>
              <Text style={[Typography.regular15_20, styles.centred, { color: theme.textSecondary }]}>
                {t('security.passcodeSettings.forgotPasscode')}
              </Text>
              <Press role="button" onPress={onLogoutAndReset}>
                <Text style={[Typography.medium15_20, styles.centred, { color: theme.accentRed }]}>
                  {t('security.passcodeSettings.logoutAndReset')}
                </Text>
              </Press>
            </Animated.View>
          ) : null}
        </Animated.View>
      </View>
      <View style={[styles.half, styles.lower, isLow && styles.small]}>
        <PasscodeKeyboard
          onKeyPress={onKeyPress}
          leftIcon={
            onRetryBiometrics && encryption && encryption !== 'none' ? <LeftKeyIcon encryption={encryption} /> : null
          }
          isLoading={isLoading}
        />
      </View>
    </View>
  );
});

/** Null until the device has answered, and for good when it can't. */
function useEncryptionOnce(isAsked: boolean): OwnerCheck | null {
  const [encryption, setEncryption] = useState<OwnerCheck | null>(null);
  // Reads `isAsked` at mount alone: a pad that gets `onRetryBiometrics` later does not ask the
  // device again. After a failure the value stays null, which leaves the left key without an icon.
  const read = useEffectEvent(() => {
    if (isAsked) getOwnerCheck().then(setEncryption, () => {});
  });
  useEffect(() => read(), []);
  return encryption;
}

/**
 * A scale changes what is drawn but not the room it takes, so `small` also lowers the minimum
 * height, from 276 to 193.2, and shrinks towards the bottom edge. `resetInRow` stands in the flow,
 * unlike `reset`: once `toKeys` has pushed the upper half down, an absolute one would lie over the
 * keys.
 */
const styles = StyleSheet.create({
  pad: { flex: 1, alignSelf: 'stretch' },
  half: { flex: 1 },
  upper: { justifyContent: 'center', alignItems: 'center', paddingHorizontal: 16 },
  // On a small phone the upper half gives way.
  lower: { minHeight: 276, justifyContent: 'flex-end', alignItems: 'center' },
  toKeys: { justifyContent: 'flex-end' },
  small: { minHeight: 276 * 0.7, transform: [{ scale: 0.7 }], transformOrigin: 'bottom' },
  centred: centredText,
  description: { marginVertical: 8, paddingHorizontal: 16 },
  steps: { alignSelf: 'stretch', alignItems: 'center' },
  underSteps: { position: 'absolute', top: 54 },
  reset: { position: 'absolute', top: 82, alignItems: 'center' },
  resetInRow: { marginTop: 28, alignItems: 'center' },
});
