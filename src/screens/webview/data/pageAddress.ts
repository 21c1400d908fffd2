import { domainOf, withoutWww } from '@/core/links/domains';
import { parseUrl } from '@/core/links/urls';
import { settings } from '@/core/settings';

/** Sets each parameter in the place of its first occurrence, else at the end. What is no URL stays as it is. */
export function withParameters(address: string, parameters: Record<string, string | undefined>): string {
  const url = parseUrl(address);
  if (!url) return address;
  for (const [name, value] of Object.entries(parameters)) {
    if (value !== undefined) url.searchParams.set(name, value);
  }
  return url.href;
}

/** Tells a web app where its visitor comes from. */
export const visitParameters = { utm_source: 'quillon', utm_content: 'extension' };

/** What a page is told of the wallet and its settings. */
export interface PageContext {
  /** Absent while the device has no wallet. */
  address: string | undefined;
  lang: string;
  currency: string;
  themeStyle: 'light' | 'dark';
  pushNotifications: boolean;
}

/** For the pages of the app's own services and partners. */
export const servicePageAddress = (url: string, { address, lang, currency, ...context }: PageContext): string =>
  withParameters(url, {
    address,
    ...visitParameters,
    ref: 'quillon',
    lang,
    currency,
    themeStyle: context.themeStyle,
    pushNotifications: String(context.pushNotifications),
  });

/** A search needs no wallet, and its engine would learn whose it is. */
const isSearchPage = (url: string) =>
  [settings.GOOGLE_SEARCH_URL, settings.DUCKDUCKGO_URL]
    .map((engine) => withoutWww(domainOf(engine)))
    .includes(withoutWww(domainOf(url)));

/** For the browser screen. Its pages decode the address and the id twice. */
export function browserPageAddress(url: string, context: PageContext, refId?: string): string {
  const { address, lang, currency, themeStyle, pushNotifications } = context;
  if (address === undefined) return url;
  return withParameters(url, {
    address: isSearchPage(url) ? undefined : encodeURIComponent(address),
    ...visitParameters,
    ref: 'quillon',
    lang,
    currency,
    themeStyle,
    'theme-style': themeStyle,
    theme: 'nuvela',
    pushNotifications: String(pushNotifications),
    refId: refId && encodeURIComponent(refId.toWellFormed()),
  });
}

/**
 * Where a page has come to, for somebody else: without what the browser has told it of this wallet. `url` was asked for, and
 * opened as `opened`. A page's own parameter may have the same name, and stays.
 */
export function addressToShare(current: string, url: string, opened: string): string {
  const [page, own, told] = [parseUrl(current), parseUrl(url), parseUrl(opened)];
  if (!page || !own || !told) return current;
  for (const [name, value] of told.searchParams) {
    if (own.searchParams.getAll(name).includes(value) || page.searchParams.get(name) !== value) continue;
    const before = own.searchParams.get(name);
    if (before === null) page.searchParams.delete(name);
    else page.searchParams.set(name, before);
  }
  return page.href;
}
