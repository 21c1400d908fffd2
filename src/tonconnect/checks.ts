/*
 * Decides whether a TON Connect request can be shown to the user, and turns a transfer into typed
 * messages. The input is `unknown` throughout, and each rule either passes or yields a `Refusal`,
 * the first of which ends the check. The `checkTonconnect...` functions only judge a request,
 * while `readTransfer` and `readSignData` also hold it against the wallet's address and return
 * what is to be signed or sent. Refusals are returned, not thrown: errors raised by the parsers
 * are caught here and kept as `fault`.
 */
import { Address, parseAddress } from '@/ton/address';
import { fromBase64 } from '@/ton/bytes';
import { Cell } from '@/ton/cell/Cell';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { chainOf, type SignDataPayload } from './protocol';

// Apps may match the texts, so they and the order of the rules stay as they are.

/** Why a request is answered with "bad request". */
export class Refusal {
  constructor(
    /** For the app. */
    readonly message: string,
    /** For the user, who is told nothing without one. "malformed" quotes the message. */
    readonly notice?: 'malformed' | 'wrongNetwork' | 'invalidFrom' | 'wrongFrom' | 'invalidRequest' | 'expired',
    /** For the error log. */
    readonly fault?: { place: string; error: unknown },
  ) {}
}

/** The wallet that a request is meant for. */
export interface AskedWallet {
  address: Address;
  isTestnet: boolean;
  /** As announced to the app. */
  maxMessages: number;
}

export interface RequestedMessage {
  /**
   * The address as the app wrote it, not parsed.
   */
  target: string;
  /**
   * Nanotons, from 0 up to 2^120 - 1.
   */
  amount: bigint;
  amountAll: false;
  /**
   * Null if the app left it out or gave null or an empty text; the same goes for `stateInit`.
   */
  payload: Cell | null;
  stateInit: Cell | null;
  extraCurrency?: ExtraCurrency;
}

export interface RequestedTransfer {
  messages: RequestedMessage[];
  /**
   * Whole Unix seconds; missing if the request sets no limit or gives 0.
   */
  validUntil?: number;
}

type Members = Partial<Record<string, unknown>>;

const isRecord = (value: unknown): value is Members =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
/**
 * Anything but a plain record becomes an empty one, so destructuring can't throw and the rules for
 * missing members apply.
 */
export const membersOf = (value: unknown): Members => (isRecord(value) ? value : {});
/**
 * 0 and `false` count as given, so a `from` of 0 is refused rather than skipped.
 */
const isGiven = (value: unknown) => value !== undefined && value !== null && value !== '';
const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';
const malformed = (message: string, fault?: Refusal['fault']) => new Refusal(message, 'malformed', fault);
/**
 * `validUntil` is in seconds and `now` in milliseconds. The second named is still valid:
 * 1_790_000_000 has not passed at 1_790_000_000_999. A value of 0 sets no limit.
 */
const hasPassed = (validUntil: unknown, now: number) =>
  typeof validUntil === 'number' && !!validUntil && validUntil < Math.floor(now / 1000);

/** What is wrong with a transfer as it arrives, at `now` in milliseconds. */
export function checkTonconnectTxRequest(params: unknown, wallet: AskedWallet, now: number): Refusal | null {
  const { messages, valid_until, network } = membersOf(params);
  if (!Array.isArray(messages) || messages.length > wallet.maxMessages) return malformed('Bad request');
  // The deadline's type and the network are judged after the first message, so a bad amount there
  // is reported before a wrong network, but a fault in the second message after it. An empty list
  // skips the loop and is refused at the end, once the deadline has been checked.
  for (const message of messages) {
    const refusal = checkMessage(membersOf(message));
    if (refusal) return refusal;
    if (valid_until !== undefined && typeof valid_until !== 'number') return malformed('Invalid valid until');
    if (isOtherChain(network, wallet)) return malformed('Invalid selected network');
  }
  if (hasPassed(valid_until, now)) return new Refusal('Request timed out');
  return messages.length === 0 ? new Refusal('No messages') : null;
}

