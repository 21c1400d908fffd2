/*
 * Converts a contract's initial state between the StateInit object and its cell form.
 * storeStateInit returns a writer to hand to a builder, and loadStateInit consumes the same fields
 * from a slice in the same order, so the two must change together. Optional parts are preceded by
 * a presence bit, and code and data stay unparsed cells.
 */
import type { Builder } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import { bytes, type Codec } from './codecs';
import { Dictionary } from './dictionary';

/** What a contract begins with. The hash of its cell is the contract's address. */
export interface StateInit {
  code: Cell | null;
  data: Cell | null;
  splitDepth?: number;
  /** Contracts of the masterchain that run in every block. */
  special?: { tick: boolean; tock: boolean };
  /** By the hash of the library's root. */
  libraries?: Dictionary<Uint8Array, Library>;
}

export interface Library {
  isPublic: boolean;
  root: Cell;
}

export const library: Codec<Library> = {
  store: ({ isPublic, root }, builder) => builder.storeBit(isPublic).storeRef(root),
  load: (slice) => ({ isPublic: slice.loadBit(), root: slice.loadRef() }),
};

export const storeStateInit =
  ({ code, data, splitDepth, special, libraries }: StateInit) =>
  (builder: Builder): void => {
    // With just code and data set, the bits are 0, 0, 1, 1, 0 and the two cells follow as
    // references. The hash of this cell gives the address, so a different order or width would
    // yield another address.
    builder.storeBit(splitDepth !== undefined);
    // Five bits hold depths from 0 to 31. Zero is a real value, hence the comparison with
    // undefined.
    if (splitDepth !== undefined) builder.storeUint(splitDepth, 5);
    builder.storeBit(special !== undefined);
    if (special) builder.storeBit(special.tick).storeBit(special.tock);
    builder.storeMaybeRef(code).storeMaybeRef(data);
    builder.storeMaybeRef(libraries?.toCell() ?? null);
  };

export function loadStateInit(slice: Slice): StateInit {
  const splitDepth = slice.loadBit() ? slice.loadUint(5) : undefined;
  const special = slice.loadBit() ? { tick: slice.loadBit(), tock: slice.loadBit() } : undefined;
  const code = slice.loadMaybeRef();
  const data = slice.loadMaybeRef();
  const libraries = Dictionary.load(slice, bytes(32), library);
  // Absent optional parts are left out as keys, not set to undefined. An empty library dictionary
  // is dropped as well.
  return {
    code,
    data,
    ...(splitDepth !== undefined && { splitDepth }),
    ...(special && { special }),
    ...(!libraries.isEmpty && { libraries }),
  };
}
