import { abs } from '@/core/money/amounts';
import { Cell } from '@/ton/cell/Cell';
import { NEGLIGIBLE } from '@/ton/contracts/jettonTransfer';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { addressKey } from '../cache/addressKey';
import type { JettonMasterState } from '../jettons/masterState';
import type { Operation } from '../transfers/resolveOperation';
import { type FormatContext, heldJetton, isLiquidPool, messagesOf, type PreparedMessage } from './prepareMessages';
import type { StoredMessage, StoredTransaction } from './transactionRecords';

/** What a row or a preview shows: a whole transaction, or what one receiver of a batch got. */
export interface TonTransaction {
  /** Logical time, "_" and hash. The messages of a batch share it. */
  id: string;
  base: StoredTransaction;
  lt: string;
  hash: string;
  outMessagesCount: number;
  outMessages: StoredMessage[];
  /** The one that it shows of several. */
  message?: PreparedMessage;
  /** There are several messages or receivers even without the relay's fee. */
  isBatch: boolean;
  /** What a relay delivers is sent as well, though the wallet received the order. */
  isOutgoing: boolean;
  status: StoredTransaction['parsed']['status'];
  /** What it did, in the words that it is shown by. */
  operation: Operation;
  /** Tokens only if the owner holds that jetton: anybody can write a notice of tokens. `amount` has no sign. */
  item: { kind: 'ton' | 'token'; amount: bigint };
  /** The nanotons that go the same way beside tokens. */
  coins?: bigint | null;
  /** Who stands at the other end of `item`, as the record writes it. */
  counterparty: string;
  /** Only a notice of tokens that aren't verified names the counterparty, and their maker can name anybody. */
  isClaimed: boolean;
  /** The counterparty's address passes for one that the user knows better. */
  isImpostor?: boolean;
  /** Follows the amount: a blank and the unit. Empty for tokens without a symbol. */
  symbolText: string;
  /** The tokens imitate well-known ones: " • SCAM" follows the unit. */
  isScam: boolean;
  /** Both are absent unless `item` is tokens of a known jetton. */
  jettonMaster?: JettonMasterState;
  jettonDecimals?: number;
}

/** The service doesn't know which payouts answer a request. */
function operationOf({ parsed, operation }: StoredTransaction): Operation {
  const isPayout = parsed.kind === 'in' && operation.op?.res === 'known.withdrawAll';
  return isPayout ? { ...operation, op: { res: 'known.withdrawCompleted' } } : operation;
}

function jettonOf({ parsed }: StoredTransaction, context: FormatContext, sent?: PreparedMessage) {
  if (!sent) return heldJetton(parsed.resolvedAddress, context);
  return sent.jettonMaster ? context.jettons[addressKey(sent.address, context.network)] : undefined;
}

/** What came with tokens and stayed, unless it is small change. */
function coinsBeside({ parsed }: StoredTransaction): bigint | null {
  const coins = abs(parsed.amount);
  return parsed.status === 'success' && coins > NEGLIGIBLE ? coins : null;
}

function format(base: StoredTransaction, context: FormatContext, isBatch: boolean, sent?: PreparedMessage) {
  const message = isBatch || base.parsed.kind === 'in' ? sent : undefined;
  const operation = sent?.operation ?? operationOf(base);
  const { address, items } = operation;
  const first = items[0]!;
  const jetton = first.kind === 'token' ? jettonOf(base, context, sent) : undefined;
  const { kind, amount } = first.kind === 'token' && !jetton ? (items[1] ?? first) : first;
  const symbol = kind === 'ton' ? 'REZA' : jetton?.master.symbol;
  const { lt, hash, outMessagesCount, outMessages } = base;
  const isOutgoing = !!sent || base.parsed.kind === 'out';
  const hasCome = !isOutgoing && !!jetton;
  return {
    id: `${lt}_${hash}`,
    base,
    lt,
    hash,
    outMessagesCount,
    outMessages,
    message,
    isBatch,
    isOutgoing,
    // A new wallet sends back the coins of a notice. The tokens are in its jetton wallet by then.
    status: hasCome ? 'success' : base.parsed.status,
    operation,
    item: { kind, amount: abs(amount) },
    coins: hasCome ? coinsBeside(base) : kind === 'token' ? sent?.amount : undefined,
    counterparty: sent || kind === 'token' ? address : base.parsed.resolvedAddress,
    isClaimed: !isOutgoing && kind === 'token' && !jetton?.isVerified,
    symbolText: symbol ? ` ${symbol}` : '',
    isScam: jetton?.isScam ?? false,
    jettonMaster: jetton?.master,
    jettonDecimals: jetton && (jetton.master.decimals ?? 9),
  } satisfies TonTransaction;
}

