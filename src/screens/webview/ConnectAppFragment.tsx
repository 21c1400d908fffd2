/*
 * Shows a connected web app in a frame, with the TON Connect bridge injected into its page. The
 * outer component looks up the app among the wallet's connections to find its name, and the inner
 * one joins bridge, navigation guard and shown site around one address.
 */
import { useState } from 'react';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { domainOf } from '@/core/links/domains';
import { fragment, useParams } from '@/navigation/fragment';
import { webOriginOf } from '@/platform/pageView/scripts';
import { extensionKey } from '@/sync/apps/extensions';
import { useAppManifest } from '@/sync/tonconnect/appManifest';
import { useTonConnectExtensions } from '@/sync/tonconnect/connectedApps';
import { useDAppBridge } from '../tonconnect/page/useDAppBridge';
import { CoveredPage } from './components/CoveredPage';
import { WebAppFrame } from './components/WebAppFrame';
import { useNavigationGuard } from './data/navigationGuard';
import { visitParameters, withParameters } from './data/pageAddress';
import { useShownSite } from './data/useShownSite';

/** A connected web app under its name. It gets TON Connect, and no other interface. */
export const ConnectAppFragment = fragment(ConnectAppScreen);

function ConnectAppScreen() {
  const { url } = useParams<'ConnectApp'>();
  // Keeps the account of the first render, so switching wallets doesn't change whose connections
  // are searched while the page is open.
  const [wallet] = useState(useSelectedAccount()?.addressString);
  const app = useTonConnectExtensions(wallet)[extensionKey(url)];
  const manifest = useAppManifest(app?.manifestUrl ?? '');
  // The key remounts everything for another address, so no bridge or guard is carried over. The
  // manifest's name goes before the stored one.
  return <ConnectAppComponent key={url} endpoint={url} title={manifest?.name ?? app?.name} />;
}

function ConnectAppComponent({ endpoint, title }: { endpoint: string; title?: string }) {
  const { script, onMessage } = useDAppBridge(endpoint);
  const guard = useNavigationGuard(endpoint);
  // The bridge script is tied to this origin. Without one, nothing is injected.
  const origin = webOriginOf(endpoint);
  const { site, follow } = useShownSite(endpoint, { domain: domainOf(endpoint), title });
  return (
    <WebAppFrame endpoint={endpoint} protocol="tonconnect" site={site}>
      <CoveredPage
        source={{ uri: withParameters(endpoint, visitParameters) }}
        title={title}
        guard={guard}
        beforeLoad={origin ? [{ text: script, origin }] : []}
        onAddress={follow}
        onMessage={onMessage}
      />
    </WebAppFrame>
  );
}
