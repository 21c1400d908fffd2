import { z } from 'zod';
import { type Network, solanaNetworkName } from '@/core/network';
import { askSolanaService, whileWatched } from '@/core/service/askSolanaService';
import { readableItems } from '@/core/service/schemas';
import { associatedTokenAddress } from '@/solana/tokenAccounts';
import { pagedQuery } from '../cache/pagedQuery';
import { queries } from '../cache/queries';
import {
  type SolanaPlace,
  type SolanaTransaction,
  solanaPlaceSchema,
  solanaTransactionSchema,
} from './transactionRecords';

const PAGE_SIZE = 16;

/** A transaction that can't be read keeps its place: the next page may have to begin there. */
export type SolanaEntry = SolanaTransaction | SolanaPlace;
const entriesSchema = readableItems(z.union([solanaTransactionSchema, solanaPlaceSchema]));

export const isReadable = (entry: SolanaEntry): entry is SolanaTransaction => 'timestamp' in entry;

/** The history of a Solana address, or with a mint the history of its account for this token. */
export function solanaHistoryQuery(owner: string, mint: string | undefined, network: Network) {
  const cluster = solanaNetworkName(network);
  const keys = queries.solanaAccount(owner, cluster);
  const list = pagedQuery<SolanaEntry, string>({
    queryKey: mint ? keys.tokenTransactions(mint) : keys.transactions,
    pageSize: PAGE_SIZE,
    idOf: ({ signature }) => signature,
    cursorAfter: (entries) => entries.at(-1)?.signature ?? null,
    async readPage(before, signal) {
      const address = mint ? associatedTokenAddress(owner, mint) : owner;
      const body = { address, limit: PAGE_SIZE, before: before ?? undefined, mint };
      const sent = await askSolanaService(`/solana/transactions/${cluster}`, body, z.array(z.unknown()), signal);
      return { entries: entriesSchema.parse(sent), hasMore: sent.length >= PAGE_SIZE };
    },
  });
  return { ...list, ...whileWatched };
}
