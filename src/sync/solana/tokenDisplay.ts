import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import { bearsTicker, lookOf } from '../jettons/lookAlikes';
import { knownSolanaTokens } from '../jettons/solanaTokens';
import { mintInfoQuery } from './mintInfo';
import { useSolanaToken } from './useSolanaTokens';

/** How amounts of an asset are written. */
export interface TokenDisplay {
  symbol: string;
  /** Undefined until the mint has been read: nothing may stand in for them. */
  decimals: number | undefined;
}

/** What an order, a record or a holding says of its token. */
type Described = { symbol?: string | null; decimals?: number | null } | null;

const sol: TokenDisplay = { symbol: 'SOL', decimals: 9 };

/** From the order, else the holding, else the tokens that the app knows, whose decimals never change. Without a mint it is SOL. */
export function tokenDisplay(mint: string | null | undefined, order?: Described, holding?: Described): TokenDisplay {
  if (!mint) return sol;
  const known = knownSolanaTokens.get(mint);
  return {
    symbol: order?.symbol || holding?.symbol || known?.symbol || '?',
    decimals: known?.decimals ?? order?.decimals ?? holding?.decimals ?? undefined,
  };
}

/** `tokenDisplay` with the owner's holding. Decimals that nobody names are read from the mint. */
export function useTokenDisplay(owner: string, mint: string | null | undefined, order?: Described): TokenDisplay {
  const { symbol, decimals } = tokenDisplay(mint, order, useSolanaToken(owner, mint));
  const unknown = decimals === undefined && mint ? mint : '';
  const { data } = useQuery({ ...mintInfoQuery(unknown, useNetwork()), enabled: !!unknown });
  return { symbol, decimals: decimals ?? data?.decimals };
}

/** For an amount in whole tokens, which needs no decimals. */
export const useTokenSymbol = (owner: string, mint: string | undefined): string =>
  tokenDisplay(mint, null, useSolanaToken(owner, mint)).symbol;

/** SOL as a token of its own. */
const WRAPPED_SOL = 'So11111111111111111111111111111111111111112';
const tickers = new Set(['SOL', ...[...knownSolanaTokens.values()].map(({ symbol }) => symbol)].map(lookOf));

/** Whether a token passes for SOL, or for one whose mint the app knows. */
export const isSolanaImitation = (mint: string | undefined, symbol: string): boolean =>
  !!mint && mint !== WRAPPED_SOL && !knownSolanaTokens.has(mint) && bearsTicker(symbol, tickers);
