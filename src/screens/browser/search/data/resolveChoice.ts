import { domainOf } from '@/core/links/domains';
import { normalizeUrl } from '@/core/links/urls';

/** Whether anyone answers there within 5 seconds. Any status will do: many sites refuse HEAD and open all the same. */
export const checkUrlReachability = (url: string): Promise<boolean> =>
  fetch(url, { method: 'HEAD', mode: 'no-cors', signal: AbortSignal.timeout(5000) }).then(
    () => true,
    () => false,
  );

type Resolved = { url: string } | { error: 'invalidUrl' | 'urlNotReachable' };

/** What to open for an address from the search box. `fallback` stands in, unchecked, when nobody answers there. */
export async function resolveChoice(address: string, fallback?: string): Promise<Resolved> {
  const url = normalizeUrl(address);
  if (!url || !domainOf(url)) return { error: 'invalidUrl' };
  if (await checkUrlReachability(url)) return { url };
  return fallback && domainOf(fallback) ? { url: fallback } : { error: 'urlNotReachable' };
}
