/*
 * Answers Solana's JSON-RPC for two endpoints that share a chain but can differ in lag and in kept
 * history. `answer` makes a `Node` view from the endpoint's state and looks up the method; the
 * `method` wrapper checks parameters and picks the slot to answer by. An `RpcError` on the way
 * becomes an error inside a normal JSON-RPC reply, while other errors pass through to the service.
 */
import { base58, base64 } from '@scure/base';
import { getBase64EncodedWireTransaction, type Transaction } from '@solana/kit';
import { z } from 'zod';
import { verify } from '@/ton/keys/sign';

import { readBody } from '../requests';
import { type Call, Refusal, service } from '../service';
import { wordsOf } from './machine';
import { chainInPath, solanaAddress } from './requests';
import { FINALITY, HASH_LIFE, MOST_LAG, type SolanaChain } from './SolanaChain';
import { feeOf, MAX_BYTES, readTransaction, signatureOf } from './wire';

/** For so many slots a node knows a status without searching its history. */
const STATUS_LIFE = 300;

/**
 * The code and `data` go to the client as they are, so `data` must be fit for JSON.
 */
class RpcError extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}

const invalid = (why: string) => new RpcError(-32602, why);

/** Nodes answer by what is final, unless they are asked otherwise. */
const commitment = z.enum(['processed', 'confirmed', 'finalized']).optional();

const options = z
  .object({
    encoding: z.enum(['base58', 'base64', 'json', 'jsonParsed']).optional(),
    skipPreflight: z.boolean().optional(),
    sigVerify: z.boolean().optional(),
    replaceRecentBlockhash: z.boolean().optional(),
    searchTransactionHistory: z.boolean().optional(),
    minContextSlot: z.int().min(0).optional(),
    commitment,
    preflightCommitment: commitment,
  })
  .default({});
type Options = z.infer<typeof options>;

/**
 * Made anew for each request. `answer` first sets `slot` to `newest`, and `method` hands on a copy
 * with the slot that the commitment asks for.
 */
interface Node {
  chain: SolanaChain;
  /** The newest that it has seen. */
  newest: number;
  /** The one by which it answers. */
  slot: number;
  /** It has deleted what is older. */
  firstSlot: number;
}

/** A method whose parameters are one value and, perhaps, options. */
const method =
  <T>(first: z.ZodType<T>, run: (node: Node, value: T, options: Options) => unknown) =>
  (node: Node, params: unknown[]) => {
    // Parameters after the second are ignored. Options may be left out, but an explicit null is
    // refused.
    const given = z.object({ first, options }).safeParse({ first: params[0], options: params[1] });
    if (!given.success) throw invalid(`Invalid params: ${given.error.issues[0]?.message}`);
    const { options: asked } = given.data;
    // `preflightCommitment` wins over `commitment`. `processed` and `confirmed` come to the same
    // here: both answer by the newest slot.
    const isFinal = (asked.preflightCommitment ?? asked.commitment ?? 'finalized') === 'finalized';
    // Never below slot 1, even when the chain is younger than `FINALITY`.
    const slot = isFinal ? Math.max(1, node.newest - FINALITY) : node.newest;
    if ((asked.minContextSlot ?? 0) > slot) {
      throw new RpcError(-32016, 'Minimum context slot has not been reached', { contextSlot: slot });
    }
    return run({ ...node, slot }, given.data.first as T, asked);
  };

const inContext = ({ slot }: Node, value: unknown) => ({ context: { slot }, value });

function transactionIn(text: string, { encoding }: Options): Transaction {
  try {
    // Without an encoding the text is read as base58, so base64 has to be named.
    const bytes = (encoding === 'base64' ? base64 : base58).decode(text);
    if (bytes.length <= MAX_BYTES) return readTransaction(bytes);
    throw invalid(`decoded transaction too large: ${bytes.length} bytes (max: ${MAX_BYTES} bytes)`);
  } catch (error) {
    // The size error is thrown inside the `try` as well, and must get through with its own
    // message.
    throw error instanceof RpcError ? error : invalid('failed to deserialize the transaction');
  }
}

/**
 * A signer whose place is still empty fails like one with a wrong signature. The signer's address
 * is itself the public key to verify with.
 */
function checkSignatures({ signatures, messageBytes }: Transaction): void {
  for (const [signer, signature] of Object.entries(signatures)) {
    if (!signature || !verify(Uint8Array.from(messageBytes), signature, base58.decode(signer))) {
      throw new RpcError(-32003, 'Transaction signature verification failure');
    }
  }
}

