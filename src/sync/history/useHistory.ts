import { useFocusEffect } from '@react-navigation/native';
import { type QueryKey, useInfiniteQuery } from '@tanstack/react-query';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { after } from '@/core/calls/after';
import { solanaNetworkName, useNetwork } from '@/core/network';
import { TRANSACTION_PROCESSING_TIMEOUT } from '@/core/settings';
import type { Address } from '@/ton/address';
import { chainNow } from '../blocks/chainClock';
import { addressKey } from '../cache/addressKey';
import { type PagedList, type PagedQuery, usePagedQuery } from '../cache/pagedQuery';
import { queries } from '../cache/queries';
import { queryClient, touch } from '../cache/queryClient';
import { refreshInUse } from '../cache/refreshInUse';
import { useJetton } from '../jettons/useJetton';
import type { PendingSolanaTransaction, PendingTransaction } from '../transfers/pendingRecords';
import { useHistoryRecords, useSolanaHistoryRecords } from '../transfers/pendingTransfers';
import { accountHistoryQuery, type FeedEntry, jettonHistoryQuery, storedOf, tonHistoryQuery } from './feeds';
import { formatTransactions, type TonTransaction } from './formatTransactions';
import {
  type AccountItem,
  type JettonItem,
  mergeAccountFeed,
  mergeJettonFeed,
  mergeSolanaFeed,
  type SolanaItem,
} from './mergeFeeds';
import { isReadable, solanaHistoryQuery } from './solanaFeeds';
import { isPast } from './unified';
import { useFormatContext } from './useFormatContext';
import { useIsImpostor } from './useIsImpostor';

/** What a list of history shows. */
export interface Feed<Item> {
  /** Pending transfers, then the others, newest first. An entry that stays as it is keeps its object. */
  transactions: Item[];
  /** Without those that ended a while ago. */
  pendingCount: number;
  /** Until page one has been answered. */
  loading: boolean;
  hasNext: boolean;
  /** May be called at any time. */
  next: () => void;
  /** Reads page one again, and the balances in use. Ends with their answers or first failures. */
  refresh: () => Promise<void>;
}

/** The records that hide newer entries: those of the last minute. */
function useYoung<Entry extends { time: number }>(records: Entry[]): Entry[] {
  const [now, setNow] = useState(chainNow);
  const young = records.filter(({ time }) => time * 1000 + TRANSACTION_PROCESSING_TIMEOUT > now);
  const nextEnd = Math.min(...young.map(({ time }) => time * 1000 + TRANSACTION_PROCESSING_TIMEOUT));
  useEffect(() => {
    if (!Number.isFinite(nextEnd)) return;
    return after(nextEnd - chainNow(), () => setNow(Math.max(chainNow(), nextEnd)));
  }, [nextEnd]);
  return young;
}

function feedOf<Item extends { type: string; data: object }>(
  list: PagedList<unknown>,
  transactions: Item[],
  owner: string,
) {
  return {
    transactions,
    pendingCount: transactions.filter((item) => item.type === 'pending' && !isPast(item)).length,
    loading: list.entries === null,
    hasNext: list.hasNext,
    next: list.next,
    refresh: () => refreshInUse(owner, []),
  };
}

function useAccountFeed<Cursor>(
  options: PagedQuery<FeedEntry, Cursor>,
  owner: string,
  solana: PendingSolanaTransaction[],
  solanaAddress?: string,
): Feed<AccountItem> {
  const list = usePagedQuery({ ...options, refetchOnMount: 'always' });
  const context = useFormatContext(owner);
  const ton = useHistoryRecords(owner, context.network.isTestnet);
  const young = useYoung<PendingTransaction | PendingSolanaTransaction>([...ton, ...solana]);
  const isImpostor = useIsImpostor(owner, solanaAddress);
  const transactions = mergeAccountFeed(list.entries ?? [], context, { ton, solana, young }, isImpostor, solanaAddress);
  return feedOf(list, transactions, owner);
}

const noRecords: PendingSolanaTransaction[] = [];

/** The TON history of a wallet, with its pending transfers. */
export function useUnifiedTransactions(address: Address | string): Feed<AccountItem> {
  const network = useNetwork();
  return useAccountFeed(tonHistoryQuery(address, network), addressKey(address, network), noRecords);
}

