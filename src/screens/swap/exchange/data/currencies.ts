import { useQuery } from '@tanstack/react-query';
import { queries } from '@/sync/cache/queries';
import { fetchChangellyCurrencies } from './client';
import { useOwner } from './orders';

const FRESH_MS = 300_000;

/** What can be paid for a currency. A failure is tried again, not kept as an empty list. */
export function useChangellyCurrencies(currencyTo: string) {
  const { wallet } = useOwner();
  return useQuery({
    queryKey: queries.changelly(wallet).currencies(currencyTo),
    queryFn: () => fetchEnabled(currencyTo),
    enabled: !!wallet && !!currencyTo,
    staleTime: FRESH_MS,
    gcTime: FRESH_MS,
    refetchOnMount: true,
  });
}

async function fetchEnabled(currencyTo: string) {
  const currencies = await fetchChangellyCurrencies(currencyTo);
  if (!currencies) throw new Error('Failed to fetch currencies');
  return currencies.filter(({ enabled }) => enabled);
}
