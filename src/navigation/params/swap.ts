type ReceiveCurrency = 'ton' | 'usdton' | 'sol' | 'usdcsol';

export interface ChangellyListParams {
  currencyTo: ReceiveCurrency;
}

export interface ChangellyCalculationParams {
  currencyTo: ReceiveCurrency;
  currencyFrom: unknown;
}

export interface ChangellyOrderParams {
  changellyTransaction: unknown;
  isAfterCreation?: boolean;
}

/** Replaces values of the partner page's query. */
export type BuyParams = Record<string, string>;
