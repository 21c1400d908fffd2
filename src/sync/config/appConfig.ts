import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, networkName, useNetwork } from '@/core/network';
import { readableRecord } from '@/core/service/schemas';
import { getFromService } from '@/core/service/serviceApi';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';

const appConfigSchema = z.object({
  /** In seconds. */
  txTimeout: z.number(),
  features: readableRecord(z.boolean()).optional(),
  browserAlerTexts: readableRecord(z.object({ message: z.string() })).nullish(),
  /** Links and addresses. */
  resources: readableRecord(z.string()).optional(),
  changelly: z.object({ minAmount: z.number(), minAmountCurrency: z.string() }),
});
export type AppConfig = z.infer<typeof appConfigSchema>;

const defaults: AppConfig = {
  txTimeout: 60,
  features: { swap: true },
  changelly: { minAmount: 31, minAmountCurrency: 'usd' },
};

/** What the service switches on and off in the app without a new build. Null when it has nothing to say. */
export const fetchAppConfig = (isTestnet: boolean): Promise<AppConfig | null> =>
  getFromService(`/appconfig/${networkName({ isTestnet })}`, appConfigSchema.nullable());

const appConfigQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.appConfig(networkName(network)),
    queryFn: () => fetchAppConfig(network.isTestnet),
    staleTime: 60_000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  });

/** Always complete. A `features` map from the service replaces the built-in one as a whole. */
export const useAppConfig = (): AppConfig => ({ ...defaults, ...useQuery(appConfigQuery(useNetwork())).data });

/** The last answer, for code outside screens. */
export const cachedAppConfig = (network: Network) =>
  queryClient.getQueryData<AppConfig | null>(queries.appConfig(networkName(network)));
