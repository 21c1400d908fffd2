import { BiometricsState, PasscodeState } from '@/core/secrets/securityState';
import type { TextKey } from '@/i18n/t';
import type { DeviceEncryption } from '@/security/keys/deviceEncryption';

interface Device {
  /** Null until it is known. */
  kind: DeviceEncryption | null;
  passcode: PasscodeState;
  biometrics: BiometricsState | null;
  isIos: boolean;
}

export interface BiometricsRow {
  title: TextKey;
  icon: 'face' | 'fingerprint';
  /** A switch in that position, or a button while the device has no key to guard. */
  control: 'on' | 'off' | 'setUp';
}

/** What the security screen offers for biometrics. Null where the device has none, or the app no PIN code to fall back on. */
export function biometricsRow({ kind, passcode, biometrics, isIos }: Device): BiometricsRow | null {
  if (passcode !== PasscodeState.Set || kind === null || kind === 'none') return null;
  const isFace = kind === 'face';
  return {
    title: !isIos ? 'secure.protectBiometrics' : isFace ? 'secure.protectFaceID' : 'secure.protectTouchID',
    icon: isFace ? 'face' : 'fingerprint',
    // Older installations use biometrics and have no word of it.
    control: biometrics === BiometricsState.NotSet ? 'setUp' : biometrics === BiometricsState.DontUse ? 'off' : 'on',
  };
}
