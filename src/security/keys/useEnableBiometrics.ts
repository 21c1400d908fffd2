import { getCurrentAddress } from '@/core/appState/appState';
import { BiometricsState, useSetBiometricsState } from '@/core/secrets/securityState';
import { useKeysAuth } from './KeysAuthProvider';
import type { AuthParams } from './keysAuth';
import { encryptAndStoreAppKeyWithBiometrics } from './protectAppKey';

/**
 * Gives an operation that lets biometrics open the wallets beside the passcode, for which it asks. It raises unless the
 * device guards the key by its end.
 */
export function useEnableBiometrics(): (look?: Pick<AuthParams, 'containerStyle'>) => Promise<void> {
  const { authenticateWithPasscode } = useKeysAuth();
  const setBiometricsState = useSetBiometricsState();
  return async (look) => {
    const { passcode } = await authenticateWithPasscode({
      selectedAccount: getCurrentAddress(),
      cancelable: true,
      backgroundColor: 'elevation',
      ...look,
    });
    await encryptAndStoreAppKeyWithBiometrics(passcode);
    setBiometricsState(BiometricsState.InUse);
  };
}
