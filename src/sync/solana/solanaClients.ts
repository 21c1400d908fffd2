import { type BackoffClock, realClock } from '@/core/calls/backoff';
import { rememberLast } from '@/core/calls/rememberLast';
import type { Network } from '@/core/network';
import { settings } from '@/core/settings';
import { createSolanaRpc, RpcError, type SolanaRpc } from '@/solana/rpc';

export interface SolanaClients {
  /** The keyed provider. */
  client: SolanaRpc;
  /** The cluster's public endpoint, for when the provider can't be reached. */
  publicClient: SolanaRpc;
}

export function rpcEndpoint(isTestnet: boolean): string {
  const url = isTestnet ? settings.TESTNET_SOLANA_RPC_URL : settings.SOLANA_RPC_URL;
  return `${url.replace(/\/$/, '')}/?api-key=${encodeURIComponent(settings.HELIUS_API_KEY)}`;
}

export const publicRpcEndpoint = (isTestnet: boolean): string =>
  isTestnet ? settings.TESTNET_SOLANA_PUBLIC_RPC_URL : settings.SOLANA_PUBLIC_RPC_URL;

const clientsOf = rememberLast(
  (isTestnet: boolean): SolanaClients => ({
    client: createSolanaRpc(rpcEndpoint(isTestnet)),
    publicClient: createSolanaRpc(publicRpcEndpoint(isTestnet)),
  }),
);

/** Testnet means Solana's devnet. */
export const solanaClients = ({ isTestnet }: Network): SolanaClients => clientsOf(isTestnet);

const REST_MS = 60_000;
const resting = new WeakSet<SolanaRpc>();

/** In the order in which to ask them. A provider that has just kept silent comes last, or every question would wait for it. */
export const endpointsOf = ({ client, publicClient }: SolanaClients): [SolanaRpc, SolanaRpc] =>
  resting.has(client) && !resting.has(publicClient) ? [publicClient, client] : [client, publicClient];

/** For a minute, the other endpoint is asked before this one. */
export function askLater(client: SolanaRpc, { wait }: Pick<BackoffClock, 'wait'> = realClock): void {
  if (resting.has(client)) return;
  resting.add(client);
  void wait(REST_MS).then(() => resting.delete(client));
}

/** Whether a question has run out of time. The endpoint is then taken for silent for a minute. */
export function noteSilence(client: SolanaRpc, error: unknown, clock?: Pick<BackoffClock, 'wait'>): boolean {
  const isSilent = error instanceof RpcError && error.facts.silence === 'timeout';
  if (isSilent) askLater(client, clock);
  return isSilent;
}

/** The provider's answer, or the public endpoint's if there is none. */
export function askSolanaNode<Answer>(network: Network, ask: (client: SolanaRpc) => Promise<Answer>): Promise<Answer> {
  const [first, second] = endpointsOf(solanaClients(network));
  return ask(first).catch((error) => {
    noteSilence(first, error);
    return ask(second);
  });
}
