import { queryOptions, useQuery } from '@tanstack/react-query';
import { type Network, networkName, solanaNetworkName, useNetwork } from '@/core/network';
import type { WireTransaction } from '@/solana/order';
import { type NewTokenAccount, rentOfMissing } from '@/solana/tokenAccounts';
import { queries } from '@/sync/cache/queries';
import { askSolanaNode } from '@/sync/solana/solanaClients';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { fetchKit } from './withFallback';

/** `transaction` is its wire form in Base64, signed or not. */
const solanaFeesQuery = (transaction: string, network: Network) =>
  queryOptions({
    queryKey: queries.solanaTransactionFees(networkName(network), transaction),
    async queryFn() {
      const [kit, wire] = [await fetchKit(), fromBase64(transaction)];
      return askSolanaNode(network, async (client) => {
        const feeOf = (wire: WireTransaction) => client.getFeeForMessage(kit.readTransaction(wire).message);
        const renewed = async () => kit.withBlockhash(wire, (await client.getLatestBlockhash()).blockhash);
        // Nodes price nothing whose block hash has expired, and a request may have waited for long.
        const fee = (await feeOf(wire)) ?? (await feeOf(await renewed()));
        if (fee === null) throw new Error('The node names no fee');
        return fee;
      });
    },
    enabled: !!transaction,
    refetchOnMount: true,
    staleTime: 5000,
    gcTime: 60_000,
  });

/** The network's fee for a transaction, in lamports. Undefined without one, and until a node has said it. */
export const useSolanaTransactionFees = (transaction: WireTransaction | undefined): bigint | undefined =>
  useQuery(solanaFeesQuery(transaction ? toBase64(transaction) : '', useNetwork())).data;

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
