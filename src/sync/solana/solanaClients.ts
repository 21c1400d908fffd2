import type { Network } from '@/core/network';
import { settings } from '@/core/settings';
import { createSolanaRpc, type SolanaRpc } from '@/solana/rpc';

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

/** Testnet means Solana's devnet. A client holds nothing but its address. */
export const solanaClients = ({ isTestnet }: Network): SolanaClients => ({
  client: createSolanaRpc(rpcEndpoint(isTestnet)),
  publicClient: createSolanaRpc(publicRpcEndpoint(isTestnet)),
});

/** The provider's answer, or the public endpoint's if there is none. */
export function askSolanaNode<Answer>(network: Network, ask: (client: SolanaRpc) => Promise<Answer>): Promise<Answer> {
  const { client, publicClient } = solanaClients(network);
  return ask(client).catch(() => ask(publicClient));
}
