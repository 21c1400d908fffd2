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
 * The app's own word or the mint's, never that of the service's list: by it a payment would be a thousand times what the user
 * reads. Undefined until the mint has been read.
 */
export function useTokenDecimals(mint: string | null | undefined): number | undefined {
  const known = mint ? guardedSolanaTokens.get(mint)?.decimals : 9;
  const { data } = useQuery({ ...mintInfoQuery(mint ?? '', useNetwork()), enabled: known === undefined });
  return known ?? data?.decimals;
}

/** For an amount in base units. */
export const useTokenDisplay = (owner: string, mint: string | null | undefined): TokenDisplay => ({
  symbol: useTokenSymbol(owner, mint),
  decimals: useTokenDecimals(mint),
});

const guarded = [...guardedSolanaTokens.values()];
const tickers = new Set(['SOL', 'Tether', ...guarded.map(({ symbol }) => symbol)].map(lookOf));
const names = new Set([...tickers, ...guarded.map(({ name }) => lookOf(name))]);
// A common word, which honest tokens bear too.
names.delete(lookOf('Gold'));

/** Whether a token passes for SOL, or for one whose mint the app knows. `name` is for where that is shown. */
export const isSolanaImitation = (mint: string | undefined, symbol: string, name = ''): boolean =>
  !!mint &&
  !guardedSolanaTokens.has(mint) &&
  // Honest names have many words, and "SOL" may be one of them.
  (bearsTicker(symbol, tickers) || passesFor(name, names));
