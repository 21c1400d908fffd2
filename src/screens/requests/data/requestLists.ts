import { atom, type PrimitiveAtom, useAtomValue } from 'jotai';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import { ownAddress, type WalletRequest } from './walletRequest';

export type WalletRequestsConnectionStatus = 'disconnected' | 'connecting' | 'connected';

/** An atom for each wallet, by its `ownAddress`. In memory only. */
function forEachWallet<Value>(initial: Value): (key: string) => PrimitiveAtom<Value> {
  const atoms = new Map<string, PrimitiveAtom<Value>>();
  return (key) => atoms.get(key) ?? atoms.set(key, atom(initial)).get(key)!;
}

export const walletRequestsState = forEachWallet<readonly WalletRequest[]>([]);
export const walletRequestsConnectionState = forEachWallet<WalletRequestsConnectionStatus>('disconnected');

/** What can be done to one wallet's list. */
export function requestList(key: string) {
  const change = (update: (list: readonly WalletRequest[]) => readonly WalletRequest[]) =>
    rootStore().set(walletRequestsState(key), update);
  const find = (id: string) =>
    rootStore()
      .get(walletRequestsState(key))
      .find(({ requestId }) => requestId === id);
  return {
    find,
    /** The stream and a call may both bring the same one. */
    addRequest: (record: WalletRequest) => change((list) => (find(record.requestId) ? list : [...list, record])),
    updateRequest: (id: string, fields: Partial<WalletRequest>) =>
      change((list) => list.map((record) => (record.requestId === id ? { ...record, ...fields } : record))),
    removeRequest: (id: string) => change((list) => list.filter(({ requestId }) => requestId !== id)),
    /** One that is listed twice would be two cards, of which one never leaves. */
    replaceRequests: (records: readonly WalletRequest[]) =>
      change(() => [...new Map(records.map((record) => [record.requestId, record])).values()]),
  };
}

/** The `ownAddress` of the wallet that the screen works on. Empty without one. */
export function useRequestsKey(): string {
  const account = useScreenAccount();
  const network = useNetwork();
  return account ? ownAddress(account.address, network) : '';
}

/** Requests of both directions, by default of the wallet that the screen works on. */
export function useWalletRequests(key?: string): readonly WalletRequest[] {
  const current = useRequestsKey();
  return useAtomValue(walletRequestsState(key ?? current));
}

export function useWalletRequestsConnection(key?: string): WalletRequestsConnectionStatus {
  const current = useRequestsKey();
  return useAtomValue(walletRequestsConnectionState(key ?? current));
}
