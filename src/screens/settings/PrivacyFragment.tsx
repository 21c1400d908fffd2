import { StatusBar } from 'expo-status-bar';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { LegalPage } from './components/LegalPage';

export const PrivacyFragment = systemFragment(PrivacyScreen);

function PrivacyScreen() {
  return (
    <>
      <StatusBar style={useTheme().style === 'dark' ? 'light' : 'dark'} />
      <LegalPage title={t('settings.privacyPolicy')} path="/legal/privacy" />
    </>
  );
}
