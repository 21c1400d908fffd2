import { type Network, networkName } from '@/core/network';

type Resolve = (seqno: number) => void;

const newest = { mainnet: undefined as number | undefined, testnet: undefined as number | undefined };
const waiting = { mainnet: [] as Resolve[], testnet: [] as Resolve[] };

/**
 * The newest block that the network's stream has named: every chain read is made there. Waits for the first one of the
 * process, and after a switch of networks for the next one.
 */
export function lastBlock(network: Network): Promise<number> {
  const name = networkName(network);
  const seqno = newest[name];
  return seqno === undefined ? new Promise((resolve) => waiting[name].push(resolve)) : Promise.resolve(seqno);
}

export function setLastBlock(network: Network, seqno: number): void {
  const name = networkName(network);
  newest[name] = seqno;
  for (const resolve of waiting[name].splice(0)) resolve(seqno);
}

export function forgetLastBlock(): void {
  newest.mainnet = undefined;
  newest.testnet = undefined;
}
