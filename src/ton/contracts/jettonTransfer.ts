import type { Address } from '../address';
import { beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';

export const JETTON_TRANSFER = 0x0f8a7ea5;
const JETTON_BURN = 0x595f07bc;
/** To a tsUSDe wallet, with the fields of a transfer: pays out what its time lock held. */
export const USDE_WITHDRAWAL = 0xd750cec9;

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

const loadTransfer = (slice: Slice): JettonTransfer => ({
  queryId: slice.loadUintBig(64),
  amount: slice.loadCoins(),
  destination: slice.loadAddress(),
  responseDestination: slice.loadMaybeAddress(),
  customPayload: slice.loadMaybeRef(),
  forwardTonAmount: slice.loadCoins(),
  forwardPayload: loadForwardPayload(slice),
});

/** Null for any other body, and for one that is cut off. */
export function readJettonTransfer(body: Cell): JettonTransfer | null {
  try {
    const slice = body.beginParse();
    return slice.loadUint(32) === JETTON_TRANSFER ? loadTransfer(slice) : null;
  } catch {
    return null;
  }
}

/** What a jetton wallet gives away at its owner's word. */
export type JettonSpending =
  | ({ kind: 'transfer' | 'usdeWithdrawal' } & JettonTransfer)
  /** Nobody gets what is burnt. */
  | ({ kind: 'burn'; destination: null } & Omit<JettonTransfer, 'destination'>);

/**
 * Null for a body that takes no jettons. Raises for one that asks for them and can't be read: a jetton wallet may carry it
 * out all the same.
 */
export function readJettonSpending(body: Cell): JettonSpending | null {
  if (body.isExotic || body.bitLength < 32) return null;
  const slice = body.beginParse();
  switch (slice.loadUint(32)) {
    case JETTON_TRANSFER:
      return { kind: 'transfer', ...loadTransfer(slice) };
    case USDE_WITHDRAWAL:
      return { kind: 'usdeWithdrawal', ...loadTransfer(slice) };
    case JETTON_BURN:
      return {
        kind: 'burn',
        queryId: slice.loadUintBig(64),
        amount: slice.loadCoins(),
        destination: null,
        responseDestination: slice.loadMaybeAddress(),
        // Many leave it out altogether. What it says changes neither the amount nor who gets the rest.
        customPayload: slice.remainingBits && slice.remainingRefs ? slice.loadMaybeRef() : null,
        forwardTonAmount: 0n,
        forwardPayload: null,
      };
    default:
      return null;
  }
}

/** Nanotons. Most transfers pass one on, to be noticed. */
const NEGLIGIBLE = 10_000_000n;

/**
 * How many of the nanotons `attached` to such a body others keep. The rest is its gas: it pays for the way, and what isn't
 * used comes back to the `owner`.
 */
export function coinsGivenAway(
  { destination, responseDestination, forwardTonAmount }: JettonSpending,
  attached: bigint,
  owner: Address,
): bigint {
  const forwarded = destination?.equals(owner) ? 0n : forwardTonAmount;
  const given = responseDestination?.equals(owner) && forwarded < attached ? forwarded : attached;
  return given > NEGLIGIBLE ? given : 0n;
}
