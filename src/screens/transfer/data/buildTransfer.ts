import type { OrderMessage } from '@/navigation/params/transfer';
import type { SignedTransfer } from '@/sync/transfers/createOpenTransfers';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import type { WrittenMessage } from '@/ton/messageFees';
import { external, internal, type Message, storeMessage } from '@/ton/tlb/message';
import { loadStateInit } from '@/ton/tlb/stateInit';
import { NO_KEY } from '@/ton/wallets/transfer';
import type { WalletContract } from '@/ton/wallets/WalletContract';

/** Seconds for which a signed transfer is valid. */
const VALIDITY = 300;
/** What nodes take from outside at the most. */
const MAX_BYTES = 65_535;
const MAX_DEPTH = 511;

export const SendMode = {
  /** Fees are paid apart from the amounts, and a message that fails doesn't hold up the others. */
  Usual: 3,
  /** Extra currencies go along. */
  WholeBalance: 128,
} as const;

/** An order's message. Whether it bounces changes no fee, so estimates needn't say. */
export type DraftMessage = OrderMessage & { bounce?: boolean };

/** What is to be sent, before it is known when. */
export interface TransferDraft {
  wallet: WalletContract;
  /** They leave in this order. */
  messages: readonly DraftMessage[];
  /** The comment of a single message that has no payload. */
  text?: string | null;
  /** The relay delivers it and pays for the gas. */
  viaRelay?: boolean;
}

export interface BuiltTransfer extends SignedTransfer {
  messages: WrittenMessage[];
  sendMode: number;
}

interface Signing {
  seqno: number;
  /** Unix seconds: see `transferTimeout`. It changes no fee. */
  timeout?: number;
  /** Without it the transfer has its true size and can't be sent: for estimates. */
  secretKey?: Uint8Array;
}

/** Counted from the node's `now`, since the phone's clock may be wrong. */
export const transferTimeout = (now: number, validUntil?: number): number =>
  Math.min(validUntil || Number.POSITIVE_INFINITY, Math.ceil(now) + VALIDITY);

/**
 * Makes the transfer for estimates and for signing alike, so that the two can't differ. Raises for a draft that the
 * wallet can't send: no messages, too many, an unreadable target or state, an amount that is none.
 */
export function buildTransfer(
  { wallet, messages: drafted, text, viaRelay = false }: TransferDraft,
  { seqno, timeout = 1, secretKey = NO_KEY }: Signing,
): BuiltTransfer {
  const [first] = drafted;
  if (!first) throw new Error('A transfer needs a message');
  const isSingle = drafted.length === 1;
  const comment = isSingle && text ? commentBody(text) : null;
  const messages = drafted.map((message) => internalMessage(message, comment));
  const sendsAll = isSingle && first.amountAll;
  const sendMode = sendsAll ? SendMode.WholeBalance : SendMode.Usual;

  const authType = viaRelay ? 'internal' : 'external';
  // The first one, too: older wallets of the key would take it as often as anybody posts it, and pay for that.
  const terms = { seqno, timeout, expires: true };
  const body = wallet.signTransfer({ ...terms, secretKey, sendMode, messages, authType });
  return {
    wallet,
    body,
    external: externalMessage(wallet, seqno, body),
    seqno,
    expiry: wallet.expiryOf(terms),
    messageCount: messages.length,
    viaRelay,
    messages,
    sendMode,
  };
}

/** The first one brings the wallet its code. */
export function externalMessage(wallet: WalletContract, seqno: number, body: Cell): Cell {
  const message = external({ to: wallet.address, init: seqno === 0 ? wallet.init : null, body });
  return beginCell().storeWritable(storeMessage(message)).endCell();
}

/** No node would take it. */
export const isTooLarge = (transfer: Pick<BuiltTransfer, 'external'>): boolean =>
  transfer.external.depth() > MAX_DEPTH || transfer.external.toBoc().length > MAX_BYTES;

const internalMessage = (message: DraftMessage, comment: Cell | null): Message =>
  internal({
    to: Address.parse(message.target),
    value: message.amount,
    bounce: message.bounce ?? true,
    body: message.payload ?? comment,
    init: message.stateInit && loadStateInit(message.stateInit.beginParse()),
    extracurrency: message.extraCurrency,
  });
