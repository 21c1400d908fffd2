import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, networkName, solanaNetworkName, useNetwork } from '@/core/network';
import { askSolanaService } from '@/core/service/askSolanaService';
import { queries } from '@/sync/cache/queries';
import { toBase64 } from '@/ton/bytes';

const feeSchema = z.object({ value: z.int().nonnegative() });

/** `transaction` is its wire form in Base64, signed or not. */
const solanaFeesQuery = (transaction: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaTransactionFees(networkName(network), transaction),
    queryFn: () =>
      askSolanaService(`/solana/transaction/fees/${solanaNetworkName(network)}`, { transaction }, feeSchema),
    enabled: !!transaction,
    refetchOnMount: true,
    staleTime: 5000,
    gcTime: 60_000,
  });

/** What a transaction will cost, in lamports. Undefined without one, and until the service has said it. */
export function useSolanaTransactionFees(transaction: Uint8Array | null | undefined): bigint | undefined {
  const { data } = useQuery(solanaFeesQuery(transaction ? toBase64(transaction) : '', useNetwork()));
  return data && BigInt(data.value);
}
