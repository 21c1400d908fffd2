/*
 * Asks the service how tokens fare against currencies and hands components the checked answer from
 * the query cache. `useRates` takes the selected network, `ratesQuery` ties it to a fetch, and
 * `fetchRates` posts the request. While a component uses the query, it is fetched again once a
 * minute.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, networkName, useNetwork } from '@/core/network';
import { readableRecord } from '@/core/service/schemas';
import { postToService } from '@/core/service/serviceApi';
import { queries } from '../cache/queries';

/**
 * Loose, so members that aren't named here pass through unchecked.
 */
const tokenRatesSchema = z.looseObject({
  /** Texts such as "−1.24%", by currency code in capitals. */
  diff24h: readableRecord(z.string()).optional(),
});
const ratesSchema = z.looseObject({
  /** By token in capitals. Any part may be missing. */
  rates: readableRecord(tokenRatesSchema),
});
export type Rates = z.infer<typeof ratesSchema>;

/** How tokens fare against currencies: `fetchRates(false, ['ton'], ['usd'])`. */
export function fetchRates(isTestnet: boolean, tokens: string[], currencies: string[]): Promise<Rates> {
  const body = { network: networkName({ isTestnet }), tokens, currencies };
  return postToService('/v2/rates', body, ratesSchema, { invalid: 'Invalid rates' });
}

export const ratesQuery = (tokens: string[], currencies: string[], { isTestnet }: Network) =>
  queryOptions({
    queryKey: queries.rates(tokens.join(','), currencies.join(',')),
    queryFn: () => fetchRates(isTestnet, tokens, currencies),
    staleTime: 60_000,
    refetchInterval: 60_000,
    refetchOnMount: true,
  });

/**
 * Undefined until the first answer has come.
 */
export const useRates = (tokens: string[], currencies: string[]): Rates | undefined =>
  useQuery(ratesQuery(tokens, currencies, useNetwork())).data;
