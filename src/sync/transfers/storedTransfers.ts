/*
 * Keeps the signed transfers of each wallet as JSON in a key-value store, with one entry for each
 * wallet and network. The schemas work in both directions: `storeWallet` encodes big numbers,
 * bytes, cells and addresses as text, and `readStoredWallets` decodes them again. Writing is
 * strict, while reading leaves out a damaged transfer and keeps its neighbours. The exported types
 * are derived from the schemas, so a field exists only once it is declared there.
 */
import { z } from 'zod';
import { type Network, networkName } from '@/core/network';
import { tolerantList } from '@/core/service/schemas';
import { type KeyValueStore, readJson } from '@/core/stores/storage';
import { Address } from '@/ton/address';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { Cell } from '@/ton/cell/Cell';
import type { FinalOutcome, GivenUp } from '@/ton/postTransfer';
import { lifeSchema, versioned } from './lifeSchema';

/**
 * Reading finds its entries by this prefix alone: with another one, those already stored would be
 * overlooked.
 */
const PREFIX = 'openTransfers/';

/**
 * A codec between a value and its text. The second schema only demands that there is a value;
 * whether the text is sound is up to `read`, which throws if it isn't.
 */
const asText = <Value>(read: (text: string) => Value, encode: (value: Value) => string) =>
  z.codec(
    z.string(),
    z.custom<Value>((value) => value !== null && value !== undefined),
    {
      decode(text, context) {
        try {
          return read(text);
        } catch (error) {
          // An error that is thrown would end the reading of the whole wallet. As an issue it
          // fails this one value, and `catch` or `tolerantList` can deal with it further up.
          context.issues.push({ code: 'custom', message: String(error), input: text });
          return z.NEVER;
        }
      },
      encode,
    },
  );
/**
 * JSON has no big integers, and `JSON.stringify` throws for them: 700n is stored as '700'.
 */
const big = asText<bigint>(BigInt, String);
const bytes = asText<Uint8Array>(fromBase64, toBase64);
const cell = asText(Cell.fromBase64, (value) => value.toBase64());
const address = asText(Address.parse, (value) => value.toRawString());
const currencies = z.record(z.number(), big);
const extraCurrency = currencies.optional();
const jetton = { master: address, symbol: z.string(), decimals: z.number().nullable() };

/**
 * A body that fits none of these makes its record unreadable, not the transfer, which then goes on
 * without a record.
 */
const bodySchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('comment'), comment: z.string(), extraCurrency }),
  z.object({
    type: z.literal('token'),
    jetton: z.object({ ...jetton, wallet: address }),
    target: address,
    bounceable: z.boolean().optional(),
    amount: big,
    coins: big.optional(),
    comment: z.string().nullable(),
    extraCurrency,
  }),
  z.object({ type: z.literal('payload'), cell, stateInit: cell.nullish(), extraCurrency }),
  z.object({ type: z.literal('extra-currency'), extraCurrency: currencies }),
  z.object({
    type: z.literal('batch'),
    tokens: z.array(z.object({ ...jetton, amount: big })).optional(),
    coins: big.optional(),
    extraCurrency,
  }),
]);

const recordSchema = z.object({
  fees: z.union([z.object({ type: z.enum(['ton', 'gasless']), value: big }), big]),
  amount: big,
  address: address.nullable(),
  bounceable: z.boolean().optional(),
  messageTarget: address.optional(),
  body: bodySchema.nullable(),
  isIncomplete: z.boolean().optional(),
});

/** What the user may have to read of it. */
export type Word = FinalOutcome | GivenUp;
/**
 * No discriminated union, since `status` doesn't tell all forms apart: two have 'notSent' and
 * differ by `reason`. A refusal has its text in place of a block and a time.
 */
const wordSchema = z.union([
  z.object({
    status: z.literal('sent'),
    missing: z.number(),
    lt: big,
    block: z.number(),
    now: z.number(),
  }),
  z.object({ status: z.literal('notSent'), reason: z.literal('refused'), refusal: z.string() }),
  z.object({
    status: z.literal('notSent'),
    reason: z.enum(['failed', 'replaced', 'overtaken', 'expired']),
    block: z.number(),
    now: z.number(),
  }),
  z.object({ status: z.literal('lapsed') }),
]);

/**
 * `z.object` drops fields it doesn't know, so one that isn't declared here is lost without an
 * error. A new field should be optional: entries stored before lack it, and would be left out as
 * damaged.
 */
const transferSchema = z.object({
  publicKey: bytes,
  /** The oldest wallet has no get-method for it. */
  hasSeqnoInData: z.boolean(),
  body: cell,
  external: cell,
  seqno: z.number(),
  expiry: z.number().nullable(),
  messageCount: z.number(),
  viaRelay: z.boolean(),
  block: z.number(),
  lastLt: big,
  nodeTime: z.number(),
  signedAt: z.number(),
  /** It only names the transfer. */
  record: recordSchema.optional().catch(undefined),
  isUnlisted: z.boolean().optional(),
  /** Of the wallet's transaction, once it is known to be sent. */
  lt: big.optional(),
  missing: z.number().optional(),
  life: lifeSchema(wordSchema),
});
export type StoredTransfer = z.output<typeof transferSchema>;

const walletSchema = z.object({
  address,
  network: z.object({ isTestnet: z.boolean() }),
  /** Oldest first. The last alone may be open. */
  transfers: z.array(transferSchema),
  /** Where the last outcome was seen, and when, in Unix seconds of the node. */
  lastSeen: z.object({ block: z.number(), now: z.number() }).optional(),
});
/** What the device remembers of one wallet's posting on one network. */
export type StoredWallet = z.output<typeof walletSchema>;
/** A transfer that can't be read must not hide an open one: the user would pay again. */
const readableSchema = walletSchema.extend({
  transfers: tolerantList(transferSchema),
  lastSeen: walletSchema.shape.lastSeen.catch(undefined),
});

/**
 * The network is part of the key, so the same address has separate entries on mainnet and testnet.
 */
export const walletKey = (wallet: Address, network: Network): string =>
  `${PREFIX}${networkName(network)}/${wallet.toRawString()}`;

export function readStoredWallets(store: KeyValueStore): StoredWallet[] {
  const keys = store.keys().filter((key) => key.startsWith(PREFIX));
  // An entry that gives nothing is skipped, and the other wallets are still read.
  return keys.flatMap((key) => readJson(store, key, versioned(readableSchema)) ?? []);
}

/**
 * Replaces the whole entry, so `wallet` has to bring all transfers that are to be kept. Encoding
 * comes first: if it throws, the previous entry stays as it was.
 */
export function storeWallet(store: KeyValueStore, wallet: StoredWallet): void {
  store.set(walletKey(wallet.address, wallet.network), JSON.stringify(z.encode(versioned(walletSchema), wallet)));
}
