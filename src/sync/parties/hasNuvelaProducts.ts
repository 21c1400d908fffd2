import { z } from 'zod';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';

const statusSchema = z.object({ state: z.literal('ok') });
const productsSchema = z.object({
  accounts: z.array(z.unknown()).catch([]),
  prepaidCards: z.array(z.unknown()).catch([]),
});

/** Which list of products counts, from what the cache holds as the user's status. */
export const productsKind = (status: unknown): 'private' | 'public' =>
  statusSchema.safeParse(status).success ? 'private' : 'public';

/** Whether the card service's accounts and cards of a friendly address are known to exist. Asks no server. */
export function getHasNuvelaProducts(address: string): boolean {
  const keys = queries.nuvela(address);
  const kind = productsKind(queryClient.getQueryData(keys.status));
  const products = productsSchema.safeParse(queryClient.getQueryData(keys.cards(kind))).data;
  return !!products && products.accounts.length + products.prepaidCards.length > 0;
}
