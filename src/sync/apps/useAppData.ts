import { queryOptions, useQuery } from '@tanstack/react-query';
import { queries } from '../cache/queries';
import { fetchOnce } from '../cache/queryClient';
import { type AppData, fetchAppData } from './catalogue';

export const appDataQuery = (url: string) =>
  queryOptions({
    queryKey: queries.apps(url).appData,
    queryFn: () => fetchAppData(url),
    enabled: url !== '',
    // The catalogue may have come to know the app since it said no.
    staleTime: ({ state }) => (state.data ? Number.POSITIVE_INFINITY : 0),
    refetchOnMount: true,
  });

/** Null until it is known, and for an app that the catalogue doesn't know. */
export const useAppData = (url: string): AppData | null => useQuery(appDataQuery(url)).data ?? null;

/** From the cache, else from one request, whose failure it raises. */
export const getAppData = (url: string): Promise<AppData | null> => fetchOnce(appDataQuery(url));
