import { z } from 'zod';

const perCurrency = <Value extends z.ZodType>(value: Value) => z.record(z.string(), value).optional();

const jettonFullSchema = z.object({
  /** In base units. */
  balance: z.string().regex(/^\d+$/),
  price: z
    .object({
      /** Of one whole jetton, by currency code. */
      prices: perCurrency(z.number()),
      diff24h: perCurrency(z.string()),
      diff7d: perCurrency(z.string()),
      diff30d: perCurrency(z.string()),
    })
    .optional(),
  /** The owner's jetton wallet. */
  walletAddress: z.object({
    address: z.string(),
    name: z.string().optional(),
    isScam: z.boolean(),
    icon: z.string().optional(),
    isWallet: z.boolean(),
  }),
  jetton: z.object({
    /** The master. */
    address: z.string(),
    name: z.string(),
    symbol: z.string(),
    /** Anybody can mint a jetton with ten million decimals, and computing with it would freeze the app. */
    decimals: z.int().min(0).max(255).catch(0),
    image: z.string(),
    verification: z.enum(['whitelist', 'blacklist', 'none']),
    customPayloadApiUri: z.string().optional(),
  }),
  extensions: z.array(z.string()).optional(),
});
/** One jetton that an address holds. */
export type JettonFull = z.infer<typeof jettonFullSchema>;

export const hintsFullSchema = z.object({
  /** In the service's order. */
  hints: z.array(jettonFullSchema),
  /** Positions in `hints` by friendly address, of masters and of the owner's jetton wallets. Look up own keys only. */
  addressesIndex: z.record(z.string(), z.number()),
});
/** All jettons that an address holds. */
export type HintsFull = z.infer<typeof hintsFullSchema>;
