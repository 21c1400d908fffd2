import { Address } from '@/ton/address';
import type { NetworkName } from '../world';
import type { Chain } from './chain';
import { openElector } from './elector';
import { createJetton } from './jettons';
import { openNames } from './names';
import { openTreasury } from './treasury';

/** The dollar jetton stands where the app expects it on each network. */
export const dollarMaster: Record<NetworkName, Address> = {
  mainnet: Address.parse('EQCxE6mUtQJKFnGfaROTKOt1lZbDiiX1kCixRv7Nw2Id_sDs'),
  testnet: Address.parse('EQCSJnVYculwsyLUx_VT3qbIeYUs-nwfPsXjfo9VLYlIQlMJ'),
};

/** What every world holds from its first announced block on. */
export function openChain(chain: Chain): void {
  openTreasury(chain);
  openElector(chain);
  openNames(chain);
  createJetton(chain, { name: 'Tether USD', symbol: 'USD₮', decimals: '6' }, dollarMaster[chain.network]);
  chain.makeBlock();
}
