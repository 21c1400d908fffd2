import { z } from 'zod';
import { tolerantList } from '@/core/service/schemas';
import { MEMO_PROGRAM } from '@/solana/memo';
import { referencesIn } from '@/solana/references';
import { SYSTEM_PROGRAM, TOKEN_PROGRAM } from '@/solana/tokenAccounts';
import { parseAddress } from '@/ton/address';
import { operationKeys } from '../transfers/resolveOperation';

// What the history service sends. All that a row computes with is checked here, so that drawing can't fail.

export const TransactionType = { TON: 'ton', SOLANA: 'solana' } as const;
export type TransactionType = (typeof TransactionType)[keyof typeof TransactionType];

const integer = z.string().regex(/^-?\d{1,78}$/);
const logicalTime = z.string().regex(/^\d{1,20}$/);
const hash = z.string().regex(/^[\w+/-]{43}=?$/);
const address = z.string().refine((text) => parseAddress(text) !== null, 'no address');
const orNothing = <Schema extends z.ZodType>(schema: Schema) => schema.optional().catch(undefined);

/** A stranger's message may have a quarter of a megabyte, and a few dozen would freeze the app at each start. */
const MOST_LETTERS = 4000;

/** A bag of cells in Base64. One that is cut can't be read. */
const shortBag = z.string().transform((text) => text.slice(0, 2 * MOST_LETTERS));

const messageSchema = z.object({
  info: z.union([
    z.object({
      type: z.literal('internal'),
      /** Unchecked: a message that can't be read is left out alone. */
      dest: z.string(),
      /** Nanotons, or empty. */
      value: integer.or(z.literal('')),
      /** Base units by the currency's id. */
      extraCurrency: orNothing(z.record(z.string().regex(/^\d+$/), integer)),
    }),
    z.object({ type: z.enum(['external-in', 'external-out']) }),
  ]),
  /** A bag of cells in Base64. */
  body: z.string(),
});
export type StoredMessage = z.infer<typeof messageSchema>;

/** Names one transaction of an account. */
export const transactionIdSchema = z.object({ lt: logicalTime, hash });
export type TransactionId = z.infer<typeof transactionIdSchema>;

const wholeTransactionSchema = transactionIdSchema.extend({
  /** Unix seconds. */
  time: z.number(),
  /** Nanotons, or empty. */
  fees: integer.or(z.literal('')),
  outMessagesCount: z.number(),
  outMessages: z.array(messageSchema).default([]),
  inMessage: messageSchema.extend({ body: shortBag }).nullable().default(null),
  parsed: z.object({
    kind: z.enum(['in', 'out']),
    status: z.enum(['success', 'failed', 'pending']),
    /** Nanotons, with or without a sign. */
    amount: integer,
    /** The other end of the message: for tokens, the owner's jetton wallet. */
    resolvedAddress: address,
    bounced: z.boolean(),
    body: z
      .union([z.object({ type: z.literal('comment'), comment: z.string() }), z.object({ type: z.literal('payload') })])
      .nullable(),
    seqno: z.number().nullable().default(null),
  }),
  operation: z.object({
    address,
    items: z.array(z.object({ kind: z.enum(['ton', 'token']), amount: integer })).min(1),
    comment: orNothing(z.string()),
    /** `res` picks a text, so only the keys of operations pass. */
    op: orNothing(
      z.object({
        res: z.enum(operationKeys),
        options: orNothing(z.record(z.string(), z.string().regex(/^\d+(\.\d{1,9})?$/))),
      }),
    ),
  }),
});

const shorten = (text: string) =>
  text.length > MOST_LETTERS ? `${text.slice(0, MOST_LETTERS).toWellFormed()}...` : text;

/** What the owner has written stays whole, since it can be sent again. */
export const storedTransactionSchema = wholeTransactionSchema.transform((transaction) => {
  const { parsed, operation } = transaction;
  const { body } = parsed;
  if (parsed.kind === 'out') return transaction;
  return {
    ...transaction,
    parsed: { ...parsed, body: body?.type === 'comment' ? { ...body, comment: shorten(body.comment) } : body },
    operation: { ...operation, comment: operation.comment && shorten(operation.comment) },
  };
});
/** One TON transaction. */
export type StoredTransaction = z.infer<typeof storedTransactionSchema>;

