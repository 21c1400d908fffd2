/*
 * Asks for Android's permissions and, after a refusal, can lead the user to the system's settings
 * by an alert. `obtainBluetoothPermissions` decides what to ask for, and the function handed to it
 * decides whether a refusal is only answered or also raises the alert.
 */
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { type AndroidPermission, androidLevel, obtainPermissions } from '@/platform/androidPermissions';
import { openAppSettings } from '@/platform/deviceAuth';
import { isIos } from '@/platform/os';
import { showAlert } from './showAlert';

/**
 * The alert's button doesn't wait for this promise, so a failure is caught and logged here instead
 * of going unhandled.
 */
export const openSettings = () => openAppSettings().catch((error) => captureError(error, 'openSettings'));

interface PermissionAlert {
  title: string;
  message?: string;
  cancelButtonText?: string;
  settingsButtonText?: string;
}

/** After a refusal only the system's settings can give a permission. */
export function openPermissionAlert({ title, message, cancelButtonText, settingsButtonText }: PermissionAlert): void {
  // The first button has no `onPress`, so it only closes the alert.
  showAlert(title, message, [
    { text: cancelButtonText ?? t('common.cancel'), style: 'cancel' },
    { text: settingsButtonText ?? t('common.openSettings'), onPress: openSettings },
  ]);
}

export const openBluetoothPermissionAlert = (): void =>
  openPermissionAlert({
    title: t(isIos ? 'hardwareWallet.errors.permissionsIos' : 'hardwareWallet.errors.permissions'),
  });

export const openGalleryPermissionAlert = (): void =>
  openPermissionAlert({ title: t('qr.galleryPermissionTitle'), message: t('qr.galleryPermissionMessage') });

/** A refusal gets the alert about Bluetooth. */
export async function checkAndRequestPermissions({ permissions }: { permissions: readonly AndroidPermission[] }) {
  const areGranted = await obtainPermissions(permissions);
  if (!areGranted) openBluetoothPermissionAlert();
  return areGranted;
}

/** Whether the app may search for Bluetooth devices. Android asks for the location from API 23, for the rest from 31. */
export async function obtainBluetoothPermissions(obtain = obtainPermissions): Promise<boolean> {
  const level = androidLevel();
  if (level < 23) return true;
  // A refusal ends it here, so nobody is asked for more after saying no, and the alert comes up
  // once at most.
  if (!(await obtain(['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION']))) return false;
  // On level 30 the location is enough and the answer is true; on 33 the answer is that of the two
  // Bluetooth permissions.
  return level < 31 || obtain(['BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT']);
}

/**
 * The same steps, with a request that raises the alert itself when it is refused.
 */
export const checkAndRequestAndroidBluetoothPermissions = (): Promise<boolean> =>
  obtainBluetoothPermissions((permissions) => checkAndRequestPermissions({ permissions }));
