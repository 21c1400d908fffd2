import { type Network, networkName } from '@/core/network';
import { tonClient } from '../chain/clients';

interface Stream {
  newest?: number;
  /** The chain may be far beyond `newest`. */
  isSilent?: boolean;
  /** The question to the server that is under way. */
  latest?: Promise<number>;
  waiting: ((seqno: number | Promise<number>) => void)[];
}

const streams: Record<'mainnet' | 'testnet', Stream> = { mainnet: { waiting: [] }, testnet: { waiting: [] } };

/**
 * The newest block that the network's stream has named: every chain read is made there. Waits for the first one of the
 * process, and after a switch of networks for the next one. While the stream is silent it asks the server, and raises
 * when that fails.
 */
export async function lastBlock(network: Network): Promise<number> {
  const stream = streams[networkName(network)];
  if (!stream.isSilent) return stream.newest ?? new Promise((resolve) => stream.waiting.push(resolve));
  stream.latest ??= tonClient(network)
    .getNewestBlock()
    .then(({ seqno }) => seqno)
    .finally(() => {
      stream.latest = undefined;
    });
  return stream.latest;
}

/** Tells whether reads were waiting: then none has been made at another block. */
export function setLastBlock(network: Network, seqno: number): boolean {
  const stream = Object.assign(streams[networkName(network)], { newest: seqno, isSilent: false });
  const waiting = stream.waiting.splice(0);
  for (const resolve of waiting) resolve(seqno);
  return waiting.length > 0;
}

/** Holds until the stream's next block. */
export function setStreamSilent(network: Network): void {
  const stream = Object.assign(streams[networkName(network)], { isSilent: true });
  for (const resolve of stream.waiting.splice(0)) resolve(lastBlock(network));
}

export function forgetLastBlock(): void {
  for (const stream of Object.values(streams)) Object.assign(stream, { newest: undefined, isSilent: false });
}
