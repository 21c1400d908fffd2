import { warn } from '@/core/log';
import { fetchContractInfo } from '@/sync/parties/contractInfo';
import type { Address } from '@/ton/address';

/**
 * Whether to write an address in bounceable form: a wallet as the user prefers, anything else always, so that coins
 * come back from a contract that fails. Never rejects.
 */
export async function resolveBounceableTag(
  address: Address,
  { testOnly, bounceableFormat }: { testOnly: boolean; bounceableFormat: boolean },
): Promise<boolean> {
  try {
    const info = await fetchContractInfo(address.toString({ testOnly }));
    return info?.kind === 'wallet' ? bounceableFormat : true;
  } catch (error) {
    warn(`resolveBounceableTag error: ${error}`);
    return true;
  }
}
