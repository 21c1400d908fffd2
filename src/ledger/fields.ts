import type { Address } from '@/ton/address';
import { concatBytes, fromHex, utf8 } from '@/ton/bytes';
import type { Cell } from '@/ton/cell/Cell';
import type { LedgerPath } from './path';

// What the device's commands are made of. Each raises for a value that it can't hold.

const HARDENED = 2 ** 31;
const MAX_AMOUNT_BYTES = 15;

/** Big-endian. */
export function uint(value: number | bigint, size: number): Uint8Array {
  const digits = BigInt(value).toString(16);
  if (value < 0 || digits.length > size * 2) throw new Error(`${value} does not fit into ${size} bytes`);
  return fromHex(digits.padStart(size * 2, '0'));
}

export const flag = (isSet: boolean): Uint8Array => Uint8Array.of(isSet ? 1 : 0);

/** Bytes behind their count. */
export const counted = (bytes: Uint8Array, countSize = 1): Uint8Array =>
  concatBytes(uint(bytes.length, countSize), bytes);

/** In the fewest bytes: the device copies them into its cell, so a leading zero would change the hash. */
export function amount(value: bigint): Uint8Array {
  if (value === 0n) return Uint8Array.of(0);
  return counted(uint(value, Math.min(Math.ceil(value.toString(16).length / 2), MAX_AMOUNT_BYTES)));
}

export function address({ workChain, hash }: Address): Uint8Array {
  if (workChain !== 0 && workChain !== -1) throw new Error(`The device knows no workchain ${workChain}`);
  return concatBytes(Uint8Array.of(workChain & 0xff), hash);
}

/** The device never gets a cell itself. */
export const reference = (cell: Cell): Uint8Array => concatBytes(uint(cell.depth(), 2), cell.hash());

export const optional = <Value>(value: Value | null | undefined, write: (value: Value) => Uint8Array): Uint8Array =>
  value === null || value === undefined ? flag(false) : concatBytes(flag(true), write(value));

export const isPrintable = (text: string, maxLength: number): boolean =>
  text.length <= maxLength && /^[ -~]*$/.test(text);

export const text = utf8.encode;

export function path(elements: LedgerPath): Uint8Array {
  const isOfTon = elements.length >= 6 && elements[0] === 44 && elements[1] === 607;
  if (!isOfTon || !elements.every((element) => Number.isInteger(element) && element >= 0 && element < HARDENED)) {
    throw new Error('Invalid derivation path');
  }
  return concatBytes(uint(elements.length, 1), ...elements.map((element) => uint(element + HARDENED, 4)));
}
