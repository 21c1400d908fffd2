import { notifyManager, type Query } from '@tanstack/react-query';
import { useAtomValue } from 'jotai';
import { useSyncExternalStore } from 'react';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { queryClient } from '../cache/queryClient';
import { blockWatcherAtom } from './useBlocksWatcher';

export type SyncState = 'updating' | 'connecting' | 'online';

/** The reads under way, by the address that they are about. */
const reads = new Map<string, Set<Query>>();
const listeners = new Set<() => void>();

function note(query: Query, isRead: boolean): void {
  const [family, second, third] = query.queryKey;
  if (family !== 'account' && (family !== 'hints' || second !== 'full')) return;
  const address = String(family === 'account' ? second : third);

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
const cache = queryClient.getQueryCache();
for (const query of cache.getAll() as Query[]) note(query, isFetching(query));
cache.subscribe(({ type, query }) => {
  if (type === 'updated') note(query, isFetching(query));
  if (type === 'removed') note(query, false);
});

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** How far the data of an address is, by default the selected account's. Takes the address as query keys name it. */
export function useSyncState(address?: string): SyncState {
  const selected = useSelectedAccount()?.addressString;
  const connection = useAtomValue(blockWatcherAtom);
  const isUpdating = useSyncExternalStore(subscribe, () => reads.has(address ?? selected ?? ''));
  if (isUpdating) return 'updating';
  return connection === 'connecting' ? 'connecting' : 'online';
}
