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
const payloadSchema = z.object({
  customPayload: optionalCell,
  stateInit: optionalCell,
  /** Without this, `{"error":"busy"}` would say that there is nothing to claim. */
  error: z.never().optional(),
});
/** What the first transfer of a mintless jetton needs to claim the owner's share, in Base64. */
export type JettonPayload = z.infer<typeof payloadSchema>;

/** Both addresses in the network's friendly form. */
export async function fetchJettonPayload(
  owner: string,
  master: string,
  customPayloadApiUri?: string,
): Promise<JettonPayload> {
  const query = customPayloadApiUri ? `?customPayloadApiUri=${encodeURIComponent(customPayloadApiUri)}` : '';
  return getFromService(`/mintless/jettons/${master}/transfer/${owner}/payload${query}`, payloadSchema);
}

/**
 * Null for a jetton that needs none. Undefined while it is read, however long that takes: without its claim, a transfer
 * would cost its fee and move nothing.
 */
export function useJettonPayload(
  owner: Address | undefined,
  master: Address | undefined,
): JettonPayload | null | undefined {
  const network = useNetwork();
  const ownerKey = addressKey(owner ?? '', network);
  const masterKey = addressKey(master ?? '', network);
  const { data, isFetching } = useQuery({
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
  });
  return isFetching ? undefined : data;
}
