import type { Network } from '../network';
import { settings } from '../settings';

// The links that are the app's. The resolver reads them, and the phones' configuration claims them from the system.

export const productSchemes: readonly string[] = ['quillon', 'quillon-test'];
export const tonSchemes: readonly string[] = ['ton', 'ton-test'];
export const TON_CONNECT_SCHEME = 'tc';
export const SOLANA_SCHEME = 'solana';
export const linkSchemes = [...productSchemes, ...tonSchemes, TON_CONNECT_SCHEME, SOLANA_SCHEME];

/** The host of the product's web links on a network. */
export const ownHost = ({ isTestnet }: Network): string =>
  (isTestnet ? settings.TESTNET_WEB_HOST : settings.WEB_HOST).toLowerCase();

const ownHosts = [ownHost({ isTestnet: false }), ownHost({ isTestnet: true })];
export const productHosts = [...ownHosts, ...ownHosts.map((host) => `www.${host}`)];

export const SupportedDomains = [...productHosts, settings.OTHER_WALLET_HOST.toLowerCase()].filter(Boolean);

/** How the paths begin that are read on every supported domain. */
export const sharedPrefixes = {
  transfer: '/transfer/',
  connect: '/connect/',
  tonConnect: '/ton-connect',
  nuvela: '/nuvela',
};

// The rest is read on the own host alone.
export const ownPrefixes = { install: '/app/', changelly: '/changelly/transaction/' };
export const pagePaths = { inApp: '/inapp', external: '/external' };
/** Each is a whole path, after a slash. */
export const deepLinkTypes = ['new-wallet', 'deposit', 'security', 'earnings', 'swap', 'send'] as const;
export type DeepLinkType = (typeof deepLinkTypes)[number];

/** What the phones claim on one of the product's hosts. Any other page there stays with the browser. */
export function claimedPaths(host: string): { prefixes: string[]; paths: string[] } {
  const prefixes = Object.values(sharedPrefixes);
  if (!ownHosts.includes(host)) return { prefixes, paths: [] };
  return {
    prefixes: [...prefixes, ...Object.values(ownPrefixes)],
    paths: [...Object.values(pagePaths), ...deepLinkTypes.map((type) => `/${type}`)],
  };
}
