import { z } from 'zod';
import { getFromService } from '@/core/service/serviceApi';

/** Only the number of items is read: one of a kind that this version doesn't know is an NFT all the same. */
const pageSchema = z.object({ items: z.array(z.unknown()), cursor: z.string().nullish() });
export type NftPage = z.infer<typeof pageSchema>;

/** `address` in the network's friendly form. The service knows of none on testnet. */
export async function fetchNfts(address: string, isTestnet: boolean, first = 10, after?: string): Promise<NftPage> {
  if (isTestnet) return { items: [] };
  const path = `/nfts/${address}?first=${first}${after ? `&after=${encodeURIComponent(after)}` : ''}`;
  const options = { invalid: 'Error fetching nfts', needsStatus200: true };
  return (await getFromService(path, z.object({ data: pageSchema }), options)).data;
}
