import type { Builder } from '../cell/Builder';
import type { Slice } from '../cell/Slice';
import { uint, varUint } from './codecs';
import { Dictionary } from './dictionary';

/** Amounts of extra currencies by currency id. */
export type ExtraCurrency = Record<number, bigint>;

export interface CurrencyCollection {
  /** Nanotons. */
  coins: bigint;
  /** Empty when there are none. */
  extracurrency: ExtraCurrency;
}

/** Only validators mint currencies, and there is a handful. Today the chain lets a message carry two. */
const MAX_CURRENCIES = 64;

const id = uint(32);
const amount = varUint(5);

export const storeCurrencies =
  ({ coins, extracurrency }: CurrencyCollection) =>
  (builder: Builder): void => {
    const others = new Dictionary(id, amount);
    for (const [key, value] of Object.entries(extracurrency)) {
      // The chain refuses a message with an amount of 0 among them.
      if (value !== 0n) others.set(Number(key), value);
    }
    builder.storeCoins(coins).storeWritable((rest) => others.store(rest));
  };

/** An account gathers what many messages bring: its balance needs a `limit` of its own. */
export const loadCurrencies = (slice: Slice, limit = MAX_CURRENCIES): CurrencyCollection => ({
  coins: slice.loadCoins(),
  extracurrency: Object.fromEntries(Dictionary.load(slice, id, amount, { limit })),
});
