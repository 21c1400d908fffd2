import { skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { readableItems } from '@/core/service/schemas';
import { postToService } from '@/core/service/serviceApi';
import { queries } from '@/sync/cache/queries';
import { usdyMintAddress, XAUT0MintAddress } from '@/sync/jettons/solanaTokens';

/** The market's numbers for the tokens that it describes, by mint. */
const tokenIds = new Map([
  [usdyMintAddress, '29256'],
  [XAUT0MintAddress, '37082'],
]);

const itemSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('link'), title: z.string(), url: z.string() }),
  z.object({ type: z.literal('text'), title: z.string(), value: z.string() }),
]);
export type TokenInfoItem = z.infer<typeof itemSchema>;

const infoSchema = z.object({
  description: z.object({ description: z.string(), items: readableItems(itemSchema) }).nullish(),
  data: z.object({ symbol: z.string() }),
});

/** What there is to tell about a token. Undefined until it has been read, and for ever for most tokens. */
export function useTokenInfo(mint: string) {
  const id = tokenIds.get(mint);
  return useQuery({
    queryKey: queries.tokenInfo(id ?? ''),
    queryFn: id ? () => postToService('/token/info', { id }, infoSchema) : skipToken,
    staleTime: 3_600_000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  }).data;
}