function readAgain(queryKey: QueryKey): void {
  const query = queryClient.getQueryCache().find({ queryKey });
  if (query?.isActive() && query.state.fetchStatus === 'idle') query.fetch().catch(() => {});
}

/** The history of the current wallet on both chains, with its pending transfers. Read again when its screen comes up. */
export function useUnifiedTransactionsV3(): Feed<AccountItem> {
  const network = useNetwork();
  const { tonAddressString: owner = '', solanaAddress = '' } = useCurrentAddress();
  const solana = useSolanaHistoryRecords(solanaAddress, network.isTestnet);
  useFocusEffect(useCallback(() => readAgain(queries.transactionsV3(owner, solanaAddress)), [owner, solanaAddress]));
  return useAccountFeed(accountHistoryQuery(owner, solanaAddress, network), owner, solana, solanaAddress);
}

/** Keeps that history up to date for its tab, and draws nothing when it changes. */
export function useKeepHistory(): void {
  const { tonAddressString = '', solanaAddress = '' } = useCurrentAddress();
  const options = accountHistoryQuery(tonAddressString, solanaAddress, useNetwork());
  useInfiniteQuery({ ...options, refetchOnMount: true, notifyOnChangeProps: [] });
}

/** The same for an account that has only a TON history. */
export function useKeepTonHistory(address: Address): void {
  useInfiniteQuery({ ...tonHistoryQuery(address, useNetwork()), refetchOnMount: true, notifyOnChangeProps: [] });
}

/** The transfers of one jetton of a wallet, with the pending ones and without the fees paid to the relay. */
export function useUnifiedJettonTransactions(address: Address | string, master: Address | string): Feed<JettonItem> {
  const context = useFormatContext(address);
  const { network } = context;
  const owner = addressKey(address, network);
  const masterKey = addressKey(master, network);
  const options = jettonHistoryQuery(owner, masterKey, network);
  const list = usePagedQuery({ ...options, refetchOnMount: true });
  useFollowBalance(owner, masterKey);
  const all = useHistoryRecords(owner, network.isTestnet);
  const records = all.filter(
    ({ body }) => body?.type === 'token' && addressKey(body.jetton.master, network) === masterKey,
  );
  const young = useYoung(records);
  const isImpostor = useIsImpostor(owner);
  return feedOf(list, mergeJettonFeed(list.entries ?? [], context, { records, young }, isImpostor), owner);
}

/** Tokens can arrive without a message to their owner, and then no block names them. */
function useFollowBalance(owner: string, master: string): void {
  const balance = useJetton({ owner, master })?.balance;
  const seen = useRef(balance);
  useEffect(() => {
    if (seen.current === balance) return;
    seen.current = balance;
    const query = queryClient.getQueryCache().find({ queryKey: queries.jettons.address(owner).transactions(master) });
    if (query) touch(query);
  }, [balance, owner, master]);
}

/** The history of a Solana address with its pending transfers; with a mint, both for that token alone. */
export function useUnifiedSolanaTransactions(owner: string, mint?: string): Feed<SolanaItem> {
  const network = useNetwork();
  const list = usePagedQuery({ ...solanaHistoryQuery(owner, mint, network), refetchOnMount: 'always' });
  const all = useSolanaHistoryRecords(owner, network.isTestnet);
  const records = all.filter((record) => !mint || (record.type === 'tx' && record.tx.token?.mint === mint));
  const young = useYoung(records);
  const refresh = () => refreshInUse(null, [queries.solanaAccount(owner, solanaNetworkName(network)).all]);
  const entries = (list.entries ?? []).filter(isReadable);
  const isImpostor = useIsImpostor(undefined, owner);
  const transactions = mergeSolanaFeed(entries, { owner, network }, { records, young }, isImpostor);
  return { ...feedOf(list, transactions, owner), refresh };
}

/**
 * The two newest rows of an account's TON history, of one direction if `kind` is given: what a relay delivers goes out,
 * too. None until it has loaded.
 */
export function useLastTwoTxs({ account, kind }: { account: Address | string; kind?: 'in' | 'out' }): TonTransaction[] {
  const context = useFormatContext(account);
  const { entries } = usePagedQuery(tonHistoryQuery(account, context.network));
  const rows = formatTransactions((entries ?? []).flatMap(storedOf), context);
  return rows.filter(({ isOutgoing }) => !kind || isOutgoing === (kind === 'out')).slice(0, 2);
}
