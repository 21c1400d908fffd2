/*
 * Reads two sets of proposal rules, each from a child cell of its own: the first reference holds
 * the normal ones, the second the critical ones. Both have the same layout, so swapping the reads
 * would exchange them without an error.
 */
import type { Slice } from '../cell/Slice';
import { loadTag, type Param, required } from './fields';

/** Parameter 11. */
export function parseVotingSetup(param: Param) {
  const slice = required(param);
  loadTag(slice, 0x91);
  return {
    normalParams: parseProposalSetup(slice.loadRef().beginParse()),
    criticalParams: parseProposalSetup(slice.loadRef().beginParse()),
  };
}

export function parseProposalSetup(slice: Slice) {
  loadTag(slice, 0x36);
  return {
    minTotalRounds: slice.loadUint(8),
    maxTotalRounds: slice.loadUint(8),
    minWins: slice.loadUint(8),
    maxLoses: slice.loadUint(8),
    minStoreSec: slice.loadUint(32),
    maxStoreSec: slice.loadUint(32),
    bitPrice: slice.loadUint(32),
    cellPrice: slice.loadUint(32),
  };
}
