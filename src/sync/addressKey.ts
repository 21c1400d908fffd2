import type { Network } from '@/core/network';
import { Address } from '@/ton/address';

/**
 * An address as query keys and the block stream name it: the network's friendly form. Text that is no address stays as
 * it is.
 */
export function addressKey(address: Address | string, { isTestnet }: Network): string {
  try {
    const parsed = typeof address === 'string' ? Address.parse(address) : address;
    return parsed.toString({ testOnly: isTestnet });
  } catch {
    return String(address);
  }
}
