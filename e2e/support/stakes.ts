import type { Address } from '@/ton/address';
import { positionOf } from '../../localnet/staking/nominator';
import { booksOf } from '../../localnet/staking/pools';
import type { Localnet } from '../../localnet/start';
import { readWallet, walletOf } from '../../localnet/ton/jettons';
import type { NetworkName } from '../../localnet/world';

// What the pools' books say, whatever the app says.

/** In "Nominators 1". */
export const stakeOf = ({ world }: Localnet, member: Address, network: NetworkName = 'mainnet') =>
  positionOf(booksOf(world, network).nominators[0]!, member);

/** On mainnet, in the jetton's smallest units. */
export function tokensOf({ world }: Localnet, master: Address, owner: Address): bigint {
  const chain = world.ton.mainnet;
  return readWallet(chain, walletOf(chain, master, owner)!)?.balance ?? 0n;
}

/** Why pools have turned messages down. */
export const refusals = async ({ control }: Localnet): Promise<string[]> =>
  (await control.received({ name: 'poolRefusal' })).map(({ body }) => (body as { reason: string }).reason);
