import { z } from 'zod';
import { captureError } from '@/core/log';
import { type Network, networkName } from '@/core/network';
import { whileWatched } from '@/core/service/askSolanaService';
import { postToService } from '@/core/service/serviceApi';
import { associatedTokenAddress } from '@/solana/tokenAccounts';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { entriesOf, type Page, pagedQuery } from '../cache/pagedQuery';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { touchHints } from '../jettons/hints';
import { isUsdcMint, usdcMint } from '../jettons/solanaTokens';
import { lastTransaction } from './lastTransaction';
import {
  type JettonTransfer,
  jettonTransferIdSchema,
  jettonTransferSchema,
  type SolanaPlace,
  type SolanaTransaction,
  type StoredTransaction,
  solanaPlaceSchema,
  solanaTransactionSchema,
  storedTransactionSchema,
  type TransactionId,
  transactionIdSchema,
} from './transactionRecords';

const STALE_MS = 5000;
const TIMEOUT_MS = 15_000;

// An entry that can't be read keeps its place with `data` null: the next page may have to begin there.
type TonEntry = TransactionId & { type: 'ton'; data: StoredTransaction | null };
type SolanaEntry = { type: 'solana' } & ({ data: SolanaTransaction } | { data: null; place: SolanaPlace });
export type FeedEntry = TonEntry | SolanaEntry;
/** The TON transaction of an entry, if it is one that could be read. */
export const storedOf = (entry: FeedEntry) => (entry.type === 'ton' && entry.data ? [entry.data] : []);
/** The same for Solana. */
export const solanaOf = (entry: FeedEntry) => (entry.type === 'solana' && entry.data ? [entry.data] : []);

export type JettonEntry = TransactionId & { data: JettonTransfer | null };

const idOf = ({ lt, hash }: TransactionId) => `${lt}_${hash}`;
const placeOf = (entry: SolanaEntry): SolanaPlace => (entry.data === null ? entry.place : entry.data);
const feedIdOf = (entry: FeedEntry) => (entry.type === 'ton' ? idOf(entry) : placeOf(entry).signature);
const cursorOf = (entry: TransactionId | undefined) => (entry ? { lt: entry.lt, hash: entry.hash } : null);

/** Null, and a line in the error log, for what doesn't pass. */
function read<Schema extends z.ZodType>(schema: Schema, entry: unknown): z.output<Schema> | null {
  const { data = null, error } = schema.safeParse(entry);
  if (error) captureError(new Error(z.prettifyError(error)), 'history:unreadableEntry');
  return data;
}

const post = <Schema extends z.ZodType>(path: string, body: object, schema: Schema, signal: AbortSignal) =>
  postToService(path, body, schema, { signal, timeout: TIMEOUT_MS });

const answerSchema = z.object({ data: z.array(z.unknown()) });
const envelopeSchema = z.object({ type: z.string(), data: z.unknown() });

/** The service may send a little less than a page, and still have more. */
const isFull = (sent: unknown[], pageSize: number) => sent.length >= pageSize - 2;

/**
 * From a TON transaction on there is at least that one. A service that doesn't send it has yet to hear of it, unless what is
 * newer on Solana fills the page.
 */
async function postFrom(
  ton: TransactionId | undefined,
  path: string,
  body: object,
  pageSize: number,
  signal: AbortSignal,
) {
  const { data } = await post(path, body, answerSchema, signal);
  const hasTon = data.some((entry) => envelopeSchema.safeParse(entry).data?.type === 'ton');
  if (ton && !hasTon && !isFull(data, pageSize)) throw new Error('The service is behind the chain');
  return data;
}

function readFeedEntry(sent: unknown): FeedEntry[] {
  const envelope = read(envelopeSchema, sent);
  if (!envelope) return [];
  if (envelope.type !== 'ton') {
    const data = read(solanaTransactionSchema, envelope.data);
    if (data) return [{ type: 'solana', data }];
    const place = solanaPlaceSchema.safeParse(envelope.data).data;
    return place ? [{ type: 'solana', data: null, place }] : [];
  }
  const id = transactionIdSchema.safeParse(envelope.data).data;
  const data = read(storedTransactionSchema, envelope.data);
  return id ? [{ type: 'ton', ...id, data }] : [];
}

interface FeedPage {
  queryKey: readonly unknown[];
  owner: string;
  sent: unknown[];
  /** The transaction that a later page begins with, and that the page before has already. */
  after: TransactionId | null | undefined;
  /** How many entries the service sends when it has enough. */
  pageSize: number;
}

function feedPage({ queryKey, owner, sent, after, pageSize }: FeedPage): Page<FeedEntry> {
  const entries = sent.flatMap(readFeedEntry).filter((entry) => !after || feedIdOf(entry) !== idOf(after));
  const tokens = entries.filter((entry) => entry.type === 'ton' && entry.data?.operation.items[0]?.kind === 'token');
  if (tokens.length > 0) {
    const known = new Set(entriesOf<FeedEntry>(queryClient.getQueryData(queryKey)).map(feedIdOf));
    if (tokens.some((entry) => !known.has(feedIdOf(entry)))) touchHints(owner);
  }
  return { entries, hasMore: entries.length > 0 && isFull(sent, pageSize) };
}

