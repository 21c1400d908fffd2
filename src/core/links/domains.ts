import { settings } from '../settings';
import { isUrl, isWebUrl, parseUrl } from './urls';

/**
 * The host of a web address in lower case, with its port when it names one. Empty for all but http and https, since the
 * parser finds a host behind any scheme. Throws for a text that is no URL.
 */
export function extractDomain(text: string): string {
  const url = parseUrl(text);
  if (!url) throw new Error('Invalid URL');
  return isWebUrl(url) ? url.host.toLowerCase() : '';
}

/** The same, but empty for a text that is no URL. */
export const domainOf = (text: string): string => (isUrl(text) ? extractDomain(text) : '');

const LONGEST_SHOWN = 60;

/** The end of a domain says whose it is. Whatever stands before that is up to its owner, and can be a sentence. */
export const endOfDomain = (domain: string): string =>
  domain.length > LONGEST_SHOWN ? `...${domain.slice(-LONGEST_SHOWN)}` : domain;

/** "www.com" stays: it doesn't stand for all of "com". */
export const withoutWww = (host: string): string => host.replace(/^www\.(?=.+\.)/, '');

/** An entry stands for exactly that host; with a leading dot, for that domain and all below it. */
export const isDomainAllowed = (host: string, entries: readonly string[]): boolean =>
  entries.some((entry) => host === entry || (entry.startsWith('.') && `.${host}`.endsWith(entry)));

const entriesOf = (setting: string) => setting.split(' ').filter(Boolean);

/** What pages may lead to, whatever the service says. */
export const builtInAllowedDomains: readonly string[] = entriesOf(settings.ALLOWED_DOMAINS);

const safeEntries = entriesOf(settings.SAFE_DOMAINS).map((domain) => `.${domain}`);

/** Whether a page may have this host opened in the browser sheet. */
export const isSafeDomain = (host: string): boolean => isDomainAllowed(host, safeEntries);
