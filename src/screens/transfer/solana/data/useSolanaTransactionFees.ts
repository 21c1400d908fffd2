import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, networkName, solanaNetworkName, useNetwork } from '@/core/network';
import { askSolanaService } from '@/core/service/askSolanaService';
import { type NewTokenAccount, rentOfMissing } from '@/solana/tokenAccounts';
import { queries } from '@/sync/cache/queries';
import { askSolanaNode } from '@/sync/solana/solanaClients';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { fetchKit } from './withFallback';

const feeSchema = z.object({ value: z.int().nonnegative() });

const askFees = (transaction: string, network: Network) =>
  askSolanaService(`/solana/transaction/fees/${solanaNetworkName(network)}`, { transaction }, feeSchema);

/** Nodes price nothing whose block hash has expired, and a request may have waited for long. */
async function askFeesWithNewBlockhash(transaction: string, network: Network) {
  const kit = await fetchKit();
  const { blockhash } = await askSolanaNode(network, (client) => client.getLatestBlockhash());
  return askFees(toBase64(kit.withBlockhash(fromBase64(transaction), blockhash)), network);
}

/** `transaction` is its wire form in Base64, signed or not. */
const solanaFeesQuery = (transaction: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaTransactionFees(networkName(network), transaction),
    queryFn: () => askFees(transaction, network).catch(() => askFeesWithNewBlockhash(transaction, network)),
    enabled: !!transaction,
    refetchOnMount: true,
    staleTime: 5000,
    gcTime: 60_000,
  });

/** The network's fee for a transaction, in lamports. Undefined without one, and until the service has said it. */
export function useSolanaTransactionFees(transaction: Uint8Array | null | undefined): bigint | undefined {
  const { data } = useQuery(solanaFeesQuery(transaction ? toBase64(transaction) : '', useNetwork()));
  return data && BigInt(data.value);
}

const newAccountsRentQuery = (accounts: readonly NewTokenAccount[], network: Network) =>
  queryOptions({
    queryKey: queries.solanaNewAccountsRent(solanaNetworkName(network), JSON.stringify(accounts)),
    queryFn: () => askSolanaNode(network, (client) => rentOfMissing(accounts, client)),
    // By the next transaction they may be there.
    gcTime: 0,
  });

/** What it takes to make those of the accounts that are missing, in lamports. Undefined until it has been read. */
export const useNewAccountsRent = (accounts: readonly NewTokenAccount[]): bigint | undefined =>
  useQuery(newAccountsRentQuery(accounts, useNetwork())).data;
