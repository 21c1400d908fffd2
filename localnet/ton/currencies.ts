/*
 * Writes an empty dictionary's single zero bit; reading steps past the optional reference and
 * yields an empty map.
 */
import type { Builder } from '@/ton/cell/Builder';
import type { Slice } from '@/ton/cell/Slice';

export const storeCurrencies = (currencies?: Map<number, bigint>) => (builder: Builder) => {
  builder.storeBit(0);
};

export function loadCurrencies(slice: Slice): Map<number, bigint> {
  slice.loadMaybeRef();
  return new Map();
}
