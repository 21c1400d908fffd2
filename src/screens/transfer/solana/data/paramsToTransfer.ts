import { settings } from '@/core/settings';
import type { SolanaTransferParams } from '@/navigation/params/solana';
import type { SolanaOrder, SolanaRequestingApp } from '@/solana/order';
import { readRequest, type SolanaRequest } from '@/solana/readRequest';
import { fetchKit } from './withFallback';

export interface InstructionsTransfer extends SolanaRequest {
  type: 'instructions';
  app?: SolanaRequestingApp;
}

export type SolanaTransfer = { type: 'order'; order: SolanaOrder } | InstructionsTransfer;

/** What the confirmation shows. Null for a request that can't be read; raises when the libraries can't be fetched. */
export async function paramsToTransfer(params: SolanaTransferParams): Promise<SolanaTransfer | null> {
  if (params.type === 'order') return params;
  const text = params.type === 'message' ? params.message : params.transaction;
  const request = readRequest(await fetchKit(), params.type, text, settings.NUVELA_PROGRAM_ADDRESS);
  return request && { ...request, type: 'instructions', app: params.app };
}
