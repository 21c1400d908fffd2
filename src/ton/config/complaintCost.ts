import { loadTag, type Param, required } from './fields';

/** Parameter 13: what a complaint about a validator costs, in nanotons. */
export function configParse13(param: Param) {
  const slice = required(param);
  loadTag(slice, 0x1a);
  return { deposit: slice.loadCoins(), bitPrice: slice.loadCoins(), cellPrice: slice.loadCoins() };
}
