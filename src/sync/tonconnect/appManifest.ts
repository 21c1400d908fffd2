import { queryOptions, useQuery } from '@tanstack/react-query';
import { extractDomain, withoutWww } from '@/core/links/domains';
import { isWebUrl, normalizeUrl, parseUrl } from '@/core/links/urls';
import { captureError, warn } from '@/core/log';
import { sendRequest } from '@/ton/client/http';
import { type AppManifest, appManifestCodec } from '@/tonconnect/manifest';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { labelSchema } from '../jettons/fields';

const LONGEST_READ_MS = 20_000;
/** While there is an older one. */
const LONGEST_CHECK_MS = 5000;
/** Characters, with room for an icon written into its URL. A manifest is kept for good, before anybody has approved it. */
const LARGEST_MANIFEST = 200_000;

const manifestSchema = appManifestCodec.extend({ name: labelSchema });

/**
 * Null when the text is no web address, or the answer no manifest. Raises when nobody answers, and an `HttpError` with
 * the status for an error status.
 */
export async function fetchManifest(link: string, timeout = LONGEST_READ_MS): Promise<AppManifest | null> {
  const url = parseUrl(link);
  if (!url || !isWebUrl(url)) {
    captureError(new Error('Invalid URL'), 'fetchManifest', { link });
    warn('fetchManifest error: Invalid URL');
    return null;
  }
  const { status, body } = await sendRequest({ url: url.href, method: 'GET', headers: {} }, { timeout });
  const manifest = status === 200 && manifestSchema.safeParse(body).data;
  return manifest && JSON.stringify(manifest).length <= LARGEST_MANIFEST ? manifest : null;
}

const manifestQuery = (url: string) =>
  queryOptions({
    queryKey: queries.apps(url).manifest,
    queryFn: async () => {
      const manifest = await fetchManifest(url);
      if (!manifest) throw new Error('No manifest');
      return manifest;
    },
    // The host is a stranger's.
    retry: false,
  });

/**
 * The cached manifest, else what `fetchManifest` gives. After a day the cache doubts its own, since a site may have moved, and
 * has it only until the host answers. One that the caller can't use is "unfit": it isn't kept, and the next call asks again.
 */
export async function getAppManifest(
  url: string,
  isFit: (manifest: AppManifest) => boolean,
): Promise<AppManifest | 'unfit' | null> {
  const { queryKey } = manifestQuery(url);
  const cached = queryClient.getQueryState(queryKey);
  const known = cached?.data && isFit(cached.data) ? cached.data : null;
  if (known && !cached?.isInvalidated) return known;
  const manifest = await (known ? fetchManifest(url, LONGEST_CHECK_MS).catch(() => null) : fetchManifest(url));
  if (!manifest) return known;
  if (!isFit(manifest)) return 'unfit';
  queryClient.setQueryData(queryKey, manifest);
  return manifest;
}

/** The next caller asks again. */
export const forgetManifest = (url: string): void =>
  queryClient.removeQueries({ queryKey: manifestQuery(url).queryKey });

/** Null until it is known, after a failure, and for the empty text. */
export const useAppManifest = (url: string): AppManifest | null =>
  useQuery({ ...manifestQuery(url), enabled: url !== '' }).data ?? null;

/**
 * The domain that proofs, signed data and screens name for an app, from the `url` of its manifest, which may lack a
 * scheme. Empty when that is no web address.
 */
export function domainOfApp(url: string): string {
  const normal = normalizeUrl(url);
  return normal ? extractDomain(normal) : '';
}

/** A proof signs its holder in at the app's domain. Whoever has a host may have one for it, and for those below it. */
export function maySpeakFor(pageHost: string, appHost: string): boolean {
  const own = withoutWww(pageHost);
  return own !== '' && (withoutWww(appHost) === own || appHost.endsWith(`.${own}`));
}
