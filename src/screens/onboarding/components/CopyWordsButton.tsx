/*
 * Copies the recovery phrase at a press, then confirms with a vibration and a toast, or shows an
 * alert if `copySecret` reports failure.
 */
import { NotificationFeedbackType, notificationAsync } from 'expo-haptics';
import { warn } from '@/core/log';
import { t } from '@/i18n/t';
import { RoundButton } from '@/ui/components/RoundButton';
import { copySecret } from '@/ui/feedback/copySecret';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration } from '@/ui/feedback/toastStack';

/** For the sandbox alone: other apps can read the clipboard. The words may open a wallet on mainnet too. */
export function CopyWordsButton({ mnemonics }: { mnemonics: string }) {
  const toaster = useToaster();
  const copy = async () => {
    if (await copySecret(mnemonics)) {
      // Neither awaited nor allowed to reject: a missing vibration says nothing about the copy,
      // which has already worked.
      notificationAsync(NotificationFeedbackType.Success).catch(() => {});
      toaster.show({ message: t('common.copied'), type: 'default', duration: ToastDuration.SHORT });
      return;
    }
    // The log gets this fixed text alone; the words themselves must stay out of it.
    warn('Failed to copy words');
    showAlert(t('common.error'), t('errors.unknown'));
  };
  return <RoundButton title={t('create.copy')} display="text" action={copy} />;
}
