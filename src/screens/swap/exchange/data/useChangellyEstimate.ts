import { queryOptions, useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { after } from '@/core/calls/after';
import { queries } from '@/sync/cache/queries';
import type { ChangellyEstimate } from '@/sync/exchange/orderRecords';
import { FIRST_MAXIMUM, maximumOf } from './amountField';
import { ChangellyLimitError, fetchChangellyEstimate } from './client';

const PAUSE_MS = 500;
const REFRESH_MS = 30_000;
/** Leaves a refresh the time to be answered. */
const VALID_MS = 45_000;

interface Quote {
  estimate?: ChangellyEstimate;
  limitError?: ChangellyLimitError;
}

const estimateQuery = (toCurrency: string, fromCurrency: string, amount: string | null) =>
  queryOptions({
    queryKey: queries.exchangeEstimate(toCurrency, fromCurrency, amount ?? ''),
    queryFn: () =>
      fetchChangellyEstimate(toCurrency, fromCurrency, amount ?? '').then(
        (estimate): Quote => ({ estimate }),
        (error): Quote => {
          if (error instanceof ChangellyLimitError) return { limitError: error };
          throw error;
        },
      ),
    enabled: amount !== null,
    gcTime: 0,
    staleTime: VALID_MS,
    refetchInterval: REFRESH_MS,
    refetchOnWindowFocus: 'always',
  });

const none: Quote = {};

/**
 * Asks for an estimate once the amount has stood for a moment, and keeps the last one until then. As long as the amount
 * stands it is asked for again: nobody agrees to an old rate, and one failure doesn't end the exchange.
 */
export function useChangellyEstimate(toCurrency: string, fromCurrency: string, amount: string | null) {
  const [asked, setAsked] = useState(amount);
  const [maximum, setMaximum] = useState(FIRST_MAXIMUM);
  useEffect(() => {
    if (amount !== null) return after(PAUSE_MS, () => setAsked(amount));
    setAsked(null);
  }, [amount]);

  const { data, isStale } = useQuery(estimateQuery(toCurrency, fromCurrency, asked));
  const quote: Quote = (!isStale && data) || none;
  const named = maximumOf(quote.estimate?.maxFrom ?? '');
  if (named && named !== maximum) setMaximum(named);
  return { ...quote, amount: asked, isRunning: asked !== null && quote === none, maximum };
}
