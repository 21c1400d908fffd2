/*
 * Describes in zod schemas the JSON that the API server sends, and infers the types from them, so
 * that check and type can't drift apart. `TonClient4` runs each answer through its layout and
 * hands on the parsed copy; one field that is missing or of the wrong type refuses the whole
 * answer. Smaller layouts such as `blockRef` are built into the larger ones.
 */
import { z } from 'zod';

/** Layouts of the API server's answers. Whatever a layout doesn't name is dropped. */

/** A whole number in decimal digits; "" is 0. One that isn't would stop whoever computes with it. */
export const wholeNumber = z.string().regex(/^\d{0,78}$/);

/**
 * `workchain` and `seqno` are numbers because callers compare them to detect an answer from an
 * older block.
 */
export const blockRef = z.object({
  workchain: z.number(),
  seqno: z.number(),
  shard: z.string(),
  rootHash: z.string(),
  fileHash: z.string(),
});
export type BlockRef = z.infer<typeof blockRef>;

export const lastBlockInfo = z.object({
  last: blockRef,
  init: z.object({ fileHash: z.string(), rootHash: z.string() }),
  stateRootHash: z.string(),
  now: z.number(),
});
export type LastBlockInfo = z.infer<typeof lastBlockInfo>;

/**
 * `lt` stays a string here as elsewhere: it has 64 bits, and a JSON number is exact only up to
 * 2^53.
 */
export const shardBlock = blockRef.extend({
  transactions: z.array(z.object({ account: z.string(), hash: z.string(), lt: z.string() })),
});

/**
 * `exist: false` is a valid answer, so the client can report a block out of scope instead of a
 * malformed response.
 */
export const blockInfo = z.discriminatedUnion('exist', [
  z.object({ exist: z.literal(false) }),
  z.object({ exist: z.literal(true), block: z.object({ shards: z.array(shardBlock) }) }),
]);
export type BlockInfo = z.infer<typeof blockInfo>;
/**
 * Only the branch with a block, so that whoever receives it needn't test `exist` again.
 */
export type Block = Extract<BlockInfo, { exist: true }>['block'];

/**
 * `duePayment` may be null but must be there; `publicCells` may be absent but not null.
 */
export const storageStat = z.object({
  lastPaid: z.number(),
  duePayment: z.string().nullable(),
  used: z.object({ bits: z.number(), cells: z.number(), publicCells: z.number().optional() }),
});
export type StorageStat = z.infer<typeof storageStat>;

/**
 * Shared by the whole and the lite account, so that `fetchAccountAt` can compare `balance` and
 * `last` of both as JSON text. `wholeNumber` keeps out a value like "1e9", on which `BigInt` would
 * throw. A null `last` means no transaction to start from, and `newestTransactions` then gives an
 * empty page.
 */
const accountFields = {
  balance: z.object({ coins: wholeNumber, currencies: z.record(z.string(), wholeNumber) }),
  last: z.object({ lt: wholeNumber, hash: z.string() }).nullable(),
  storageStat: storageStat.nullable(),
};
const uninitState = z.object({ type: z.literal('uninit') });
const frozenState = z.object({ type: z.literal('frozen'), stateHash: z.string() });

/**
 * `block` tells which block the answer is of; `fetchAccountAt` uses it to refuse an older one.
 */
export const accountInfo = z.object({
  account: z.object({
    state: z.discriminatedUnion('type', [
      uninitState,
      z.object({ type: z.literal('active'), code: z.string().nullable(), data: z.string().nullable() }),
      frozenState,
    ]),
    ...accountFields,
  }),
  block: blockRef,
});
export type AccountInfo = z.infer<typeof accountInfo>;

/**
 * An active account must have both hashes here, whereas `code` and `data` of the whole layout may
 * be null.
 */
export const accountLiteInfo = z.object({
  account: z.object({
    state: z.discriminatedUnion('type', [
      uninitState,
      z.object({ type: z.literal('active'), codeHash: z.string(), dataHash: z.string() }),
      frozenState,
    ]),
    ...accountFields,
  }),
});
export type AccountLiteInfo = z.infer<typeof accountLiteInfo>;

export const accountChangedInfo = z.object({ changed: z.boolean(), block: blockRef });
export type AccountChangedInfo = z.infer<typeof accountChangedInfo>;

/**
 * `blocks[i]` belongs to root `i` of `boc`. The layout can't see into the bag, so
 * `getAccountTransactions` raises when roots are too few.
 */
