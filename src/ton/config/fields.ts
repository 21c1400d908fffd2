import { Address } from '../address';
import type { Slice } from '../cell/Slice';
import type { Codec } from '../tlb/codecs';

export type Param = Slice | null | undefined;

/** Refuses an absent parameter. */
export function required(param: Param): Slice {
  if (!param) {
    throw new Error('Invalid config');
  }
  return param;
}

/** Reads an 8-bit constructor tag and refuses any but the given ones. */
export function loadTag<T extends number>(slice: Slice, ...allowed: T[]): T {
  const tag = slice.loadUint(8);
  const found = allowed.find((value) => value === tag);
  if (found === undefined) {
    throw new Error('Invalid config');
  }
  return found;
}

/** An account id on the masterchain. */
export function loadMasterAddress(slice: Slice): Address {
  return new Address(-1, slice.loadBytes(32));
}

/** For values of dictionaries that are only read. */
export const readOnly = <T>(load: (slice: Slice) => T): Codec<T> => ({
  load,
  store() {
    throw new Error('not implemented');
  },
});
