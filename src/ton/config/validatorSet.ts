/*
 * Decodes a validator set: a header with times and counts, then a dictionary from a 16-bit index
 * to a validator. An absent parameter gives null, and so does an unknown tag of the set, while an
 * unknown tag or key prefix of a single validator throws. `configParseValidatorSet` takes an
 * optional parameter, `parseValidatorSet` a slice at hand.
 */
import type { Slice } from '../cell/Slice';
import { uint } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import { loadTag, type Param, readOnly } from './fields';

export interface Validator {
  publicKey: Uint8Array;
  weight: bigint;
  adnlAddress: Uint8Array | null;
}

export interface ValidatorSet {
  /** Unix seconds. */
  timeSince: number;
  timeUntil: number;
  total: number;
  main: number;
  totalWeight: bigint | null;
  /** By the validator's index. */
  list: Map<number, Validator>;
}

/** Parameters 32 to 37: previous, current and next validators, and the temporary ones of each. */
export function configParseValidatorSet(param: Param): ValidatorSet | null {
  return param ? parseValidatorSet(param) : null;
}

export function parseValidatorSet(slice: Slice): ValidatorSet | null {
  const tag = slice.loadUint(8);
  if (tag !== 0x11 && tag !== 0x12) {
    return null;
  }
  const validator = readOnly(parseValidator);
  // Tag 0x12 adds a total weight and keeps the dictionary in a reference behind a presence bit;
  // with 0x11 its root stands directly in the slice.
  return {
    timeSince: slice.loadUint(32),
    timeUntil: slice.loadUint(32),
    total: slice.loadUint(16),
    main: slice.loadUint(16),
    totalWeight: tag === 0x12 ? slice.loadUintBig(64) : null,
    list: new Map(
      tag === 0x12 ? Dictionary.load(slice, uint(16), validator) : Dictionary.loadDirect(slice, uint(16), validator),
    ),
  };
}

function parseValidator(slice: Slice): Validator {
  const tag = loadTag(slice, 0x53, 0x73);
  if (slice.loadUint(32) !== 0x8e81278a) {
    throw new Error('Invalid config');
  }
  return {
    publicKey: slice.loadBytes(32),
    weight: slice.loadUintBig(64),
    adnlAddress: tag === 0x73 ? slice.loadBytes(32) : null,
  };
}
