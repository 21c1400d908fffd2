import { z } from 'zod';
import { postToService } from './serviceApi';

/** The service asks a Solana node in its turn. */
const TIMEOUT_MS = 15_000;

/** One question to the Solana side of the maker's service. Raises for an answer that the schema refuses. */
export async function askSolanaService<Schema extends z.ZodType>(
  path: string,
  body: object,
  schema: Schema,
  signal?: AbortSignal,
): Promise<z.output<Schema>> {
  return postToService(path, body, schema, { signal, timeout: TIMEOUT_MS });
}

/** Lamports or base units, in decimal digits. */
export const amountSchema = z.string().regex(/^\d{1,40}$/);

/**
 * For what the watcher keeps fresh. It hears nothing while the app is away, and nothing of tokens at any time: they lie in
 * accounts of their own.
 */
export const whileWatched = {
  staleTime: 6000,
  refetchInterval: 60_000,
  refetchOnMount: true,
} as const;
