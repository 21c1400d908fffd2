import { ScrollView, StyleSheet, View } from 'react-native';
import { warn } from '@/core/log';
import { BiometricsState, useSetBiometricsState } from '@/core/secrets/securityState';
import { t } from '@/i18n/t';
import { VaultError } from '@/security/keys/appKey';
import { DeviceProtection, protectionTitle } from '@/security/keys/DeviceProtection';
import type { DeviceEncryption } from '@/security/keys/deviceEncryption';
import { encryptAndStoreAppKeyWithBiometrics } from '@/security/keys/protectAppKey';
import { RoundButton } from '@/ui/components/RoundButton';
import { useAction } from '@/ui/components/useAction';
import { showAlert } from '@/ui/feedback/showAlert';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { StepHeader } from './StepHeader';

interface WalletSecureProps {
  deviceEncryption: DeviceEncryption;
  /** The one that has just been set. */
  passcode: string;
  /** Told true once the device guards the wallet, and false when the user goes back. */
  callback: (isSecured: boolean) => void;
  /** Without it there is no way around. */
  onLater?: () => void;
}

/** Offers to let the device's own protection open the new wallet. */
export function WalletSecureComponent({ deviceEncryption, passcode, callback, onLater }: WalletSecureProps) {
  const setBiometricsState = useSetBiometricsState();
  const [isBusy, run] = useAction();

  const enable = async () => {
    try {
      await encryptAndStoreAppKeyWithBiometrics(passcode);
      setBiometricsState(BiometricsState.InUse);
    } catch (error) {
      warn('Failed to generate new key');
      // Whoever closed the device's prompt would take the message for a lost wallet.
      if (!(error instanceof VaultError && error.outcome === 'cancelled')) showStorageError();
      return;
    }
    callback(true);
  };
  const confirmLater = () =>
    showAlert(t('secure.onLaterTitle'), t('secure.onLaterMessage'), [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('secure.onLaterButton'), onPress: onLater },
    ]);

  return (
    <>
      <StepHeader onBack={() => isBusy || callback(false)} />
      <ScrollView bounces={false} contentContainerStyle={styles.content}>
        <DeviceProtection encryption={deviceEncryption} />
      </ScrollView>
      <View style={styles.buttons}>
        <RoundButton title={protectionTitle(deviceEncryption)} onPress={() => run(enable)} loading={isBusy} />
        {onLater ? (
          <RoundButton title={t('common.later')} display="secondary" onPress={confirmLater} disabled={isBusy} />
        ) : null}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: 16, paddingTop: 16 },
  buttons: { paddingHorizontal: 16, paddingTop: 16, gap: 16 },
});
