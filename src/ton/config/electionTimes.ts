/*
 * Reads four unsigned 32-bit durations in the order they are stored, and throws when the parameter
 * is absent.
 */
import { type Param, required } from './fields';

/** Parameter 15, all in seconds. */
export function configParse15(param: Param) {
  const slice = required(param);
  return {
    validatorsElectedFor: slice.loadUint(32),
    electorsStartBefore: slice.loadUint(32),
    electorsEndBefore: slice.loadUint(32),
    stakeHeldFor: slice.loadUint(32),
  };
}
