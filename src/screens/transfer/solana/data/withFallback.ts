import { type BackoffClock, createBackoffFailable } from '@/core/calls/backoff';
import { type Kit, loadKit } from '@/solana/loadKit';
import type { SolanaRpc } from '@/solana/rpc';
import { endpointsOf, noteSilence, type SolanaClients } from '@/sync/solana/solanaClients';
import { isNetworkFailure, mapSolanaError, networkFailure, SendSolanaTransactionError } from './solanaErrors';

export interface SolanaNodes extends SolanaClients {
  /** For the waits between attempts. The real one when absent. */
  clock?: BackoffClock;
}

export interface StepOptions {
  /** If the endpoint that is asked first refuses, and we can put that into words, the step ends at once. */
  stopsAtRefusal?: boolean;
  /** Ends the attempts with its reason. */
  signal?: AbortSignal;
  /** The attempts on an endpoint have failed, the last one with this. */
  onFailure?(error: unknown, endpoint: 'primary' | 'fallback'): void;
}

const isRefusal = (error: unknown) => error instanceof SendSolanaTransactionError && !error.isNetworkError;

/**
 * Up to five attempts on the provider and, if the network is to blame, five on the public endpoint. Raises in words. The first
 * attempt that runs out of time is the provider's last: for a minute, the public endpoint is then asked before it.
 */
export async function withFallback<Value>(
  name: string,
  nodes: SolanaNodes,
  step: (client: SolanaRpc) => Promise<Value>,
  { stopsAtRefusal, signal, onFailure }: StepOptions = {},
): Promise<Value> {
  const attempt = (client: SolanaRpc, failTrigger?: (error: unknown) => boolean) =>
    createBackoffFailable({ logErrors: true, maxDelay: 3000, maxFailureCount: 5, failTrigger, clock: nodes.clock })(
      name,
      () => step(client),
      { signal },
    ).catch((failure) => {
      onFailure?.(failure, client === nodes.client ? 'primary' : 'fallback');
      throw mapSolanaError(failure);
    });

  const [first, second] = endpointsOf(nodes);
  const isFinal = (error: unknown) =>
    noteSilence(first, error, nodes.clock) || (!!stopsAtRefusal && isRefusal(mapSolanaError(error)));
  return attempt(first, isFinal).catch((error) => {
    if (!isNetworkFailure(error)) throw error;
    return attempt(second);
  });
}

export const latestBlockhash = (nodes: SolanaNodes, options?: StepOptions) =>
  withFallback('getLatestBlockhash', nodes, (client) => client.getLatestBlockhash(), options);

export const accountAt = (address: string, nodes: SolanaNodes) =>
  withFallback('getAccountInfo', nodes, (client) => client.getAccountInfo(address));

/** In lamports, of an account with so many bytes of data. */
export const rentFor = (bytes: number, nodes: SolanaNodes) =>
  withFallback('getMinimumBalanceForRentExemption', nodes, (client) => client.getMinimumBalanceForRentExemption(bytes));

/** On the web the libraries are a file that has to be fetched. */
export const fetchKit = (): Promise<Kit> =>
  loadKit().catch(() => {
    throw networkFailure('networkRequestFailed');
  });
