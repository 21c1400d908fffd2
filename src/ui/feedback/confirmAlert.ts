import { type TextKey, t } from '@/i18n/t';
import { showAlert } from './showAlert';

/** Asks whether to go on with what the title names. */
export const confirmAlert = (titleKey: TextKey): Promise<boolean> =>
  new Promise((resolve) => {
    showAlert(t(titleKey), t('transfer.confirm'), [
      { text: t('common.yes'), style: 'destructive', onPress: () => resolve(true) },
      { text: t('common.no'), onPress: () => resolve(false) },
    ]);
  });
