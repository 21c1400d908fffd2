/*
 * Reads a tagged flat part and, right behind it in the same slice, a tagged set of gas limits that
 * ends up under `other`.
 */
import type { Slice } from '../cell/Slice';
import { loadTag, type Param, required } from './fields';

/** Parameters 20 (masterchain) and 21 (basechain). */
export function configParseGasLimitsPrices(param: Param) {
  const slice = required(param);
  loadTag(slice, 0xd1);
  return {
    flatLimit: slice.loadUintBig(64),
    /** Nanotons. */
    flatGasPrice: slice.loadUintBig(64),
    other: parseGasLimits(slice),
  };
}

function parseGasLimits(slice: Slice) {
  // Tag 0xde carries one more 64-bit number between `gasLimit` and `gasCredit`; with 0xdd the
  // spread of `false` adds no key.
  const tag = loadTag(slice, 0xdd, 0xde);
  return {
    /** Units of 2^-16 nanoton for each gas unit. */
    gasPrice: slice.loadUintBig(64),
    gasLimit: slice.loadUintBig(64),
    ...(tag === 0xde && { specialGasLimit: slice.loadUintBig(64) }),
    gasCredit: slice.loadUintBig(64),
    blockGasLimit: slice.loadUintBig(64),
    freezeDueLimit: slice.loadUintBig(64),
    deleteDueLimit: slice.loadUintBig(64),
  };
}
