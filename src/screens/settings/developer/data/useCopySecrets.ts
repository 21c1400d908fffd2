/*
 * Supplies two actions that copy the recovery phrase or the secret key. Both take the same path: a
 * warning, then `authenticate` for the keys, then the clipboard, and last a sign that it worked.
 * Nothing is asked for or copied until the warning's second button is pressed.
 */
import { NotificationFeedbackType, notificationAsync } from 'expo-haptics';
import { useState } from 'react';
import { getCurrentAddress } from '@/core/appState/appState';
import { warn } from '@/core/log';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { useKeysAuth } from '@/security/keys/KeysAuthProvider';
import { type Agreement, agree } from '@/security/lock/agreement';
import { toHex } from '@/ton/bytes';
import { copySecret } from '@/ui/feedback/copySecret';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration } from '@/ui/feedback/toastStack';

/** Ways to put the secrets of the wallet on the clipboard that was selected when the screen opened. Each warns first. */
export function useCopySecrets() {
  // Passed uncalled, so that `useState` runs it on the first render only.
  const [selectedAccount] = useState(getCurrentAddress);
  const { authenticate } = useKeysAuth();
  const toaster = useToaster();

  // A rejection becomes null, so this result alone does not tell a refusal from a failure.
  const openKeys = (agreement?: Agreement) =>
    authenticate({ selectedAccount, agreement, backgroundColor: 'surfaceOnBg', cancelable: true }).catch(() => null);
  const copy = async (secret: string, sayCopied: () => void) => {
    if (await copySecret(secret)) sayCopied();
    else toaster.show({ message: t('common.somethingWentWrong'), type: 'error' });
  };
  const toast = () =>
    toaster.show({ message: t('common.copiedAlert'), type: 'default', duration: ToastDuration.SHORT });

  return {
    copyPhrase: () =>
      afterWarning(t('devTools.copySeedAlertTitle'), t('devTools.copySeedAlertMessage'), async () => {
        // Kept for a second look: no keys while it still holds is reported as an error, no keys
        // once it has lapsed ends quietly.
        const agreement = agree();
        const keys = await openKeys(agreement);
        if (keys) return copy(keys.mnemonics.join(' '), isIos ? tick : toast);
        // The pad has closed by itself: nothing went wrong.
        if (!agreement.holds()) return;
        warn('Failed to load wallet keys');
        showAlert(t('common.error'), t('errors.unknown'));
      }),
    copySecretKey: () =>
      afterWarning('Coping private key to clipboard', KEY_WARNING, async () => {
        const keys = await openKeys();
        // Without keys this ends with no message.
        if (keys) await copy(toHex(keys.keyPair.secretKey), tick);
      }),
  };
}

const KEY_WARNING =
  'WARNING! Coping private key to clipboard is not secure. Proceed at your own risk. Use only for export to Phantom wallet (At your own risk)';

/**
 * The copy is already made by now, so a failed vibration is ignored.
 */
const tick = () => void notificationAsync(NotificationFeedbackType.Success).catch(() => {});

/**
 * Cancel carries no handler and merely closes the alert.
 */
const afterWarning = (title: string, message: string, onPress: () => void) =>
  showAlert(title, message, [
    { text: t('common.cancel'), style: 'cancel' },
    { text: t('devTools.copySeedAlertAction'), onPress },
  ]);
