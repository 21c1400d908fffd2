/*
 * Takes a new PIN code, has it typed again and passes it to `onReady`, with a loading sign in
 * place of the pad meanwhile. The reducer holds the step, the first entry and the length. A
 * mismatch is thrown back to the pad, which marks it as wrong; a failure to store leads back to
 * the second entry instead. Nothing is handed over before both entries agree.
 */
import { useReducer } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { FadeOutDown, SlideInRight } from 'react-native-reanimated';
import { warn } from '@/core/log';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useBackKey } from '@/navigation/useBackKey';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { Press } from '@/ui/components/Press';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useToaster } from '@/ui/feedback/Toasts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { PasscodeInput } from './PasscodeInput';
import { PassingView } from './PassingView';
import { firstSetupStep, passcodeSetupSteps } from './passcodeSetupSteps';
import { sayPasscodeIsSet } from './sayPasscodeIsSet';

/**
 * Every prop is optional. Without `onReady` the steps run through just the same, but the code goes
 * nowhere.
 */
interface PasscodeSetupProps {
  description?: string;
  /** Stores the confirmed code. When it raises an error, the user confirms once more. */
  onReady?: (passcode: string) => Promise<void>;
  /** Offers to put the set-up off. */
  onLater?: () => void;
  /** In place of closing the screen. */
  onBack?: () => void;
  /** Leaves no way back out of the set-up. */
  forced?: boolean;
  /** Says that the code is set, and closes the screen afterwards. */
  showToast?: boolean;
  style?: StyleProp<ViewStyle>;
  screenHeaderStyle?: StyleProp<ViewStyle>;
}

/** Takes a new PIN code twice and hands it to its owner. */
export function PasscodeSetup(props: PasscodeSetupProps) {
  const { description, onReady, onLater, onBack, forced, showToast, style, screenHeaderStyle } = props;
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  const [{ step, input, passcodeLength }, dispatch] = useReducer(passcodeSetupSteps, firstSetupStep);

  const startAnew = () => dispatch({ type: 'input' });
  // During the second entry, back leads to the first one and not out of the set-up. The header's
  // button does the same.
  useBackKey(step === 're-enter' ? startAnew : onBack);

  const takeFirst = async (passcode: string) => {
    if (!passcode) throw new Error('Passcode is required');
    dispatch({ type: 're-enter', input: passcode });
  };
  const takeSecond = async (passcode: string) => {
    // The thrown error is what marks the code as wrong. The step stays `re-enter`, so the first
    // entry still stands for the next try.
    if (passcode !== input) throw new Error('Passcode does not match');
    dispatch({ type: 'loading' });
    // Not awaited: `loading` takes the pad off the screen, so it has no result to wait for.
    // `store` catches its own errors, and no rejection is left unhandled.
    store(passcode);
  };
  const store = async (passcode: string) => {
    try {
      // Has to finish before the message, which would otherwise announce a code that may yet fail
      // to be stored.
      if (onReady) await onReady(passcode);
      if (showToast) sayPasscodeIsSet(toaster, navigation.base);
      dispatch({ type: 'success' });
    } catch {
      warn('Failed to encrypt and store with passcode');
      // Puts the same code back as the first entry, so the user confirms it once more and need not
      // choose anew.
      dispatch({ type: 're-enter', input: passcode });
    }
  };

  // Undefined when the set-up is forced, or when there is neither an `onBack` nor a screen to
  // return to. Otherwise `onBack` goes first: with both at hand, the navigation is left alone.
  const leave = forced || !(onBack || navigation.base.canGoBack()) ? undefined : (onBack ?? navigation.goBack);
  // Each step has its own place among the children, so the second pad is a new one and starts
  // without digits. It gets the length but no way to change it, since a code of another length
  // could never match the first.
  return (
    <View style={[styles.fill, style]}>
      <ScreenHeader
        onBackPressed={step === 're-enter' ? startAnew : leave}
        rightButton={step === 'input' && onLater ? <LaterButton onPress={onLater} /> : undefined}
        style={[styles.header, screenHeaderStyle]}
      />
      {step === 'input' ? (
        <PassingView exiting={FadeOutDown} style={styles.fill}>
          <PasscodeInput
            level={1}
            title={t('security.passcodeSettings.enterNew')}
            description={description}
            passcodeLength={passcodeLength}
            onPasscodeLengthChange={(length) => dispatch({ type: 'passcode-length', passcodeLength: length })}
            onEntered={takeFirst}
          />
        </PassingView>
      ) : null}
      {step === 're-enter' ? (
        <PassingView entering={SlideInRight} exiting={FadeOutDown} style={styles.fill}>
          <PasscodeInput
            level={1}
            title={t('security.passcodeSettings.confirmNew')}
            description={description}
            passcodeLength={passcodeLength}
            onEntered={takeSecond}
          />
        </PassingView>
      ) : null}
      {step === 'loading' ? (
        <View style={styles.loading}>
          <LoadingIndicator simple />
        </View>
      ) : null}
    </View>
  );
}

/**
 * Shown in the header during the first entry, and there only if the owner gave `onLater`.
 */
function LaterButton({ onPress }: { onPress: () => void }) {
  const theme = useTheme();
  return (
    <Press role="button" onPress={onPress}>
      <Text style={[Typography.medium17_24, { color: theme.accent }]}>{t('common.later')}</Text>
    </Press>
  );
}

/**
 * `loading` is laid over the whole set-up, the header included, so the sign stands in the middle
 * of it all.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { paddingHorizontal: 16 },
  loading: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
