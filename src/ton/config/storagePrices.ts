import type { Slice } from '../cell/Slice';
import { uint } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import { loadTag, type Param, readOnly, required } from './fields';

/** Prices for each bit and cell per second, in units of 2^-16 nanoton; `mc_` ones hold on the masterchain. */
export interface StoragePrices {
  /** Unix seconds from which the prices hold. */
  utime_since: number;
  bit_price_ps: bigint;
  cell_price_ps: bigint;
  mc_bit_price_ps: bigint;
  mc_cell_price_ps: bigint;
}

/** Parameter 18, in ascending order of time. */
export function configParse18(param: Param): StoragePrices[] {
  return Dictionary.loadDirect(required(param), uint(32), readOnly(parseStoragePrices)).values();
}

function parseStoragePrices(slice: Slice): StoragePrices {
  loadTag(slice, 0xcc);
  return {
    utime_since: slice.loadUint(32),
    bit_price_ps: slice.loadUintBig(64),
    cell_price_ps: slice.loadUintBig(64),
    mc_bit_price_ps: slice.loadUintBig(64),
    mc_cell_price_ps: slice.loadUintBig(64),
  };
}