function checkMessage({ amount, address, payload, stateInit }: Members): Refusal | null {
  if (readUnits(amount, COIN_BITS) === null) return malformed('Invalid amount');
  // Needed before `unlessRead`, which lets a missing value pass. That suits `payload` and
  // `stateInit`, which are optional.
  if (!isGiven(address)) return malformed('Bad request');
  const place = 'checkTonconnectTxRequest';
  return (
    unlessRead(address, Address.parseFriendly, 'Invalid address', `${place}:parseAddress`) ??
    unlessRead(payload, Cell.fromBase64, 'Invalid payload', `${place}:parsePayload`) ??
    unlessRead(stateInit, Cell.fromBase64, 'Invalid state init', `${place}:parseStateInit`)
  );
}

/** What is wrong with data to sign as it arrives. */
export function checkTonconnectSignRequest(params: unknown): Refusal | null {
  if (!isRecord(params)) return malformed('Invalid params');
  const { type, text, bytes, schema, cell } = params;
  const place = 'checkTonconnectSignRequest';
  switch (type) {
    case 'text':
      return isText(text) ? null : malformed('Invalid text content');
    case 'binary':
      // An empty text has to be caught here, since `unlessRead` would take it as not given.
      if (!isText(bytes)) return malformed('Invalid binary content');
      return unlessRead(bytes, fromBase64, 'Invalid base64 binary content', `${place}:parseBase64Binary`);
    case 'cell':
      if (!isText(schema)) return malformed('Invalid cell schema');
      if (!isText(cell)) return malformed('Invalid cell data');
      return unlessRead(cell, Cell.fromBase64, 'Invalid cell format', `${place}:parseCellFormat`);
    default:
      return malformed('Invalid sign data type');
  }
}

/** The checks of the moment in which a transfer is opened, and then what it asks for. */
export function readTransfer(params: unknown, wallet: AskedWallet, now: number): RequestedTransfer | Refusal {
  const { messages, valid_until, network, from } = membersOf(params);
  // Null means that `messages` is no array. It differs from an empty list: null goes on to the
  // sender check and is refused as "Bad request" after it.
  const list = Array.isArray(messages) ? messages.map(membersOf) : null;
  const refusal =
    checkNetwork(network, wallet) ??
    (list?.length === 0 ? new Refusal('No messages', 'invalidRequest') : checkFrom(from, wallet));
  if (refusal) return refusal;
  if (!list?.every(({ address, amount }) => isText(address) && isText(amount))) {
    return new Refusal('Bad request', 'invalidRequest');
  }
  // Checked again because time may have run out between the arrival of the request and its
  // opening.
  if (hasPassed(valid_until, now)) return new Refusal('Request expired', 'expired');
  try {
    const validUntil = typeof valid_until === 'number' && valid_until ? Math.floor(valid_until) : undefined;
    // One message that can't be read refuses the whole transfer; none is left out silently.
    return { messages: list.map(readMessage), validUntil };
  } catch (error) {
    const fault = { place: 'usePrepareConnectRequest:parseMessage', error };
    return new Refusal('Failed to parse message', 'invalidRequest', fault);
  }
}

/** The same for data to sign. It stays the very record that came, since the app's server rebuilds the signed bytes. */
export function readSignData(params: unknown, wallet: AskedWallet): { payload: SignDataPayload } | Refusal {
  const { network, from } = membersOf(params);
  const unfit = checkTonconnectSignRequest(params);
  // Text and fault stay the same, but the notice changes from "malformed" to "invalidRequest".
  if (unfit) return new Refusal(unfit.message, 'invalidRequest', unfit.fault);
  return checkNetwork(network, wallet) ?? checkFrom(from, wallet) ?? { payload: params as SignDataPayload };
}

/**
 * A request that names no network is taken to mean the wallet's own.
 */