const latestBlockhash = method(z.null(), (node) => {
  const blockhash = node.chain.hashesAt(node.slot).at(-1);
  // The hash's own slot counts as the first of its life, hence the -1: at slot 10 the last valid
  // height is `HASH_LIFE` + 9.
  return inContext(node, { blockhash, lastValidBlockHeight: node.slot + HASH_LIFE - 1 });
});

const methods = new Map(
  Object.entries({
    // This method takes options as its first parameter, so a null stands in for the value that
    // `method` expects there.
    getLatestBlockhash: (node: Node, [options]: unknown[]) => latestBlockhash(node, [null, options]),

    isBlockhashValid: method(solanaAddress, (node, hash) =>
      inContext(node, node.chain.hashesAt(node.slot).includes(hash)),
    ),

    getAccountInfo: method(solanaAddress, (node, address, { encoding }) => {
      // Read as the account was at the node's slot, so a lagging node or a final commitment
      // doesn't show newer balances.
      const account = node.chain.asAt(node.slot, () => node.chain.machine.getAccount(address));
      if (!account.exists) return inContext(node, null);
      const { lamports, programAddress: owner, executable, data } = account;
      // Exactly 128 bytes still pass. Encodings other than base64 end up as base58 here, also
      // `json` and `jsonParsed`.
      if (encoding !== 'base64' && data.length > 128)
        throw new RpcError(-32600, 'Encoded binary (base 58) data should be less than 128 bytes');
      const text = encoding === 'base64' ? [base64.encode(data), encoding] : base58.encode(data);
      return inContext(node, { lamports: Number(lamports), owner, executable, space: data.length, data: text });
    }),

    getFeeForMessage: method(z.base64(), (node, text) => {
      const messageBytes = base64.decode(text) as unknown as Transaction['messageBytes'];
      // The fee and the expiry are read from the message, so it may come without signatures.
      const unsigned = { messageBytes, signatures: {} };
      try {
        // Null, not an error, tells the client that the blockhash has expired.
        return inContext(node, node.chain.hasExpired(unsigned, node.slot) ? null : Number(feeOf(unsigned)));
      } catch {
        throw invalid('failed to deserialize the message');
      }
    }),

    getMinimumBalanceForRentExemption: method(z.int().min(0), ({ chain }, bytes) =>
      Number(chain.machine.minimumBalanceForRentExemption(BigInt(bytes))),
    ),

    simulateTransaction: method(z.string(), (node, text, options) => {
      const transaction = transactionIn(text, options);
      // Signatures are checked on request alone, so an unsigned transaction can be simulated.
      if (options.sigVerify) checkSignatures(transaction);
      const outcome = node.chain.simulate(transaction, { anyHash: options.replaceRecentBlockhash, slot: node.slot });
      return inContext(node, outcome);
    }),

    sendTransaction: method(z.string(), ({ chain, slot }, text, options) => {
      const transaction = transactionIn(text, options);
      checkSignatures(transaction);
      // A preflight runs unless the caller or the `solanaSkipPreflight` control waives it.
      const outcome = options.skipPreflight || chain.skipsPreflight ? null : chain.simulate(transaction, { slot });
      // Cleared before the possible throw below, so that the waiver holds for one transaction.
      chain.skipsPreflight = false;
      // Thrown before `execute`, so a transaction that fails its preflight never lands. The
      // simulation's outcome goes along as `data`.
      if (outcome?.err) throw new RpcError(-32002, `Transaction simulation failed: ${wordsOf(outcome.err)}`, outcome);
      chain.execute(transaction);
      // The signature comes back whether or not execution succeeded; the client learns the result
      // from the status.
      return signatureOf(transaction);
    }),

    getSignatureStatuses: method(z.array(z.string()).max(256), (node, signatures, { searchTransactionHistory }) => {
      const { chain, newest, firstSlot } = node;
      const statuses = signatures.map((signature) => {
        const status = chain.statusOf(signature, newest);
        if (!status) return null;
        const isKept = searchTransactionHistory && status.slot >= firstSlot;
        // With the newest slot at 1000, a status from slot 700 is given anyway, but one from 699
        // needs `searchTransactionHistory` and a node that still keeps that slot.
        return isKept || newest - status.slot <= STATUS_LIFE ? status : null;
      });
      // Statuses go by the newest slot whatever the commitment, so the context says the same.
      return inContext({ ...node, slot: newest }, statuses);
    }),

    getSignaturesForAddress: method(solanaAddress, ({ chain, slot, firstSlot }, address) =>
      chain
        .historyOf(address)
        .filter((landed) => landed.slot >= firstSlot && landed.slot <= slot)
        .slice(0, 1000)
        .map(({ signature, slot, err, time: blockTime }) => ({ signature, slot, err, blockTime })),
    ),

    // Not wrapped in `method`, so its parameters are neither checked nor used.
    getFirstAvailableBlock: ({ firstSlot }: Node) => firstSlot,

    getTransaction: method(z.string(), (node, signature) => {
      const landed = node.chain.landed.get(signature);
      // Deleted or not yet seen at this commitment looks the same to the client as unknown.
      if (!landed || landed.slot < node.firstSlot || landed.slot > node.slot) return null;
      const { slot, time, err, fee, logs, transaction } = landed;
      const meta = { err, fee: Number(fee), logMessages: logs };
      return { slot, blockTime: time, meta, transaction: [getBase64EncodedWireTransaction(transaction), 'base64'] };
    }),
  }),
);

