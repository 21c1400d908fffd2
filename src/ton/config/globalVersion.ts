/*
 * Skips 8 bits, then reads version and capabilities; an absent parameter gives zeros, not an
 * error.
 */
import type { Param } from './fields';

/** Parameter 8. */
export function configParse8(param: Param): { version: number; capabilities: bigint } {
  if (!param) {
    return { version: 0, capabilities: 0n };
  }
  param.skip(8);
  return { version: param.loadUint(32), capabilities: param.loadUintBig(64) };
}
