/*
 * Reads a bridge's settings from its parameter, with null standing for a parameter that isn't
 * there.
 */
import { Address } from '../address';
import type { Slice } from '../cell/Slice';
import { bytes } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import { loadMasterAddress, type Param } from './fields';

export type Bridge = ReturnType<typeof parseBridge>;

/** Parameters 71 to 73. */
export function configParseBridge(param: Param): Bridge | null {
  return param ? parseBridge(param) : null;
}

export function parseBridge(slice: Slice) {
  // The fields are taken from one slice in the order written here, so reordering the properties
  // would misread them. Oracle hashes get workchain -1.
  return {
    bridgeAddress: loadMasterAddress(slice),
    oracleMultisigAddress: loadMasterAddress(slice),
    /** Keys on the other chain, by the oracle's friendly address. */
    oracles: new Map(
      Array.from(Dictionary.load(slice, bytes(32), bytes(32)), ([hash, key]) => [
        new Address(-1, hash).toString(),
        key,
      ]),
    ),
    externalChainAddress: slice.loadBytes(32),
  };
}
