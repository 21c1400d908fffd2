/*
 * Handles what the Bluetooth search needs from the user: permission beforehand, and alerts when
 * the radio is off, access is refused or the scan fails.
 */
import { type TextKey, t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import type { BluetoothUser } from '@/security/ledger/bleSearch';
import { checkAndRequestAndroidBluetoothPermissions, openBluetoothPermissionAlert } from '@/ui/feedback/permissions';
import { showAlert } from '@/ui/feedback/showAlert';

const causes = new Map<unknown, TextKey>([
  ['LocationServicesDisabled', 'hardwareWallet.errors.turnOnLocation'],
  ['LocationServicesUnauthorized', 'hardwareWallet.errors.locationServicesUnauthorized'],
  ['BluetoothScanStartFailed', 'hardwareWallet.errors.bluetoothScanFailed'],
]);

/**
 * The text is looked up by the error's `type`. An unlisted type, or a value that is no `Error`,
 * gets the text for unknown errors.
 */
export function showBluetoothError(error: unknown): void {
  const cause = error instanceof Error && 'type' in error ? causes.get(error.type) : undefined;
  showAlert(t('hardwareWallet.errors.bleTitle'), t(cause ?? 'hardwareWallet.errors.unknown'));
}

export const bluetoothUser: BluetoothUser = {
  allowsSearch: checkAndRequestAndroidBluetoothPermissions,
  onPoweredOff: () => showAlert(t('hardwareWallet.errors.turnOnBluetooth')),
  // Android has asked before the search.
  onUnauthorized: () => isIos && openBluetoothPermissionAlert(),
  // Matched by name, not by class. Errors with another name show no alert here.
  onScanError: (error) => error instanceof Error && error.name === 'HwTransportError' && showBluetoothError(error),
};
