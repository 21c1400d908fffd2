/*
 * Turns a transaction cell into a plain record, seen from its own account: its messages, what it
 * moved, with whom, and how it ended. The incoming internal message decides the direction; without
 * one, the account counts as the sender and its outgoing internal messages are used. Bodies are
 * then tried as comments and as jetton messages to fill the summary. Amounts and logical times
 * become decimal strings, since JSON has no bigint.
 */
import type { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import type { Cell } from '@/ton/cell/Cell';
import { readComment } from '@/ton/comment';
import type { ExternalAddress, Message } from '@/ton/tlb/message';
import { loadTransaction, type Transaction } from '@/ton/tlb/transaction';

/**
 * Hex drops leading zeros, so the bit length must go along: the value 5 in 8 bits gives data '5'
 * and bits 8.
 */
const externalAddress = (address: ExternalAddress | null) =>
  address && { bits: address.bits, data: address.value.toString(16) };

function messageInfo(info: Message['info']) {
  if (info.type === 'external-in') {
    return {
      type: info.type,
      dest: info.dest.toString(),
      src: externalAddress(info.src),
      importFee: `${info.importFee}`,
    };
  }
  if (info.type === 'external-out') return { type: info.type, dest: externalAddress(info.dest) };
  // Only internal messages get this far, and their source is taken to be present.
  return {
    type: info.type,
    value: `${info.value.coins}`,
    dest: info.dest.toString(),
    src: info.src!.toString(),
    bounced: info.bounced,
    bounce: info.bounce,
    ihrDisabled: info.ihrDisabled,
    createdAt: info.createdAt,
    createdLt: `${info.createdLt}`,
    fwdFee: `${info.forwardFee}`,
    ihrFee: `${info.ihrFee}`,
  };
}

const parseMessage = ({ info, init, body }: Message) => ({
  body: body.toBase64(),
  info: messageInfo(info),
  init: init && {
    splitDepth: init.splitDepth ?? null,
    code: init.code?.toBase64() ?? null,
    data: init.data?.toBase64() ?? null,
    special: init.special ?? null,
  },
});

const SIGNED_V5 = 0x7369676e;
const JETTON_TRANSFER = 0x0f8a7ea5;
const JETTON_NOTIFICATION = 0x7362d09c;
const JETTON_EXCESSES = 0xd53276db;

/** The seqno in a signed wallet request. */
function readSeqno(body: Cell): number | null {
  const slice = body.beginParse();
  // Anything too short for a 512-bit signature and a 32-bit seqno has no seqno to read.
  if (slice.remainingBits < 512 + 32) return null;
  // In this layout the signature does not come first: 96 bits of opcode, wallet id and expiry
  // precede the seqno.
  if (slice.preloadUint(32) === SIGNED_V5) return slice.skip(96).loadUint(32);
  // The older layouts begin with the signature. With one message, a V3 body then has 32 + 32 + 32
  // + 8 = 104 bits and one reference; 104 - 8 = 96, so 64 bits are skipped. A V1 body has 32 + 8 =
  // 40, which leaves 32, and the seqno is read at once.
  slice.skip(512);
  // Since V3, the wallet's id and the time of expiry come first. Each message adds its send mode to the bits.
  if (slice.remainingBits - 8 * slice.remainingRefs >= 96) slice.skip(64);
  return slice.loadUint(32);
}

interface JettonBody {
  type: 'jetton::transfer' | 'jetton::transfer_notification' | 'jetton::excesses';
  amount?: bigint;
  /** The other side of the transfer. */
  address?: Address;
  comment?: string;
}

/**
 * Null means that the body is no jetton message known here. Bodies come from anyone, so one that
 * ends too early or does not parse also gives null instead of failing the whole transaction.
 */
function readJettonBody(body: Cell): JettonBody | null {
  try {
    const slice = body.beginParse();
    const op = slice.loadUint(32);
    slice.skip(64);
    if (op === JETTON_EXCESSES) return { type: 'jetton::excesses' };
    if (op !== JETTON_TRANSFER && op !== JETTON_NOTIFICATION) return null;
    const amount = slice.loadCoins();
    const address = slice.loadMaybeAddress() ?? undefined;
    // A transfer has three more fields before its payload: where the excess goes, a custom payload
    // and the forwarded amount. They must be read to reach the payload bit; a notification has
    // none of them.
    if (op === JETTON_TRANSFER) {
      slice.loadMaybeAddress();
      slice.loadMaybeRef();
      slice.loadCoins();
    }
    // The bit tells whether the payload stands in a reference or fills the rest of this slice.
    const payload = slice.loadBit() ? slice.loadRef() : slice.asCell();
    const type = op === JETTON_TRANSFER ? 'jetton::transfer' : 'jetton::transfer_notification';
    return { type, amount, address, comment: readComment(payload) ?? undefined };
  } catch {
    return null;
  }
}

function statusOf({ description, inMessage }: Transaction): 'success' | 'failed' {
  // Other kinds of transaction, such as ticks, are reported as successful without a look at their
  // phases.
  if (description.type !== 'generic') return 'success';
  // Money that stays counts as received, whatever became of the contract's run.
  if (inMessage?.info.type === 'internal') return description.bouncePhase?.type === 'ok' ? 'failed' : 'success';
  return description.aborted ? 'failed' : 'success';
}

function parseBody(body: Cell) {
  const comment = readComment(body);
  if (comment !== null) return { type: 'comment', comment };
  // A body may hold references and no bits, so both are counted before it is taken for empty.
  return body.bitLength + body.refs.length > 0 ? { type: 'payload', cell: body.toBase64() } : null;
}

/** What a transaction did, from the side of its account. */
export function parseTransaction(account: Address, cell: Cell) {
  const transaction = loadTransaction(cell.beginParse());
  const { inMessage, outMessages } = transaction;
  const isIncoming = inMessage?.info.type === 'internal';
  // External outgoing messages carry no coins and have no account as destination, so they are left
  // out of the sums.
  const sent = outMessages.flatMap(({ info, body }) => (info.type === 'internal' ? [{ info, body }] : []));
  const received = inMessage?.info.type === 'internal' ? { info: inMessage.info, body: inMessage.body } : null;
  // If several messages were sent, the first stands for all of them in the body, the destination
  // and the jetton details.
  const main = received ?? sent[0];
  const other = (received ? received.info.src : main?.info.dest) ?? account;
  // Received coins count as positive, without subtracting what was sent on. Otherwise the sent
  // amounts are added up and negated: 3 and 2 give -5, and nothing sent gives 0.
  const value = received?.info.value.coins ?? -sent.reduce((sum, { info }) => sum + info.value.coins, 0n);

  const body = main ? parseBody(main.body) : null;
  const jetton = main && readJettonBody(main.body);
  const coins = { kind: 'ton', amount: `${value}` };
  // An excesses message has no amount and so adds no token item. An amount of 7 becomes '7' when
  // it came in and '-7' when it went out.
  const tokens = jetton?.amount !== undefined && {
    kind: 'token',
    amount: `${isIncoming ? jetton.amount : -jetton.amount}`,
  };
  const comment = body?.comment ?? jetton?.comment;

  return {
    address: account.toString(),
    lt: `${transaction.lt}`,
    hash: toBase64(transaction.hash),
    prevTransaction: {
      lt: `${transaction.prevTransactionLt}`,
      hash: toBase64(transaction.prevTransactionHash),
    },
    time: transaction.now,
    outMessagesCount: outMessages.length,
    oldStatus: transaction.oldStatus,
    newStatus: transaction.endStatus,
    fees: `${transaction.totalFees.coins}`,
    update: {
      oldHash: toBase64(transaction.stateUpdate.oldHash),
      newHash: toBase64(transaction.stateUpdate.newHash),
    },
    inMessage: inMessage && parseMessage(inMessage),
    outMessages: outMessages.map(parseMessage),
    parsed: {
      seqno: inMessage?.info.type === 'external-in' ? readSeqno(inMessage.body) : null,
      body,
      status: statusOf(transaction),
      dest: main?.info.dest.toString() ?? null,
      kind: isIncoming ? 'in' : 'out',
      amount: `${value}`,
      resolvedAddress: other.toString(),
      bounced: received?.info.bounced ?? false,
      mentioned: [other, ...(jetton?.address ? [jetton.address] : [])].map((address) => address.toString()),
    },
    operation: {
      address: (jetton?.address ?? other).toString(),
      ...(comment !== undefined && { comment }),
      items: tokens ? [tokens, coins] : [coins],
      ...(jetton && { op: { type: jetton.type } }),
    },
  };
}
