import { type Builder, beginCell } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import { sign } from '../keys/sign';
import { type Message, storeMessageRelaxed } from '../tlb/message';

/** Signs the hash of a request elsewhere and resolves to the 64-byte signature. */
export type Signer = (request: Cell) => Promise<Uint8Array>;

export type WithSecretKey = { secretKey: Uint8Array };
/** Stands for the key in an estimate. The request gets a signature of zeros, which has the true size and takes no time. */
export const NO_KEY: Uint8Array = new Uint8Array(64);
export type WithSigner = { secretKey?: undefined; signer: Signer };
export type Signing = WithSecretKey | WithSigner;

/** One message or none. */
export interface SingleTransfer {
  seqno: number;
  message?: Message | null;
}

/** When a wallet takes a request. */
export interface Terms {
  seqno: number;
  /** Unix seconds after which the wallet refuses the request. A minute from now unless given. */
  timeout?: number | null;
  /** So does the wallet's first request, which never expires otherwise. */
  expires?: boolean;
}

export interface Transfer extends Terms {
  messages: readonly Message[];
}

/** Send mode of every message. */
type Mode = { sendMode: number };
type Subwallet = { walletId: number };
type SubTransfer = Transfer & Mode & Subwallet;

export function createWalletTransferV1(args: SingleTransfer & Mode & WithSecretKey): Cell {
  const request = beginCell().storeUint(args.seqno, 32);
  if (args.message) storeMessages(request, [args.message], args.sendMode);
  return signPayload(args, request, packSignatureToFront);
}

export function createWalletTransferV2(args: Transfer & Mode & WithSecretKey): Cell {
  checkCount(args.messages);
  const request = beginCell().storeUint(args.seqno, 32).storeUint(validUntil(args), 32);
  storeMessages(request, args.messages, args.sendMode);
  return signPayload(args, request, packSignatureToFront);
}

export function createWalletTransferV3(args: SubTransfer & WithSecretKey): Cell;
export function createWalletTransferV3(args: SubTransfer & WithSigner): Promise<Cell>;
export function createWalletTransferV3(args: SubTransfer & Signing): Cell | Promise<Cell>;
export function createWalletTransferV3(args: SubTransfer & Signing): Cell | Promise<Cell> {
  checkCount(args.messages);
  const request = beginCell().storeUint(args.walletId, 32).storeUint(validUntil(args), 32).storeUint(args.seqno, 32);
  storeMessages(request, args.messages, args.sendMode);
  return signPayload(args, request, packSignatureToFront);
}

export function createWalletTransferV4(args: SubTransfer & WithSecretKey): Cell;
export function createWalletTransferV4(args: SubTransfer & WithSigner): Promise<Cell>;
export function createWalletTransferV4(args: SubTransfer & Signing): Cell | Promise<Cell>;
export function createWalletTransferV4(args: SubTransfer & Signing): Cell | Promise<Cell> {
  checkCount(args.messages);
  const request = beginCell()
    .storeUint(args.walletId, 32)
    .storeUint(validUntil(args), 32)
    .storeUint(args.seqno, 32)
    .storeUint(0, 8); // a plain transfer
  storeMessages(request, args.messages, args.sendMode);
  return signPayload(args, request, packSignatureToFront);
}

export const NO_EXPIRY = 0xffffffff;

/** Expiry of a request in Unix seconds. The first one has none, as it may wait for the wallet's coins. */
export function validUntil({ seqno, timeout, expires }: Terms): number {
  return seqno === 0 && !expires ? NO_EXPIRY : timeout || Math.floor(Date.now() / 1000) + 60;
}

type Pack = (signature: Uint8Array, request: Builder) => Cell;

/** Signs the request and packs it with its signature: at once with a secret key, later with a signer. */
export function signPayload(args: WithSecretKey, request: Builder, pack: Pack): Cell;
export function signPayload(args: Signing, request: Builder, pack: Pack): Cell | Promise<Cell>;
export function signPayload(args: Signing, request: Builder, pack: Pack): Cell | Promise<Cell> {
  if (args.secretKey === NO_KEY) return pack(new Uint8Array(64), request);
  const cell = request.endCell();
  return args.secretKey
    ? pack(sign(cell.hash(), args.secretKey), request)
    : args.signer(cell).then((signature) => pack(signature, request));
}

export const packSignatureToFront: Pack = (signature, request) =>
  beginCell().storeBytes(signature).storeBuilder(request).endCell();

export const packSignatureToTail: Pack = (signature, request) =>
  beginCell().storeBuilder(request).storeBytes(signature).endCell();

function checkCount(messages: readonly Message[]): void {
  if (messages.length > 4) throw new Error('Maximum number of messages in a single transfer is 4');
}

function storeMessages(request: Builder, messages: readonly Message[], sendMode: number): void {
  for (const message of messages) {
    request.storeUint(sendMode, 8).storeRef(beginCell().storeWritable(storeMessageRelaxed(message)).endCell());
  }
}
