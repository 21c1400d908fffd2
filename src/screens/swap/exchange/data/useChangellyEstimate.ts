import { useEffect, useState } from 'react';
import { after } from '@/core/calls/after';
import type { ChangellyEstimate } from '@/sync/exchange/orderRecords';
import { FIRST_MAXIMUM, maximumOf } from './amountField';
import { ChangellyLimitError, fetchChangellyEstimate } from './client';

const PAUSE_MS = 500;

interface Quote {
  /** The amount that was asked for. */
  amount: string | null;
  isRunning?: boolean;
  estimate?: ChangellyEstimate;
  limitError?: ChangellyLimitError;
}

const none: Quote = { amount: null };

/**
 * Asks for an estimate once the amount has stood for a moment, and keeps the last one until then. An answer that comes
 * after the amount has changed is dropped.
 */
export function useChangellyEstimate(toCurrency: string, fromCurrency: string, amount: string | null) {
  const [quote, setQuote] = useState(none);
  const [maximum, setMaximum] = useState(FIRST_MAXIMUM);

  useEffect(() => {
    if (amount === null) return setQuote(none);
    let isCurrent = true;
    const callOff = after(PAUSE_MS, async () => {
      setQuote({ amount, isRunning: true });
      const answer = await ask(toCurrency, fromCurrency, amount);
      if (!isCurrent) return;
      setQuote(answer);
      setMaximum((before) => maximumOf(answer.estimate?.maxFrom ?? '') ?? before);
    });
    return () => {
      isCurrent = false;
      callOff();
    };
  }, [toCurrency, fromCurrency, amount]);

  return { ...quote, maximum };
}

const ask = (toCurrency: string, fromCurrency: string, amount: string): Promise<Quote> =>
  fetchChangellyEstimate(toCurrency, fromCurrency, amount).then(
    (estimate) => ({ amount, estimate }),
    (error) => ({ amount, limitError: error instanceof ChangellyLimitError ? error : undefined }),
  );
