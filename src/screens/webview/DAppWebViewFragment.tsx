/*
 * Opens a web app inside the wallet, with the bridge that its engine parameter asks for. The
 * screen waits for the page context, builds the address from it and mounts one browser per
 * requested URL. The browser gathers the opener's options into the page's props, and each
 * navigation updates both the site in the header and the address that the menu shares. One engine
 * needs a configuration for the domain first, and until it is there a consent step takes the
 * page's place.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { domainOf } from '@/core/links/domains';
import { useNetwork } from '@/core/network';
import { fragment, useParams } from '@/navigation/fragment';
import type { DAppWebViewParams } from '@/navigation/params/webview';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { PageViewHandle } from '@/platform/pageView/types';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useDAppBridge } from '../tonconnect/page/useDAppBridge';
import { DAppWebView, type DAppWebViewProps } from './components/DAppWebView';
import { PageHeader } from './components/PageHeader';
import { WebViewLoader } from './components/WebViewLoader';
import { useNavigationGuard } from './data/navigationGuard';
import { addressToShare, browserPageAddress } from './data/pageAddress';
import { menuEntries, showPageMenu } from './data/pageMenu';
import { usePageBackKey } from './data/usePageBackKey';
import { usePageContext } from './data/usePageContext';
import { useShownSite } from './data/useShownSite';
import { useInjectEngine } from './engine/useEngines';
import { useInjectSourceFromDomain } from './engine/useInjectSourceFromDomain';

/** The wallet's own browser: one web app, with a header and a menu if its opener wants them. */
export const DAppWebViewFragment = fragment(DAppWebViewScreen);

function DAppWebViewScreen() {
  const params = useParams<'DAppWebView'>();
  const theme = useTheme();
  // The address is built from this, so the browser is mounted only once it is there, and its hooks
  // start with the complete address.
  const context = usePageContext();
  useStatusBarOnFocus();
  return (
    <View style={[styles.fill, { backgroundColor: theme.backgroundPrimary }]}>
      {/* A route on top is given new parameters. Another site must not ask in the name of the first. */}
      {context ? (
        <Browser key={params.url} params={params} uri={browserPageAddress(params.url, context, params.refId)} />
      ) : null}
    </View>
  );
}

function Browser({ params, uri }: { params: DAppWebViewParams; uri: string }) {
  const { header, webViewProps, lockNativeBack } = params;
  const { isTestnet } = useNetwork();
  const page = useRef<PageViewHandle>(null);
  // The address the page reported last. It is a ref because only the menu reads it, when it is
  // opened, so a change needs no render.
  const address = useRef(uri);
  const title = header?.title;
  // Only a title of the params type can follow the page. Any other kind goes to the header
  // unchanged.
  const { site, follow } = useShownSite(params.url, title?.type === 'params' ? title.params : { domain: '' });
  const guard = useNavigationGuard(params.url, params.safeMode);
  const entries = menuEntries(params.controls);

  // True means that the key has been used. With the native way back locked, it goes back within
  // the page and doesn't leave the screen. During the consent step there is no page, so the key is
  // left to others.
  usePageBackKey(() => {
    if (!lockNativeBack || !page.current) return false;
    page.current.goBack();
    return true;
  });

  // The order counts: the opener's props may replace the safe area above them, but not the source,
  // the guard or anything else below them.
  const view: DAppWebViewProps = {
    defaultSafeArea: header && { top: 0 },
    ...webViewProps,
    source: { uri },
    title: params.title,
    guard,
    useMainButton: params.useMainButton,
    useStatusBar: params.useStatusBar,
    useToaster: params.useToaster,
    useQueryAPI: params.useQueryAPI,
    refId: params.refId,
    defaultNavigationOptions: params.defaultQueryParamsState,
    allowsBackForwardNavigationGestures: lockNativeBack,
    webviewDebuggingEnabled: isTestnet,
  };
  // This is set last on the page and so replaces the opener's own handler, which is why that one
  // is called from here.
  const arrive = (state: { url: string }) => {
    webViewProps?.onNavigationStateChange?.(state);
    address.current = state.url;
    follow(state.url);
  };
  const openMenu = () => showPageMenu(entries, page.current, addressToShare(address.current, params.url, uri));

  const domain = domainOf(uri);
  // Both hooks stand before the early return below, since React needs the same hooks on every
  // render, whichever engine is used.
  const injectionEngine = useInjectEngine(domain, params.title ?? '', isTestnet, uri);
  const configuration = useInjectSourceFromDomain(domain, useSafeAreaInsets());
  // Leaves the page unmounted while its configuration is missing. Once the hook above returns one,
  // this branch is passed and the page loads with it.
  if (params.engine === 'quillon-x' && !configuration) return <InstallStep params={params} uri={uri} />;

  const Page = params.engine === 'ton-connect' ? PageWithTonConnect : DAppWebView;
  // For the other engines this is false, and spreading false adds no props. Otherwise the
  // configuration runs ahead of the opener's script, joined as "configuration;script", and the
  // joined text replaces the opener's own prop.
  const channels = params.engine === 'quillon-x' && {
    injectionEngine,
    beforeLoadScript: `${configuration};${webViewProps?.beforeLoadScript ?? ''}`,
  };
  return (
    <>
      {header ? (
        <PageHeader
          {...header}
          title={title?.type === 'params' ? { type: 'params', params: site } : title}
          onMenu={entries.length > 0 ? openMenu : undefined}
        />
      ) : null}
      <Page {...view} {...channels} ref={page} onNavigationStateChange={arrive} />
    </>
  );
}

/** Here alone the bridge goes with the user from site to site. */
function PageWithTonConnect(props: DAppWebViewProps) {
  // The bridge starts from the source address. Its script and message handler come after the
  // spread, so they replace those of the opener, while the ref goes on to the page for the back
  // key and the menu.
  const { script, onMessage } = useDAppBridge(props.source.uri, { followsPage: true });
  return <DAppWebView {...props} beforeLoadScript={script} onMessage={onMessage} followsAddress />;
}

/** Stands in the page's place until the user has admitted its domain. */
function InstallStep({ params: { header, title = '' }, uri }: { params: DAppWebViewParams; uri: string }) {
  // Unlike the browser, this step has a header even if the opener gave none, and closing falls
  // back to going back, so the user can leave without consenting.
  const { navigate, goBack } = useTypedNavigation();
  // With a callback it makes the domain's key, which is what the page waits for, and installs nothing.
  const askConsent = useEffectEvent(() => navigate('Install', { url: uri, title, image: null, callback: () => {} }));
  // Asks once, on mounting. The effect event reads the current address and title without making
  // them dependencies, so a later render doesn't open a second request.
  useEffect(() => askConsent(), []);
  return (
    <>
      <PageHeader {...header} onClose={header?.onClose ?? goBack} />
      <View style={styles.fill}>
        <WebViewLoader loaded={false} size="large" />
      </View>
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
