import { t } from '@/i18n/t';
import { copyText } from './copyText';
import { useToaster } from './Toasts';
import { ToastDuration, type ToastProps } from './toastStack';

/**
 * Copies a text and says so with `message`, or that it failed: else a user would paste whatever was copied before, such as
 * another address.
 */
export function useCopy() {
  const toaster = useToaster();
  return async (text: string, message: string, toast?: Partial<ToastProps>) => {
    const isCopied = await copyText(text);
    const duration = ToastDuration.SHORT;
    if (isCopied) toaster.show({ message, type: 'default', duration, ...toast });
    else toaster.show({ ...toast, message: t('common.somethingWentWrong'), type: 'error' });
  };
}
