/*
 * Gives the shared legal page a translated title and the path of the terms.
 */
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { LegalPage } from './components/LegalPage';

export const TermsFragment = systemFragment(TermsScreen);

function TermsScreen() {
  return <LegalPage title={t('settings.termsOfService')} path="/legal/terms" />;
}
