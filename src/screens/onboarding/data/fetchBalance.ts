import { errorText, warn } from '@/core/log';
import type { Network } from '@/core/network';
import { lastBlock } from '@/sync/blocks/lastBlock';
import { tonClient } from '@/sync/chain/clients';
import type { Address } from '@/ton/address';

/** Nanotons at the newest block, or null when it can't be read. Waits for the first block, and asks once. */
export async function fetchBalance(address: Address, network: Network): Promise<bigint | null> {
  try {
    const { account } = await tonClient(network).getAccountLite(await lastBlock(network), address);
    return BigInt(account.balance.coins);
  } catch (error) {
    warn(`fetchBalance error: ${errorText(error)}`);
    return null;
  }
}
