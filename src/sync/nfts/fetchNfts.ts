import { z } from 'zod';
import { getFromService } from '@/core/service/serviceApi';
import { addressSchema, labelSchema } from '../jettons/fields';

/** One of a kind that this version doesn't know is an NFT all the same. */
const pageSchema = z.object({ items: z.array(z.unknown()), cursor: z.string().nullish() });
export type NftPage = z.infer<typeof pageSchema>;

/** `address` in the network's friendly form. The service knows of none on testnet. */
export async function fetchNfts(
  address: string,
  isTestnet: boolean,
  first = 10,
  after?: string,
  signal?: AbortSignal,
): Promise<NftPage> {
  if (isTestnet) return { items: [] };
  const path = `/nfts/${address}?first=${first}${after ? `&after=${encodeURIComponent(after)}` : ''}`;
  const options = { invalid: 'Error fetching nfts', needsStatus200: true, signal };
  return (await getFromService(path, z.object({ data: pageSchema }), options)).data;
}

const namedSchema = z.object({ address: addressSchema, name: labelSchema });
/** Nobody waits longer for a name. */
export const LONGEST_NAME_MS = 5000;

/** What the service calls the NFTs of `address`, by raw address, as far as it has answered in time. */
export async function fetchNftNames(address: string, isTestnet: boolean): Promise<ReadonlyMap<string, string>> {
  const names = new Map<string, string>();
  const signal = AbortSignal.timeout(LONGEST_NAME_MS);
  let after: string | undefined;
  try {
    do {
      const { items, cursor } = await fetchNfts(address, isTestnet, 100, after, signal);
      for (const item of items) {
        const { data } = namedSchema.safeParse(item);
        if (data) names.set(data.address.toRawString(), data.name.trim());
      }
      after = items.length > 0 && cursor && cursor !== after ? cursor : undefined;
    } while (after);
  } catch {
    // What it has said until then counts.
  }
  return names;
}
