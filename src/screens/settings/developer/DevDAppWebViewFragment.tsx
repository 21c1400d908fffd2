/*
 * Opens a page of the developer's choice in a web view and gives it one of four sets of
 * interfaces. The screen owns the address, mode and switches, and the panel edits them through
 * onChange; DevPage turns them into scripts and message channels. A new address remounts DevPage,
 * while a new script or switch remounts just the web view inside it. The panel and the page share
 * one ref, so both act on the same view.
 */
import { type RefObject, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCurrentAddress, type WalletAccount } from '@/core/appState/appState';
import { domainOf } from '@/core/links/domains';
import { useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { fragment } from '@/navigation/fragment';
import type { PageViewHandle } from '@/platform/pageView/types';
import { useOutOfReach } from '@/ui/components/useOutOfReach';
import { useDAppBridge } from '../../tonconnect/page/useDAppBridge';
import { DAppWebView } from '../../webview/components/DAppWebView';
import type { PageChannels } from '../../webview/data/messages/routeMessage';
import { useNavigationGuard } from '../../webview/data/navigationGuard';
import { servicePageAddress } from '../../webview/data/pageAddress';
import { usePageContext } from '../../webview/data/usePageContext';
import { useQuillonBridgeSource } from '../../webview/data/useQuillonBridgeSource';
import { useInjectEngine, useQuillonBridgeEngine } from '../../webview/engine/useEngines';
import { useInjectSourceFromDomain } from '../../webview/engine/useInjectSourceFromDomain';
import { type DevPageSettings, PanelButton, WebViewPanel } from './components/WebViewPanel';

/** Any page with any set of interfaces, for those who write web apps. */
export const DevDAppWebViewFragment = fragment(DevDAppWebViewScreen);

function DevDAppWebViewScreen() {
  const { isTestnet } = useNetwork();
  // Read once, when the screen mounts. The page and the panel keep this account for as long as the
  // screen lives.
  const [account] = useState(getCurrentAddress);
  const context = usePageContext();
  const page = useRef<PageViewHandle>(null);
  const [isPanelVisible, setPanelVisible] = useState(false);
  // The page stays mounted behind the open panel, so it keeps its state; these props go on the
  // view that wraps it.
  const outOfReach = useOutOfReach(isPanelVisible);
  // The network picks just the first address. Once the state exists, a change of network leaves
  // the chosen address alone.
  const [chosen, setChosen] = useState<DevPageSettings>({
    url: isTestnet ? settings.TESTNET_DEV_PAGE_URL : settings.DEV_PAGE_URL,
    mode: 'quillon-bridge',
    switches: { useMainButton: false, useStatusBar: false, useToaster: false, useQueryAPI: false },
  });
  // Has to stay below the hooks: returning before one of them would change their number between
  // renders, which React doesn't allow.
  if (!context) return null;

  const uri = servicePageAddress(chosen.url, context);
  return (
    <>
      <View style={styles.fill} {...outOfReach}>
        {/* An engine keeps the domain that it was made with. */}
        <DevPage key={uri} ref={page} uri={uri} account={account} chosen={chosen} isCovered={isPanelVisible} />
        <PanelButton isOpen={isPanelVisible} onPress={() => setPanelVisible(true)} />
      </View>
      {isPanelVisible ? (
        <WebViewPanel
          page={page}
          uri={uri}
          account={account}
          chosen={chosen}
          onChange={setChosen}
          onHide={() => setPanelVisible(false)}
        />
      ) : null}
    </>
  );
}

/**
 * The ref is an ordinary prop here and belongs to the screen, which hands the same one to the
 * panel.
 */
interface DevPageProps {
  ref: RefObject<PageViewHandle | null>;
  uri: string;
  account: WalletAccount;
  chosen: DevPageSettings;
  isCovered: boolean;
}

/**
 * Expects its parent to key it by address, because the engines made here hold on to the domain of
 * the first render.
 */
function DevPage({ ref, uri, account, chosen: { mode, switches }, isCovered }: DevPageProps) {
  const { isTestnet } = useNetwork();
  const domain = domainOf(uri);
  const guard = useNavigationGuard(uri);
  const { script, onMessage } = useDAppBridge(uri, { address: account.addressString });
  // Every entry is built on each render, whatever the mode, because the entries call hooks and
  // hooks must run in the same order each time. Looking up the mode first and calling only its
  // hooks would break as soon as the mode changed.
  const modes: Record<DevPageSettings['mode'], PageChannels> = {
    'quillon-x': {
      injectionEngine: useInjectEngine(domain, 'DevWebView', isTestnet, uri),
      beforeLoadScript: useInjectSourceFromDomain(domain, useSafeAreaInsets()),
    },
    'ton-connect': { beforeLoadScript: script, onMessage },
    none: { beforeLoadScript: '' },
    'quillon-bridge': {
      injectionEngine: useQuillonBridgeEngine(domain, 'DevWebView', isTestnet, uri),
      beforeLoadScript: useQuillonBridgeSource(account),
    },
  };
  // The key is compared as text, so a new but equal switches object changes nothing, while turning
  // useToaster from false to true starts the page again. When the system ends the page's content
  // process, the handler reloads the same view without a remount.
  return (
    <DAppWebView
      // Other scripts need a page that starts afresh.
      key={JSON.stringify([modes[mode].beforeLoadScript, switches])}
      {...modes[mode]}
      {...switches}
      ref={ref}
      source={{ uri }}
      title="DevWebView"
      guard={guard}
      isCovered={isCovered}
      webviewDebuggingEnabled={isTestnet}
      onContentProcessDidTerminate={() => ref.current?.reload()}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
