/*
 * Caches the exchange's enabled currencies by wallet and target currency, and asks for nothing
 * until both are known.
 */
import { useQuery } from '@tanstack/react-query';
import { queries } from '@/sync/cache/queries';
import { fetchChangellyCurrencies } from './client';
import { useOwner } from './orders';

/**
 * Five minutes: a younger list is not fetched again on mount, and an unused one is dropped after
 * as long.
 */
const FRESH_MS = 300_000;

/** What can be paid for a currency. */
export function useChangellyCurrencies(currencyTo: string) {
  const { wallet } = useOwner();
  return useQuery({
    queryKey: queries.changelly(wallet).currencies(currencyTo),
    queryFn: async () => (await fetchChangellyCurrencies(currencyTo)).filter(({ enabled }) => enabled),
    enabled: !!wallet && !!currencyTo,
    staleTime: FRESH_MS,
    gcTime: FRESH_MS,
    refetchOnMount: true,
  });
}