export const accountTransactionsInfo = z.object({ blocks: z.array(blockRef), boc: z.string() });
export type AccountTransactionsInfo = z.infer<typeof accountTransactionsInfo>;

/**
 * Null is accepted, a missing key is not.
 */
const externalAddress = z.object({ bits: z.number(), data: z.string() }).nullable();

/**
 * `info.type` selects the fields required: an 'external-out' message needs only `dest`, and that
 * may be null. Amounts are strings of any form here, not held to `wholeNumber`.
 */
export const parsedMessage = z.object({
  body: z.string(),
  info: z.discriminatedUnion('type', [
    z.object({
      type: z.literal('internal'),
      value: z.string(),
      dest: z.string(),
      src: z.string(),
      bounced: z.boolean(),
      bounce: z.boolean(),
      ihrDisabled: z.boolean(),
      createdAt: z.number(),
      createdLt: z.string(),
      fwdFee: z.string(),
      ihrFee: z.string(),
    }),
    z.object({ type: z.literal('external-in'), dest: z.string(), src: externalAddress, importFee: z.string() }),
    z.object({ type: z.literal('external-out'), dest: externalAddress }),
  ]),
  init: z
    .object({
      splitDepth: z.number().nullable(),
      code: z.string().nullable(),
      data: z.string().nullable(),
      special: z.object({ tick: z.boolean(), tock: z.boolean() }).nullable(),
    })
    .nullable(),
});
export type ParsedMessage = z.infer<typeof parsedMessage>;

const accountStatus = z.enum(['uninitialized', 'frozen', 'active', 'non-existing']);

/**
 * The enums are closed lists. One transaction with an `operation.op.type` or a status outside them
 * makes the client refuse the whole page, so a new value has to be added here first.
 */
export const parsedTransaction = z.object({
  address: z.string(),
  lt: z.string(),
  hash: z.string(),
  prevTransaction: z.object({ lt: z.string(), hash: z.string() }),
  time: z.number(),
  outMessagesCount: z.number(),
  oldStatus: accountStatus,
  newStatus: accountStatus,
  fees: z.string(),
  update: z.object({ oldHash: z.string(), newHash: z.string() }),
  inMessage: parsedMessage.nullable(),
  outMessages: z.array(parsedMessage),
  parsed: z.object({
    seqno: z.number().nullable(),
    body: z
      .discriminatedUnion('type', [
        z.object({ type: z.literal('comment'), comment: z.string() }),
        z.object({ type: z.literal('payload'), cell: z.string() }),
      ])
      .nullable(),
    status: z.enum(['success', 'failed', 'pending']),
    dest: z.string().nullable(),
    kind: z.enum(['out', 'in']),
    amount: z.string(),
    resolvedAddress: z.string(),
    bounced: z.boolean(),
    mentioned: z.array(z.string()),
  }),
  operation: z.object({
    address: z.string(),
    comment: z.string().optional(),
    items: z.array(z.object({ kind: z.enum(['ton', 'token']), amount: z.string() })),
    op: z
      .object({
        type: z.enum([
          'jetton::excesses',
          'jetton::transfer',
          'jetton::transfer_notification',
          'deposit',
          'deposit::ok',
          'withdraw',
          'withdraw::all',
          'withdraw::delayed',
          'withdraw::ok',
          'airdrop',
        ]),
        options: z.record(z.string(), z.string()).optional(),
      })
      .optional(),
  }),
});
export type ParsedTransaction = z.infer<typeof parsedTransaction>;

export const parsedTransactionsInfo = z.object({
  blocks: z.array(blockRef),
  transactions: z.array(parsedTransaction),
});
export type ParsedTransactionsInfo = z.infer<typeof parsedTransactionsInfo>;

/**
 * `coins` is any string here, so check it before computing with it.
 */
export const configInfo = z.object({
  config: z.object({
    cell: z.string(),
    address: z.string(),
    globalBalance: z.object({ coins: z.string() }),
  }),
});
export type ConfigInfo = z.infer<typeof configInfo>;

/**
 * A null `resultRaw` becomes an empty result. The exit code isn't limited: a run that ended with
 * 11 passes like one with 0. `block` is held against the block asked for, `shardBlock` against the
 * one an account answer names.
 */
export const runMethodAnswer = z.object({
  exitCode: z.number(),
  resultRaw: z.string().nullable(),
  block: blockRef,
  shardBlock: blockRef,
});
export type RunMethodAnswer = z.infer<typeof runMethodAnswer>;

export const sendResult = z.object({ status: z.number() });
export type SendResult = z.infer<typeof sendResult>;
