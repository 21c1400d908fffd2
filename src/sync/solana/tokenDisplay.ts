import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import { bearsTicker, lookOf, passesFor } from '../jettons/lookAlikes';
import { guardedSolanaTokens } from '../jettons/solanaTokens';
import { mintInfoQuery } from './mintInfo';
import { useSolanaToken } from './useSolanaTokens';

/** How amounts of an asset are written. */
export interface TokenDisplay {
  symbol: string;
  /** Undefined until the mint has been read: nothing may stand in for them. */
  decimals: number | undefined;
}

/** For an amount in whole tokens, which needs no decimals. Without a mint it is SOL. */
export function useTokenSymbol(owner: string, mint: string | null | undefined): string {
  const listed = useSolanaToken(owner, mint)?.symbol;
  return mint ? guardedSolanaTokens.get(mint)?.symbol || listed || '?' : 'SOL';
}

/**
 * For an amount in base units. Its decimals are the app's own word or the mint's, never those of the service's list: by them a
 * payment would be a thousand times what the user reads.
 */
export function useTokenDisplay(owner: string, mint: string | null | undefined): TokenDisplay {
  const symbol = useTokenSymbol(owner, mint);
  const known = mint ? guardedSolanaTokens.get(mint)?.decimals : 9;
  const { data } = useQuery({ ...mintInfoQuery(mint ?? '', useNetwork()), enabled: known === undefined });
  return { symbol, decimals: known ?? data?.decimals };
}

/** SOL as a token of its own. */
const WRAPPED_SOL = 'So11111111111111111111111111111111111111112';
const guarded = [...guardedSolanaTokens.values()];
const tickers = new Set(['SOL', ...guarded.map(({ symbol }) => symbol)].map(lookOf));
const names = new Set([...tickers, ...guarded.flatMap(({ name }) => (name ? lookOf(name) : []))]);

/** Whether a token passes for SOL, or for one whose mint the app knows. `name` is for where that is shown. */
export const isSolanaImitation = (mint: string | undefined, symbol: string, name = ''): boolean =>
  !!mint &&
  mint !== WRAPPED_SOL &&
  !guardedSolanaTokens.has(mint) &&
  // Honest names have many words, and "SOL" may be one of them.
  (bearsTicker(symbol, tickers) || passesFor(name, names));
