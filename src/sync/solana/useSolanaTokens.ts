import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, solanaNetworkName, useNetwork } from '@/core/network';
import { amountSchema, askSolanaService, whileWatched } from '@/core/service/askSolanaService';
import { readableItems } from '@/core/service/schemas';
import { queries } from '../cache/queries';
import { labelSchema, pictureSchema, symbolSchema } from '../jettons/fields';
import { guardedSolanaTokens, knownSolanaTokens } from '../jettons/solanaTokens';

const holdingSchema = z
  .object({
    /** The mint. */
    address: z.string(),
    symbol: symbolSchema,
    name: labelSchema,
    logoURI: pictureSchema.nullish(),
    /** In base units. */
    amount: amountSchema,
  })
  .transform((token) => {
    const { symbol, name } = guardedSolanaTokens.get(token.address) ?? token;
    return { ...token, symbol, name };
  });
/** A token that a Solana address holds. The list's decimals aren't read: `useTokenDecimals` has the true ones. */
export type SolanaTokenBalance = z.infer<typeof holdingSchema>;

const mintSchema = z.object({ address: z.string() });

const FEW = 10;
const isKnown = ({ address }: SolanaTokenBalance) => Number(guardedSolanaTokens.has(address));

/** Anybody can send a wallet thousands: they don't push those that the app knows off the screen. */
const knownFirst = (tokens: SolanaTokenBalance[]) =>
  tokens.length > FEW ? tokens.sort((one, other) => isKnown(other) - isKnown(one)) : tokens;

/** Anybody can send a token that can't be read. But without one that counts, sums would be too small. */
const holdingsSchema = readableItems(holdingSchema, (sent) => {
  const mint = mintSchema.safeParse(sent).data?.address;
  return mint === undefined || knownSolanaTokens.has(mint);
}).transform(knownFirst);

export const fetchSolanaTokens = (address: string, network: Network) =>
  askSolanaService(`/solana/tokens/${solanaNetworkName(network)}`, { address }, holdingsSchema);

const solanaTokensQuery = (address: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaAccount(address, solanaNetworkName(network)).tokens,
    queryFn: () => fetchSolanaTokens(address, network),
    ...whileWatched,
  });

const none: readonly SolanaTokenBalance[] = [];

/** In the service's order, but for a long list. Undefined until they are known. Hardware wallets set `skip`, and have none. */
export function useSolanaTokens(address: string, skip?: boolean): readonly SolanaTokenBalance[] | undefined {
  const isAsked = !skip && !!address;
  const { data } = useQuery({ ...solanaTokensQuery(isAsked ? address : '', useNetwork()), enabled: isAsked });
  return isAsked ? data : none;
}

/** Null without a mint, until the holdings are known, and when they lack it. */
export const useSolanaToken = (owner: string, mint: string | null | undefined): SolanaTokenBalance | null =>
  useSolanaTokens(owner, !mint)?.find(({ address }) => address === mint) ?? null;
