import { fetchOrKnown } from '@/sync/cache/queryClient';
import { contractInfoQuery } from '@/sync/parties/contractInfo';
import type { Address } from '@/ton/address';

/**
 * Whether to write an address in bounceable form: a wallet as the user prefers, anything else always, so that coins
 * come back from a contract that fails. Never rejects.
 */
export async function resolveBounceableTag(
  address: Address,
  { testOnly, bounceableFormat }: { testOnly: boolean; bounceableFormat: boolean },
): Promise<boolean> {
  const info = await fetchOrKnown(contractInfoQuery(address, { isTestnet: testOnly }));
  return info?.kind === 'wallet' ? bounceableFormat : true;
}
