import { type Param, required } from './fields';

/** Parameters 24 (masterchain) and 25 (basechain). Bit and cell prices are in units of 2^-16 nanoton. */
export function configParseMsgPrices(param: Param) {
  const slice = required(param);
  if (slice.loadUint(8) !== 0xea) {
    throw new Error('Invalid msg prices param');
  }
  return {
    lumpPrice: slice.loadUintBig(64),
    bitPrice: slice.loadUintBig(64),
    cellPrice: slice.loadUintBig(64),
    ihrPriceFactor: slice.loadUint(32),
    firstFrac: slice.loadUint(16),
    nextFrac: slice.loadUint(16),
  };
}