const isTon = (entry: FeedEntry) => entry.type === 'ton';

/** The TON history of an address. */
export function tonHistoryQuery(address: Address | string, network: Network) {
  const owner = addressKey(address, network);
  const params = { type: 'ton' };
  const queryKey = queries.transactionsV2(owner, false, params);
  const pageSize = 16;
  const list = pagedQuery<FeedEntry, TransactionId>({
    queryKey,
    pageSize,
    idOf: feedIdOf,
    cursorAfter: (entries) => cursorOf(entries.findLast(isTon)),
    async readPage(after, signal) {
      const ton = after ?? (await lastTransaction(owner, network, signal));
      if (!ton) return { entries: [], hasMore: false };
      const sent = await postFrom(ton, `/transactions/v2/${owner}`, { cursor: { ton }, params }, pageSize, signal);
      return feedPage({ queryKey, owner, sent, after, pageSize });
    },
  });
  return { ...list, enabled: !!owner, staleTime: STALE_MS, refetchOnWindowFocus: true };
}

/** A `before` of null asks for the newest. */
interface AccountCursor {
  ton?: TransactionId;
  solana?: { before: string | null };
  solanaToken?: { before: string | null; mint: string };
}

const isUSDCTransaction = ({ tokenTransfers }: SolanaPlace): boolean =>
  tokenTransfers.some(({ mint }) => isUsdcMint(mint));

/** Each of the three sources goes on after its own last entry, on whichever page that stands. */
function accountCursorAfter(entries: FeedEntry[], mint: string): AccountCursor | null {
  const ton = cursorOf(entries.findLast(isTon));
  const ofSolana = entries.flatMap((entry) => (entry.type === 'solana' ? [placeOf(entry)] : []));
  const solana = ofSolana.findLast((transaction) => !isUSDCTransaction(transaction));
  const token = ofSolana.findLast(isUSDCTransaction);
  if (!ton && !solana && !token) return null;
  return {
    ...(ton && { ton }),
    ...(solana && { solana: { before: solana.signature } }),
    ...(token && { solanaToken: { before: token.signature, mint } }),
  };
}

/** The histories of a TON address and of its Solana wallet in one list. `solanaAddress` is empty without one. */
export function accountHistoryQuery(address: Address | string, solanaAddress: string, network: Network) {
  const owner = addressKey(address, network);
  const queryKey = queries.transactionsV3(owner, solanaAddress);
  const mint = usdcMint(network);
  const pageSize = 32;

  async function firstCursor(signal: AbortSignal): Promise<AccountCursor> {
    const ton = await lastTransaction(owner, network, signal).catch((error) => {
      signal.throwIfAborted();
      captureError(error, 'getInitialCursor:ton');
    });
    return { ...(ton && { ton }), solana: { before: null }, solanaToken: { before: null, mint } };
  }

  const list = pagedQuery<FeedEntry, AccountCursor>({
    queryKey,
    pageSize,
    idOf: feedIdOf,
    cursorAfter: (entries) => accountCursorAfter(entries, mint),
    async readPage(after, signal) {
      const solanaATAaddress = solanaAddress && associatedTokenAddress(solanaAddress, mint);
      const account = { tonAddress: owner, solanaAddress, solanaATAaddress };
      const cursor = after ?? (await firstCursor(signal));
      const body = { account, network: networkName(network), cursor, limit: pageSize };
      const sent = await postFrom(cursor.ton, '/transactions/v3', body, pageSize, signal);
      return feedPage({ queryKey, owner, sent, after: after?.ton, pageSize });
    },
  });
  return { ...list, enabled: !!owner, ...(solanaAddress && whileWatched), staleTime: STALE_MS };
}

function readJettonEntry(sent: unknown): JettonEntry[] {
  const id = jettonTransferIdSchema.safeParse(sent).data;
  const data = read(jettonTransferSchema, sent);
  return id ? [{ lt: id.transaction_lt, hash: id.transaction_hash, data }] : [];
}

/** The transfers of one jetton to and from an address. */
export function jettonHistoryQuery(address: Address | string, jetton: Address | string, network: Network) {
  const [owner, master] = [addressKey(address, network), addressKey(jetton, network)];
  const pageSize = 16;
  const list = pagedQuery<JettonEntry, TransactionId>({
    queryKey: queries.jettons.address(owner).transactions(master),
    pageSize,
    idOf,
    cursorAfter: (entries) => cursorOf(entries.at(-1)),
    async readPage(after, signal) {
      const body = { master, address: owner, isTestnet: network.isTestnet, limit: pageSize, beforeLt: after?.lt };
      const sent = await post('/jettons/wallet/transactions', body, z.array(z.unknown()), signal);
      // So that the balance follows the list.
      if (!after) touchHints(owner);
      const entries = sent.flatMap(readJettonEntry).filter((entry) => !after || idOf(entry) !== idOf(after));
      return { entries, hasMore: entries.length > 0 && sent.length >= (after ? pageSize : pageSize - 1) };
    },
  });
  return { ...list, enabled: !!owner && !!master, staleTime: STALE_MS, refetchOnWindowFocus: true };
}
