/*
 * Lists the languages that have resources, stores the one pressed and then restarts the app. The
 * restart hangs on the result of the save, so a choice that was not stored does not cause one.
 */
import { useReboot } from '@/core/lifecycle/reboot';
import { captureError } from '@/core/log';
import { langResources, languageTitle, useLanguage } from '@/i18n/language';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { useToaster } from '@/ui/feedback/Toasts';
import { ChooserRow } from '../components/ChooserRow';

/** A choice starts the app anew, so that every text is drawn again. */
export const LanguageFragment = fragment(LanguageScreen);

/** In milliseconds: long enough to see the mark move. */
const BEFORE_REBOOT = 100;

function LanguageScreen() {
  const toaster = useToaster();
  const reboot = useReboot();
  const [language, setLanguage] = useLanguage();

  // A result of false leaves the app running and says nothing. Both handlers go to one `then`, so
  // the second hears only of a failed `setLanguage`.
  const onLangSelected = (code: string) =>
    setLanguage(code).then(
      (isSet) => isSet && setTimeout(reboot, BEFORE_REBOOT),
      (error) => {
        // The mark is not set back here; it shows whatever `useLanguage` reports.
        captureError(error, 'LanguageFragment:select');
        toaster.show({ message: t('common.somethingWentWrong'), type: 'error' });
      },
    );
  return (
    <SettingsScreen title={t('settings.language')}>
      <Content role="radiogroup">
        {Object.keys(langResources).map((code) => (
          <ChooserRow
            key={code}
            title={languageTitle(code)}
            selected={code === language}
            onPress={() => onLangSelected(code)}
            fades
          />
        ))}
      </Content>
    </SettingsScreen>
  );
}
