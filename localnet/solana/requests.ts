/*
 * Checks addresses in request bodies and cluster names in paths, and finds the chain for the
 * latter.
 */
import type { Address } from '@solana/kit';
import { z } from 'zod';
import { isSolana } from '../requests';
import { type Call, Refusal } from '../service';
import { type SolanaChain, solanaChain } from './SolanaChain';

export const solanaAddress = z
  .string()
  .refine(isSolana, 'no Solana address')
  .transform((text) => text as Address);

/** The chain that the `:cluster` of a path names. */
export function chainInPath({ world, parameters: { cluster } }: Call<unknown>): SolanaChain {
  if (cluster !== 'mainnet' && cluster !== 'devnet') throw new Refusal(404, `There is no cluster "${cluster}"`);
  // Clients say `devnet` where the world says `testnet`.
  return solanaChain(world, cluster === 'devnet' ? 'testnet' : 'mainnet');
}
