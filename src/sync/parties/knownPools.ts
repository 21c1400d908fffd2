import { settings } from '@/core/settings';
import { type Address, parseAddress } from '@/ton/address';

/** The maker's liquid staking pool. Null in a build that names none for the network. */
export const getLiquidStakingAddress = (testOnly: boolean): Address | null =>
  parseAddress(testOnly ? settings.TESTNET_LIQUID_POOL_ADDRESS : settings.LIQUID_POOL_ADDRESS);
