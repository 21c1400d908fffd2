import { domainOf } from '@/core/links/domains';
import type { TypedNavigation } from '@/navigation/typedNavigation';

interface WebApp {
  url: string;
  title?: string;
  /** Tells the page what led to it. */
  refId?: string;
}

/** Opens a page that may connect to the wallet. An address without a host opens nothing. */
export function openWebApp(navigation: Pick<TypedNavigation, 'navigateDAppWebView'>, app: WebApp): void {
  const domain = domainOf(app.url);
  if (!domain) return;
  navigation.navigateDAppWebView({
    ...app,
    header: { title: { type: 'params', params: { domain, title: app.title } } },
    useStatusBar: true,
    engine: 'ton-connect',
    controls: { refresh: true, share: true, back: true, forward: true },
    safeMode: true,
    lockNativeBack: true,
  });
}
