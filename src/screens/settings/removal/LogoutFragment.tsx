import { useState } from 'react';
import { getCurrentAddress } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { useWalletName } from '@/i18n/useWalletName';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { forgetWallet, useScreens } from '@/security/removal/forgetWallet';
import { confirmLogout } from '@/security/removal/logoutAndReset';
import { Card } from '@/ui/components/Card';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { TapShield } from '@/ui/components/TapShield';
import { useAction } from '@/ui/components/useAction';
import { showAlert } from '@/ui/feedback/showAlert';
import { AttentionCard } from '../components/AttentionCard';
import { IconRow } from '../components/IconRow';
import { SupportRow } from './components/SupportRow';

/** Takes the selected wallet off the device, and leaves the chain as it is. */
export const LogoutFragment = fragment(LogoutScreen);

function LogoutScreen() {
  const [{ address }] = useState(getCurrentAddress);
  const [name] = useState(useWalletName().shortWalletName);
  const { navigate } = useTypedNavigation();
  const screens = useScreens();
  const [, run] = useAction();

  const askAndForget = async () => {
    if (!(await confirmLogout())) return;
    try {
      forgetWallet(address, screens);
    } catch (error) {
      captureError(error, 'LogoutFragment:forget');
      showAlert(t('errors.unknown'));
    }
  };
  return (
    <>
      <SettingsScreen title={t('settings.disconnectWallet')} hasBackButton>
        <Content>
          <AttentionCard message={t('logout.logoutDescription')} />
          <Card holdsRows>
            <SupportRow />
            <IconRow
              icon="key"
              title={t('settings.backupKeys')}
              onPress={() => navigate('WalletBackupLogout', { back: true })}
            />
          </Card>
        </Content>
        <Buttons>
          <RoundButton title={t('settings.disconnectWalletWithName', { name })} onPress={() => run(askAndForget)} />
        </Buttons>
      </SettingsScreen>
      <TapShield ms={500} />
    </>
  );
}
