import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, networkName, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { appVersion } from '@/platform/appVersion';
import { isIos } from '@/platform/os';
import { queries } from '../cache/queries';

const platformSchema = z.object({
  /** Below this version an update can't be put off. */
  critical: z.string(),
  latest: z.string(),
  url: z.string(),
});
export const appVersionsScheme = z.object({
  ios: platformSchema,
  android: platformSchema,
  createdAt: z.number(),
  updatedAt: z.number(),
});
export type AppVersions = z.infer<typeof appVersionsScheme>;

export const versionsPlatform = isIos ? 'ios' : 'android';

/** Null when the service names none. */
export const fetchAppVersionsConfig = (isTestnet: boolean): Promise<AppVersions | null> =>
  getFromService(`/appconfig/versions/${networkName({ isTestnet })}`, appVersionsScheme.nullable());

const appVersionsQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.appVersionsConfig(networkName(network)),
    queryFn: () => fetchAppVersionsConfig(network.isTestnet),
    staleTime: 300_000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  });

export const useAppVersionsConfig = () => useQuery(appVersionsQuery(useNetwork()));

/** Where to get an update, and whether the running version is too old to go without; null when it is up to date. */
export function newVersionUrl(
  versions: AppVersions,
  running = appVersion,
): { url: string; isCritical: boolean } | null {
  const { critical, latest, url } = versions[versionsPlatform];
  const isCritical = isOlder(running, critical);
  if (!isCritical && !isOlder(running, latest)) return null;
  return /^(https?|itms-appss?|market):\/\//i.test(url) ? { url, isCritical } : null;
}

/** Compares dotted numbers part by part: 1.9 is older than 1.10. A text that is none is never newer. */
function isOlder(version: string, other: string): boolean {
  if (!/^\d+(\.\d+)*$/.test(other)) return false;
  const [parts, others] = [version, other].map((text) => text.split('.').map(Number)) as [number[], number[]];
  for (let index = 0; index < Math.max(parts.length, others.length); index++) {
    const difference = (parts[index] ?? 0) - (others[index] ?? 0);
    if (difference !== 0) return difference < 0;
  }
  return false;
}
