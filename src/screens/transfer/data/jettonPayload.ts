import { useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { addressKey } from '@/sync/cache/addressKey';
import { queries } from '@/sync/cache/queries';
import { getJettonHint } from '@/sync/jettons/hints';
import type { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';

function isBagOfCells(text: string): boolean {
  try {
    Cell.fromBase64(text);
    return true;
  } catch {
    return false;
  }
}

const optionalCell = z
  .string()
  .refine((text) => text === '' || isBagOfCells(text))
  .nullish();
const payloadSchema = z.object({ customPayload: optionalCell, stateInit: optionalCell });
/** What the first transfer of a mintless jetton needs to claim the owner's share, in Base64. */
export type JettonPayload = z.infer<typeof payloadSchema>;

/** Both addresses in the network's friendly form. */
export async function fetchJettonPayload(
  owner: string,
  master: string,
  customPayloadApiUri?: string,
): Promise<JettonPayload> {
  const query = customPayloadApiUri ? `?customPayloadApiUri=${encodeURIComponent(customPayloadApiUri)}` : '';
  const payload = await getFromService(`/mintless/jettons/${master}/transfer/${owner}/payload${query}`, payloadSchema);
  if (!payload) throw new Error('Invalid jetton payload');
  return payload;
}

/** `data` is null for a jetton that needs none, and when it can't be had. */
export function useJettonPayload(owner: Address | undefined, master: Address | undefined) {
  const network = useNetwork();
  const ownerKey = addressKey(owner ?? '', network);
  const masterKey = addressKey(master ?? '', network);
  const { data, isFetching, isError } = useQuery({
    queryKey: queries.jettons.address(ownerKey).walletPayload(masterKey),
    queryFn: async () => {
      const hint = getJettonHint({ owner: ownerKey, master: masterKey, isTestnet: network.isTestnet });
      if (!hint?.extensions?.includes('custom_payload')) return null;
      return fetchJettonPayload(ownerKey, masterKey, hint.jetton.customPayloadApiUri);
    },
    enabled: !!owner && !!master,
    staleTime: 5000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
    // The user waits for it.
    retry: 2,
  });
  return { data: data ?? null, loading: isFetching, isError };
}
