import { notifyManager, type Query } from '@tanstack/react-query';
import { useAtomValue } from 'jotai';
import { useSyncExternalStore } from 'react';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { about } from '../cache/queries';
import { allAnswers, queryClient } from '../cache/queryClient';
import { blockWatcherAtom } from './useBlocksWatcher';

export type SyncState = 'updating' | 'connecting' | 'online';

/** The reads under way, by the address that they are about. */
const reads = new Map<string, Set<Query>>();
const listeners = new Set<() => void>();

function note(query: Query, isRead: boolean): void {
  // The dot stands for the account and its tokens. It doesn't blink for whatever else is polled.
  const [family, kind] = query.queryKey;
  const { owner: address } = about(query.queryKey);
  if (address === undefined || (family !== 'account' && (family !== 'hints' || kind !== 'full'))) return;

  const ofAddress = reads.get(address) ?? new Set();
  const before = ofAddress.size;
  if (isRead) ofAddress.add(query);
  else ofAddress.delete(query);
  if (ofAddress.size > 0) reads.set(address, ofAddress);
  else reads.delete(address);

  if (before > 0 !== ofAddress.size > 0) for (const listener of listeners) notifyManager.schedule(listener);
}

const isFetching = ({ state }: Query) => state.fetchStatus === 'fetching';

// This file runs when a screen first asks, and lists of jettons are read before the user has unlocked the app.
for (const query of allAnswers()) note(query, isFetching(query));
queryClient.getQueryCache().subscribe(({ type, query }) => {
  if (type === 'updated') note(query, isFetching(query));
  if (type === 'removed') note(query, false);
});

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Hears when the address has been read, for what needn't be drawn for that. Gives the end of listening. */
export function onUpdated(address: string, listener: () => void): () => void {
  let wasUpdating = reads.has(address);
  return subscribe(() => {
    const isUpdating = reads.has(address);
    if (wasUpdating && !isUpdating) listener();
    wasUpdating = isUpdating;
  });
}

/** How far the data of an address is, by default the selected account's. Takes the address as query keys name it. */
export function useSyncState(address?: string): SyncState {
  const selected = useSelectedAccount()?.addressString;
  const connection = useAtomValue(blockWatcherAtom);
  const isUpdating = useSyncExternalStore(subscribe, () => reads.has(address ?? selected ?? ''));
  if (isUpdating) return 'updating';
  return connection === 'connecting' ? 'connecting' : 'online';
}
