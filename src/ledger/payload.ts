/*
 * Turns a transfer's payload into its body cell. The request and the signed order both take the
 * body from here, so a change alters the hash in both.
 */
import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';

export type LedgerOrderPayload =
  | { type: 'comment'; text: string }
  | { type: 'unsafe'; message: Cell }
  | {
      type: 'jetton-transfer';
      queryId: bigint | null;
      amount: bigint;
      /** The recipient's own wallet. */
      destination: Address;
      /** Gets the TON that is left over. */
      responseDestination: Address;
      customPayload: Cell | null;
      forwardAmount: bigint;
      forwardPayload: Cell | null;
      knownJetton: null;
    };

/** The body that the hardware wallet makes of a payload. */
export function resolveLedgerPayload(payload: LedgerOrderPayload): Cell {
  switch (payload.type) {
    case 'comment':
      return commentBody(payload.text);
    case 'jetton-transfer':
      // The later keys win over the spread. A null `queryId` becomes 0 in the body, while the hint
      // still tells null from 0 by its flag byte.
      return jettonTransferBody({
        ...payload,
        queryId: payload.queryId ?? 0n,
        forwardTonAmount: payload.forwardAmount,
      });
    case 'unsafe':
      return payload.message;
    default:
      throw new Error('Unsupported ledger payload');
  }
}
