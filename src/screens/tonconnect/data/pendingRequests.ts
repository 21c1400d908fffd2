/*
 * Keeps the list of requests that wait for each wallet address, and hides those whose session has
 * gone. The interface reads it through an atom, other code through `pendingRequestsOf`. Both
 * writers start from the filtered list too, so a request without its session leaves the store at
 * the next write.
 */
import { atom, useAtomValue } from 'jotai';
import { selectedAccountSelector } from '@/core/appState/appStateAtom';
import { rootStore } from '@/core/stores/rootStore';
import { connectionsOf, remoteSessionsIn } from '@/sync/tonconnect/connectedApps';
import {
  type Connections,
  connectionsMapAtom,
  pendingRequestsAtom,
  setPendingRequests,
} from '@/sync/tonconnect/stores';
import type { PendingConnectRequest } from '@/tonconnect/connectRecords';

type Requests = readonly PendingConnectRequest[];

/**
 * Shared by all empty results, so that the selector gives the same reference and its readers don't
 * render anew.
 */
const NONE: Requests = [];

/** A request whose session is gone can't be answered. */
function withSession(requests: Requests = NONE, connections: Connections = {}): Requests {
  if (requests.length === 0) return NONE;
  const clientIds = new Set(remoteSessionsIn(connections).map(({ clientSessionId }) => clientSessionId));
  const kept = requests.filter(({ from }) => clientIds.has(from));
  // If none was filtered out, the array that came in is given back, for the same reason.
  return kept.length < requests.length ? kept : requests;
}

export const pendingRequestsSelector = atom((get) => {
  const address = get(selectedAccountSelector)?.addressString;
  return address ? withSession(get(pendingRequestsAtom)[address], get(connectionsMapAtom)[address]) : NONE;
});

/** The requests that wait for the selected wallet, oldest first. */
export const useConnectPendingRequests = (): Requests => useAtomValue(pendingRequestsSelector);

const storedOf = (address: string) => rootStore().get(pendingRequestsAtom)[address] ?? NONE;

export const pendingRequestsOf = (address: string): Requests => withSession(storedOf(address), connectionsOf(address));

export const fileRequest = (address: string, request: PendingConnectRequest): void =>
  setPendingRequests(address, [...pendingRequestsOf(address), request]);

export function dropRequests(address: string, isDropped: (request: PendingConnectRequest) => boolean): void {
  // Looks at the stored list, not the filtered one, so that requests without a session can be
  // dropped too. Without a match nothing is written.
  if (!storedOf(address).some(isDropped)) return;
  setPendingRequests(
    address,
    pendingRequestsOf(address).filter((request) => !isDropped(request)),
  );
}
