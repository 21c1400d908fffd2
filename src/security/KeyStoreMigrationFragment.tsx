/*
 * Takes the user off the old key store by one of three ways: a move to the new Android store where
 * biometrics are enrolled, the passcode alone where they are not, or the setup of a passcode where
 * there is neither. Pressing start shows a loader in place of the page, runs the migration and
 * sorts its failures. Each way that succeeds replaces the whole stack, so the user can't go back
 * to this screen.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCurrentAddress } from '@/core/appState/appState';
import { useNetwork } from '@/core/network';
import { BiometricsState, getPasscodeState, PasscodeState, useSetBiometricsState } from '@/core/secrets/securityState';
import { storage } from '@/core/stores/storage';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { keyStoreMigratedKey, resolveOnboarding } from '@/navigation/startRoute';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { getEnrolledLevel } from '@/platform/deviceAuth';
import { isAndroid } from '@/platform/os';
import { AndroidToolbar } from '@/ui/components/AndroidToolbar';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { RoundButton } from '@/ui/components/RoundButton';
import { YieldingScene } from '@/ui/drawings/Scene';
import { showAlert } from '@/ui/feedback/showAlert';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { VaultError } from './keys/appKey';
import { useExplainFailure } from './keys/explainBiometrics';
import { useKeysAuth } from './keys/KeysAuthProvider';
import { AuthRejectReason } from './keys/keysAuth';
import { migrateAndroidKeyStore } from './keys/protectAppKey';

/** Moves the application key out of the store of earlier releases, once the user agrees. */
export const KeyStoreMigrationFragment = systemFragment(KeyStoreMigrationScreen);

function KeyStoreMigrationScreen() {
  const theme = useTheme();
  const { width } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const { authenticateWithPasscode } = useKeysAuth();
  const setBiometricsState = useSetBiometricsState();
  const explainFailure = useExplainFailure();
  const [isMigrating, setMigrating] = useState(false);

  const migrate = async () => {
    const hasPasscode = getPasscodeState() === PasscodeState.Set;
    // The level is asked for anew at each attempt, so a retry notices biometrics enrolled in the
    // meantime.
    const canMove = isAndroid && (await getEnrolledLevel()) === 'biometric';
    // Neither way can open the key, so a passcode has to be set up first. Nothing has been changed
    // at this point.
    if (!canMove && !hasPasscode) {
      navigation.navigateAndReplaceAll('PasscodeSetupInit', { forceSetup: true });
      return;
    }
    // An existing passcode is asked for even when the key can move, since the move takes it along.
    // If the user cancels, this throws before anything is written.
    const passcode = hasPasscode
      ? (await authenticateWithPasscode({ selectedAccount: getCurrentAddress() })).passcode
      : undefined;
    // The other branch is reached only with a passcode: having neither has already returned above.
    if (canMove) await migrateAndroidKeyStore(passcode);
    else {
      // The passcode has just opened the key, so nothing depends on the old store any more.
      setBiometricsState(BiometricsState.NotSet);
      // Written last, after the passcode has been accepted, so an attempt that fails earlier
      // leaves the flag unset.
      storage.set(keyStoreMigratedKey, true);
    }
    navigation.navigateAndReplaceAll(resolveOnboarding(isTestnet, false));
  };

  /** For a full device. The key still opens where it is, and the next start asks again. */
  const putOff = () => {
    showStorageError();
    navigation.navigateAndReplaceHome();
  };

  const start = async () => {
    // Takes the start button off the screen, so a second migration can't be started while this one
    // runs.
    setMigrating(true);
    try {
      await migrate();
    } catch (error) {
      // The order matters: a cancel is checked first and so is not explained to the user who chose
      // it. A truthy answer from explainFailure ends the matter; only what it leaves open is
      // handled below.
      if (error !== AuthRejectReason.Canceled && !(await explainFailure(error))) {
        // An error that is not the vault's is taken for a storage failure, and the user moves on
        // to the home screen. This returns before the loader is removed, since the screen is being
        // replaced.
        if (!(error instanceof VaultError)) return putOff();
        showAlert(t('common.error'), t('migrate.failed'));
      }
      // Reached after a cancel, an explained failure or the alert: the page comes back and the
      // user can start again.
      setMigrating(false);
    }
  };

  if (isMigrating) {
    return (
      <View style={styles.loading}>
        <LoadingIndicator simple />
      </View>
    );
  }
  return (
    <View style={[styles.screen, { paddingTop: top, paddingBottom: bottom + 16 }]}>
      <AndroidToolbar />
      <ScrollView contentContainerStyle={styles.content}>
        <Text role="heading" style={[Typography.semiBold32_38, styles.text, { color: theme.textPrimary }]}>
          {t('migrate.keyStoreTitle')}
        </Text>
        <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
          {t('migrate.keyStoreSubtitle')}
        </Text>
        <YieldingScene name="backup" size={width - 32} />
      </ScrollView>
      <RoundButton
        title={t('common.start')}
        icon={<Icon name="shield" color={theme.textUnchangeable} />}
        onPress={start}
        style={styles.button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  screen: { flex: 1 },
  content: { flexGrow: 1, paddingHorizontal: 16, paddingBottom: 16, gap: 12 },
  text: centredText,
  button: { marginHorizontal: 16 },
});
