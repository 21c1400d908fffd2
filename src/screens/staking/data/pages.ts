import { domainOf } from '@/core/links/domains';
import { isWebUrl, parseUrl } from '@/core/links/urls';
import { settings } from '@/core/settings';
import type { TypedNavigation } from '@/navigation/typedNavigation';

export const EXCHANGE_NAME = 'DeDust.io';

/** A configured link may be any text. */
export function isWebLink(text: string | undefined): text is string {
  const url = parseUrl(text ?? '');
  return !!url && isWebUrl(url);
}

/** Opens a page about a pool over its screen. Nothing happens without a link to the web. */
export function openPoolPage(navigation: TypedNavigation, url: string | undefined, title?: string): void {
  if (!isWebLink(url)) return;
  navigation.navigateDAppWebViewModal({
    url,
    header: { title: { type: 'params', params: { domain: domainOf(url), title } } },
    lockNativeBack: true,
    safeMode: true,
    useStatusBar: true,
    engine: 'ton-connect',
    controls: { refresh: true, share: true, back: true, forward: true },
  });
}

/** Puts the exchange's page for two tokens in the screen's place. */
export function replaceWithExchange(navigation: TypedNavigation, from: string, to: string): void {
  const url = `${settings.DEDUST_URL}/swap/${from}/${to}`;
  navigation.replace('DAppWebView', {
    url,
    header: { title: { type: 'params', params: { domain: domainOf(url), title: EXCHANGE_NAME } } },
    useStatusBar: true,
    engine: 'ton-connect',
    defaultQueryParamsState: { lockScroll: false },
  });
}
