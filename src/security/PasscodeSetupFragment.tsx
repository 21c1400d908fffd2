/*
 * Has the user choose a passcode, stores the application key wrapped with it, and then records
 * what this means for biometrics. The route's name decides the rest: as "PasscodeSetupInit" the
 * screen moves on to the next step of onboarding and may be put off, elsewhere it stays after
 * storing. The key comes first, and a failure there ends the run before any biometrics state is
 * written.
 */
import { useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { warn } from '@/core/log';
import { useNetwork } from '@/core/network';
import { BiometricsState, useSetBiometricsState, useSetPasscodeState } from '@/core/secrets/securityState';
import { storage } from '@/core/stores/storage';
import { t } from '@/i18n/t';
import { systemFragment, useParams } from '@/navigation/fragment';
import { keyStoreMigratedKey, resolveOnboarding, wasPasscodeSetupShownKey } from '@/navigation/startRoute';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isAndroid } from '@/platform/os';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { VaultError } from './keys/appKey';
import { noteBiometrics } from './keys/biometricsElsePasscode';
import { useExplainFailure } from './keys/explainBiometrics';
import { type KeyStorageKind, loadKeyStorageType } from './keys/keyPlace';
import { encryptAndStoreAppKeyWithPasscode } from './keys/protectAppKey';
import { PasscodeSetup } from './passcode/PasscodeSetup';

/** Puts the first passcode before the wallets: on the way into the app ("PasscodeSetupInit"), or from the settings. */
export const PasscodeSetupFragment = systemFragment(PasscodeSetupScreen);

function PasscodeSetupScreen() {
  const { top, bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const { forceSetup } = useParams<'PasscodeSetupInit'>();
  const isInit = useRoute().name === 'PasscodeSetupInit';
  const setPasscodeState = useSetPasscodeState();
  const setBiometricsState = useSetBiometricsState();
  const explainFailure = useExplainFailure();
  // Read once, at mount, so a later change of the stored kind cannot alter the choices made below.
  const [kind] = useState(readKind);
  const isKeyPlain = kind === 'local-authentication';

  const goOn = () => navigation.navigateAndReplaceAll(resolveOnboarding(isTestnet, false));

  // Rejects if the key could not be stored, so that PasscodeSetup hears of it through onReady. A
  // failure in the notes that follow is only logged, because the passcode has its key by then.
  const store = async (passcode: string) => {
    const when = isInit ? 'init' : 'change';
    try {
      await encryptAndStoreAppKeyWithPasscode(passcode, setPasscodeState);
    } catch (error) {
      warn(`Failed to load wallet keys on PasscodeSetup ${when}`);
      // The storage message is the last resort: it is left out if explainFailure has already told
      // the user, or if the cause is a VaultError and so has nothing to do with storage.
      const isTold = await explainFailure(error);
      const isOfDevice = error instanceof Error && error.cause instanceof VaultError;
      if (!isTold && !isOfDevice) showStorageError();
      throw new Error('Failed to load wallet keys');
    }
    // Earlier releases' other places give no key to biometrics.
    const biometrics = kind === 'secure-store' ? BiometricsState.InUse : BiometricsState.NotSet;
    // A kind that could not be read is null and thus ends as NotSet, like the old places. The
    // migration is marked only where the setup was forced, and only after the key has been stored.
    try {
      setBiometricsState(biometrics);
      if (forceSetup) storage.set(keyStoreMigratedKey, true);
    } catch {
      warn(`Failed to set passcode state on PasscodeSetup ${when}`);
    }
    if (isInit) goOn();
  };

  // If the mark cannot be stored, goOn is skipped and the catch leads home instead.
  const putOff = () => {
    noteBiometrics(BiometricsState.InUse);
    try {
      storage.set(wasPasscodeSetupShownKey, true);
      goOn();
    } catch {
      // A full device asks at each start, and lets its owner in.
      navigation.navigateAndReplaceHome();
    }
  };

  // "Later" needs all three: the way into the app, a key that is not of the kind
  // 'local-authentication', and no forced setup.
  return (
    <View style={{ flex: 1, paddingTop: isAndroid || isInit ? top : 0, paddingBottom: Math.max(bottom, 16) }}>
      <PasscodeSetup
        description={isInit ? t('security.passcodeSettings.enterNewDescription') : undefined}
        onReady={store}
        onLater={isInit && !isKeyPlain && !forceSetup ? putOff : undefined}
        forced={forceSetup}
        showToast
      />
    </View>
  );
}

function readKind(): KeyStorageKind | null {
  try {
    return loadKeyStorageType();
  } catch {
    // Reading the key will say what is wrong.
    return null;
  }
}
