import { z } from 'zod';
import { amountSchema, decimalsSchema } from './fields';

const perCurrency = <Value extends z.ZodType>(value: Value) => z.record(z.string(), value).optional();

const jettonFullSchema = z.object({
  /** In base units. */
  balance: amountSchema,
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
    decimals: decimalsSchema,
    /** A link, or empty. */
    image: z.string(),
    /** The service's own opinion. `verifyJetton` has the app's. */
    verification: z.enum(['whitelist', 'blacklist', 'none']),
    customPayloadApiUri: z.string().optional(),
  }),
  /** "custom_payload": a transfer needs data from `customPayloadApiUri`. */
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

export const extraCurrencyHintsSchema = z.array(
  z.object({
    /** In base units. */
    amount: amountSchema,
    preview: z.object({
      id: z.number(),
      symbol: z.string(),
      decimals: decimalsSchema,
      image: z.string().optional(),
    }),
  }),
);
/** The extra currencies that an address holds. */
export type ExtraCurrencyHints = z.infer<typeof extraCurrencyHintsSchema>;
