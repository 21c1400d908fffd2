/*
 * Decodes the dictionary of workchains into a map from id to descriptor. A descriptor is read in
 * one pass over its slice: fixed fields, then the format, then, for tag 0xa7, timings and a split
 * depth. An absent parameter and an empty dictionary both throw.
 */
import type { Slice } from '../cell/Slice';
import { uint } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import { loadTag, type Param, readOnly, required } from './fields';

/**
 * Follows the parser's result, so a field added there appears here; `workchain_v2` is optional in
 * it.
 */
export type WorkchainDescriptor = ReturnType<typeof configParseWorkchainDescriptor>;

/** Parameter 12, by workchain id. */
export function configParse12(param: Param): Map<number, WorkchainDescriptor> {
  const root = required(param).loadMaybeRef();
  if (!root) {
    throw new Error('No workchains exist');
  }
  // Keys are read unsigned: 32 one bits would come out as 4294967295, not as -1.
  return new Map(new Dictionary(uint(32), readOnly(configParseWorkchainDescriptor), root));
}

export function configParseWorkchainDescriptor(slice: Slice) {
  const tag = loadTag(slice, 0xa6, 0xa7);
  return {
    enabledSince: slice.loadUint(32),
    actualMinSplit: slice.loadUint(8),
    min_split: slice.loadUint(8),
    max_split: slice.loadUint(8),
    basic: slice.loadBit(),
    active: slice.loadBit(),
    accept_msgs: slice.loadBit(),
    flags: slice.loadUint(13),
    zerostateRootHash: slice.loadBytes(32),
    zerostateFileHash: slice.loadBytes(32),
    version: slice.loadUint(32),
    format: parseFormat(slice),
    ...(tag === 0xa7 && { workchain_v2: parseWorkchainV2(slice) }),
  };
}

function parseFormat(slice: Slice) {
  // Tag 0 throws; what follows another tag is read as a signed version and a 64-bit mode.
  if (slice.loadUint(4) === 0) {
    throw new Error('Invalid config');
  }
  return { vmVersion: slice.loadInt(32), vmMode: slice.loadUintBig(64) };
}

function parseWorkchainV2(slice: Slice) {
  const split_merge_timings = parseWorkchainSplitMergeTimings(slice);
  const persistent_state_split_depth = slice.loadUint(8);
  // A depth of 63 still passes and 64 is the first one refused, although 8 bits could hold 255.
  if (persistent_state_split_depth > 63) {
    throw new RangeError(`Invalid persistent_state_split_depth: ${persistent_state_split_depth} expected <= 63`);
  }
  return { split_merge_timings, persistent_state_split_depth };
}

export function parseWorkchainSplitMergeTimings(slice: Slice) {
  if (slice.loadUint(4) !== 0) {
    throw new Error('Invalid WcSplitMergeTimings tag expected 0!');
  }
  return {
    split_merge_delay: slice.loadUint(32),
    split_merge_interval: slice.loadUint(32),
    min_split_merge_interval: slice.loadUint(32),
    max_split_merge_delay: slice.loadUint(32),
  };
}
