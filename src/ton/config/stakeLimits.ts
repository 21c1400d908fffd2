/*
 * Reads three amounts of variable length, then a 32-bit factor; an absent parameter throws.
 */
import { type Param, required } from './fields';

/** Parameter 17: stakes in nanotons. */
export function configParse17(param: Param) {
  const slice = required(param);
  return {
    minStake: slice.loadCoins(),
    maxStake: slice.loadCoins(),
    minTotalStake: slice.loadCoins(),
    maxStakeFactor: slice.loadUint(32),
  };
}
