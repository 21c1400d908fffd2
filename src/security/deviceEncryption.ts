/*
 * Asks the platform what its owner has enrolled and reduces the answer to one DeviceEncryption.
 * Android needs the level alone; elsewhere level and kinds are fetched together and tested in
 * order.
 */
import { getAuthenticationKinds, getEnrolledLevel, isPhysicalDevice } from '@/platform/deviceAuth';
import { isAndroid } from '@/platform/os';

/** What the device offers to guard the application key. Android knows "none" and "biometric". */
export type DeviceEncryption = 'none' | 'biometric' | 'passcode' | 'fingerprint' | 'face';

export async function getDeviceEncryption(): Promise<DeviceEncryption> {
  if (isAndroid) return (await getEnrolledLevel()) === 'biometric' ? 'biometric' : 'none';

  const [level, kinds] = await Promise.all([getEnrolledLevel(), getAuthenticationKinds()]);
  if (!isPhysicalDevice || level === 'none') return 'none';
  if (level === 'passcode') return 'passcode';
  // The order matters where both kinds are reported: ['face', 'fingerprint'] gives 'fingerprint'.
  if (kinds.includes('fingerprint')) return 'fingerprint';
  if (kinds.includes('face')) return 'face';
  throw new Error('Unknown encryption type');
}
