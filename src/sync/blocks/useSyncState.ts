import { notifyManager, type Query } from '@tanstack/react-query';
import { useAtomValue } from 'jotai';
import { useSyncExternalStore } from 'react';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { about } from '../cache/queries';
import { allAnswers, queryClient } from '../cache/queryClient';
import { blockWatcherAtom } from './useBlocksWatcher';

export type SyncState = 'updating' | 'connecting' | 'online';

/** A sign of a shorter read would only flicker. */
const SIGN_AFTER_MS = 250;

interface Reading {
  queries: Set<Query>;
  isLong: boolean;
}

/** The reads under way, by the address that they are about. */
const readings = new Map<string, Reading>();
const listeners = new Set<() => void>();

function tell(): void {
  for (const listener of listeners) notifyManager.schedule(listener);
}

function note(query: Query, isRead: boolean): void {
  // The dot stands for the account and its tokens. It doesn't blink for whatever else is polled.
  const [family, kind] = query.queryKey;
  const { owner: address } = about(query.queryKey);
  if (address === undefined || (family !== 'account' && (family !== 'hints' || kind !== 'full'))) return;

  const reading = readings.get(address);
  if (reading) {
    if (isRead) reading.queries.add(query);
    else reading.queries.delete(query);
    if (reading.queries.size > 0) return;
    readings.delete(address);
    tell();
  } else if (isRead) {
    const begun = { queries: new Set([query]), isLong: false };
    readings.set(address, begun);
    setTimeout(() => {
      if (readings.get(address) !== begun) return;
      begun.isLong = true;
      tell();
    }, SIGN_AFTER_MS);
  }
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
  let wasRead = readings.has(address);
  return subscribe(() => {
    const isRead = readings.has(address);
    if (wasRead && !isRead) listener();
    wasRead = isRead;
  });
}

/** How far the data of an address is, by default the selected account's. Takes the address as query keys name it. */
export function useSyncState(address?: string): SyncState {
  const selected = useSelectedAccount()?.addressString;
  const connection = useAtomValue(blockWatcherAtom);
  const isUpdating = useSyncExternalStore(subscribe, () => !!readings.get(address ?? selected ?? '')?.isLong);
  if (isUpdating) return 'updating';
  return connection === 'connecting' ? 'connecting' : 'online';
}
