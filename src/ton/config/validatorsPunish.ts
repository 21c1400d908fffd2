/*
 * Reads a tagged record of fines: an amount of variable length, a 32-bit proportional part, then
 * 16-bit multipliers and intervals. An absent parameter gives null, while a tag other than 1
 * throws.
 */
import { loadTag, type Param } from './fields';

/** Parameter 40. */
export function configParse40(param: Param) {
  if (!param) {
    return null;
  }
  loadTag(param, 0x01);
  return {
    /** Nanotons. */
    defaultFlatFine: param.loadCoins(),
    defaultProportionalFine: param.loadUint(32),
    severityFlatMult: param.loadUint(16),
    severityProportionalMult: param.loadUint(16),
    unpunishableInterval: param.loadUint(16),
    longInterval: param.loadUint(16),
    longFlatMult: param.loadUint(16),
    longProportionalMult: param.loadUint(16),
    mediumInterval: param.loadUint(16),
    mediumFlatMult: param.loadUint(16),
    mediumProportionalMult: param.loadUint(16),
  };
}
