/*
 * Reads the consensus settings, whose layout differs with each of the four accepted tags.
 */
import { loadTag, type Param, required } from './fields';

/** Parameter 29. */
export function configParse29(param: Param) {
  const slice = required(param);
  const tag = loadTag(slice, 0xd6, 0xd7, 0xd8, 0xd9);
  // Properties are read in this order. 0xd6 has a 32-bit roundCandidates and no flags; from 0xd7
  // on it takes 8 bits, after the flags and newCatchainIds.
  return {
    ...(tag > 0xd6 && { flags: slice.loadUint(7), newCatchainIds: slice.loadBit() }),
    roundCandidates: slice.loadUint(tag > 0xd6 ? 8 : 32),
    nextCandidateDelay: slice.loadUint(32),
    consensusTimeout: slice.loadUint(32),
    fastAttempts: slice.loadUint(32),
    attemptDuration: slice.loadUint(32),
    catchainMaxDeps: slice.loadUint(32),
    maxBlockBytes: slice.loadUint(32),
    maxCollatedBytes: slice.loadUint(32),
    ...(tag > 0xd7 && { protoVersion: slice.loadUint(16) }),
    ...(tag > 0xd8 && { catchainMaxBlocksCoeff: slice.loadUint(32) }),
  };
}
