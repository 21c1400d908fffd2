import { getAuthenticationKinds, getEnrolledLevel, isPhysicalDevice } from '@/platform/deviceAuth';
import { isAndroid } from '@/platform/os';

/** What the device offers to guard the application key. Android knows "none" and "biometric". */
export type DeviceEncryption = 'none' | 'biometric' | 'fingerprint' | 'face';

/** How the device knows its owner. Its own passcode opens what earlier releases kept, but guards nothing new. */
export type OwnerCheck = DeviceEncryption | 'passcode';

export async function getDeviceEncryption(): Promise<DeviceEncryption> {
  const check = await getOwnerCheck();
  // The secure store takes an item only behind biometrics.
  return check === 'passcode' ? 'none' : check;
}

export async function getOwnerCheck(): Promise<OwnerCheck> {
  if (isAndroid) return (await getEnrolledLevel()) === 'biometric' ? 'biometric' : 'none';

  const [level, kinds] = await Promise.all([getEnrolledLevel(), getAuthenticationKinds()]);
  if (!isPhysicalDevice || level === 'none') return 'none';
  if (level === 'passcode') return 'passcode';
  if (kinds.includes('fingerprint')) return 'fingerprint';
  if (kinds.includes('face')) return 'face';
  throw new Error('Unknown encryption type');
}