/**
 * A batch, which is an array, doesn't fit this and is answered as an invalid request; so are named
 * parameters.
 */
const request = z.object({
  jsonrpc: z.literal('2.0'),
  id: z.union([z.string(), z.number()]),
  method: z.string(),
  params: z.array(z.unknown()).default([]),
});

type Endpoint = 'provider' | 'public';
/** So many slots it is behind, and the first that it still has. */
type Nodes = Record<Endpoint, { lag: number; firstSlot: number }>;
const endpoint = z.enum(['provider', 'public']);
const lagSchema = z.object({ node: endpoint, slots: z.int().min(0).max(MOST_LAG) });
const historySchema = z.object({ node: endpoint, firstSlot: z.int().min(0) });

function answer(call: Call<Nodes>, endpoint: Endpoint) {
  const chain = chainInPath(call);
  const { lag, firstSlot } = call.state[endpoint];
  // A lag beyond the chain's age stops at slot 1: slot 3 with a lag of 5 gives 1.
  const newest = Math.max(1, chain.slot - lag);
  const node = { chain, newest, slot: newest, firstSlot };
  const asked = request.safeParse(call.body).data;
  // Where the request can't be parsed, its id is unknown and null takes its place.
  const envelope = { jsonrpc: '2.0', id: asked?.id ?? null };
  try {
    if (!asked) throw new RpcError(-32600, 'Invalid request');
    const run = methods.get(asked.method);
    if (!run) throw new RpcError(-32601, 'Method not found');
    return { ...envelope, result: run(node, asked.params) };
  } catch (error) {
    if (!(error instanceof RpcError)) throw error;
    return { ...envelope, error: { code: error.code, message: error.message, data: error.data } };
  }
}

/** The keyed provider and the public endpoint, before the same chain. */
export const solanaRpc = service({
  name: 'solanaRpc',
  host: 'service',
  // Kept by endpoint and not by cluster, so a lag or a cut history holds for both clusters of that
  // endpoint.
  state: (): Nodes => ({ provider: { lag: 0, firstSlot: 0 }, public: { lag: 0, firstSlot: 0 } }),
  routes: {
    'POST /solana-rpc/provider/:cluster/': (call) => {
      if (!call.query.get('api-key')) throw new Refusal(401, 'missing api key');
      return answer(call, 'provider');
    },
    'POST /solana-rpc/public/:cluster/': (call) => answer(call, 'public'),
  },
  controls: {
    /** From now on this node is so many slots behind. */
    solanaLag: (call: Call<Nodes, z.input<typeof lagSchema>>) => {
      const { node, slots } = readBody(lagSchema, call);
      call.state[node].lag = slots;
      return {};
    },

    /** This node has only what has landed since that slot. */
    solanaHistory: (call: Call<Nodes, z.input<typeof historySchema>>) => {
      const { node, firstSlot } = readBody(historySchema, call);
      // Hides old entries from history lookups, but leaves accounts and blockhashes as they are. A
      // status within `STATUS_LIFE` is still given.
      call.state[node].firstSlot = firstSlot;
      return {};
    },
  },
  // Takes the first `method` in the raw text: `{"method":"getTransaction"}` gives
  // `getTransaction`, and text without one gives an empty end.
  pathEnd: (text) => /"method"\s*:\s*"(\w+)"/.exec(text)?.[1] ?? '',
});