/** What came in and was refused leaves again, and nobody sent it. */
export function isRefusal({ body }: StoredMessage): boolean {
  try {
    return Cell.fromBase64(body).beginParse().loadUint(31) === 2 ** 31 - 1;
  } catch {
    return false;
  }
}

/** What a transaction sent beside payments to the relay, by receivers. Empty for the usual one, whose entry says it all. */
function sentBy(base: StoredTransaction, context: FormatContext) {
  const { parsed, outMessages, outMessagesCount: count } = base;
  const party = parsed.resolvedAddress;
  // The service doesn't know what a jetton wallet or the pool is to do, nor that a relay or a plugin can have the wallet send.
  const isOrder =
    parsed.kind === 'in'
      ? !outMessages.every(isRefusal)
      : !!heldJetton(party, context) || isLiquidPool(party, context.network);
  const prepared = count > 1 || (count === 1 && isOrder) ? messagesOf(base, context) : [];
  const messages = prepared.filter(({ type }) => type === 'message');
  const isWhole = prepared.filter(({ isRest }) => !isRest).length === count;
  return { messages, isBatch: count > 1 ? !isWhole || messages.length !== 1 : messages.length > 1 };
}

/** A transaction as a whole. Beside payments to the relay, a single message is all that it did. */
export function formatTransaction(base: StoredTransaction, context: FormatContext): TonTransaction {
  const { messages, isBatch } = sentBy(base, context);
  return format(base, context, isBatch, isBatch ? undefined : messages[0]);
}

const ofAnyContext = new WeakMap<StoredTransaction, TonTransaction[]>();
const byContext = new WeakMap<FormatContext, typeof ofAnyContext>();

function itemsOf(base: StoredTransaction, context: FormatContext): TonTransaction[] {
  const isSingle = base.outMessagesCount <= 1;
  if (!byContext.has(context)) byContext.set(context, new WeakMap());
  const isOfAny = isSingle && base.operation.items[0]!.kind === 'ton' && base.parsed.body?.type !== 'payload';
  const kept = isOfAny ? ofAnyContext : byContext.get(context)!;
  const known = kept.get(base);
  if (known) return known;
  const { messages, isBatch } = sentBy(base, context);
  const items =
    isSingle && messages.length === 0
      ? [format(base, context, false)]
      : messages.map((message) => format(base, context, isBatch, message));
  kept.set(base, items);
  return items;
}

/**
 * The rows of transactions: one each, and for a batch one for each message but the relay's fee. The same entry gives the
 * same objects for as long as what they depend on stays, so that their rows aren't drawn again.
 */
export const formatTransactions = (entries: readonly StoredTransaction[], context: FormatContext): TonTransaction[] =>
  entries.flatMap((base) => itemsOf(base, context));

/** The extra currencies that came in or went out, added up. Null when there is no message that could carry any. */
export function extraCurrencyFromTransaction({
  base,
  message,
}: Pick<TonTransaction, 'base' | 'message'>): ExtraCurrency | null {
  const isShown = (_: StoredMessage, index: number) => !message || (index === message.index && !message.isRest);
  const sent = base.outMessages.filter(isShown);
  const { kind, status } = base.parsed;
  // What the wallet has refused went back.
  const received = status === 'failed' ? [] : [base.inMessage];
  const messages = kind === 'in' && !message ? received : sent;
  const carried = messages.flatMap((message) => (message?.info.type === 'internal' ? [message.info] : []));
  if (carried.length === 0) return null;
  const sums: Record<number, bigint> = {};
  for (const [id, amount] of carried.flatMap(({ extraCurrency = {} }) => Object.entries(extraCurrency))) {
    sums[Number(id)] = (sums[Number(id)] ?? 0n) + BigInt(amount);
  }
  return sums;
}
