/*
 * Gathers the developer tools in one menu: most rows open another screen, and the rest act on the
 * spot. Those that act directly copy secrets, reset the cache, switch the network, refetch card
 * data or toggle the screen protector. The card and network rows are components of their own, so
 * the hooks they need stay with them. Beside the menu the screen mounts a hidden card page on
 * testnet and, for a moment, a shield against stray presses.
 */
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useCountryCodes } from '@/core/getCountryCodes';
import { useReboot } from '@/core/lifecycle/reboot';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isAndroid } from '@/platform/os';
import { useScreenProtectorState } from '@/security/lock/screenProtector';
import { useSetNetwork } from '@/sync/accounts/switchNetwork';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { setDogsInvShown } from '@/sync/card/invitations';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import { productsKind } from '@/sync/parties/hasNuvelaProducts';
import { ItemButton } from '@/ui/components/ItemButton';
import { TapShield } from '@/ui/components/TapShield';
import { showAlert } from '@/ui/feedback/showAlert';
import { HiddenCardPage } from '../../card/pages/components/HiddenCardPage';
import { IconRow } from '../components/IconRow';
import { Fact, Group } from './components/Group';
import { ToolsScreen } from './components/ToolsScreen';
import { resetCache } from './data/resetCache';
import { useCopySecrets } from './data/useCopySecrets';

/** Hidden behind the version in the settings. What only developers read stays in English. */
export const DeveloperToolsFragment = fragment(DeveloperToolsScreen);

function DeveloperToolsScreen() {
  const { navigate } = useTypedNavigation();
  const { isTestnet } = useNetwork();
  // Handed to resetCache rather than called here, so the restart is left to that function.
  const reboot = useReboot();
  // The screen only passes these two on to their rows; neither the phrase nor the key goes through
  // its own state.
  const { copyPhrase, copySecretKey } = useCopySecrets();
  // The row toggles from the previous value and not from the one rendered, so two quick presses
  // cancel each other out.
  const [isProtected, setProtected] = useScreenProtectorState();
  const { countryCode, storeFrontCode } = useCountryCodes();
  // The flag is reset before the screen opens, so the invitation counts as not yet shown however
  // often it was opened before.
  const showInvitation = () => {
    setDogsInvShown(false);
    navigate('DogsInvite');
  };
  // The order of the siblings matters: the shield comes last and so lies over the rows. Without
  // it, a leftover press from opening this screen could land on a row such as the one that copies
  // the seed. The hidden card page exists only while the network is testnet, and switching to
  // mainnet unmounts it.
  return (
    <>
      <ToolsScreen title="Dev Tools">
        <Group>
          <IconRow icon="copy" title={t('devTools.copySeed')} onPress={copyPhrase} />
          <IconRow icon="key" title="Copy Solana private key" onPress={copySecretKey} />
          <IconRow icon="reload" title="Clean cache and reset" dangerZone onPress={() => resetCache(reboot)} />
          <IconRow icon="lock" title="Storage Status" onPress={() => navigate('DeveloperToolsStorage')} />
          <IconRow icon="warning" title="Error Logs" onPress={() => navigate('DeveloperToolsErrorLogs')} />
          <NetworkRow />
          {isAndroid ? (
            <IconRow
              icon="shield"
              title="Screen protector"
              hint={isProtected ? 'Enabled' : 'Disabled'}
              onPress={() => setProtected((was) => !was)}
            />
          ) : null}
        </Group>
        <CardServiceGroup />
        <Group>
          <IconRow icon="browser" title="Dev WebView" onPress={() => navigate('DevDAppWebView')} />
        </Group>
        <Group>
          <ItemButton title="🔐 PGP Export Wallets" onPress={() => navigate('PGPExport')} />
          <ItemButton title="📥 PGP Import Wallets" onPress={() => navigate('PGPImport')} />
        </Group>
        <Group>
          <ItemButton title="Open LedgerSignData" onPress={() => navigate('LedgerSignData')} />
        </Group>
        <Group>
          <Fact title="Store code" value={storeFrontCode ?? 'Not availible'} />
          <Fact title="Country code" value={countryCode} />
        </Group>
        <Group>
          <ItemButton title="DOGS" onPress={showInvitation} />
        </Group>
      </ToolsScreen>
      {/* A debugger can attach to it, and so look into the card web app's storage. */}
      {isTestnet ? <HiddenCardPage endpoint={nuvelaUrl(isTestnet)} webviewDebuggingEnabled /> : null}
      {/* Nobody stops at exactly six presses. */}
      <TapShield ms={500} />
    </>
  );
}

/**
 * Works on the account that is selected now; choosing another one changes the status, the keys and
 * so what the rows refetch.
 */
function CardServiceGroup() {
  const address = useSelectedAccount()?.addressString ?? '';
  const status = useNuvelaAccountStatus(address);
  // The key for cards also depends on the kind of products, which comes from the current status.
  // Refetching under another kind would renew an entry that isn't the one in use.
  const keys = queries.nuvela(address);
  // Keys match by prefix, and only queries already in the cache are fetched again; none is started
  // from nothing. The promise is dropped on purpose, because a failure ends up in the state of the
  // query itself.
  const refetch = (queryKey: readonly string[]) => void queryClient.refetchQueries({ queryKey });
  return (
    <Group>
      <IconRow icon="card" title="Refetch cards" onPress={() => refetch(keys.cards(productsKind(status)))} />
      <IconRow icon="contact" title="Refetch status" hint={status?.state} onPress={() => refetch(keys.status)} />
    </Group>
  );
}

/**
 * Names either the current network or the one to switch to, depending on what the caller passes.
 */
const nameOf = (isTestnet: boolean) => (isTestnet ? 'Testnet' : 'Mainnet');

/**
 * On mainnet the hint reads "Mainnet", the alert's title names "Testnet", and confirming sets
 * 'testnet'. All three come from the same flag, so they can't disagree.
 */
function NetworkRow() {
  const { isTestnet } = useNetwork();
  const setNetwork = useSetNetwork();
  // The network changes only from the second button, so a stray press on the row costs nothing but
  // an alert.
  const ask = () =>
    showAlert(
      t('devTools.switchNetworkAlertTitle', { network: nameOf(!isTestnet) }),
      t('devTools.switchNetworkAlertMessage'),
      [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('devTools.switchNetworkAlertAction'), onPress: () => setNetwork(isTestnet ? 'mainnet' : 'testnet') },
      ],
    );
  return <IconRow icon="test" title={t('devTools.switchNetwork')} hint={nameOf(isTestnet)} onPress={ask} />;
}
