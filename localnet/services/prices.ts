import { z } from 'zod';
import { readBody } from '../requests';
import { type Call, service } from '../service';

/** Units of each currency for one US dollar. */
const rates = {
  USD: 1,
  EUR: 0.92,
  RUB: 90.5,
  GBP: 0.79,
  CHF: 0.88,
  CNY: 7.2,
  KRW: 1350,
  IDR: 16200,
  INR: 83.4,
  JPY: 156,
};

export const SOLANA_USD = 150;

interface Market {
  /** US dollars for one REZA. */
  usd: number;
  /** What became of that price within a day, as it is shown. Null when nobody knows. */
  change: string | null;
}

const changes = z.object({ usd: z.number().min(0).optional(), change: z.string().nullable().optional() });

const asked = z.object({
  network: z.enum(['mainnet', 'testnet']),
  tokens: z.array(z.string()),
  currencies: z.array(z.string()),
});

const market = (): Market => ({ usd: 2.5, change: '−1.24%' });

/** Prices of coins, and the rates of the currencies that people count in. */
export const prices = service({
  name: 'prices',
  host: 'service',
  state: market,
  routes: {
    'GET /v2/price': ({ state }) => ({
      price: { usd: state.usd },
      solanaPrice: { usd: SOLANA_USD },
      usdyPrice: { usd: 1.08 },
      xaut0Price: { usd: 2650 },
      rates,
    }),
    'POST /v2/rates': (call) => {
      const { tokens, currencies } = readBody(asked, call);
      const { change } = call.state;
      const known = currencies.map((code) => code.toUpperCase()).filter((code) => Object.hasOwn(rates, code));
      const diff24h = change === null ? undefined : Object.fromEntries(known.map((code) => [code, change]));
      return { rates: tokens.some((token) => token.toUpperCase() === 'TON') ? { TON: { diff24h } } : {} };
    },
  },
  controls: {
    /** What is left out stays as it is. */
    price: (call: Call<Market, z.infer<typeof changes>>) => {
      Object.assign(call.state, readBody(changes, call));
      return {};
    },
  },
});

/** The price of something worth this many dollars in every currency. */
export const inAllCurrencies = (usd: number): Record<string, number> =>
  Object.fromEntries(Object.entries(rates).map(([code, rate]) => [code, Number((usd * rate).toPrecision(10))]));
