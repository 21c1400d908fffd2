import { z } from 'zod';

// The schemas are only a gate. Records are handed on as they came, since the service's page gets them whole.

const text = z.string();
const maybeText = text.nullish();

const networkSchema = z.enum(['ton-mainnet', 'ton-testnet', 'tron', 'polygon', 'ether', 'solana']);
export type NuvelaNetwork = z.infer<typeof networkSchema>;

const currencySchema = z.object({
  decimals: z.number(),
  ticker: text,
  /** A jetton's master, or a mint. */
  tokenContract: text.optional(),
});
export type NuvelaCryptoCurrency = z.infer<typeof currencySchema>;

const brandSchema = z.enum(['NUVELA', 'NUVELA_STANDALONE', 'QUILLON', 'ZADADURIZ', 'NUVELA_BOT']);

const publicCardSchema = z.object({
  id: text.optional(),
  lastFourDigits: maybeText,
  productId: text,
  personalizationCode: text,
  provider: text,
  kind: text,
});

/** How far a card is on its way to the holder. */
const cardStatusSchema = z.enum(['PENDING', 'ORDERED', 'PERSONALIZED', 'DISPATCHED', 'DELIVERED']);

const deliverySchema = z.object({
  id: text,
  status: cardStatusSchema,
  countryCode: text,
  address: text,
  postalCode: maybeText,
  apartment: maybeText,
  floor: maybeText,
  phone: text,
  email: text,
  trackNumber: maybeText,
  deliveryMethod: text,
});

const card = {
  id: text,
  status: z.enum([
    'PENDING_BLOCK',
    'PENDING_FREEZE',
    'PENDING_UNFREEZE',
    'PENDING_FOR_PAYMENT',
    'PENDING_CARD',
    'PENDING_CARD_ISSUE',
    'PENDING_CONTRACT',
    'WAITING_FOR_PAYMENT',
    'ACTIVE',
    'BLOCKED',
    'FROZEN',
    'CLOSED',
    'CLIENT_VERIFICATION',
    'CARD_VERIFICATION',
  ]),
  walletId: maybeText,
  fiatCurrency: text,
  lastFourDigits: maybeText,
  productId: text,
  personalizationCode: text,
  delivery: deliverySchema.nullish(),
  seed: maybeText,
  updatedAt: text,
  createdAt: text,
  provider: maybeText,
  kind: maybeText,
  /** The card network. */
  schema: z.enum(['visa', 'mc']),
  design: z.enum(['BLACK_WAVES', 'DOGS']).nullish(),
};
const debitCardSchema = z.object({ ...card, type: z.literal('DEBIT') });
const prepaidCardSchema = z.object({ ...card, type: z.literal('PREPAID'), fiatBalance: text });
export type NuvelaPrepaidCard = z.infer<typeof prepaidCardSchema>;

const account = {
  id: text,
  /** 1 is the main account. */
  accountIndex: z.number(),
  name: maybeText,
  /** In base units. */
  balance: text,
  /** The kind of its contract, like "ton.card.v7". */
  contract: text,
  network: networkSchema,
  createdAt: maybeText,
};

const publicAccount = { ...account, address: text.nullable(), state: text };
const publicAccountSchema = z.union([
  z.object({
    ...publicAccount,
    type: z.literal('vesting'),
    ownerAddress: text,
    cryptoCurrency: currencySchema,
    seed: maybeText,
    cards: z.array(publicCardSchema).optional(),
  }),
  z.object({
    ...publicAccount,
    type: z.literal('crypto').optional(),
    partner: text,
    tzOffset: z.number(),
    cards: z.array(publicCardSchema),
    cryptoCurrency: currencySchema.optional(),
  }),
]);
export type NuvelaPublicAccount = z.infer<typeof publicAccountSchema>;

const limitsSchema = z.object({
  tzOffset: z.number(),
  dailyDeadline: z.number(),
  dailySpent: text,
  monthlyDeadline: z.number(),
  monthlySpent: text,
  monthly: text,
  daily: text,
  onetime: text,
});

const invoiceSchema = z.object({
  id: text,
  expiresAt: z.number().nullable(),
  cryptoAccountId: text,
  cryptoCurrency: currencySchema,
  params: z.object({
    kind: z.enum(['crypto', 'crypto_fiat']),
    cryptoAmount: text.nullable(),
    cryptoAmountNano: text,
    fiatAmount: text.nullable(),
    fiatCurrency: text.nullable(),
    rate: text.nullable(),
    fees: text.optional(),
  }),
  purpose: z.unknown().optional(),
});

const cryptoAccountStatusSchema = z.enum([
  'PENDING',
  'PENDING_CONTRACT',
  'ACTIVE',
  'SUSPENDED',
  'MANUALLY_CLOSED',
  'CLOSED',
]);

const privateAccount = {
  ...account,
  address: maybeText,
  seed: text.nullable(),
  state: cryptoAccountStatusSchema,
  ownerAddress: text,
  contractAddress: maybeText,
  cryptoCurrency: currencySchema,
  hasBeenDepositedOnce: z.boolean().nullish(),
};
const privateAccountSchema = z.discriminatedUnion('type', [
  z.object({
    ...privateAccount,
    type: z.literal('vesting'),
    beneficiaryAddress: text,
    beneficiaryCryptoAccountId: text,
    beneficiaryName: text,
    creatorAccountId: text,
    estimatedPayoutsRemaining: z.number(),
    nextPayoutAt: text.nullable(),
    startPaymentsAt: z.union([z.number(), text]).nullish(),
    totalDeposited: text,
    totalPaidOut: text,
    unlockAmountPerPeriod: text,
    unlockPeriodSeconds: text,
    cards: z.array(debitCardSchema).optional(),
  }),
  z.object({
    ...privateAccount,
    type: z.literal('crypto'),
    contractSeed: maybeText,
    tzOffset: z.number(),
    prepaidOnly: z.boolean(),
    partner: text,
    brand: brandSchema,
    isLatestContract: z.boolean(),
    limits: limitsSchema,
    invoices: z.array(invoiceSchema),
    totalDebtCryptoAmountNano: text,
    cards: z.array(debitCardSchema),
    vestingAccounts: z.array(z.unknown()).optional(),
  }),
]);
export type NuvelaPrivateAccount = z.infer<typeof privateAccountSchema>;

/** A spending account ("crypto", or no type) or a trust account ("vesting") of either list. */
export type GeneralNuvelaAccount = NuvelaPublicAccount | NuvelaPrivateAccount;

export const refusalSchema = z.object({ ok: z.literal(false), error: text });

export const accountsListResCodec = z.discriminatedUnion('ok', [
  z.object({ ok: z.literal(true), list: z.array(privateAccountSchema), prepaidCards: z.array(prepaidCardSchema) }),
  refusalSchema,
]);

export const accountsListPublicSchema = z.discriminatedUnion('ok', [
  z.object({ ok: z.literal(true), accounts: z.array(publicAccountSchema) }),
  refusalSchema,
]);
