/*
 * Gives the screens inside it one KeysAuth and draws the pad for the passcode when a request calls
 * for it. The request lives in the object from createKeysAuth, whose observable overlay is null or
 * says what to ask. The provider turns that into Overlay, and the code, a new try with biometrics
 * or a cancel go back to the same object, which settles the promise. Meanwhile the children stay
 * mounted, but out of reach.
 */
import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeOutUp, SlideInDown } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BiometricsState, useBiometricsState } from '@/core/secrets/securityState';
import { t } from '@/i18n/t';
import { useBackKey } from '@/navigation/useBackKey';
import { isAndroid } from '@/platform/os';
import { CloseButton } from '@/ui/components/CloseButton';
import { useOutOfReach } from '@/ui/components/useOutOfReach';
import { useObservable } from '@/ui/feedback/observable';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useAppBlur } from '../lock/AppBlur';
import { PresentPasscodeInput } from '../passcode/PresentPasscodeInput';
import { useSpaceBelowPad } from '../passcode/useSpaceBelowPad';
import { confirmLogout, useLogoutAndReset } from '../removal/logoutAndReset';
import { createKeysAuth, type PasscodeOverlay } from './createKeysAuth';
import type { KeysAuth } from './keysAuth';

/**
 * Null means that no provider is above, which useKeysAuth turns into an error.
 */
export const AuthWalletKeysContext = createContext<KeysAuth | null>(null);

/** Hands out the keys of a wallet once its owner has shown who they are. */
export function useKeysAuth(): KeysAuth {
  const auth = use(AuthWalletKeysContext);
  if (!auth) throw new Error('useKeysAuth must be used within a AuthWalletKeysContextProvider');
  return auth;
}

/**
 * Outside a provider this is simply false, so asking there does not throw.
 */
const PasscodeAskedContext = createContext(false);

/** Whether the passcode's overlay covers the screen. */
export const useIsPasscodeAsked = (): boolean => use(PasscodeAskedContext);

/** Stands around every screen: each has its own request, and its own overlay for the passcode. */
export function AuthWalletKeysContextProvider({ children }: { children: ReactNode }) {
  const { setAuthInProgress } = useAppBlur();
  const logoutAndReset = useLogoutAndReset();
  // Made once for each provider, so that a waiting request survives new renders. It keeps the two
  // callbacks of the first render; later ones do not reach it.
  const [keysAuth] = useState(() => createKeysAuth({ setAuthInProgress, logoutAndReset }));
  // The effect does nothing but return leave as its cleanup. When the screen goes away, this ends
  // the request in progress and takes back the mark set through setAuthInProgress.
  useEffect(() => keysAuth.leave, [keysAuth]);

  const overlay = useObservable(keysAuth.overlay);
  const outOfReach = useOutOfReach(overlay !== null);
  const reset = async () => {
    if (await confirmLogout()) logoutAndReset(true);
  };
  // Overlay stands beside the children's View and not within it, because outOfReach applies to all
  // that the View holds and would take the pad along.
  return (
    <AuthWalletKeysContext value={keysAuth.auth}>
      <View style={styles.fill} {...outOfReach}>
        <PasscodeAskedContext value={overlay !== null}>{children}</PasscodeAskedContext>
      </View>
      {overlay ? <Overlay {...overlay} {...keysAuth} onReset={reset} /> : null}
    </AuthWalletKeysContext>
  );
}

interface OverlayProps
  extends PasscodeOverlay,
    Pick<ReturnType<typeof createKeysAuth>, 'enterPasscode' | 'retryBiometrics' | 'cancel'> {
  onReset: () => void;
}

/**
 * The offer to start over appears from the fifth wrong code on (failedPasscodes > 4), unless the
 * request sets showResetOnMaxAttempts to false.
 */
function Overlay({
  params: {
    cancelable,
    backgroundColor = 'backgroundPrimary',
    paddingTop = 0,
    containerStyle,
    enteringAnimation = SlideInDown,
    description,
    showResetOnMaxAttempts = true,
  },
  useBiometrics,
  failedPasscodes,
  enterPasscode,
  retryBiometrics,
  cancel,
  onReset,
}: OverlayProps) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const paddingBottom = useSpaceBelowPad();
  // A request that is not cancelable gives the back key no cancel to call, just as it draws no
  // close button.
  useBackKey(cancelable ? cancel : undefined);
  // Observed and not read once: if biometrics fall out of use while the pad is up, the button to
  // try them again goes too.
  const areBiometricsInUse = useBiometricsState() === BiometricsState.InUse;
  const look = {
    backgroundColor: theme[backgroundColor],
    paddingTop,
    paddingBottom,
  };
  // On Android the close button also moves down by the top inset: with an inset of 40 and no
  // paddingTop it sits at 24 + 40 = 64, elsewhere at 24.
  return (
    <Animated.View
      entering={enteringAnimation}
      exiting={FadeOutUp}
      style={[StyleSheet.absoluteFill, styles.middle, look, containerStyle]}
    >
      <PresentPasscodeInput
        style={styles.pad}
        title={t('security.passcodeSettings.enterCurrent')}
        description={description}
        onEntered={enterPasscode}
        onRetryBiometrics={useBiometrics && areBiometricsInUse ? retryBiometrics : undefined}
        onLogoutAndReset={showResetOnMaxAttempts && failedPasscodes > 4 ? onReset : undefined}
        withLoader
      />
      {cancelable ? (
        <CloseButton onPress={cancel} style={[styles.close, { top: 24 + paddingTop + (isAndroid ? top : 0) }]} />
      ) : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  middle: { alignItems: 'center', justifyContent: 'center' },
  pad: { marginTop: 49 },
  close: { position: 'absolute', right: 16 },
});
