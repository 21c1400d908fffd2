import type { Network } from '@/core/network';
import { addressKey } from '@/sync/cache/addressKey';
import { fetchOnce } from '@/sync/cache/queryClient';
import { contractInfoQuery } from '@/sync/parties/contractInfo';
import { parseAddress } from '@/ton/address';

const AT_ONCE = 4;

/** By the address in its network's form. All callers share the queue, and so the limit. */
const waiting = new Map<string, Network>();
const reading = new Set<string>();

/** Learns in the background what kind of contract each address is. What is known isn't asked, and failures are dropped. */
export function prefetchContractInfos(addresses: readonly string[], network: Network): void {
  for (const text of addresses) {
    const address = parseAddress(text);
    if (address) waiting.set(addressKey(address, network), network);
  }
  readMore();
}

function readMore(): void {
  for (const [address, network] of waiting) {
    if (reading.size >= AT_ONCE) return;
    waiting.delete(address);
    if (reading.has(address)) continue;
    reading.add(address);
    const goOn = () => {
      reading.delete(address);
      readMore();
    };
    fetchOnce(contractInfoQuery(address, network)).then(goOn, goOn);
  }
}
