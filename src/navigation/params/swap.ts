import type { Currency } from '@/core/money/assets';
import type { ChangellyCurrency, ChangellyTransaction } from '@/sync/exchange/orderRecords';

export type ReceiveCurrency = Exclude<Currency, typeof Currency.Btc>;

export interface ChangellyListParams {
  currencyTo: ReceiveCurrency;
}

export interface ChangellyCalculationParams {
  currencyTo: ReceiveCurrency;
  currencyFrom: ChangellyCurrency;
}

export interface ChangellyOrderParams {
  changellyTransaction: ChangellyTransaction;
  isAfterCreation?: boolean;
}

/** Laid over the partner page's query, but never over who gets the coins. */
export type BuyParams = Record<string, string>;
