import { z } from 'zod';

// Records are handed on as they came, since the service's page gets them whole. The schemas are a gate for what the app
// itself reads, and leave open what the service may add to: one new word must not hide everybody's money.

const text = z.string();
const maybeText = text.nullish();

const currencySchema = z.object({
  /** A sum with a billion of them would freeze the app. */
  decimals: z.int().min(0).max(255),
  ticker: text,
  /** A jetton's master, or a mint. */
  tokenContract: text.optional(),
});
export type NuvelaCryptoCurrency = z.infer<typeof currencySchema>;

/** What shows of a card. */
const face = { lastFourDigits: maybeText, provider: maybeText, schema: maybeText, design: maybeText };

const prepaidCardSchema = z.object({ ...face, id: text, fiatBalance: text, fiatCurrency: text });
export type NuvelaPrepaidCard = z.infer<typeof prepaidCardSchema>;

export const accountSchema = z.object({
  id: text,
  /** A spending account ("crypto", or no type) or a trust account ("vesting"). */
  type: text.optional(),
  address: maybeText,
  /** 1 is the main account. */
  accountIndex: z.number(),
  name: maybeText,
  /** In base units. */
  balance: text,
  /** The kind of its contract, like "ton.card.v7". */
  contract: text,
  /** Like "ton-mainnet". */
  network: text,
  state: text,
  createdAt: maybeText,
  /** Only the public list may lack it. */
  cryptoCurrency: currencySchema.optional(),
  /** The public list may keep a card's id to itself. */
  cards: z.array(z.object({ ...face, id: text.optional() })).optional(),
});
/** An account of either list. */
export type GeneralNuvelaAccount = z.infer<typeof accountSchema>;

export const refusalSchema = z.object({ ok: z.literal(false), error: text });

export const accountsListResCodec = z.discriminatedUnion('ok', [
  z.object({
    ok: z.literal(true),
    list: z.array(accountSchema.extend({ cryptoCurrency: currencySchema })),
    prepaidCards: z.array(prepaidCardSchema),
  }),
  refusalSchema,
]);

export const accountsListPublicSchema = z.discriminatedUnion('ok', [
  z.object({ ok: z.literal(true), accounts: z.array(accountSchema) }),
  refusalSchema,
]);
