import { type Atom, atom, useAtomValue } from 'jotai';
import { type Network, networkName } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import type { Address } from '@/ton/address';
import type { PendingRecord, PendingSolanaTransaction, PendingTransaction } from './pendingRecords';

type Update<Entry> = Entry[] | ((records: Entry[]) => Entry[]);

/** The same list where there is nothing to leave out. */
const withoutPast = <Entry extends PendingRecord>(records: Entry[]): Entry[] =>
  records.some(({ isPast }) => isPast) ? records.filter(({ isPast }) => !isPast) : records;

/**
 * Lists of records in the order of their registration, one for each wallet and network. They live in memory alone: at a
 * start, the stores of open transfers register again what the history doesn't show.
 *
 * Whoever asks what is under way gets no past records: `forHistory` has them, too.
 */
function pendingLists<Entry extends PendingRecord & { id: string }, Wallet>(
  keyOf: (wallet: Wallet, network: Network) => string,
) {
  const none: Entry[] = [];
  const all = atom<ReadonlyMap<string, { wallet: Wallet; network: Network; records: Entry[] }>>(new Map());
  const lists = new Map<string, { whole: Atom<Entry[]>; current: Atom<Entry[]> }>();

  function atomsOf(wallet: Wallet, network: Network) {
    const key = keyOf(wallet, network);
    const known = lists.get(key);
    if (known) return known;
    const whole = atom((get) => get(all).get(key)?.records ?? none);
    const list = { whole, current: atom((get) => withoutPast(get(whole))) };
    lists.set(key, list);
    return list;
  }

  const get = (wallet: Wallet, network: Network): Entry[] => rootStore().get(atomsOf(wallet, network).whole);

  function set(wallet: Wallet, network: Network, update: Update<Entry>): void {
    const before = get(wallet, network);
    const records = typeof update === 'function' ? update(before) : update;
    if (records === before) return;
    const next = new Map(rootStore().get(all));
    if (records.length > 0) next.set(keyOf(wallet, network), { wallet, network, records });
    else next.delete(keyOf(wallet, network));
    rootStore().set(all, next);
  }

  return {
    /** Of every wallet that has some. */
    allAtom: atom((read) => [...read(all).values()].map((list) => ({ ...list, records: withoutPast(list.records) }))),
    listAtom: (wallet: Wallet, network: Network) => atomsOf(wallet, network).current,
    forHistory: {
      allAtom: atom((read) => [...read(all).values()]),
      listAtom: (wallet: Wallet, network: Network) => atomsOf(wallet, network).whole,
    },
    /** All, as `set` changes them. */
    get,
    set,
    /** Puts a record at the end, in place of any with the same `id`. */
    register: (wallet: Wallet, network: Network, record: Entry) =>
      set(wallet, network, (records) => [...records.filter(({ id }) => id !== record.id), record]),
    /** Where the record is still there. */
    change: (wallet: Wallet, network: Network, isMeant: (record: Entry) => boolean, changes: Partial<Entry>) =>
      set(wallet, network, (records) =>
        records.some(isMeant) ? records.map((one) => (isMeant(one) ? { ...one, ...changes } : one)) : records,
      ),
  };
}

/** A text is taken as it is: give the network's friendly form. Only `openTransfers` registers and sets a status. */
export const pendingTransactionsState = pendingLists<PendingTransaction, Address | string>((wallet, { isTestnet }) =>
  typeof wallet === 'string' ? wallet : wallet.toString({ testOnly: isTestnet }),
);

export const pendingSolanaTransactionsState = pendingLists<PendingSolanaTransaction, string>(
  (wallet, network) => `${wallet} ${networkName(network)}`,
);

export function usePendingTransactions(address: Address | string, isTestnet: boolean) {
  const records = useAtomValue(pendingTransactionsState.listAtom(address, { isTestnet }));
  const set = (update: Update<PendingTransaction>) => pendingTransactionsState.set(address, { isTestnet }, update);
  return [records, set] as const;
}

export function usePendingSolanaTransactions(address: string, isTestnet: boolean) {
  const records = useAtomValue(pendingSolanaTransactionsState.listAtom(address, { isTestnet }));
  const set = (update: Update<PendingSolanaTransaction>) =>
    pendingSolanaTransactionsState.set(address, { isTestnet }, update);
  return [records, set] as const;
}

/** For the history's lists, which also show what has ended a while ago. */
export const useHistoryRecords = (address: Address | string, isTestnet: boolean) =>
  useAtomValue(pendingTransactionsState.forHistory.listAtom(address, { isTestnet }));

export const useSolanaHistoryRecords = (address: string, isTestnet: boolean) =>
  useAtomValue(pendingSolanaTransactionsState.forHistory.listAtom(address, { isTestnet }));
