import { queryOptions, useQuery } from '@tanstack/react-query';
import { type ExtensionStats, fetchExtensionStats } from '@/sync/apps/catalogue';
import { queries } from '@/sync/cache/queries';
import { isRefusal } from '@/ton/client/http';

export const extensionStatsQuery = (url: string) =>
  queryOptions({
    queryKey: queries.apps(url).stats,
    queryFn: () => fetchExtensionStats(url),
    retry: (_failures, error) => !isRefusal(error),
  });

/** Rating and reports of a web app. Null until they are known. */
export const useExtensionStats = (url: string): ExtensionStats | null =>
  useQuery(extensionStatsQuery(url)).data ?? null;
