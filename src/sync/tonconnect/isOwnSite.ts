import { domainOf } from '@/core/links/domains';
import { settings } from '@/core/settings';
import { isValidDappDomain } from '@/tonconnect/manifest';
import { domainOfApp, maySpeakFor } from './appManifest';

const addresses = [
  settings.SERVICE_URL,
  settings.WEBSITE_URL,
  settings.TESTNET_WEBSITE_URL,
  settings.NUVELA_URL,
  settings.NUVELA_STAGE_URL,
];
const ownHosts = [settings.WEB_HOST, settings.TESTNET_WEB_HOST, ...addresses.map(domainOf)];

/**
 * Whether a web app's address is one of the card service or of the app's maker, on either network. Their pages connect inside
 * the wallet alone: a proof for their domain signs in whoever holds it, and anybody can make a link.
 */
export function isOwnSite(appUrl: string): boolean {
  const domain = domainOfApp(appUrl);
  // With a port, or dots at its end, the name reads the same to the user.
  const names = [domain, domain.replace(/\.*(:\d+)?$/, '')];
  return ownHosts.some((host) => names.some((name) => maySpeakFor(host, name) || maySpeakFor(name, host)));
}

/**
 * Whether a link, a code or an older sign-in may connect or install the web app of this address. Without a domain it is
 * anybody's. What a page inside the wallet links to is only its own site: it would be signed in at any other as the user.
 */
export function isConnectable(appUrl: string, page?: string): boolean {
  const domain = domainOfApp(appUrl);
  const isOfPage = (host: string) => maySpeakFor(host, domain) || maySpeakFor(domain, host);
  return isValidDappDomain(domain) && !isOwnSite(appUrl) && (page === undefined || isOfPage(domainOf(page)));
}
