import { isDevice } from 'expo-device';
import {
  AuthenticationType,
  authenticateAsync,
  getEnrolledLevelAsync,
  SecurityLevel,
  supportedAuthenticationTypesAsync,
} from 'expo-local-authentication';
import { canUseBiometricAuthentication } from 'expo-secure-store';
import { check, openSettings, PERMISSIONS, request } from 'react-native-permissions';
import { isIos } from './os';

export type AuthenticationKind = 'fingerprint' | 'face' | 'iris';
/** What the device knows its owner by, at best. */
export type EnrolledLevel = 'none' | 'passcode' | 'biometric';
/** "denied": the user may be asked. */
export type FacePermission = 'granted' | 'blocked' | 'unavailable' | 'limited' | 'denied';

const kinds: Record<number, AuthenticationKind> = {
  [AuthenticationType.FINGERPRINT]: 'fingerprint',
  [AuthenticationType.FACIAL_RECOGNITION]: 'face',
  [AuthenticationType.IRIS]: 'iris',
};

/** Of the device's hardware, whether anything is enrolled or not. */
export async function getAuthenticationKinds(): Promise<AuthenticationKind[]> {
  return (await supportedAuthenticationTypesAsync()).flatMap((type) => kinds[type] ?? []);
}

export async function getEnrolledLevel(): Promise<EnrolledLevel> {
  // On Android some biometrics are too weak to guard a key.
  if (!isIos && canUseBiometricAuthentication()) return 'biometric';
  const level = await getEnrolledLevelAsync();
  if (level === SecurityLevel.NONE) return 'none';
  return isIos && level > SecurityLevel.SECRET ? 'biometric' : 'passcode';
}

/** Asks the device's owner to confirm. "notEnrolled" when the device has nothing to know them by. */
export async function confirmOwner(): Promise<'confirmed' | 'notEnrolled' | 'refused'> {
  const result = await authenticateAsync();
  if (result.success) return 'confirmed';
  // The second is what an iPhone without a passcode says.
  return result.error === 'not_enrolled' || result.error === 'passcode_not_set' ? 'notEnrolled' : 'refused';
}

/** Only iOS asks for it. */
export const getFacePermission = (): Promise<FacePermission> => check(PERMISSIONS.IOS.FACE_ID);

export const requestFacePermission = (): Promise<FacePermission> => request(PERMISSIONS.IOS.FACE_ID);

/** The app's page of the system's settings. */
export const openAppSettings = (): Promise<void> => openSettings();

/** A simulator's key store guards nothing. */
export const isPhysicalDevice = isDevice;
