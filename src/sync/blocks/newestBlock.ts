import { type Network, networkName } from '@/core/network';
import type { StreamBlock } from '@/ton/postTransfer';

const newest = new Map<string, StreamBlock>();

/** The last block that the network's stream named in this process, with its time. Only the selected network has a stream. */
export const newestBlock = (network: Network): StreamBlock | undefined => newest.get(networkName(network));

export const setNewestBlock = (network: Network, block: StreamBlock): void =>
  void newest.set(networkName(network), block);
