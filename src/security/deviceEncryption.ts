/** What the device offers to guard the application key. Android knows "none" and "biometric". */
export type DeviceEncryption = 'none' | 'biometric' | 'passcode' | 'fingerprint' | 'face';
