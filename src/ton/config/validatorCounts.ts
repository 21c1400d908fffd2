/*
 * Reads three unsigned 16-bit counts in stored order and throws when the parameter is absent.
 */
import { type Param, required } from './fields';

/** Parameter 16. */
export function configParse16(param: Param) {
  const slice = required(param);
  return {
    maxValidators: slice.loadUint(16),
    maxMainValidators: slice.loadUint(16),
    minValidators: slice.loadUint(16),
  };
}
