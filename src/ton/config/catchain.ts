/*
 * Reads the catchain lifetimes and the shard validator settings.
 */
import { loadTag, type Param, required } from './fields';

/** Parameter 28. */
export function configParse28(param: Param) {
  const slice = required(param);
  const tag = loadTag(slice, 0xc1, 0xc2);
  // Under tag 0xc1 the spread adds nothing and reads nothing, so masterCatchainLifetime comes
  // right after the tag.
  return {
    ...(tag === 0xc2 && { flags: slice.loadUint(7), shuffleMasterValidators: slice.loadBit() }),
    masterCatchainLifetime: slice.loadUint(32),
    shardCatchainLifetime: slice.loadUint(32),
    shardValidatorsLifetime: slice.loadUint(32),
    shardValidatorsCount: slice.loadUint(32),
  };
}
