/*
 * Hosts a card page and decides when it may load. While the endpoint is listed in
 * `originsToClearAtom`, a hidden page clears its storage and the loader stands alone; when the
 * hidden page takes the endpoint off the list, the real view is mounted. Both branches share one
 * loader and one reload, which replaces everything under the keyed view.
 */
import { useAtomValue } from 'jotai';
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { originsToClearAtom } from '@/core/lifecycle/cardPage';
import { useNetwork } from '@/core/network';
import type { PageApi } from '@/navigation/params/webview';
import type { PageFailure, PageViewHandle } from '@/platform/pageView/types';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { DAppWebView, type DAppWebViewProps } from '../../../webview/components/DAppWebView';
import { WebViewErrorComponent } from '../../../webview/components/WebViewErrorComponent';
import { useNavigationGuard } from '../../../webview/data/navigationGuard';
import { HiddenCardPage } from './HiddenCardPage';
import type { LoaderState } from './PageLoader';

/** What the web app and its landing get beyond the interfaces of every card page. */
export const walletInterfaces = { useToaster: true, useAuthApi: true, useWalletAPI: true } satisfies PageApi;

interface CardWebViewProps extends Omit<DAppWebViewProps, 'ref' | 'source' | 'guard' | 'loader'> {
  /** The web app's origin. */
  endpoint: string;
  url: string;
  /** Links to other sites stay in the view. */
  followsLinks?: boolean;
  /**
   * Called in both branches, so the user sees the same loader during the clearing and the page's
   * own load.
   */
  loader: (state: LoaderState) => ReactNode;
}

/** A page of the card service. It loads only once the last wallet's data is gone, and a reload makes the view anew. */
export function CardWebView({ endpoint, url, followsLinks, loader, ...view }: CardWebViewProps) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const page = useRef<PageViewHandle>(null);
  const guard = useNavigationGuard(endpoint, followsLinks);
  // Mounting the page while this is true would let it read what the last wallet left behind.
  const mustClear = useAtomValue(originsToClearAtom).includes(endpoint);
  // Serves as the key below. A new count drops the web view, or the failure that `Clearing` holds,
  // and starts again.
  const [reloads, setReloads] = useState(0);
  // Lives above the keyed view, so a reload doesn't reset it. It changes when the loader calls
  // `onWayOut`.
  const [hasWayOut, onWayOut] = useState(false);
  const onReload = () => {
    trackEvent(MixpanelEvent.NuvelaReload, { route: url }, isTestnet);
    setReloads((count) => count + 1);
  };

  // The props before `{...view}` are defaults that a page may override, as the exchange page does
  // with `lockScroll`. Those after it are fixed. When the content process dies, the page is
  // reloaded in the same view, without a new key.
  return (
    <View key={reloads} style={[styles.fill, { backgroundColor: theme.backgroundPrimary }]}>
      {mustClear ? (
        <Clearing endpoint={endpoint} onReload={onReload}>
          {loader({ loaded: false, onReload, onWayOut })}
        </Clearing>
      ) : (
        <DAppWebView
          useMainButton
          useStatusBar
          useEmitter
          useQueryAPI
          useDappClient
          useSupportAPI
          defaultNavigationOptions={{ lockScroll: true }}
          {...view}
          ref={page}
          source={{ uri: url }}
          title="Nuvela"
          guard={guard}
          pageColor={theme.backgroundPrimary}
          webviewDebuggingEnabled={isTestnet}
          isCovered={hasWayOut}
          loader={({ loaded }) => loader({ loaded, onReload, onWayOut })}
          onContentProcessDidTerminate={() => page.current?.reload()}
        />
      )}
    </View>
  );
}

/** The preloader's page may have failed to load, so this tries with one of its own. */
function Clearing({ endpoint, onReload, children }: { endpoint: string; onReload: () => void; children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  // Set when the hidden page fails to load. The error then replaces that page and the loader, and
  // the endpoint stays listed, so the real page is still held back. `onReload` remounts this
  // component, which forgets the failure and tries again.
  const [failure, setFailure] = useState<PageFailure>();
  if (failure) {
    return (
      <WebViewErrorComponent errorCode={failure.code} errorDesc={failure.description} onReload={onReload} top={top} />
    );
  }
  return (
    <>
      <HiddenCardPage endpoint={endpoint} onFailure={setFailure} />
      {children}
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
