import { claimedPaths, SupportedDomains, sharedPrefixes, TON_CONNECT_SCHEME, tonSchemes } from './linkForms';
import type { ResolvedUrl } from './resolvedUrl';
import { resolveUrl } from './resolveUrl';
import { isWebUrl, parseUrl, schemeOf } from './urls';

/**
 * As `resolveUrl`, for a link that has opened the app: whoever tapped it waits for something. So one of the app's own that
 * is cut off, or of the other network, is an error. Null is left for what only brings the app to the front.
 */
export const resolveOpenedLink = (text: string, isTestnet: boolean): ResolvedUrl | null =>
  resolveUrl(text, isTestnet) ?? (asksForSomething(text) ? { type: 'error', error: 'InvalidRequest' } : null);

/** Web apps lead to the wallet by these. One without a request only brings it to the front. */
export function isTonConnectLink(url: URL): boolean {
  const isOurs = isWebUrl(url) && SupportedDomains.includes(url.host.toLowerCase());
  return (
    schemeOf(url) === TON_CONNECT_SCHEME || (isOurs && url.pathname.toLowerCase().includes(sharedPrefixes.tonConnect))
  );
}

function asksForSomething(text: string): boolean {
  const url = parseUrl(text);
  if (!url) return false;
  const host = url.host.toLowerCase();
  if (tonSchemes.includes(schemeOf(url))) return host !== '';
  if (isTonConnectLink(url)) return host === 'sendtransaction';
  const path = url.pathname.toLowerCase();
  if (!isWebUrl(url) || !SupportedDomains.includes(host)) return false;
  const { prefixes, paths } = claimedPaths(host);
  return paths.includes(path) || prefixes.some((prefix) => path.startsWith(prefix));
}
