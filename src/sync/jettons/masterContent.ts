import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { batched, whileNo } from './batch';
import { decimalsSchema, labelSchema, pictureSchema, symbolSchema } from './fields';
import { withOwnWords, withPlainDollar } from './known';

const metadata = {
  name: labelSchema.nullable(),
  description: labelSchema.nullish(),
  symbol: symbolSchema.nullable(),
  decimals: decimalsSchema.nullish(),
  originalImage: pictureSchema.nullish(),
  image: z.object({ blurhash: pictureSchema, preview256: pictureSchema }).nullish(),
};
const assetSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('jetton'), metadata: z.object(metadata), address: z.string() }),
  z.object({ type: z.literal('native') }),
]);
const contentSchema = z.object({
  ...metadata,
  /** What a share in a pool of two assets stands for. */
  assets: z.tuple([assetSchema, assetSchema]).optional(),
  /** The exchange that issued the share. */
  pool: z.enum(['dedust', 'ston-fi']).optional(),
});
/** How a jetton describes itself. */
export type JettonMasterContent = z.infer<typeof contentSchema> & { address: string };

export async function fetchJettonMasterContent(
  master: Address,
  isTestnet: boolean,
): Promise<JettonMasterContent | null> {
  const address = addressKey(master, { isTestnet });
  const path = `/jettons/metadata?address=${address}`;
  const content = await getFromService(path, contentSchema.nullable());
  return content && withOwnWords({ ...content, address }, { isTestnet });
}

const read = batched({
  name: 'jetton-master',
  limit: 10,
  read: async (text: string, { isTestnet }) => {
    const master = parseAddress(text);
    return master && fetchJettonMasterContent(master, isTestnet);
  },
});

/** Null when the address is no jetton's master. */
export const jettonMasterContentQueryFn = (master: string, isTestnet: boolean) => () => read(master, { isTestnet });

export const jettonMasterContentQuery = (master: Address | string, network: Network) => {
  const key = addressKey(master, network);
  return queryOptions({
    queryKey: queries.jettons.masterContent(key),
    queryFn: key ? jettonMasterContentQueryFn(key, network.isTestnet) : skipToken,
    ...whileNo,
  });
};

/** Null until it is known. With `wait`, what calls it is drawn only then. */
export function useJettonContent(
  master: Address | string | null | undefined,
  wait = false,
): JettonMasterContent | null {
  const network = useNetwork();
  const query = jettonMasterContentQuery(master ?? '', network);
  // The types offer it in a hook of its own, which always waits.
  const { data } = useQuery({ ...query, ...{ suspense: wait && !!master } });
  return data ? withPlainDollar(data, network) : null;
}
