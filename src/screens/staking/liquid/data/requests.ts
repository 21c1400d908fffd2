import { liquidRoundLength } from '@/ton/contracts/liquidPool';

interface Round {
  roundId: number;
  /** Unix seconds. */
  roundEnd: number;
}

interface Requests {
  /** The oldest first. */
  pending: { round: number; amount: bigint; pendingUntil: number }[];
  /** All that can be collected. Undefined without such a request. */
  ready: bigint | undefined;
}

/** A request is paid so many rounds after its own. */
const ROUNDS = 3;

/** `requests` are nanotons by the round in which they were asked for. */
export function sortRequests(requests: Record<string, string>, now: Round, isTestnet: boolean): Requests {
  const roundLength = liquidRoundLength(isTestnet);
  const all = Object.entries(requests)
    .map(([round, amount]) => ({ round: Number(round), amount: BigInt(amount) }))
    .sort((one, other) => one.round - other.round);
  const sorted: Requests = { pending: [], ready: undefined };
  for (const { round, amount } of all) {
    const roundsLeft = round + ROUNDS - now.roundId;
    if (roundsLeft <= 0) sorted.ready = (sorted.ready ?? 0n) + amount;
    else sorted.pending.push({ round, amount, pendingUntil: now.roundEnd + (roundsLeft - 1) * roundLength });
  }
  return sorted;
}

/** When the first of the pool's two proxies is free again. */
export const nextCycleOf = (proxies: { proxyZeroStakeUntil: number; proxyOneStakeUntil: number }): number =>
  Math.min(proxies.proxyZeroStakeUntil, proxies.proxyOneStakeUntil);
