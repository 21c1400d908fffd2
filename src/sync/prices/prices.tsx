import { createContext, use } from 'react';

/** What one whole unit of an asset costs. */
export interface AssetPrice {
  price: {
    usd: number;
    /** Units of each fiat currency that one US dollar buys, by currency code. 0 on testnet. */
    rates: Record<string, number>;
  };
}

/** Every price the app knows, and the code of the currency in which the user wants to read them. */
export type PriceTuple = [
  ton: AssetPrice,
  primaryCurrency: string,
  solana: AssetPrice,
  usdy: AssetPrice,
  xaut0: AssetPrice,
];

const unknown: AssetPrice = { price: { usd: 0, rates: {} } };

export const PriceContext = createContext<PriceTuple>([unknown, 'USD', unknown, unknown, unknown]);

export const usePrice = (): PriceTuple => use(PriceContext);
