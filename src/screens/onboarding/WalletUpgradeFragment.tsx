/*
 * Moves older stored accounts to the current form, with a button that starts it and another that
 * opens the backup screen first. The upgrade tries the device's biometrics and falls back to the
 * passcode; both ways end in `doUpgrade`, which gets each key through the callback it is handed.
 * Only after it succeeds is the app state atom refreshed and the whole navigation replaced. A
 * failure ends in at most one message, and the screen stays.
 */
import { useSetAtom } from 'jotai';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { doUpgrade, getAppState, getBackup } from '@/core/appState/appState';
import { appStateAtom } from '@/core/appState/appStateAtom';
import { errorText, warn } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { resolveOnboarding } from '@/navigation/startRoute';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isAndroid } from '@/platform/os';
import { biometricsElsePasscode, NoWayToKeyError } from '@/security/keys/biometricsElsePasscode';
import { explainBiometrics } from '@/security/keys/explainBiometrics';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { sayUnreadable } from '@/security/keys/sayUnreadable';
import { isSecretDamaged, loadWalletKeys } from '@/security/keys/walletKeys';
import { useLogoutAndReset } from '@/security/removal/logoutAndReset';
import { turningKey } from '@/ui/animations/turningKey';
import { AndroidToolbar } from '@/ui/components/AndroidToolbar';
import { FragmentMediaContent } from '@/ui/components/FragmentMediaContent';
import { RoundButton } from '@/ui/components/RoundButton';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Brings the accounts of an early release up to date, for which their phrases have to be opened once. */
export const WalletUpgradeFragment = systemFragment(WalletUpgrade);

function WalletUpgrade() {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const { authenticateWithPasscode } = useKeysAuth();
  const setAppState = useSetAtom(appStateAtom);
  const logoutAndReset = useLogoutAndReset();

  // With no passcode, `loadWalletKeys` has to get at the secret by the biometric way; with one,
  // that same passcode serves for whatever secrets `doUpgrade` hands over.
  const openAll = (passcode?: string) => doUpgrade(isTestnet, (secret) => loadWalletKeys(secret, passcode));
  // The passcode is asked for once, before the upgrade begins, so a user who cancels here has not
  // started it.
  const openAllWithPasscode = async () => {
    const { passcode } = await authenticateWithPasscode({ selectedAccount: getBackup(), cancelable: true });
    await openAll(passcode);
  };

  const upgrade = async () => {
    // Set by `explain` and read in the catch below, so that a problem already explained is not
    // reported a second time.
    let isTold = false;
    try {
      await biometricsElsePasscode({
        withBiometrics: () => openAll(),
        withPasscode: openAllWithPasscode,
        // An undefined choice leaves `isTold` false, and the catch still speaks. Any other choice
        // counts as told, and 'reset' also starts the logout.
        async explain(problem) {
          const choice = await explainBiometrics(problem);
          isTold = choice !== undefined;
          if (choice === 'reset') logoutAndReset(true);
        },
      });
    } catch (error) {
      // Nothing has changed, and the user may try again.
      warn(`Failed to upgrade the wallets: ${errorText(error)}`);
      // A thrown plain string counts as a cancellation, like a NoWayToKeyError with
      // `wasCancelled`: both stay silent. Any other error not yet told gets one of two messages,
      // by whether the secret is damaged.
      const isCancelled = typeof error === 'string' || (error instanceof NoWayToKeyError && error.wasCancelled);
      if (!isTold && !isCancelled) (isSecretDamaged(error) ? sayUnreadable : showStorageError)();
      return;
    }
    // Has to follow the awaited upgrade, or the atom would get the old accounts, and to come
    // before the navigation, so that the next screen finds the new ones.
    setAppState(getAppState());
    navigation.navigateAndReplaceAll(resolveOnboarding(isTestnet, false));
  };

  // Only Android gets the insets as padding here: a bottom inset of 24 gives 40, and none gives
  // 16.
  return (
    <View style={[styles.fill, isAndroid && { paddingTop: top, paddingBottom: bottom + 16 }]}>
      <AndroidToolbar pageTitle={t('secure.upgradeTitle')} />
      <FragmentMediaContent animation={turningKey} title={t('secure.upgradeTitle')} style={styles.fill}>
        <Text style={[Typography.regular17_24, styles.message, { color: theme.textSecondary }]}>
          {t('secure.upgradeMessage')}
        </Text>
      </FragmentMediaContent>
      <View style={styles.buttons}>
        <RoundButton title={t('secure.allowUpgrade')} action={upgrade} />
        <RoundButton
          title={t('secure.backup')}
          display="text"
          onPress={() => navigation.navigate('WalletBackup', { back: true })}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  message: { marginTop: 14, ...centredText },
  buttons: { paddingHorizontal: 16, gap: 16 },
});