export const jettonTransferIdSchema = z.object({ transaction_lt: logicalTime, transaction_hash: z.string() });

export const jettonTransferSchema = jettonTransferIdSchema.extend({
  /** Base64, in either alphabet. */
  trace_id: hash,
  /** Unix seconds. */
  transaction_now: z.number(),
  transaction_aborted: z.boolean(),
  /** Both are owners, not jetton wallets. */
  source: address,
  destination: address,
  /** Base units, with or without a sign. */
  amount: integer,
  forward_payload: shortBag.nullable().default(null),
  custom_payload: shortBag.nullable().default(null),
});
/** One transfer of a jetton wallet. */
export type JettonTransfer = z.infer<typeof jettonTransferSchema> & {
  /** The other party's address passes for one that the user knows better. */
  isImpostor?: boolean;
  /** Of a transfer to the sender, which comes in by another one. */
  isWayOut?: boolean;
};

const nativeTransferSchema = z.object({
  fromUserAccount: z.string(),
  toUserAccount: z.string(),
  /** Lamports. */
  amount: z.number().nonnegative().refine(Number.isInteger),
});

const tokenTransferSchema = z.object({
  /** The owner of the source. Empty when the tokens were minted. */
  fromUserAccount: z.string(),
  /** Empty when the tokens were minted. */
  fromTokenAccount: z.string(),
  /** Its owner is found in `accountData`. */
  toTokenAccount: z.string(),
  mint: z.string(),
  /** In whole tokens. */
  tokenAmount: z.number().nonnegative(),
});

/** All that paging needs of a Solana transaction: its name, and the mints that say which cursor it moves. */
export const solanaPlaceSchema = z.object({
  signature: z.string(),
  tokenTransfers: z.array(z.object({ mint: z.string() }).catch({ mint: '' })).catch([]),
});
export type SolanaPlace = z.infer<typeof solanaPlaceSchema>;

/** No transaction has room for more, and the time to decode it grows with the square of the length. */
const memoSchema = z.object({ programId: z.literal(MEMO_PROGRAM), data: z.string().max(1700) });

const billPaymentSchema = z
  .object({
    programId: z.enum([SYSTEM_PROGRAM, TOKEN_PROGRAM]),
    accounts: z.array(z.string()),
    /** Of a transfer. Other instructions of these programs have more. */
    data: z.string().max(20),
  })
  .refine((instruction) => referencesIn(instruction).length > 0);

/** Keeps what is shown or sent again: the service's description and the other instructions would only fill the saved pages. */
export const solanaTransactionSchema = z.object({
  signature: z.string(),
  /** "TOKEN_MINT" for one that mints tokens. */
  type: z.string(),
  feePayer: z.string(),
  /** Unix seconds. */
  timestamp: z.number(),
  /** Null when it went through. */
  transactionError: z.json(),
  nativeTransfers: z.array(nativeTransferSchema),
  tokenTransfers: z.array(tokenTransferSchema),
  accountData: z.array(
    z.object({
      /** Any that the transaction names, programs too. */
      account: orNothing(z.string()),
      /** Lamports. */
      nativeBalanceChange: orNothing(z.number()),
      tokenBalanceChanges: z.array(z.object({ userAccount: z.string(), tokenAccount: z.string() })),
    }),
  ),
  /** What it says, and which bills it has paid, if the service tells. */
  instructions: tolerantList(z.union([memoSchema, billPaymentSchema])).optional(),
});
/** One Solana transaction. */
export type SolanaTransaction = z.infer<typeof solanaTransactionSchema> & {
  /** The parties whose address passes for one that the user knows better. */
  impostors?: readonly string[];
};

/** One of its movements. */
export type SolanaTransfer =
  | { type: 'native'; data: z.infer<typeof nativeTransferSchema> }
  | { type: 'token'; data: z.infer<typeof tokenTransferSchema> };
