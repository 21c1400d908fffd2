import { captureError } from '../log';
import type { SearchParams } from './campaign';

/** Null for a text that is no URL, by itself or from `base`. The parser's own error may quote the text, so it goes nowhere. */
export function parseUrl(text: string, base?: string): URL | null {
  try {
    return base === undefined ? new URL(text) : new URL(text, base);
  } catch {
    return null;
  }
}

export const isUrl = (text: string): boolean => parseUrl(text) !== null;

/** Without its colon. */
export const schemeOf = (url: URL): string => url.protocol.slice(0, -1);

export const isWebUrl = (url: URL): boolean => url.protocol === 'https:' || url.protocol === 'http:';

/** Each value is decoded once. Of two equal keys the last counts. */
export function resolveSearchParams(url: URL): SearchParams {
  const params: Record<string, string> = Object.create(null);
  for (const [name, value] of url.searchParams) params[name] = value;
  return params;
}

/** The one spelling of a web address: https unless it says otherwise, the host in lower case, no user and password. */
export function normalizeUrl(text?: string | null): string | null {
  if (!text) return null;
  const given = text.trim();
  const scheme = given.startsWith('//') ? 'https:' : given.includes('://') ? '' : 'https://';
  const url = parseUrl(scheme + given);
  if (!url) {
    captureError(new Error('Invalid URL'), 'normalizeUrl');
    return null;
  }
  const rebuilt = `${url.protocol}//${url.host.toLowerCase()}${url.pathname}${url.search}${url.hash}`;
  return isUrl(rebuilt) ? rebuilt : null;
}
