import type { Builder } from '../cell/Builder';
import type { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';

/** How a value stands in a cell. */
export interface Codec<T> {
  store(value: T, builder: Builder): void;
  load(slice: Slice): T;
}

/** A codec whose values all take the same number of bits, so that it can serve as a dictionary's key. */
export interface FixedCodec<T> extends Codec<T> {
  readonly bits: number;
}

/** Up to 53 bits. */
export const uint = (bits: number): FixedCodec<number> => ({
  bits,
  store: (value, builder) => builder.storeUint(value, bits),
  load: (slice) => slice.loadUint(bits),
});

/** Up to 53 bits. */
export const int = (bits: number): FixedCodec<number> => ({
  bits,
  store: (value, builder) => builder.storeInt(value, bits),
  load: (slice) => slice.loadInt(bits),
});

export const uintBig = (bits: number): FixedCodec<bigint> => ({
  bits,
  store: (value, builder) => builder.storeUint(value, bits),
  load: (slice) => slice.loadUintBig(bits),
});

export const bytes = (count: number): FixedCodec<Uint8Array> => ({
  bits: count * 8,
  store(value, builder) {
    if (value.length !== count) throw new Error(`Expected ${count} bytes, not ${value.length}`);
    builder.storeBytes(value);
  },
  load: (slice) => slice.loadBytes(count),
});

/** Any number of bits, as bytes whose last one is closed by zeros. */
export const bits = (count: number): FixedCodec<Uint8Array> => ({
  bits: count,
  store: (value, builder) => builder.storeBits(value, 0, count),
  load: (slice) => slice.loadBits(count),
});

export const coins: Codec<bigint> = {
  store: (value, builder) => builder.storeCoins(value),
  load: (slice) => slice.loadCoins(),
};

/** A number after its length in bytes, which takes `lengthBits` bits. */
export const varUint = (lengthBits: number): Codec<bigint> => ({
  store: (value, builder) => builder.storeVarUint(value, lengthBits),
  load: (slice) => slice.loadVarUint(lengthBits),
});

/** A cell in a reference. */
export const ref: Codec<Cell> = {
  store: (value, builder) => builder.storeRef(value),
  load: (slice) => slice.loadRef(),
};
