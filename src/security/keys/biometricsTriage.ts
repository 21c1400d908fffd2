/*
 * Turns the error of a failed biometric read into one verdict for the caller to act on. The error
 * is looked at first, and some errors settle the matter without a question to the device.
 * Otherwise the place of the key, the sensors and the face permission decide, and the verdict is
 * softened if the key still exists. The device's answers come through an object, so that tests can
 * supply their own.
 */
import { PasscodeState } from '@/core/secrets/securityState';
import {
  type AuthenticationKind,
  type EnrolledLevel,
  type FacePermission,
  getAuthenticationKinds,
  getEnrolledLevel,
  getFacePermission,
  requestFacePermission,
} from '@/platform/deviceAuth';
import { isIos } from '@/platform/os';
import { VaultError } from './appKey';
import { type KeyStorageKind, loadKeyStorageType } from './keyPlace';

export type BiometricsCheckResult =
  | 'use-passcode'
  | 'none'
  | 'biometrics-setup-again'
  | 'corrupted'
  | 'biometrics-permission-check'
  | 'biometrics-cooldown'
  | 'biometrics-cancelled';

/** What the triage asks of the device. */
interface Device {
  isIos: boolean;
  loadKeyStorageType(): KeyStorageKind;
  getAuthenticationKinds(): Promise<readonly AuthenticationKind[]>;
  getEnrolledLevel(): Promise<EnrolledLevel>;
  getFacePermission(): Promise<FacePermission>;
  requestFacePermission(): Promise<FacePermission>;
}

const thisDevice: Device = {
  isIos,
  loadKeyStorageType,
  getAuthenticationKinds,
  getEnrolledLevel,
  getFacePermission,
  requestFacePermission,
};

/**
 * Says what to do when biometrics didn't give the key. `failure` is the error that came instead: only a key that is
 * really gone is "corrupted" or has to be set up again; a sensor's bad moment passes.
 */
export async function checkBiometricsPermissions(
  passcodeState: PasscodeState | null,
  failure: unknown,
  device: Device = thisDevice,
): Promise<BiometricsCheckResult> {
  const isSet = passcodeState === PasscodeState.Set;
  // The vault's error may be the failure itself or its direct `cause`; anything nested deeper
  // isn't found.
  const vaultError = [failure, failure instanceof Error && failure.cause].find((error) => error instanceof VaultError);
  // The device did its part: it is the wallet's own secret that doesn't open.
  if (!vaultError) return isSet ? 'use-passcode' : 'none';
  if (vaultError.outcome === 'cancelled') return 'biometrics-cancelled';

  const isGone = vaultError.outcome === 'missing' || vaultError.outcome === 'invalidated';
  const result = await check(device, isSet);
  // `check` doesn't know the outcome and answers as if the key were gone. For 'lockedOut' on an
  // enrolled Android without a passcode it says 'corrupted', which would offer the user a reset
  // over a passing lockout; here that becomes 'biometrics-cooldown'.
  return !isGone && (result === 'corrupted' || result === 'biometrics-setup-again') ? 'biometrics-cooldown' : result;
}

async function check(device: Device, isSet: boolean): Promise<BiometricsCheckResult> {
  const setUpAgain = isSet ? 'biometrics-setup-again' : 'corrupted';
  const usePasscode = isSet ? 'use-passcode' : 'corrupted';
  const place = device.loadKeyStorageType();
  if (place === 'local-authentication') return usePasscode;
  if (place === 'key-store') return setUpAgain;

  const kinds = await device.getAuthenticationKinds();
  const hasFace = kinds.includes('face');
  const hasFinger = kinds.includes('fingerprint');
  if (!device.isIos) {
    // A listed sensor isn't enough: with 'fingerprint' present but an enrolled level of
    // 'passcode', the verdict is `usePasscode`.
    const isEnrolled = (hasFace || hasFinger) && (await device.getEnrolledLevel()) === 'biometric';
    return isEnrolled ? setUpAgain : usePasscode;
  }

  // Fingerprint-only devices must be settled before the switch, where a face permission of
  // 'unavailable' would send them to the permission check.
  if (!hasFace) return hasFinger ? setUpAgain : usePasscode;
  switch (await device.getFacePermission()) {
    case 'granted':
      return setUpAgain;
    case 'blocked':
    case 'unavailable':
      return 'biometrics-permission-check';
    case 'limited':
      return 'biometrics-cooldown';
    case 'denied':
      // This may prompt the user. A permission granted just now says nothing about the key yet, so
      // even a 'missing' outcome isn't reported as a loss.
      return (await device.requestFacePermission()) === 'granted'
        ? 'biometrics-cancelled'
        : 'biometrics-permission-check';
  }
}
