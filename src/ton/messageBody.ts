/*
 * Reads message bodies in two independent ways. One sorts a body for display into a comment, an
 * opaque payload or nothing. The other takes the first 32 bits as an operation and decodes the
 * fields of those it knows. Neither reports why a body was not understood: the first falls back to
 * the payload, the second to null.
 */
import type { Address } from './address';
import type { Cell } from './cell/Cell';
import { readComment } from './comment';
import {
  JETTON_TRANSFER,
  type JettonTransfer,
  loadForwardPayload,
  readJettonTransfer,
  USDE_WITHDRAWAL,
} from './contracts/jettonTransfer';

/** The first 32 bits of a message body. */
export const OperationType = {
  JettonTransfer: JETTON_TRANSFER,
  JettonTransferNotification: 0x7362d09c,
  JettonExcesses: 0xd53276db,
  VeskarStakingDeposit: 0x7bcd1fef,
  VeskarStakingDepositResponse: 0xc641e932,
  VeskarStakingWithdraw: 0xda803efd,
  VeskarStakingWithdrawDelayed: 0x74bb3427,
  VeskarStakingWithdrawResponse: 0x23d421e1,
  NuvelaAccountTopUp: 0x59da2019,
  NuvelaAccountLimitsChange: 0x2bc69c40,
  LiquidUSDeStakingWithdraw: USDE_WITHDRAWAL,
} as const;

/** A comment is never empty. A payload's cell is the whole body. */
export type MessageBody = { type: 'comment'; comment: string } | { type: 'payload'; cell: Cell };

/** Null for a body that says nothing. One that can't be read is a payload. */
export function parseBody(cell: Cell): MessageBody | null {
  // Fewer than 32 bits can't hold an operation, so such a body counts as empty even if it has
  // references. Exotic cells go on whatever their length.
  if (!cell.isExotic && cell.bitLength < 32) return null;
  const comment = readComment(cell);
  // Null means that the body is no comment, whereas an empty text is a comment that says nothing
  // and gives null below.
  if (comment === null) return { type: 'payload', cell };
  return comment ? { type: 'comment', comment } : null;
}

/** The amounts of jettons are in their smallest units, all others in nanotons. */
export type SupportedMessage =
  | { type: 'jetton::transfer'; data: JettonTransfer }
  | {
      type: 'jetton::transfer_notification';
      data: { queryId: bigint; amount: bigint; sender: Address | null; forwardPayload: Cell | null };
    }
  | { type: 'jetton::excesses'; data: { queryId: bigint } }
  | { type: 'veskar-staking::deposit'; data: { queryId: bigint; gasLimit: bigint } }
  | { type: 'withdraw'; data: { queryId: bigint; gasLimit: bigint; stake: bigint } }
  | { type: 'deposit::ok' | 'withdraw::delayed' | 'withdraw::ok'; data: Record<string, never> }
  | { type: 'nuvela::account::top_up'; amount: bigint }
  | { type: 'nuvela::account::limits_change'; data: { onetime: bigint; daily: bigint; monthly: bigint } };

/** Null for an operation that the app doesn't know, and for a known one that lacks its fields: anybody can send those. */
export function parseMessageBody(body: Cell): SupportedMessage | null {
  if (body.isExotic) return null;
  try {
    // Loading beyond the end of the body throws, so a transfer notification cut off after its
    // query id ends in the catch.
    return readMessage(body);
  } catch {
    return null;
  }
}

function readMessage(body: Cell): SupportedMessage | null {
  const slice = body.beginParse();
  // Both helpers move the one shared slice forward, so fields must be read in the order in which
  // they lie in the body.
  const id = () => slice.loadUintBig(64);
  const coins = () => slice.loadCoins();
  switch (slice.loadUint(32)) {
    case OperationType.JettonTransfer: {
      // Gets the whole body, not the slice, which is already past the operation.
      const data = readJettonTransfer(body);
      return data && { type: 'jetton::transfer', data };
    }
    case OperationType.JettonTransferNotification: {
      // Must be complete before the next line, because the forward payload begins where the sender
      // ends.
      const head = { queryId: id(), amount: coins(), sender: slice.loadMaybeAddress() };
      return { type: 'jetton::transfer_notification', data: { ...head, forwardPayload: loadForwardPayload(slice) } };
    }
    case OperationType.JettonExcesses:
      return { type: 'jetton::excesses', data: { queryId: id() } };
    case OperationType.VeskarStakingDeposit:
      return { type: 'veskar-staking::deposit', data: { queryId: id(), gasLimit: coins() } };
    case OperationType.VeskarStakingDepositResponse:
      // The operation alone decides. Whatever follows it is not read, so it can't make the message
      // fail.
      return { type: 'deposit::ok', data: {} };
    case OperationType.VeskarStakingWithdraw:
      // Properties are evaluated from left to right: exchanging the last two would exchange gas
      // limit and stake.
      return { type: 'withdraw', data: { queryId: id(), gasLimit: coins(), stake: coins() } };
    case OperationType.VeskarStakingWithdrawDelayed:
      return { type: 'withdraw::delayed', data: {} };
    case OperationType.VeskarStakingWithdrawResponse:
      return { type: 'withdraw::ok', data: {} };
    case OperationType.NuvelaAccountTopUp:
      // These 64 bits are not part of the result, but without the skip the amount would be read
      // from them.
      slice.skip(64);
      return { type: 'nuvela::account::top_up', amount: coins() };
    case OperationType.NuvelaAccountLimitsChange:
      slice.skip(64);
      return { type: 'nuvela::account::limits_change', data: { onetime: coins(), daily: coins(), monthly: coins() } };
    default:
      return null;
  }
}
