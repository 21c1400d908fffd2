import { type Atom, atom, useAtomValue } from 'jotai';
import { type Network, networkName } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import type { Address } from '@/ton/address';
import type { PendingSolanaTransaction, PendingTransaction } from './pendingRecords';

type Update<Entry> = Entry[] | ((records: Entry[]) => Entry[]);

/**
 * Lists of records in the order of their registration, one for each wallet and network. They live in memory alone: at a
 * start, the stores of open transfers register again what is still on its way.
 */
function pendingLists<Entry extends { id: string }, Wallet>(keyOf: (wallet: Wallet, network: Network) => string) {
  const none: Entry[] = [];
  const all = atom<ReadonlyMap<string, { wallet: Wallet; network: Network; records: Entry[] }>>(new Map());
  const lists = new Map<string, Atom<Entry[]>>();

  function listAtom(wallet: Wallet, network: Network): Atom<Entry[]> {
    const key = keyOf(wallet, network);
    const list = lists.get(key) ?? atom((get) => get(all).get(key)?.records ?? none);
    lists.set(key, list);
    return list;
  }

  const get = (wallet: Wallet, network: Network): Entry[] => rootStore().get(listAtom(wallet, network));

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
    /** The lists that have records, by key. */
    allAtom: atom((read) => read(all)),
    listAtom,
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
