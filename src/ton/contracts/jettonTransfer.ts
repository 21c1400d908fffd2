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

/** Nanotons. So much that goes on to the recipient is small change. */
export const NEGLIGIBLE = 10_000_000n;

/** Nanotons: more than a token transfer needs on its way. */
export const USUAL_GAS = 200_000_000n;
/** Nanotons: with less, a jetton wallet stops before it has done anything, and may send nothing back. */
export const LEAST_GAS = 5_000_000n;

/** A nanoton tells the recipient that tokens have come. It is no amount to speak of, and counts with what is left over. */
const NOTICE = 1n;

/** A message, as far as it decides who gets its coins. `Party` is whatever the caller knows of an address. */
export interface PaidMessage<Party extends { address: Address }> {
  /** Nanotons. */
  coins: bigint;
  /** Whose they are. Nobody gains what comes back there. */
  payer: Address;
  /** Where it goes, or whom a pool books it for. */
  target: Party;
  /** What it asks of the payer's jetton wallet or NFT, where it does. */
  asks?: Pick<JettonTransfer, 'responseDestination' | 'forwardTonAmount'> & {
    /** Gets the tokens or the NFT. Null for burnt tokens: they stand with `target`. */
    recipient: Party | null;
    /** `target` does with the coins as it is told. Any other contract may keep them all. */
    isReliable: boolean;
    /** Gets what is left over: the `responseDestination`, or else the contract in which it stays. Null for the payer. */
    rest: Party | null;
  };
}

export interface CoinGain<Party> {
  target: Party;
  /** Nanotons. */
  coins: bigint;
  /** Whom a contract that nobody vouches for is told to pass the coins on to. */
  meantFor?: Address;
}

interface Part<Party> extends CoinGain<Party> {
  /** "change" is gas if the whole order has little of it. */
  kind: 'gain' | 'change' | 'gas';
}

function partsOf<Party extends { address: Address }>(message: PaidMessage<Party>): Part<Party>[] {
  const { coins, payer, target, asks } = message;
  if (!asks) return [{ kind: 'gain', target, coins }];
  const { recipient, responseDestination, forwardTonAmount, isReliable, rest } = asks;
  const first = recipient ?? target;
  if (!isReliable) {
    const meantFor = responseDestination && !responseDestination.equals(payer) ? responseDestination : undefined;
    return [
      { kind: 'gain', target: first, coins: 0n },
      { kind: 'change', target, coins, meantFor },
    ];
  }
  const isCovered = forwardTonAmount <= coins;
  const asked = isCovered ? forwardTonAmount : coins;
  const forwarded = asked > NOTICE ? asked : 0n;
  const isPayer = (party: Party | null) => !party || party.address.equals(payer);
  const forwardedAs = forwarded > NEGLIGIBLE ? 'gain' : 'change';
  return [
    { kind: isPayer(first) ? 'gas' : forwardedAs, target: first, coins: forwarded },
    { kind: isPayer(rest) ? 'gas' : 'change', target: rest ?? target, coins: coins - forwarded },
  ];
}

/**
 * Who gets the coins of each message of one order. The first to gain is who gets the tokens or the NFT too, maybe without any
 * coins. The rest is gas: it pays for the way, comes back, or is small change.
 */
export function shareOut<Party extends { address: Address }>(
  messages: readonly PaidMessage<Party>[],
): { gains: CoinGain<Party>[]; gas: bigint }[] {
  const parts = messages.map(partsOf);
  const change = parts.flat().reduce((sum, { kind, coins }) => (kind === 'change' ? sum + coins : sum), 0n);
  const isGas = ({ kind }: Part<Party>) => kind === 'gas' || (kind === 'change' && change <= USUAL_GAS);
  return parts.map((ofMessage) => {
    const gains: CoinGain<Party>[] = [{ target: ofMessage[0]!.target, coins: 0n }];
    let gas = 0n;
    for (const part of ofMessage) {
      const { target, coins, meantFor } = part;
      const known = gains.find((gain) => gain.target.address.equals(target.address));
      if (isGas(part)) {
        gas += coins;
      } else if (known) {
        known.coins += coins;
        known.meantFor ??= meantFor;
      } else if (coins) {
        gains.push({ target, coins, meantFor });
      }
    }
    return { gains, gas };
  });
}
