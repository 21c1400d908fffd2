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

function asksForSomething(text: string): boolean {
  const url = parseUrl(text);
  if (!url) return false;
  const scheme = schemeOf(url);
  const host = url.host.toLowerCase();
  if (tonSchemes.includes(scheme)) return host !== '';
  // Web apps lead back to the wallet by links without a request.
  if (scheme === TON_CONNECT_SCHEME) return host === 'sendtransaction';
  const path = url.pathname.toLowerCase();
  if (!isWebUrl(url) || !SupportedDomains.includes(host) || path.includes(sharedPrefixes.tonConnect)) return false;
  const { prefixes, paths } = claimedPaths(host);
  return paths.includes(path) || prefixes.some((prefix) => path.startsWith(prefix));
}
