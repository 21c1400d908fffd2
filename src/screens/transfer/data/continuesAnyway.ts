import { t } from '@/i18n/t';
import { showAlert } from '@/ui/feedback/showAlert';

/** Tells the user of a doubt about their transfer, and whether they send it all the same. */
export const continuesAnyway = (title: string) =>
  new Promise<boolean>((resolve) =>
    showAlert(title, undefined, [
      { text: t('common.continueAnyway'), style: 'destructive', onPress: () => resolve(true) },
      { text: t('common.cancel'), onPress: () => resolve(false) },
    ]),
  );
