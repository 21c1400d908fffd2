/*
 * Shows a short success toast and leaves the screen open meanwhile: the navigation is acted on
 * from the toast's `onDestroy`, not when `show` returns.
 */
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import type { BaseNavigation } from '@/navigation/navigate';
import { ToastDuration, type Toaster } from '@/ui/feedback/toastStack';

/** Closes the screen as the message goes. */
export const sayPasscodeIsSet = (toaster: Toaster, navigation: BaseNavigation) =>
  toaster.show({
    message: t('security.passcodeSettings.success'),
    type: 'default',
    duration: ToastDuration.SHORT,
    onDestroy: () => closeWhenOnTop(navigation),
  });
