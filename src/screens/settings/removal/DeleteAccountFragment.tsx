/*
 * Lets the user choose who gets the coins of the selected wallet, asks for confirmation and then
 * starts the deletion. `useDeletion` reports a status from then on: it puts the content out of
 * reach and brings up the layer that tells how far things are. Account, network and name are held
 * from the first render, so the whole run is about one wallet whatever becomes selected meanwhile.
 */
import { useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { getAppState, getCurrentAddress } from '@/core/appState/appState';
import { type Network, useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { useWalletName } from '@/i18n/useWalletName';
import { fragment } from '@/navigation/fragment';
import { confirmRemoval } from '@/security/removal/logoutAndReset';
import { addressKey } from '@/sync/cache/addressKey';
import { Card } from '@/ui/components/Card';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { TapShield } from '@/ui/components/TapShield';
import { useAction } from '@/ui/components/useAction';
import { useOutOfReach } from '@/ui/components/useOutOfReach';
import { AttentionCard } from '../components/AttentionCard';
import { DeletionLayer } from './components/DeletionLayer';
import { RecipientCard } from './components/RecipientCard';
import { SupportRow } from './components/SupportRow';
import { useDeletion } from './data/useDeletion';

/** Sends all coins of the selected wallet away and takes it off the device. */
export const DeleteAccountFragment = fragment(DeleteAccountScreen);

/**
 * What the recipient field starts with. Each network has its own setting, and `addressKey` writes
 * it in that network's form.
 */
const defaultSweepRecipient = (network: Network) =>
  addressKey(network.isTestnet ? settings.TESTNET_SWEEP_RECIPIENT : settings.SWEEP_RECIPIENT, network);

function DeleteAccountScreen() {
  // The function itself is passed, so it runs once. The two hooks below run on every render, as
  // hooks must, but only their first results are kept.
  const [account] = useState(getCurrentAddress);
  const [network] = useState(useNetwork());
  const [name] = useState(useWalletName().shortWalletName);
  const [recipient, setRecipient] = useState(() => defaultSweepRecipient(network));
  const { status, start } = useDeletion(account, network);
  // An undefined status means that no deletion is running, so the content can be used again
  // whenever the status is cleared.
  const outOfReach = useOutOfReach(status !== undefined);
  const [, run] = useAction();

  const action = t('settings.deleteWalletWithName', { name });
  // The number of wallets is read at the press: with two or more the question says that only this
  // one goes, with a single one it is about the last. The recipient is the one of the render in
  // which the button was pressed.
  const askAndDelete = async () => {
    Keyboard.dismiss();
    const question =
      getAppState().addresses.length > 1
        ? { title: t('deleteAccount.title'), message: t('deleteAccount.confirm.onlyThis'), action }
        : {
            title: t('deleteAccount.confirm.title'),
            message: t('deleteAccount.confirm.message'),
            action: t('deleteAccount.action'),
          };
    if (await confirmRemoval(question)) await start(recipient);
  };
  return (
    <>
      <SettingsScreen title={t('settings.deleteWallet')} hasBackButton>
        <View style={[styles.fill, status && styles.untouchable]} {...outOfReach}>
          <Content>
            <AttentionCard message={t('logout.logoutDescription')} />
            <RecipientCard text={recipient} onChange={setRecipient} />
            <Card holdsRows>
              <SupportRow />
            </Card>
          </Content>
          <Buttons>
            <RoundButton title={action} onPress={() => run(askAndDelete)} />
          </Buttons>
        </View>
      </SettingsScreen>
      {status ? <DeletionLayer status={status} /> : null}
      <TapShield ms={500} />
    </>
  );
}

/**
 * `untouchable` covers the content and the button but not the header, which lies outside that
 * view.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  untouchable: { pointerEvents: 'none' },
});
