import { z } from 'zod';

export const blockId = z.object({
  '@type': z.literal('ton.blockIdExt'),
  workchain: z.number(),
  shard: z.string(),
  seqno: z.number(),
  root_hash: z.string(),
  file_hash: z.string(),
});

export const addressInformation = z.object({
  balance: z.union([z.number(), z.string()]),
  extra_currencies: z
    .array(z.object({ '@type': z.literal('extraCurrency'), id: z.number(), amount: z.string() }))
    .optional(),
  state: z.enum(['active', 'uninitialized', 'frozen']),
  data: z.string(),
  code: z.string(),
  last_transaction_id: z.object({
    '@type': z.literal('internal.transactionId'),
    lt: z.string(),
    hash: z.string(),
  }),
  block_id: blockId,
  sync_utime: z.number(),
});

const message = z.object({
  source: z.string(),
  destination: z.string(),
  value: z.string(),
  fwd_fee: z.string(),
  ihr_fee: z.string(),
  created_lt: z.string(),
  body_hash: z.string(),
  msg_data: z.discriminatedUnion('@type', [
    z.object({ '@type': z.literal('msg.dataRaw'), body: z.string() }),
    z.object({ '@type': z.literal('msg.dataText'), text: z.string() }),
    z.object({ '@type': z.literal('msg.dataDecryptedText'), text: z.string() }),
    z.object({ '@type': z.literal('msg.dataEncryptedText'), text: z.string() }),
  ]),
  message: z.string().optional(),
});

export const transaction = z.object({
  data: z.string(),
  utime: z.number(),
  transaction_id: z.object({ lt: z.string(), hash: z.string() }),
  fee: z.string(),
  storage_fee: z.string(),
  other_fee: z.string(),
  in_msg: message.optional(),
  out_msgs: z.array(message),
});
export type RawTransaction = z.infer<typeof transaction>;

export const masterchainInfo = z.object({ state_root_hash: z.string(), last: blockId, init: blockId });

export const shardsAnswer = z.object({ shards: z.array(blockId) });

export const blockTransactions = z.object({
  id: blockId,
  req_count: z.number(),
  incomplete: z.boolean(),
  transactions: z.array(
    z.object({
      '@type': z.literal('blocks.shortTxId'),
      mode: z.number(),
      account: z.string(),
      lt: z.string(),
      hash: z.string(),
    }),
  ),
});

export const getMethodResult = z.object({
  gas_used: z.number(),
  exit_code: z.number(),
  stack: z.array(z.unknown()),
});

export const queryFees = z.object({
  '@type': z.literal('query.fees'),
  source_fees: z.object({
    '@type': z.literal('fees'),
    in_fwd_fee: z.number(),
    storage_fee: z.number(),
    gas_fee: z.number(),
    fwd_fee: z.number(),
  }),
});

export const sendAnswer = z.object({ '@type': z.literal('ok') });
