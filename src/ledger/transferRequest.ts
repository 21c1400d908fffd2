import { concatBytes } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import * as field from './fields';
import type { LedgerTransfer } from './LedgerClient.types';
import { type LedgerOrderPayload, resolveLedgerPayload } from './payload';

const WALLET_ID = 698983191;
const MAX_COMMENT = 120;

/** What the device is sent. It builds `orderOf` from this, and signs that. */
export function transferRequest(transfer: LedgerTransfer): Uint8Array {
  const { seqno, timeout, amount, to, bounce, sendMode, stateInit, payload } = transfer;
  return concatBytes(
    field.uint(0, 1), // the form with the usual wallet id
    field.uint(seqno, 4),
    field.uint(timeout, 4),
    field.amount(amount),
    field.address(to),
    field.flag(bounce),
    field.uint(sendMode, 1),
    field.optional(stateInit, field.reference),
    field.optional(payload && resolveLedgerPayload(payload), field.reference),
    field.optional(payload && hintOf(payload), (hint) => hint),
  );
}

/** Whether the device can show only the hash of the body, which its owner has to allow in its settings. */
export const isBlind = (payload: LedgerOrderPayload | null | undefined): boolean => !!payload && !hintOf(payload);

/** Tells the device what is in the body. It builds the body from that, so a hint can't lie. */
function hintOf(payload: LedgerOrderPayload): Uint8Array | null {
  const hint = (kind: number, ...fields: Uint8Array[]) =>
    concatBytes(field.uint(kind, 4), field.counted(concatBytes(...fields), 2));

  if (payload.type === 'unsafe') return null;
  if (payload.type === 'comment') {
    return field.isPrintable(payload.text, MAX_COMMENT) ? hint(0, field.text(payload.text)) : null;
  }
  return hint(
    1,
    field.optional(payload.queryId, (id) => field.uint(id, 8)),
    field.amount(payload.amount),
    field.address(payload.destination),
    field.address(payload.responseDestination),
    field.optional(payload.customPayload, field.reference),
    field.amount(payload.forwardAmount),
    field.optional(payload.forwardPayload, field.reference),
  );
}

/** The internal message as the device writes it: state and body are references, however small. */
export function messageOf({ to, amount, bounce, stateInit, payload }: LedgerTransfer): Cell {
  const message = beginCell().storeUint(0b01, 2).storeBit(bounce).storeBit(0);
  // Extra currencies, both fees and both times are zeros.
  message.storeAddress(null).storeAddress(to).storeCoins(amount).storeUint(0n, 105);
  if (stateInit) message.storeUint(0b11, 2).storeRef(stateInit);
  else message.storeBit(0);
  return message.storeMaybeRef(payload ? resolveLedgerPayload(payload) : null).endCell();
}

/** The cell whose hash is signed. Unlike a software wallet's, it keeps its expiry at sequence number 0. */
export const orderOf = (transfer: LedgerTransfer): Cell =>
  beginCell()
    .storeUint(WALLET_ID, 32)
    .storeUint(transfer.timeout, 32)
    .storeUint(transfer.seqno, 32)
    .storeUint(0, 8)
    .storeUint(transfer.sendMode, 8)
    .storeRef(messageOf(transfer))
    .endCell();

/** The body of the wallet's external message. Without a signature it has its true size, for estimates. */
export const signedBody = (order: Cell, signature: Uint8Array = new Uint8Array(64)): Cell =>
  beginCell().storeBytes(signature).storeSlice(order.beginParse()).endCell();
