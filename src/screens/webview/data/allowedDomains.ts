import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { builtInAllowedDomains, extractDomain, isDomainAllowed } from '@/core/links/domains';
import { getFromService } from '@/core/service/serviceApi';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';

const allowedDomainsCodec = z.object({ domains: z.array(z.string()) });
type AllowedDomains = z.infer<typeof allowedDomainsCodec>;

export const fetchAllowedDomains = (): Promise<AllowedDomains> =>
  getFromService('/protect/allowed-domains', allowedDomainsCodec, { needsStatus200: true });

const allowedDomainsQuery = queryOptions({
  queryKey: queries.allowedDomains(),
  queryFn: fetchAllowedDomains,
  staleTime: 300_000,
  refetchOnMount: true,
  refetchOnWindowFocus: true,
});

const withBuiltIn = (published: AllowedDomains | undefined): AllowedDomains => ({
  domains: [...new Set([...builtInAllowedDomains, ...(published?.domains ?? [])])],
});

/** The built-in entries, then those of the service, which it keeps fresh. */
export const useAllowedDomains = (): AllowedDomains => withBuiltIn(useQuery(allowedDomainsQuery).data);

/** The same from what the cache holds. It never fetches. */
export const getAllowedDomains = (): AllowedDomains =>
  withBuiltIn(queryClient.getQueryData(allowedDomainsQuery.queryKey));

export const isAllowedDomain = (host: string): boolean => isDomainAllowed(host, getAllowedDomains().domains);

/**
 * Whether a page may follow a link to another host inside its view: to one below its own, or to an allowed one. Throws
 * when either text is no URL.
 */
export function protectNavigation(targetUrl: string, pageUrl: string): boolean {
  const page = extractDomain(pageUrl);
  const target = extractDomain(targetUrl);
  return !!page && !!target && (target.endsWith(`.${page}`) || isAllowedDomain(target));
}
