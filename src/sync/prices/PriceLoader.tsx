import { queryOptions, useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { z } from 'zod';
import { isPrice } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { tolerantRecord } from '@/core/service/schemas';
import { getFromService } from '@/core/service/serviceApi';
import { queries } from '../cache/queries';
import { type AssetPrice, PriceContext, type PriceTuple } from './prices';
import { usePrimaryCurrency } from './primaryCurrency';

const price = z.number().refine(isPrice);
const assetSchema = z.object({ usd: price }).catch({ usd: 0 });

/** What isn't a price or a rate counts as missing, each alone. */
const answerSchema = z.object({
  price: assetSchema,
  solanaPrice: assetSchema,
  usdyPrice: assetSchema,
  xaut0Price: assetSchema,
  rates: tolerantRecord(price),
});
type PriceAnswer = z.infer<typeof answerSchema>;
type Asset = Exclude<keyof PriceAnswer, 'rates'>;

/** An answer without any, such as `{"error":"busy"}`, is no price document. */
const hasPrice = ({ rates, ...assets }: PriceAnswer) => Object.values(assets).some(({ usd }) => usd > 0);

export const fetchPrice = (): Promise<PriceAnswer> =>
  getFromService('/v2/price', answerSchema.refine(hasPrice), { invalid: 'Invalid prices' });

/** A price that is missing keeps its last value: one that is gone would take every sum with it. */
function withLastPrices(prices: PriceAnswer, last = prices): PriceAnswer {
  const assetOf = (name: Asset) => (prices[name].usd > 0 ? prices[name] : last[name]);
  return {
    price: assetOf('price'),
    solanaPrice: assetOf('solanaPrice'),
    usdyPrice: assetOf('usdyPrice'),
    xaut0Price: assetOf('xaut0Price'),
    rates: { ...last.rates, ...prices.rates },
  };
}

export const priceQuery = queryOptions({
  queryKey: queries.tonPrice(),
  queryFn: async ({ client, queryKey }) => withLastPrices(await fetchPrice(), client.getQueryData(queryKey)),
  staleTime: 60_000,
  refetchInterval: 60_000,
  refetchOnMount: true,
});

/** For `PriceLoader`; everybody else calls `usePrice`. */
function usePriceQuery(): PriceTuple {
  const { data } = useQuery(priceQuery);
  const [primaryCurrency] = usePrimaryCurrency();
  const { isTestnet } = useNetwork();
  const known = data?.rates ?? {};
  // Test coins buy nothing. Their prices stay, since sums are made by them.
  const rates = isTestnet ? Object.fromEntries(Object.keys(known).map((code) => [code, 0])) : known;
  const asset = (name: Asset): AssetPrice => ({ price: { usd: data?.[name].usd ?? 0, rates } });
  return [asset('price'), primaryCurrency, asset('solanaPrice'), asset('usdyPrice'), asset('xaut0Price')];
}

/** Keeps the prices of the whole app up to date while it is in front. */
export function PriceLoader({ children }: { children: ReactNode }) {
  return <PriceContext value={usePriceQuery()}>{children}</PriceContext>;
}
