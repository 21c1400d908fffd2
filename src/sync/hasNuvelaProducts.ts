import { z } from 'zod';
import { queries } from './queries';
import { queryClient } from './queryClient';

const statusSchema = z.object({ state: z.literal('ok'), token: z.string().min(1) });
const productsSchema = z.object({
  accounts: z.array(z.unknown()).catch([]),
  prepaidCards: z.array(z.unknown()).catch([]),
});

/** Whether the card service's accounts and cards of a friendly address are known to exist. Asks no server. */
export function getHasNuvelaProducts(address: string): boolean {
  const keys = queries.nuvela(address);
  const isPrivate = statusSchema.safeParse(queryClient.getQueryData(keys.status)).success;
  const products = productsSchema.safeParse(
    queryClient.getQueryData(keys.cards(isPrivate ? 'private' : 'public')),
  ).data;
  return !!products && products.accounts.length + products.prepaidCards.length > 0;
}
