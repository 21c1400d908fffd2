import { domainOf } from '@/core/links/domains';
import { normalizeUrl } from '@/core/links/urls';
import type { TypedNavigation } from '@/navigation/typedNavigation';

interface WebApp {
  url: string;
  title?: string;
  /** Tells the page what led to it. */
  refId?: string;
}

/** Opens a page that may connect to the wallet. Some apps name themselves without a scheme; what is no web site opens nothing. */
export function openWebApp(navigation: Pick<TypedNavigation, 'navigateDAppWebView'>, app: WebApp): void {
  const url = domainOf(app.url) ? app.url : normalizeUrl(app.url);
  const domain = url && domainOf(url);
  if (!domain) return;
  navigation.navigateDAppWebView({
    ...app,
    url,
    header: { title: { type: 'params', params: { domain, title: app.title } } },
    useStatusBar: true,
    engine: 'ton-connect',
    controls: { refresh: true, share: true, back: true, forward: true },
    safeMode: true,
    lockNativeBack: true,
  });
}
