import { useRef, useState } from 'react';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { domainOf } from '@/core/links/domains';
import { fragment, useParams } from '@/navigation/fragment';
import { PageView } from '@/platform/PageView';
import { webOriginOf } from '@/platform/pageView/scripts';
import type { PageFailure, PageViewHandle } from '@/platform/pageView/types';
import { extensionKey } from '@/sync/apps/extensions';
import { useAppManifest } from '@/sync/tonconnect/appManifest';
import { useTonConnectExtensions } from '@/sync/tonconnect/connectedApps';
import { useDAppBridge } from '../tonconnect/page/useDAppBridge';
import { WebAppFrame } from './components/WebAppFrame';
import { WebViewErrorComponent } from './components/WebViewErrorComponent';
import { WebViewLoader } from './components/WebViewLoader';
import { useNavigationGuard } from './data/navigationGuard';
import { visitParameters, withParameters } from './data/pageAddress';
import { useShownSite } from './data/useShownSite';

/** A connected web app under its name. It gets TON Connect, and no other interface. */
export const ConnectAppFragment = fragment(ConnectAppScreen);

function ConnectAppScreen() {
  const { url } = useParams<'ConnectApp'>();
  const [wallet] = useState(useSelectedAccount()?.addressString);
  const app = useTonConnectExtensions(wallet)[extensionKey(url)];
  const manifest = useAppManifest(app?.manifestUrl ?? '');
  return <ConnectAppComponent key={url} endpoint={url} title={manifest?.name ?? app?.name} />;
}

function ConnectAppComponent({ endpoint, title }: { endpoint: string; title?: string }) {
  const page = useRef<PageViewHandle>(null);
  const { script, onMessage } = useDAppBridge(endpoint);
  const guard = useNavigationGuard(endpoint);
  const [load, setLoad] = useState<'running' | 'ended' | PageFailure>('running');
  const origin = webOriginOf(endpoint);
  const { site, follow } = useShownSite(endpoint, { domain: domainOf(endpoint), title });
  const reload = () => {
    setLoad('running');
    page.current?.reload();
  };
  return (
    <WebAppFrame endpoint={endpoint} protocol="tonconnect" site={site}>
      <PageView
        ref={page}
        source={{ uri: withParameters(endpoint, visitParameters) }}
        title={title}
        guard={guard}
        beforeLoad={origin ? [{ text: script, origin }] : []}
        onAddress={follow}
        onMessage={onMessage}
        onLoadEnd={() => setLoad('ended')}
        onFailure={setLoad}
        onProcessEnd={reload}
      />
      <WebViewLoader loaded={load !== 'running'} size="large" />
      {typeof load === 'object' ? (
        <WebViewErrorComponent errorCode={load.code} errorDesc={load.description} onReload={reload} hasHeader={false} />
      ) : null}
    </WebAppFrame>
  );
}
