/*
 * Runs a web app in a web view once its host has a domain key of the wallet and the catalogue has
 * either answered or failed once. Without a key the screen gives its place to "Install". The
 * addresses that the web view reports go back through `follow` into the `site` that the frame
 * shows. The menu, which appears with the web view, shares the app or leads to its review and
 * report.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { domainOf } from '@/core/links/domains';
import { generateAppLink } from '@/core/links/generateAppLink';
import { captureError } from '@/core/log';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { extensionKey, useExtensions } from '@/sync/apps/extensions';
import { appDataQuery } from '@/sync/apps/useAppData';
import { DropDownMenu, type MenuEntry } from '@/ui/feedback/ContextMenu';
import { share } from '@/ui/feedback/share';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { DAppWebView } from '../../webview/components/DAppWebView';
import { WebAppFrame } from '../../webview/components/WebAppFrame';
import { WebViewLoader } from '../../webview/components/WebViewLoader';
import { useDomainKey } from '../../webview/data/domainKeys';
import { useNavigationGuard } from '../../webview/data/navigationGuard';
import { useShownSite } from '../../webview/data/useShownSite';
import { useInjectEngine } from '../../webview/engine/useEngines';
import { useInjectSourceFromDomain } from '../../webview/engine/useInjectSourceFromDomain';

/** An extension under its name. It gets "quillon-x", and no other interface. */
export const AppFragment = fragment(AppScreen);

function AppScreen() {
  const { url } = useParams<'App'>();
  // The key makes another address a new view. Otherwise `isOpen` and the wallet kept in state
  // would pass from one app to the next.
  return <AppView key={url} url={url} />;
}

function AppView({ url }: { url: string }) {
  const { replace } = useTypedNavigation();
  // Keeps the wallet that was selected when the view opened. A later change of the selection
  // doesn't alter whose key is looked up.
  const [wallet] = useState(useSelectedAccount()?.address);
  const hasKey = useDomainKey(domainOf(url), wallet) !== undefined;
  const [{ installed }] = useExtensions();
  const { data: app, isPending, failureCount } = useQuery(appDataQuery(url));
  // The catalogue's title goes before the one stored with the installed app. `||` also passes over
  // empty titles, and the final `undefined` lets `name` fall back to the domain.
  const title = app?.title || installed[extensionKey(url)]?.title || undefined;
  const { site, follow } = useShownSite(url, { domain: domainOf(url), title });
  const name = title ?? domainOf(url);

  // A catalogue that fails doesn't keep the app closed.
  const [isOpen, setOpen] = useState(false);
  // Set during rendering, so React renders again before it shows anything. `failureCount` rises
  // with the first failed try, so the app doesn't wait for the retries to run out. Once open it
  // stays open, whatever the query does later.
  if (!isOpen && hasKey && (!isPending || failureCount > 0)) setOpen(true);

  useEffect(() => {
    // Navigation has to wait for the effect, and the view renders nothing until then. `replace`
    // rather than a push keeps this empty screen out of the way back.
    if (!hasKey) replace('Install', { url });
  }, [hasKey, replace, url]);

  if (!hasKey) return null;
  return (
    <WebAppFrame
      endpoint={url}
      protocol="quillon-x"
      site={site}
      rightButton={isOpen ? <AppMenu url={url} title={name} /> : null}
    >
      {isOpen ? (
        <AppComponent endpoint={url} title={name} color={app?.color ?? '#fff'} onAddress={follow} />
      ) : (
        cover({ loaded: false })
      )}
    </WebAppFrame>
  );
}

/**
 * Stands in before the web view exists and is also its loader, so the change from one to the other
 * doesn't show.
 */
const cover = ({ loaded }: { loaded: boolean }) => <WebViewLoader loaded={loaded} size="large" />;

interface AppProps {
  endpoint: string;
  title: string;
  color: string;
  onAddress(address: string): void;
}

function AppComponent({ endpoint, title, color, onAddress }: AppProps) {
  const { isTestnet } = useNetwork();
  // The guard takes the full address, while the injected sources are bound to the domain alone.
  // The hooks in the JSX below run in the same order each time, as none of them stands behind a
  // condition.
  const domain = domainOf(endpoint);
  return (
    <DAppWebView
      source={{ uri: endpoint }}
      title={title}
      guard={useNavigationGuard(endpoint)}
      beforeLoadScript={useInjectSourceFromDomain(domain, useSafeAreaInsets())}
      injectionEngine={useInjectEngine(domain, title, isTestnet, endpoint)}
      defaultSafeArea={{ top: 0 }}
      defaultNavigationOptions={{ backPolicy: 'close' }}
      pageColor={color}
      loader={cover}
      onNavigationStateChange={({ url }) => onAddress(url)}
    />
  );
}

function AppMenu({ url, title }: { url: string; title: string }) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { navigateReview } = useTypedNavigation();

  // A share that fails is only logged. The catch also keeps the rejection from going unhandled, as
  // the menu entry is the last to hold the promise.
  const shareLink = () =>
    share({ title: t('receive.share.title'), link: generateAppLink(url, title, isTestnet) }).catch((error) =>
      captureError(error, 'quillon-x:share'),
    );
  const entries: MenuEntry[] = [
    { title: t('common.share'), icon: 'share', onPress: shareLink },
    { title: t('review.title'), icon: 'star', onPress: () => navigateReview({ type: 'review', url }) },
    {
      title: t('report.title'),
      icon: 'warning',
      isDestructive: true,
      // The same screen as for the review; `type` picks the form.
      onPress: () => navigateReview({ type: 'report', url }),
    },
  ];
  return (
    <DropDownMenu
      entries={entries}
      label={t('settings.title')}
      style={[styles.menu, { backgroundColor: theme.surfaceOnElevation }]}
    >
      <Icon name="more" size={20} color={theme.iconNav} />
    </DropDownMenu>
  );
}

const styles = StyleSheet.create({
  menu: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
});
