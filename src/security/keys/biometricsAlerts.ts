/*
 * Shows the alerts for biometrics that gave no key, with all texts taken from one branch of the
 * translations. Three of them pass no choice on through a button's handler, except for opening the
 * settings. The last one turns its two buttons into a promise for the caller to await.
 */
import { getAppState } from '@/core/appState/appState';
import { t } from '@/i18n/t';
import { openAppSettings } from '@/platform/deviceAuth';
import { showAlert } from '@/ui/feedback/showAlert';

const texts = 'security.auth';

/**
 * The first button has no handler, so it does nothing of its own; bringing up the passcode is left
 * to the caller.
 */
export const showPermissionAlert = (isPasscodeSet: boolean) =>
  showAlert(t(`${texts}.biometricsPermissionCheck.title`), t(`${texts}.biometricsPermissionCheck.message`), [
    isPasscodeSet
      ? { text: t(`${texts}.biometricsPermissionCheck.authenticate`) }
      : { text: t('common.cancel'), style: 'cancel' },
    { text: t(`${texts}.biometricsPermissionCheck.openSettings`), onPress: openAppSettings },
  ]);

export const showSetupAgainAlert = () =>
  showAlert(t(`${texts}.biometricsSetupAgain.title`), t(`${texts}.biometricsSetupAgain.message`), [
    { text: t(`${texts}.biometricsSetupAgain.authenticate`) },
  ]);

export const showCooldownAlert = () =>
  showAlert(t(`${texts}.biometricsCooldown.title`), t(`${texts}.biometricsCooldown.message`));

/**
 * The application key is gone, and with it every wallet here. Answers whether the user wants to start over; nothing has
 * been deleted yet.
 */
export function confirmStartingOver(): Promise<boolean> {
  const hasMore = getAppState().addresses.length > 1;
  const message = hasMore ? 'messageLogout' : 'message';
  return new Promise((resolve) =>
    showAlert(t(`${texts}.biometricsCorrupted.title`), t(`${texts}.biometricsCorrupted.${message}`), [
      { text: t('common.cancel'), style: 'cancel', onPress: () => resolve(false) },
      {
        text: t(`${texts}.biometricsCorrupted.${hasMore ? 'logout' : 'restore'}`),
        style: 'destructive',
        // The promise settles only through these two handlers: a button added without `resolve`
        // would leave its caller waiting.
        onPress: () => resolve(true),
      },
    ]),
  );
}
