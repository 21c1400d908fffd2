import { t } from '@/i18n/t';
import { showAlert } from '@/ui/feedback/showAlert';

/** For a wallet whose words don't open though its owner is there. */
export const sayUnreadable = (options?: { overLock: boolean }) =>
  showAlert(t('security.auth.unreadable.title'), t('security.auth.unreadable.message'), undefined, options);
