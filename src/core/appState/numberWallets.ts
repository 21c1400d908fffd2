import { z } from 'zod';
import { persistedAtom } from '../stores/persistedAtom';
import { storage } from '../stores/storage';

const numbersSchema = z.object({
  /** The highest that was ever given. */
  last: z.number(),
  given: z.record(z.string(), z.number()),
});
type Numbers = z.infer<typeof numbersSchema>;

/** The numbers in the names that the wallets of one list have by themselves. Each wallet is a text that stays the same. */
export const numbersAtom = (storeKey: string) =>
  persistedAtom(storage, storeKey, numbersSchema, { last: 0, given: {} });

/** Wallets that have no number yet get the next ones. Those of others go, and are never given again. */
export function numberWallets({ last, given }: Numbers, wallets: readonly string[]): Numbers {
  const numbers: Numbers['given'] = {};
  for (const wallet of wallets) numbers[wallet] ??= given[wallet] ?? ++last;
  return { last, given: numbers };
}

/** What is to be stored when a list changes. Null, and so from 1 again, once it is empty. */
export function renumber(stored: Numbers, before: readonly string[], after: readonly string[]): Numbers | null {
  // A device that was filled by an earlier version has no numbers, and the first change may be a removal.
  return after.length > 0 ? numberWallets(numberWallets(stored, before), after) : null;
}
