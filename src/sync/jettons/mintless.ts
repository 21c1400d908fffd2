import { z } from 'zod';
import { getFromService } from '@/core/service/serviceApi';
import { amountSchema, decimalsSchema, labelSchema, symbolSchema } from './fields';

const perCurrency = <Value extends z.ZodType>(value: Value) => z.record(z.string(), value).nullish();

const mintlessHintSchema = z.object({
  /** In base units. */
  balance: amountSchema,
  walletAddress: z.object({
    address: z.string(),
    name: z.string().nullish(),
    icon: z.string().nullish(),
    isScam: z.boolean(),
    isWallet: z.boolean(),
  }),
  price: z
    .object({
      prices: perCurrency(z.number()),
      diff24h: perCurrency(z.string()),
      diff7d: perCurrency(z.string()),
      diff30d: perCurrency(z.string()),
    })
    .nullish(),
  jetton: z.object({
    address: z.string(),
    name: labelSchema,
    symbol: symbolSchema,
    decimals: decimalsSchema,
    image: z.string(),
    verification: z.string(),
    customPayloadApiUri: z.string().nullish(),
  }),
  extensions: z.array(z.string()),
  lock: z.object({ amount: z.string(), till: z.number() }).nullish(),
});
/** A jetton of which the owner has yet to claim a share. Until then only this list knows the balance. */
export type MintlessHint = z.infer<typeof mintlessHintSchema>;

/** `owner` in the network's friendly form. */
export const fetchMintlessHints = (owner: string): Promise<MintlessHint[]> =>
  getFromService(`/mintless/jettons/${owner}`, z.array(mintlessHintSchema), { invalid: 'Invalid mintless hints' });
