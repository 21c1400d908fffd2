import { type BackoffClock, createBackoffFailable } from '@/core/calls/backoff';
import { type Kit, loadKit } from '@/solana/loadKit';
import type { SolanaRpc } from '@/solana/rpc';
import type { SolanaClients } from '@/sync/solana/solanaClients';
import { isNetworkFailure, mapSolanaError, networkFailure, SendSolanaTransactionError } from './solanaErrors';

export interface SolanaNodes extends SolanaClients {
  /** For the waits between attempts. The real one when absent. */
  clock?: BackoffClock;
}

export interface StepOptions {
  /** A refusal of the provider that we can put into words ends the step at once. */
  stopsAtRefusal?: boolean;
  /** Ends the attempts with its reason. */
  signal?: AbortSignal;
  /** The attempts on an endpoint have failed, the last one with this. */
  onFailure?(error: unknown, endpoint: 'primary' | 'fallback'): void;
}

const isRefusal = (error: unknown) => error instanceof SendSolanaTransactionError && !error.isNetworkError;

const failableSolanaBackoff = (clock: BackoffClock | undefined, stopsAtRefusal?: boolean) =>
  createBackoffFailable({
    logErrors: true,
    maxDelay: 3000,
    maxFailureCount: 5,
    failTrigger: (error) => !!stopsAtRefusal && isRefusal(mapSolanaError(error)),
    clock,
  });

/** Up to five attempts on the provider and, if the network is to blame, five on the public endpoint. Raises in words. */
export async function withFallback<Value>(
  name: string,
  { client, publicClient, clock }: SolanaNodes,
  step: (client: SolanaRpc) => Promise<Value>,
  { stopsAtRefusal, signal, onFailure }: StepOptions = {},
): Promise<Value> {
  try {
    return await failableSolanaBackoff(clock, stopsAtRefusal)(name, () => step(client), { signal });
  } catch (failure) {
    onFailure?.(failure, 'primary');
    const error = mapSolanaError(failure);
    if (!isNetworkFailure(error)) throw error;
  }
  try {
    return await failableSolanaBackoff(clock)(name, () => step(publicClient), { signal });
  } catch (failure) {
    onFailure?.(failure, 'fallback');
    throw mapSolanaError(failure);
  }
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
