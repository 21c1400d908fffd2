import { Address } from '../address';
import { type Builder, beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import { type CurrencyCollection, type ExtraCurrency, loadCurrencies, storeCurrencies } from './currency';
import { loadStateInit, type StateInit, storeStateInit } from './stateInit';

export interface Message {
  info: MessageInfo;
  init: StateInit | null;
  body: Cell;
}

export type MessageInfo = InternalInfo | ExternalInInfo | ExternalOutInfo;

/** From contract to contract. */
export interface InternalInfo {
  type: 'internal';
  ihrDisabled: boolean;
  /** Send the money back when the receiver fails. */
  bounce: boolean;
  /** Came back from a receiver that failed. */
  bounced: boolean;
  /** Null in a message that its sender has not sent yet: the chain fills it in. */
  src: Address | null;
  dest: Address;
  value: CurrencyCollection;
  ihrFee: bigint;
  forwardFee: bigint;
  createdLt: bigint;
  /** Unix seconds. */
  createdAt: number;
}

/** From outside to a contract. */
export interface ExternalInInfo {
  type: 'external-in';
  src: ExternalAddress | null;
  dest: Address;
  importFee: bigint;
}

/** From a contract to whoever reads the chain. */
export interface ExternalOutInfo {
  type: 'external-out';
  src: Address | null;
  dest: ExternalAddress | null;
  createdLt: bigint;
  createdAt: number;
}

/** Any number of up to 511 bits. */
export interface ExternalAddress {
  value: bigint;
  bits: number;
}

export interface InternalMessage {
  to: Address;
  /** Nanotons. */
  value: bigint;
  /** True unless false is given. */
  bounce?: boolean | null;
  body?: Cell | null;
  init?: StateInit | null;
  extracurrency?: ExtraCurrency | null;
}

/** A message for a contract to send. */
export const internal = ({ to, value, bounce, body, init, extracurrency }: InternalMessage): Message => ({
  info: {
    type: 'internal',
    ihrDisabled: true,
    bounce: bounce ?? true,
    bounced: false,
    src: null,
    dest: to,
    value: { coins: value, extracurrency: extracurrency ?? {} },
    ihrFee: 0n,
    forwardFee: 0n,
    createdLt: 0n,
    createdAt: 0,
  },
  init: init ?? null,
  body: body ?? Cell.EMPTY,
});

/** A message from outside to a contract. */
export const external = ({
  to,
  init,
  body,
}: {
  to: Address;
  init?: StateInit | null;
  body?: Cell | null;
}): Message => ({
  info: { type: 'external-in', src: null, dest: to, importFee: 0n },
  init: init ?? null,
  body: body ?? Cell.EMPTY,
});

/** Writes a message as it stands on the chain. */
export const storeMessage =
  (message: Message) =>
  (builder: Builder): void => {
    checkSource(message.info);
    storeMessageRelaxed(message)(builder);
  };

/** Writes a message that may lack its source, as a contract hands it to the chain. */
export const storeMessageRelaxed =
  ({ info, init, body }: Message) =>
  (builder: Builder): void => {
    storeInfo(info, builder);
    builder.storeBit(init !== null);
    if (init !== null) {
      const cell = beginCell().storeWritable(storeStateInit(init)).endCell();
      // The bits that place the state and the body follow, and the body may need a reference.
      const fits = cell.bitLength + 2 <= builder.availableBits && cell.refs.length < builder.availableRefs;
      if (fits) builder.storeBit(0).storeSlice(cell.beginParse());
      else builder.storeBit(1).storeRef(cell);
    }
    const fits = body.bitLength < builder.availableBits && body.refs.length <= builder.availableRefs;
    if (fits && !body.isExotic) builder.storeBit(0).storeSlice(body.beginParse());
    else builder.storeBit(1).storeRef(body);
  };

/** Reads a message from the chain. */
export function loadMessage(slice: Slice): Message {
  const message = loadMessageRelaxed(slice);
  checkSource(message.info);
  return message;
}

/** Reads a message that may lack its source. */
export function loadMessageRelaxed(slice: Slice): Message {
  const info = loadInfo(slice);
  const init = slice.loadBit() ? loadStateInit(slice.loadBit() ? slice.loadRef().beginParse() : slice) : null;
  const body = slice.loadBit() ? slice.loadRef() : slice.asCell();
  return { info, init, body };
}

function checkSource(info: MessageInfo): void {
  if (info.type !== 'external-in' && info.src === null) throw new Error('The message has no source');
}

function storeInfo(info: MessageInfo, builder: Builder): void {
  switch (info.type) {
    case 'internal':
      builder.storeBit(0).storeBit(info.ihrDisabled).storeBit(info.bounce).storeBit(info.bounced);
      builder.storeAddress(info.src).storeAddress(info.dest).storeWritable(storeCurrencies(info.value));
      builder.storeCoins(info.ihrFee).storeCoins(info.forwardFee);
      builder.storeUint(info.createdLt, 64).storeUint(info.createdAt, 32);
      return;
    case 'external-in':
      builder.storeUint(2, 2).storeWritable(storeExternalAddress(info.src));
      builder.storeAddress(info.dest).storeCoins(info.importFee);
      return;
    case 'external-out':
      builder.storeUint(3, 2).storeAddress(info.src).storeWritable(storeExternalAddress(info.dest));
      builder.storeUint(info.createdLt, 64).storeUint(info.createdAt, 32);
  }
}

function loadInfo(slice: Slice): MessageInfo {
  if (!slice.loadBit()) {
    return {
      type: 'internal',
      ihrDisabled: slice.loadBit(),
      bounce: slice.loadBit(),
      bounced: slice.loadBit(),
      src: loadParty(slice),
      dest: loadParty(slice) ?? noDestination(),
      value: loadCurrencies(slice),
      ihrFee: slice.loadCoins(),
      forwardFee: slice.loadCoins(),
      createdLt: slice.loadUintBig(64),
      createdAt: slice.loadUint(32),
    };
  }
  if (!slice.loadBit()) {
    return {
      type: 'external-in',
      src: loadExternalAddress(slice),
      dest: loadParty(slice) ?? noDestination(),
      importFee: slice.loadCoins(),
    };
  }
  return {
    type: 'external-out',
    src: loadParty(slice),
    dest: loadExternalAddress(slice),
    createdLt: slice.loadUintBig(64),
    createdAt: slice.loadUint(32),
  };
}

/** An address of a header. Anybody may send to an anycast address: it stands for the one that begins with its prefix. */
function loadParty(slice: Slice): Address | null {
  if (slice.preloadUint(2) !== 0b10 || slice.preloadUint(3) !== 0b101) return slice.loadMaybeAddress();
  const depth = slice.skip(3).loadUint(5);
  const hash = new Uint8Array(32);
  slice.copyTo(hash, 0, depth);
  const workchain = slice.loadInt(8);
  slice.skip(depth).copyTo(hash, depth, 256 - depth);
  return new Address(workchain, hash);
}

function noDestination(): never {
  throw new Error('Address is missing');
}

const storeExternalAddress =
  (address: ExternalAddress | null) =>
  (builder: Builder): void => {
    if (address === null) builder.storeUint(0, 2);
    else builder.storeUint(1, 2).storeUint(address.bits, 9).storeUint(address.value, address.bits);
  };

function loadExternalAddress(slice: Slice): ExternalAddress | null {
  const kind = slice.loadUint(2);
  if (kind === 0) return null;
  if (kind !== 1) throw new Error('Not an external address');
  const bits = slice.loadUint(9);
  return { bits, value: slice.loadUintBig(bits) };
}
