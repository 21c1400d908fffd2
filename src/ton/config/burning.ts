/*
 * Reads the blackhole address, present only when its leading bit is set, and the fee burn
 * fraction's two parts.
 */
import { loadMasterAddress, loadTag, type Param, required } from './fields';

/** Parameter 5. */
export function configParse5(param: Param) {
  const slice = required(param);
  loadTag(slice, 0x01);
  return {
    blackholeAddr: slice.loadBit() ? loadMasterAddress(slice) : null,
    feeBurnNominator: slice.loadUint(32),
    feeBurnDenominator: slice.loadUint(32),
  };
}
