import { z } from 'zod';
import { readableItems, tolerantRecord } from '@/core/service/schemas';
import { amountSchema, decimalsSchema, labelSchema, pictureSchema, symbolSchema } from './fields';

/** What can't be read is absent, and spoils nothing beside it. */
const optional = <Schema extends z.ZodType>(schema: Schema) => schema.optional().catch(undefined);
const perCurrency = <Value extends z.ZodType>(value: Value) => optional(tolerantRecord(value));
/** In base units. Null while none could be read. */
const heldSchema = amountSchema.nullable().catch(null);

const jettonFullSchema = z.object({
  balance: heldSchema,
  price: optional(
    z.object({
      /** Of one whole jetton, by currency code. */
      prices: perCurrency(z.number()),
      diff24h: perCurrency(z.string()),
      diff7d: perCurrency(z.string()),
      diff30d: perCurrency(z.string()),
    }),
  ),
  /** The owner's jetton wallet. */
  walletAddress: z.object({
    address: z.string(),
    name: optional(labelSchema),
    isScam: z.boolean().catch(false),
    icon: optional(pictureSchema),
    isWallet: z.boolean().catch(false),
  }),
  jetton: z.object({
    /** The master. */
    address: z.string(),
    name: labelSchema.catch(''),
    symbol: symbolSchema.catch(''),
    // Without any, the balance would read a billion times too large.
    decimals: z.custom((value) => value !== undefined && value !== null).pipe(decimalsSchema),
    /** A link, or empty. */
    image: pictureSchema.catch(''),
    /** The service's own opinion. `verifyJetton` has the app's. */
    verification: z.enum(['whitelist', 'blacklist', 'none']).catch('none'),
    customPayloadApiUri: optional(z.string()),
  }),
  /** "custom_payload": a transfer needs data from `customPayloadApiUri`. */
  extensions: optional(readableItems(z.string())),
});
/** One jetton that an address holds. */
export type JettonFull = z.infer<typeof jettonFullSchema>;

/** The position of a jetton that is held, though its entry can't be read. */
export const UNREADABLE = -1;

/** All jettons that an address holds. */
export interface HintsFull {
  /** In the service's order. */
  hints: JettonFull[];
  /** Positions in `hints` by friendly address, of masters and of the owner's jetton wallets. Look up own keys only. */
  addressesIndex: Record<string, number>;
}

export const hintsFullSchema = z
  .object({ hints: z.array(optional(jettonFullSchema)), addressesIndex: z.record(z.string(), z.number()) })
  .transform(({ hints, addressesIndex }): HintsFull => {
    let next = 0;
    const positions = hints.map((hint) => (hint ? next++ : UNREADABLE));
    const moved = Object.entries(addressesIndex).map(([address, at]) => [address, positions[at] ?? UNREADABLE]);
    return { hints: hints.flatMap((hint) => hint ?? []), addressesIndex: Object.fromEntries(moved) };
  });

const MOST_SAVED = 300;

/** What the device keeps of a list: strangers can give a wallet thousands. The rest counts as unread until the next answer. */
export const savedHints = ({ hints, addressesIndex }: HintsFull): HintsFull => ({
  hints: hints.slice(0, MOST_SAVED),
  addressesIndex: Object.fromEntries(
    Object.entries(addressesIndex).map(([address, at]) => [address, at < MOST_SAVED ? at : UNREADABLE]),
  ),
});

export const extraCurrencyHintsSchema = readableItems(
  z.object({
    amount: heldSchema,
    preview: z.object({
      id: z.number(),
      symbol: symbolSchema,
      decimals: decimalsSchema,
      image: optional(pictureSchema),
    }),
  }),
);
/** The extra currencies that an address holds. */
export type ExtraCurrencyHints = z.infer<typeof extraCurrencyHintsSchema>;

/** The amount of an entry; undefined while it isn't known. */
export const heldAmount = (text: string | null): bigint | undefined => (text === null ? undefined : BigInt(text));