const isOtherChain = (network: unknown, { isTestnet }: AskedWallet) =>
  isGiven(network) && network !== chainOf(isTestnet);

const checkNetwork = (network: unknown, wallet: AskedWallet) =>
  isOtherChain(network, wallet) ? new Refusal('Invalid network', 'wrongNetwork') : null;

function checkFrom(from: unknown, wallet: AskedWallet): Refusal | null {
  if (!isGiven(from)) return null;
  // The app gets the same text in both cases. The user's notice tells an address of another wallet
  // from one that can't be read.
  const address = isText(from) ? parseAddress(from) : null;
  if (address?.equals(wallet.address)) return null;
  return new Refusal('Invalid from address', address ? 'wrongFrom' : 'invalidFrom');
}

/** Raises for what can't be sent as it is written. */
function readMessage({ address, amount, payload, stateInit, extra_currency }: Members): RequestedMessage {
  // `readTransfer` has only made sure that the amount is some text, so "1.5" gets this far and
  // raises here.
  const nanotons = readUnits(amount, COIN_BITS);
  if (nanotons === null) throw new Error('Invalid amount');
  const readCell = (value: unknown) => (isGiven(value) ? Cell.fromBase64(asText(value)) : null);
  const extraCurrency = readExtraCurrency(extra_currency);
  return {
    target: asText(address),
    amount: nanotons,
    amountAll: false,
    payload: readCell(payload),
    stateInit: readCell(stateInit),
    ...(extraCurrency && { extraCurrency }),
  };
}

/**
 * Null if nothing is given or all amounts are zero, so that the message carries no `extraCurrency`
 * member at all.
 */
function readExtraCurrency(value: unknown): ExtraCurrency | null {
  if (!isGiven(value)) return null;
  if (!isRecord(value)) throw new Error('Invalid extra currencies');
  const entries = Object.entries(value).map(([id, amount]) => {
    // Amounts may come as numbers, but only as safe integers, which are exact: 5 becomes "5". Any
    // other number reaches `readUnits` as it is and is refused for not being text.
    const units = readUnits(Number.isSafeInteger(amount) ? String(amount) : amount, EXTRA_CURRENCY_BITS);
    // "07" would take the place of "7".
    if (units === null || readUnits(id, CURRENCY_ID_BITS)?.toString() !== id) throw new Error('Invalid extra currency');
    return [Number(id), units] as const;
  });
  // Zero amounts are dropped only after they were checked, so a bad id is refused even with an
  // amount of 0.
  const carried = entries.filter(([, units]) => units > 0n);
  return carried.length > 0 ? Object.fromEntries(carried) : null;
}

const COIN_BITS = 120;
const EXTRA_CURRENCY_BITS = 248;
const CURRENCY_ID_BITS = 32;

/** Decimal digits that fit a field of the chain. `BigInt` alone would take "0x10", " 1" and "-1". */
function readUnits(text: unknown, bits: number): bigint | null {
  // The limit of 100 digits keeps huge texts away from `BigInt`. It cuts off no valid value, as
  // the widest field, 248 bits, needs 75 digits.
  if (typeof text !== 'string' || !/^\d{1,100}$/.test(text)) return null;
  const units = BigInt(text);
  // Whatever remains after the shift didn't fit. With 32 bits, 4294967295 leaves 0 and passes,
  // while 4294967296 leaves 1 and gives null.
  return units >> BigInt(bits) === 0n ? units : null;
}

function asText(value: unknown): string {
  if (typeof value !== 'string') throw new Error('Expected a text');
  return value;
}

/**
 * Runs `read` only to see whether it throws, and drops its result. A value that is given but isn't
 * text is refused in the same way, through `asText`.
 */
function unlessRead(value: unknown, read: (text: string) => unknown, message: string, place: string): Refusal | null {
  try {
    if (isGiven(value)) read(asText(value));
    return null;
  } catch (error) {
    return malformed(message, { place, error });
  }
}
