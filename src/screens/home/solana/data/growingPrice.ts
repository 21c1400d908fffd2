import { storage } from '@/core/stores/storage';

// A price that creeps up while it is looked at. It is for the eye: no amount is ever computed from it.

const SECONDS_PER_YEAR = 365 * 24 * 3600;
/** A stored price that is further than this share from the market's is dropped. */
const TOLERANCE = 0.01;

const keyOf = (owner: string) => `usdy_animated_value_usdy-balance-${owner}`;

/** Goes on where the last showing stopped, so that it doesn't step back. */
export function startingPrice(owner: string, currentPrice: number): number {
  const stored = storage.getNumber(keyOf(owner)) ?? 0;
  return stored > currentPrice && stored <= currentPrice * (1 + TOLERANCE) ? stored : currentPrice;
}

/** The price one second later, which is stored. `usdyRate` is its yearly growth in cents. */
export function growPrice(owner: string, price: number, usdyRate: number): number {
  const grown = price + usdyRate / 100 / SECONDS_PER_YEAR;
  try {
    storage.set(keyOf(owner), grown);
  } catch {
    // The device is full: the next showing starts from the market's price.
  }
  return grown;
}

export const forgetGrowingPrice = (owner: string): void => storage.delete(keyOf(owner));
