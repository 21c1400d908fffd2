import type { Network } from '@/core/network';
import { type Address, parseAddress } from '@/ton/address';

/**
 * An address as query keys and the block stream name it: the network's friendly form. Text that is no address stays as
 * it is.
 */
export function addressKey(address: Address | string, { isTestnet }: Network): string {
  const parsed = typeof address === 'string' ? parseAddress(address) : address;
  return parsed?.toString({ testOnly: isTestnet }) ?? String(address);
}
