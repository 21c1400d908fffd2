import type { Address } from '../address';
import { loadMasterAddress, type Param, required } from './fields';

/** Parameters 0 to 4: configuration contract, elector, minter, fee collector, root DNS resolver. */
export function configParseMasterAddress(param: Param): Address | null {
  return param ? loadMasterAddress(param) : null;
}

export function configParseMasterAddressRequired(param: Param): Address {
  return loadMasterAddress(required(param));
}
