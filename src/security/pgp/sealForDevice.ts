import type { EncryptedData } from '@/core/secrets/seal';
import { BiometricsState, getBiometricsState, getPasscodeState, PasscodeState } from '@/core/secrets/securityState';
import { encryptData } from '../keys/appKey';

/** Seals bytes under the application key, which the passcode opens; without one only biometrics that are in use. */
export async function sealForDevice(data: Uint8Array, passcode?: string): Promise<EncryptedData> {
  if (passcode !== undefined || getBiometricsState() === BiometricsState.InUse) return encryptData(data, passcode);
  throw new Error(
    getPasscodeState() === PasscodeState.Set ? 'Passcode required for encryption' : 'No encryption method available',
  );
}
