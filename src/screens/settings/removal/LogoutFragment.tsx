/*
 * Confirms and then forgets the selected wallet on this device, with ways to reach support or to
 * back up the keys beforehand. The address and the names are kept from the first render, so the
 * texts and the removal are about the same wallet. Nothing is removed before the confirmation has
 * come back positive.
 */
import { useState } from 'react';
import { getAppState, getCurrentAddress } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import { useWalletName } from '@/i18n/useWalletName';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { forgetWallet, useScreens } from '@/security/removal/forgetWallet';
import { confirmLogout, confirmRemoval } from '@/security/removal/logoutAndReset';
import { Card } from '@/ui/components/Card';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { TapShield } from '@/ui/components/TapShield';
import { useAction } from '@/ui/components/useAction';
import { showStorageError } from '@/ui/feedback/showStorageError';
import { AttentionCard } from '../components/AttentionCard';
import { IconRow } from '../components/IconRow';
import { SupportRow } from './components/SupportRow';

/** Takes the selected wallet off the device, and leaves the chain as it is. */
export const LogoutFragment = fragment(LogoutScreen);

function LogoutScreen() {
  // Held in state, since after `forgetWallet` the current address is another wallet's or none at
  // all.
  const [{ address }] = useState(getCurrentAddress);
  // The hook runs on every render, but its first result stays, which keeps the title and the
  // button steady while the wallet goes.
  const [{ walletName, shortWalletName }] = useState(useWalletName());
  const { navigate } = useTypedNavigation();
  const screens = useScreens();
  const [, run] = useAction();

  const action = t('settings.disconnectWalletWithName', { name: shortWalletName });
  // With other wallets left, the question names this one and says that only it goes. The last
  // wallet gets the general logout question instead. The count is taken at the press, not at the
  // render.
  const confirm = () =>
    getAppState().addresses.length > 1
      ? confirmRemoval({ title: t('logout.title', { name: walletName }), message: t('logout.onlyThis'), action })
      : confirmLogout();
  const askAndForget = async () => {
    if (!(await confirm())) return;
    try {
      // A throw means that storage couldn't be changed. It is logged and shown, and the user stays
      // on a screen from which to try again.
      forgetWallet(address, screens);
    } catch (error) {
      captureError(error, 'LogoutFragment:forget');
      showStorageError();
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
          <RoundButton title={action} onPress={() => run(askAndForget)} />
        </Buttons>
      </SettingsScreen>
      <TapShield ms={500} />
    </>
  );
}
