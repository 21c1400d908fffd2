import type { Address } from '../address';
import { beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';

export const JETTON_TRANSFER = 0x0f8a7ea5;

/** What an owner asks of its jetton wallet to pass jettons on (TEP-74). */
export interface JettonTransfer {
  queryId: bigint;
  /** In the jetton's smallest units. */
  amount: bigint;
  /** The recipient's own wallet, not its jetton wallet. */
  destination: Address;
  /** Gets the TON that is left over. */
  responseDestination: Address | null;
  customPayload: Cell | null;
  /** Nanotons that go on to the recipient. With 0 it gets no notification, and so no forward payload. */
  forwardTonAmount: bigint;
  forwardPayload: Cell | null;
}

/** Some contracts take the same fields under an `operation` code of their own. */
export const jettonTransferBody = (transfer: JettonTransfer, operation = JETTON_TRANSFER): Cell =>
  beginCell()
    .storeUint(operation, 32)
    .storeUint(transfer.queryId, 64)
    .storeCoins(transfer.amount)
    .storeAddress(transfer.destination)
    .storeAddress(transfer.responseDestination)
    .storeMaybeRef(transfer.customPayload)
    .storeCoins(transfer.forwardTonAmount)
    .storeMaybeRef(transfer.forwardPayload)
    .endCell();

/** The last field of a transfer and of its notification: in a reference, or in the rest of the cell. Null when empty. */
export function loadForwardPayload(slice: Slice): Cell | null {
  if (slice.remainingBits === 0) return null;
  if (slice.loadBit()) return slice.loadRef();
  return slice.remainingBits + slice.remainingRefs > 0 ? slice.asCell() : null;
}

/** Whether a body begins as a transfer does. Jetton wallets carry out some that `readJettonTransfer` can't read. */
export const asksForJettonTransfer = (body: Cell): boolean =>
  !body.isExotic && body.bitLength >= 32 && body.beginParse().loadUint(32) === JETTON_TRANSFER;

/** Null for any other body, and for one that is cut off. */
export function readJettonTransfer(body: Cell): JettonTransfer | null {
  try {
    const slice = body.beginParse();
    if (slice.loadUint(32) !== JETTON_TRANSFER) return null;
    return {
      queryId: slice.loadUintBig(64),
      amount: slice.loadCoins(),
      destination: slice.loadAddress(),
      responseDestination: slice.loadMaybeAddress(),
      customPayload: slice.loadMaybeRef(),
      forwardTonAmount: slice.loadCoins(),
      forwardPayload: loadForwardPayload(slice),
    };
  } catch {
    return null;
  }
}
