/*
 * Gives the shared legal page a translated title and the path of the privacy policy.
 */
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { LegalPage } from './components/LegalPage';

export const PrivacyFragment = systemFragment(PrivacyScreen);

function PrivacyScreen() {
  return <LegalPage title={t('settings.privacyPolicy')} path="/legal/privacy" />;
}
