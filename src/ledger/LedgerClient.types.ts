import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import type { LedgerPath } from './path';
import type { LedgerOrderPayload } from './payload';

/** A key on the device, and the one that it has to be: any device can be connected, and another phrase has other keys. */
export interface LedgerSigner {
  path: LedgerPath;
  publicKey: Uint8Array;
}

export interface LedgerAddress {
  /** The key's V4R2 wallet in friendly form, not bounceable, as the device shows it. */
  address: string;
  publicKey: Uint8Array;
}

export interface LedgerSettings {
  blindSigningEnabled: boolean;
  expertMode: boolean;
}

export interface LedgerTransfer {
  to: Address;
  /** In nanotons. */
  amount: bigint;
  sendMode: number;
  seqno: number;
  /** Unix seconds after which the wallet refuses the transfer. */
  timeout: number;
  bounce: boolean;
  stateInit?: Cell | null;
  payload?: LedgerOrderPayload | null;
}

interface LedgerProofRequest {
  domain: string;
  /** Unix seconds. */
  timestamp: number;
  payload: Uint8Array;
}

export interface LedgerDataRequest {
  type: 'app-data';
  data: Cell;
  /** One of `address` and `domain` has to be there. */
  address?: Address;
  domain?: string;
  ext?: Cell;
  /** Unix seconds. */
  timestamp: number;
}

export interface LedgerSignedData {
  /** Over 44 bytes: the schema, the timestamp and the hash of `cell`. */
  signature: Uint8Array;
  cell: Cell;
  timestamp: number;
}

/**
 * The TON app of one connected device. Operations run one after the other. Those that ask the owner wait for as long as it
 * takes, and fail with `OtherDeviceError` before that where the device lacks the signer's key. All fail with
 * `LockedDeviceError`, with `DeviceStatusError`, or with the error of the link.
 */
export interface LedgerClient {
  isAppOpen(): Promise<boolean>;
  /** "2.8.1" */
  getVersion(): Promise<string>;
  getSettings(): Promise<LedgerSettings>;
  /** Doesn't ask the owner. */
  getAddress(path: LedgerPath, testOnly: boolean): Promise<LedgerAddress>;
  /** Shows the address, and waits until the owner has confirmed it. */
  validateAddress(signer: LedgerSigner, testOnly: boolean): Promise<LedgerAddress>;
  /** A "ton_proof" of TON Connect. */
  getAddressProof(
    signer: LedgerSigner,
    request: LedgerProofRequest,
    testOnly: boolean,
  ): Promise<{ signature: Uint8Array; hash: Uint8Array }>;
  /** Gives the body of the wallet's external message. */
  signTransaction(signer: LedgerSigner, transfer: LedgerTransfer): Promise<Cell>;
  signData(signer: LedgerSigner, request: LedgerDataRequest): Promise<LedgerSignedData>;
}
