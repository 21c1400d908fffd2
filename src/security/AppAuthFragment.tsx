/*
 * Shows the passcode pad and, where allowed, the biometric prompt, and lets the user through once
 * either has opened the wallet keys. Both ways take an agreement before they ask and end in the
 * same function, which lets just one of them through. The blur over the app is shared state: when
 * the app comes back, it is lifted once this screen stands still in an active app, and the pad is
 * mounted after that.
 */
import { type ParamListBase, useRoute } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useEffect, useRef, useState } from 'react';
import { AppState, StyleSheet, View } from 'react-native';
import { getCurrentAddress } from '@/core/appState/appState';
import { useNetwork } from '@/core/network';
import { BiometricsState, getBiometricsState, getPasscodeState, PasscodeState } from '@/core/secrets/securityState';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { unlock } from '@/navigation/lockGate';
import { resolveOnboarding } from '@/navigation/startRoute';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos, isWeb } from '@/platform/os';
import { coverDialogs } from '@/ui/feedback/dialogs';
import { showAlert } from '@/ui/feedback/showAlert';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useExplainFailure } from './keys/explainBiometrics';
import { hasPasscodeCopy } from './keys/keyPlace';
import { sayUnreadable } from './keys/sayUnreadable';
import {
  loadCurrentWalletKeysWithDelay,
  loadWalletKeys,
  proveOwner,
  SecureAuthenticationCancelledError,
} from './keys/walletKeys';
import { useAppBlur } from './lock/AppBlur';
import { type Agreement, agree } from './lock/agreement';
import { updateLastAuthTimestamp } from './lock/lock';
import { PresentPasscodeInput } from './passcode/PresentPasscodeInput';
import { useSpaceBelowPad } from './passcode/useSpaceBelowPad';
import { confirmLogout, useLogoutAndReset } from './removal/logoutAndReset';

/**
 * Stands between the user and the app: at its start ("AppStartAuth"), and over whatever was open when it comes back after
 * a while ("AppAuth"). Whoever opens the application key may pass.
 */
export const AppAuthFragment = fragment(AppAuthScreen);

function AppAuthScreen() {
  const theme = useTheme();
  const paddingBottom = useSpaceBelowPad();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  // A route name other than "AppAuth" counts as the start.
  const isStart = useRoute().name !== 'AppAuth';
  const { blur, setBlur, setAuthInProgress } = useAppBlur();
  const logoutAndReset = useLogoutAndReset();
  const explainFailure = useExplainFailure();
  const [hasPasscode] = useState(() => getPasscodeState() === PasscodeState.Set);
  // Without a passcode biometrics are tried whatever their saved state, as there is no other way
  // in. Both values are read once, so the ways offered don't change while the screen is open.
  const [useBiometrics] = useState(() => !hasPasscode || getBiometricsState() === BiometricsState.InUse);
  // The way to log out appears after the fifth wrong passcode: 4 > 4 is false, 5 > 4 is true. The
  // count begins at zero with each mount.
  const [failedPasscodes, setFailedPasscodes] = useState(0);
  const isOpen = useRef(false);

  useEffect(coverDialogs, []);
  // The screen may go away while a prompt is still open; without this the flag would stay set.
  useEffect(() => () => void setAuthInProgress(false), [setAuthInProgress]);
  useEffect(() => {
    if (isStart) return;
    const showPad = () => {
      // The transition can end while the app is not active. The blur then stays, and the listener
      // for the app's state lifts it later.
      if (AppState.currentState === 'active') setBlur(false);
    };
    const comeBack = AppState.addEventListener('change', showPad);
    // The browser's stack shows a screen at once, and tells of no transition.
    if (isWeb) showPad();
    const stopListening = (navigation.base as NativeStackNavigationProp<ParamListBase>).addListener(
      'transitionEnd',
      ({ data }) => {
        // The event also comes when the screen closes, and then the blur is none of its business.
        if (!data.closing) showPad();
      },
    );
    return () => {
      comeBack.remove();
      stopListening();
    };
  }, [isStart, navigation, setBlur]);

  /**
   * A prompt may still answer after the passcode has: going back twice would close the screen below. An answer that the phone
   * has slept on says nothing of who holds it now.
   */
  const leave = (answer: Agreement) => {
    if (isOpen.current || !answer.holds()) return;
    // Set before the navigation starts, so a second answer that arrives meanwhile stops at the
    // check above.
    isOpen.current = true;
    updateLastAuthTimestamp(answer.age);
    setBlur(false);
    unlock(() => {
      // At the start there is no screen to return to, so the stack is replaced; otherwise going
      // back uncovers what was open.
      if (isStart) navigation.navigateAndReplaceAll(resolveOnboarding(isTestnet, false));
      else navigation.goBack();
    });
  };

  const unlockWithBiometrics = async () => {
    // Taken before the prompt opens, so that it covers the whole time the user takes to answer.
    const answer = agree();
    setAuthInProgress(true);
    // The keys themselves are not kept: it matters only whether they could be loaded. The failure
    // is turned into a value, so the flag below is cleared in both cases.
    const failure = await proveOwner(loadWalletKeys(getCurrentAddress().secretKeyEnc)).then(
      () => null,
      (error: unknown) => error,
    );
    setAuthInProgress(false);
    // A cancelled prompt is always told. Other failures are explained only without a passcode;
    // with one, the pad is still there to use.
    if (!failure) leave(answer);
    else if (failure instanceof SecureAuthenticationCancelledError) {
      showAlert(t('security.auth.canceled.title'), t('security.auth.canceled.message'), undefined, { overLock: true });
    } else if (!hasPasscode) await explainFailure(failure, { overLock: true });
  };

  const enterPasscode = async (passcode: string) => {
    // Empty input is neither an attempt nor an error, so it doesn't add to the count.
    if (!passcode) return;
    const answer = agree();
    setAuthInProgress(true);
    const isRight = await proveOwner(loadCurrentWalletKeysWithDelay(passcode)).then(
      () => true,
      () => false,
    );
    setAuthInProgress(false);
    if (!isRight) {
      // With no stored copy to check against, the passcode may not be at fault, so the user is
      // told that as well.
      if (!hasPasscodeCopy()) sayUnreadable({ overLock: true });
      setFailedPasscodes((count) => count + 1);
      // The throw tells the passcode input that the entry failed; a normal return would look like
      // success.
      throw new Error('Failed to load keys');
    }
    leave(answer);
  };

  const reset = async () => {
    if (await confirmLogout({ overLock: true })) logoutAndReset(true);
  };

  const backgroundColor = isIos && !isStart ? theme.elevation : theme.backgroundPrimary;
  // While the blur is up the pad is not mounted, and so its onMount does not start the biometric
  // prompt behind the blur. The start screen doesn't wait for this.
  return (
    <View style={[StyleSheet.absoluteFill, styles.middle, { paddingBottom, backgroundColor }]}>
      {blur && !isStart ? null : (
        <PresentPasscodeInput
          level={1}
          style={styles.pad}
          title={t('security.passcodeSettings.enterCurrent')}
          description={t('appAuth.description')}
          onEntered={enterPasscode}
          onMount={useBiometrics ? unlockWithBiometrics : undefined}
          onRetryBiometrics={useBiometrics ? unlockWithBiometrics : undefined}
          onLogoutAndReset={failedPasscodes > 4 ? reset : undefined}
          withLoader
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { alignItems: 'center', justifyContent: 'center' },
  pad: { marginTop: 49 },
});
