import { t } from '@/i18n/t';
import { showAlert } from '@/ui/feedback/showAlert';

/** Tells the user of a doubt about his transfer, and whether he sends it all the same. */
export const continuesAnyway = (title: string) =>
  new Promise<boolean>((resolve) =>
    showAlert(title, undefined, [
      { text: t('common.continueAnyway'), style: 'destructive', onPress: () => resolve(true) },
      { text: t('common.cancel'), onPress: () => resolve(false) },
    ]),
  );
