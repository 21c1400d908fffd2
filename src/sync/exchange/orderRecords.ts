import { z } from 'zod';

// Amounts, rates and fees are decimal texts in whole units.

const text = z.string();
/** The device keeps it for a year, for each order. */
const keptText = text.max(200);
const textOrNull = text.nullable();

/** What the app reads of an order: one that doesn't fit is out of sight. */
export const changellyTransactionCodec = z.object({
  id: keptText,
  /** The exchange may add one at any time, and that must not take the order out of sight. */
  status: text,
  /** The chain of the currency that is paid in. */
  network: textOrNull,
  fromCurrency: text,
  toCurrency: text,
  /** Before the network fee is taken off. */
  amountExpectedTo: textOrNull,
  /** What the deposit address has to get. */
  amountExpectedFrom: textOrNull,
  /** Paid for each unit that is received. */
  exchangeRate: textOrNull,
  payinAddress: keptText,
  payoutAddress: text,
  /** In the currency that is received. */
  networkFee: textOrNull,
  createdAt: text,
  error: textOrNull,
  /** An unpaid order lapses then. */
  expiresAt: keptText,
});
/** An order at the exchange. */
export type ChangellyTransaction = z.infer<typeof changellyTransactionCodec>;

/** The order exists by now, so nothing but its id is insisted on. */
export const changellyCreateTransactionCodec = z.object({ id: keptText, amountTo: text.catch('') });
export type ChangellyCreatedTransaction = z.infer<typeof changellyCreateTransactionCodec>;

export const changellyCurrencyCodec = z.object({
  ticker: text,
  name: text,
  fullName: text,
  image: text,
  enabled: z.boolean(),
  decimals: z.number(),
  contractAddress: text.optional(),
  blockchain: text.optional(),
  network: text.optional(),
});
/** A currency that can be paid in. */
export type ChangellyCurrency = z.infer<typeof changellyCurrencyCodec>;

export const changellyEstimateCodec = z.object({
  amountFrom: text,
  amountTo: text,
  networkFee: text,
  from: text,
  /** Received for each unit that is paid. */
  rate: text,
  to: text,
  max: text,
  maxFrom: text,
  maxTo: text,
  min: text,
  minFrom: text,
  minTo: text,
  visibleAmount: text,
  fee: text,
});
export type ChangellyEstimate = z.infer<typeof changellyEstimateCodec>;
